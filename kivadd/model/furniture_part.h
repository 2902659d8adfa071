#pragma once

#include "kivadd/export.h"
#include "kivadd/model/stored_items.h"
#include "kivadd/shell/blocks/part_blocks.h"
#include "platform/drawing/entity.h"

#include <QStringList>

class ItemExchange;
struct AttributeRow;
struct CAttributeDlg;
struct Curve;

// A piece of furniture in the drawing: the root of boards, primitives, fittings, doors, screens and units.
//
// The drawing keeps a part as one block reference at the origin with the part's geometry in an anonymous
// block and the part's design as extended data. An object of this class lives only while a command works on
// the part:
//
//     std::unique_ptr<FurniturePart> part;
//     if (KIV_OpenPart(part, entity)) {
//         part->SetName("側板", false);
//         part->Rebuild();
//     }
//
// A new part is made by filling an object and calling Rebuild. A class of parts says what it looks like in
// PrepareObject, and writes its items behind its base's in PrepareXData; ItemExchange also reads them.
class KIVADD_API FurniturePart {
public:
    // Texts are cut to these lengths when they are set or read.
    enum Width : int { NameWidth = 59, KindWidth = 29, HandleWidth = 19, LayerWidth = 59 };

    KIV_CLASS_ROOT(FurniturePart)
    FurniturePart();
    virtual ~FurniturePart();
    FurniturePart(const FurniturePart&) = delete;
    FurniturePart& operator=(const FurniturePart&) = delete;

    // Reads the part from its entity. False for an entity without part data or with a list that is too short
    // or holds something else; the object is of no use then.
    virtual bool FromObjectId(AcDbObjectId entity);
    // The same for a derived class, which goes on reading where its base stopped. `rest` reads the entity's
    // own list: be through with it before the entity changes.
    bool FromObjectId(AcDbObjectId entity, XDataReader& rest);

    // Makes the part anew in the drawing: a new entity for a new part, otherwise a new block for the old one.
    // When it fails, nothing of the part has changed in the drawing.
    virtual bool Rebuild();
    // Does for a change that only the lists show (a name, a number), and leaves the geometry alone where the
    // class can do so.
    virtual bool RebuildData();

    // The steps of a rebuild
    virtual void PrepareObject() = 0; // fills the lists at the end of this class; no entities: failure
    // In PrepareObject: the lines that the part is made from. They come last in its block, unseen, each
    // before those that are there already. Gives the line's place counted from the end of the block, from 1,
    // by which the part's lists name it.
    int keep(const Curve& line);
    int keep(std::unique_ptr<AcDbEntity> mark); // the same for what is no line; not hidden
    virtual bool MakeEntity();                  // turns them into a block and points the reference at it
    // The "KIV_FURPART" list as all releases know it. What a class has come to store since is said in its
    // constructor, with alsoStore.
    virtual ResbufList PrepareXData() const;
    virtual std::vector<ResbufList> OtherLists() const { return {}; } // beside that one
    // All that a rebuild writes on the entity. Empty lists are left out.
    std::vector<ResbufList> PrepareLists() const;
    ResbufList PartList() const; // the first of them, with what was added since
    bool setXData(const ResbufList& list);

    // Kinds are compared by name: a class of the same name in another module is the same class.
    QString ClassName() const { return QString::fromLatin1(GetRuntimeClass().name); }
    QString UpClassName() const { return ClassName().toUpper(); }
    bool kivIsKindOf(const RuntimeClass& other) const { return GetRuntimeClass().isDerivedFrom(other); }

    QString GetName() const { return name; }
    QString GetPartNo() const { return partNo; }
    virtual QString GetSpecs() { return {}; }
    bool SetName(const QString& text, bool rebuild);
    bool SetPartNo(const QString& text, bool rebuild);
    void SetUpperHandle(const QString& handle) { upperHandle = handle.left(HandleWidth); }

    AcDbObjectId GetId() const { return id; }
    void SetId(AcDbObjectId entity) { id = entity; } // null: the next rebuild makes a new part
    QString GetPartHandle() const;

    // The entity. What asks for an entity that can't be opened gives 0 or an empty text.
    int colorIndex() const;
    QString Layer() const;
    virtual bool IsMirrored() const { return isMirrored(id); }
    bool setVisibility(AcDb::Visibility visibility);
    bool setColorIndex(int index);
    bool setColor() { return setColorIndex(colour); }
    bool setLayer(const QString& layer); // made when it is missing
    bool setLayer() { return setLayer(layer); }
    virtual bool highlight() const;
    virtual bool unhighlight() const;

    // Ask the user for a new value and apply it. False when he cancels.
    bool ModifyPartName();
    bool ModifyPartNo();
    bool ModifyColor();
    bool ModifyLayer();

    // The attribute editor shows these rows in their order. A class appends its own to its base's.
    virtual std::vector<AttributeRow> attributeRows();
    AttributeRow colourRow(); // for a class that shows them, where it wants them
    AttributeRow layerRow();

    virtual void Attribute();
    void AttribEditLoop();
    virtual void PrepareDataForAttrib(CAttributeDlg& editor);
    // What the editor does with the rows, which it knows as texts: a label, a tab, a value. Copying lets the
    // user pick the targets.
    bool GetModifyableStyle(QStringList& rows, QStringList& flags);
    void AttribModify(const QString& row);
    void AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows);
    void AttribExtract(const QString& row);

    // For other modules; nothing here calls these.
    QString GetUpperHandle() const { return upperHandle; }
    AcGeMatrix3d getEcs() const { return {}; }
    AcDb::Visibility visibility() const; // invisible when the entity can't be opened
    bool transformBy(const AcGeMatrix3d&) { return true; }

    AcDbObjectId id;
    QString name = "家具零件";
    QString partNo;
    QString kindText;    // kind of part, for the attribute editor
    QString upperHandle; // of the unit that the part belongs to
    // Colour and layer are given to a new part only: an old one keeps what the user gave it.
    int colour = 0;
    QString layer = "0";

protected:
    // Lets the user pick the targets, and gives them what the rows show.
    virtual void copyRows(AcDbObjectIdArray& targets, const std::vector<AttributeRow>& rows);
    // For the constructor of a class: a member that it has come to store. Where an older drawing lacks it, it
    // has the value that it has at this call. A change of what is unseen leaves a board's solids as they are.
    // What seldom has another value, and doesn't follow the entity, need only be written then.
    enum class Sight { Seen, Unseen };
    enum class Written { Always, IfChanged };
    void alsoStore(const char* member, const StoredItem& item, Sight sight = Sight::Seen,
                   Written written = Written::Always);
    void moveLaterPoints(const AcGeVector3d& way) { laterItems.movePoints(way); }

    // The items that every part's list begins with. False when they aren't there.
    bool ReadFurniturePartxData(XDataReader& list);
    // For parts that lists merge by name and number: one may have been pasted with a blank or a line end.
    void tidyNames();
    bool WriteLists();
    static bool isMirrored(AcDbObjectId entity);
    bool BuildEntity(); // the steps of a rebuild, all or none, without a word to the user

    // What a rebuild makes the part's block of, in this order.
    EntityList entities;                   // new, in no drawing yet
    std::vector<tagattdefdata> attributes; // definitions for the reference's attributes

private:
    static QStringList* unbuilt; // the names of parts, while the attribute editor is in use

    EntityList keptLines; // behind them
    LaterItems laterItems;
};

// Which part it is, for partLog.
KIVADD_API QDebug operator<<(QDebug log, const FurniturePart& part);
