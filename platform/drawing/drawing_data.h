#pragma once

// Inside the drawing: how objects are kept, found again and taken back. For sources of this folder only.

#include "platform/drawing/database.h"
#include "platform/drawing/foreign_entity.h"
#include "platform/drawing/handle_index.h"
#include "platform/drawing/nearby.h"

#include <deque>
#include <map>
#include <optional>
#include <QHash>
#include <QSet>
#include <unordered_map>
#include <unordered_set>

struct DrawingData;

// What a drawing knows of an object beside the object itself. It stays where it is for as long as the drawing
// is open, so that an id can point to it.
struct ObjectSlot {
    DrawingData* data = nullptr; // null when the drawing was closed
    std::unique_ptr<AcDbObject> object;
    quint64 handle = 0;
    quint64 order = 0; // of its making; entities of a block stand in this order
    quint64 noted = 0; // the part of the history that knows its former state
    bool erased = true;
    bool reported = false; // is in the list of what onChanged will hear about

    std::map<quint64, ObjectSlot*> members; // of a block: its living entities by their order
    std::map<quint64, ObjectSlot*> groups;  // of an entity: the groups that hold it

    ObjectSlot* owner() const { return object ? object->ownerId().slot : nullptr; }
    bool isGone() const { return erased || (owner() && owner()->erased); }
};

inline AcDbObjectIdArray idsOf(const std::map<quint64, ObjectSlot*>& index) {
    AcDbObjectIdArray ids;
    ids.reserve(index.size());
    for (const auto& [order, slot] : index)
        ids.push_back(AcDbObjectId(slot));
    return ids;
}

// A drawing's blocks and entities as they would stand in its file, without header and tables, which say how
// it shows its layers.
QByteArray textOfBlocks(DrawingData& drawing);

// The settings that a drawing keeps for itself and that undo brings back.
class DrawingSettings : public AcDbObject {
public:
    KIV_OBJECT(DrawingSettings, AcDbObject)
    QString currentLayer = QStringLiteral("0");
    AcDbObjectId dimensionStyle;
    AcGeMatrix3d userSystem;
};

// One entry of the history. Applying it takes the change back, applying it again makes it anew.
struct Change {
    ObjectSlot* slot;
    std::unique_ptr<AcDbObject> other; // the other state; null: the object appeared or vanished
    bool made = false;                 // it appeared for the first time
};
struct UndoStep : std::vector<Change> {
    QString name; // of the command
};

struct DrawingData {
    explicit DrawingData(AcDbDatabase* drawing);

    AcDbDatabase* drawing;
    std::deque<ObjectSlot> slots;
    std::unordered_map<quint64, ObjectSlot*> byHandle;
    quint64 nextHandle = 1;
    quint64 nextOrder = 1;
    int nextAnonymous = 1;

    std::map<quint64, ObjectSlot*> blocks; // living ones, by order
    // In the order of their making, erased ones too.
    std::vector<ObjectSlot*> groups, records;
    std::map<QString, std::map<quint64, ObjectSlot*>> byApplication; // entities of model space, by order
    std::map<std::string_view, int> countByKind;                     // of the entities of model space
    std::map<quint64, ObjectSlot*> highlighted;
    bool highlightChanged = false; // since onChanged was called
    NearbyIndex nearby;
    HandleIndex handles;
    QStringList applications;
    QSet<QString> applicationKeys; // in lower case

    ObjectSlot* modelSpace = nullptr;
    ObjectSlot* paperSpace = nullptr;
    ObjectSlot* settings;
    bool orthomode = false;
    bool wasWorking = false;
    // For other programs: the scale of all dashes, and how the classes of foreign objects are described.
    double linetypeScale = 1;
    std::map<std::string, std::vector<ForeignGroup>> foreignClasses;
    QString fileName, fileStamp;                       // and how the file was when it was read or saved
    int partsLost = 0, furnitureLost = 0;              // see AcDbDatabase
    std::unordered_set<AcDbObjectId> blocksWithMeshes; // in place of solids whose exact shapes were damaged

    // Takes an object in; handle 0 gives it the next free one.
    ObjectSlot* add(std::unique_ptr<AcDbObject> object, ObjectSlot* owner = nullptr, quint64 handle = 0);
    // Also supplies what the entity names: its layer, its line type.
    ObjectSlot* addEntity(std::unique_ptr<AcDbEntity> entity, ObjectSlot* block, quint64 handle = 0);
    ObjectSlot* find(const RuntimeClass& kind, const QString& name);
    // Both spaces, the living blocks that count by themselves, and all that these show, in the order of their
    // making.
    using BlockTest = std::function<bool(const AcDbBlockTableRecord&)>;
    std::vector<ObjectSlot*> blocksInUse(const BlockTest& countsByItself) const;
    const DrawingSettings& setting() const { return static_cast<const DrawingSettings&>(*settings->object); }
    DrawingSettings& changeSetting();
    void registerApplication(const QString& name);
    void supplyUsual(); // what every drawing has, as far as it isn't there
    void indexXData(ObjectSlot* slot, const QString& key);
    void setHighlight(ObjectSlot* slot, bool on);

    // History. A step is what one typed command did; groups and the steps of nested commands divide it.
    std::deque<UndoStep> done, undone;
    size_t changesDone = 0; // in all of `done`
    UndoStep running;
    std::vector<size_t> openSteps, openGroups; // where they began in the running step
    size_t groupsAround = 0;                   // groups that were open when the outermost step began
    std::vector<size_t> closed;                // where closed groups and nested steps began
    size_t attemptStart = 0;                   // "U" doesn't reach behind it
    size_t stepsForgotten = 0;                 // from the front of `done`
    struct Moment {
        size_t step = 0, change = 0; // so many finished steps, and changes of the next one
        bool operator==(const Moment&) const = default;
    };
    std::optional<Moment> saved = Moment(); // when the drawing was as in its file
    quint64 part = 1;                       // grows wherever undo may cut
    AcDbObjectIdArray changed;

    void note(ObjectSlot* slot); // before a change
    void show(ObjectSlot* slot, bool on);
    void toggle(ObjectSlot* slot, bool made = false); // shows or hides it, and notes that
    void report(ObjectSlot* slot);
    void close(std::vector<size_t>& brackets);
    void closeStep();
    bool takeBackClosed();
    void takeBackFrom(size_t start); // of the running step, for good
    void forgetOldest();
    void forgetHistory();
    void markSaved();
    size_t stepsDone() const { return stepsForgotten + done.size(); }
    bool isModified() const { return saved != Moment{stepsDone(), running.size()}; }
    static void free(ObjectSlot* slot);

    // Names are plain fields, so the index notes who may have got another one, and looks when it is asked.
    QHash<QString, ObjectSlot*> byName;
    std::vector<ObjectSlot*> maybeRenamed;

    void index(ObjectSlot* slot, bool in);
    void apply(Change& change);
    void applyBackwards(UndoStep& step, size_t from);
    static void dropUnreachable(UndoStep& step, size_t from);
};
