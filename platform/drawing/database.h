#pragma once

#include "platform/drawing/blocks.h"
#include "platform/drawing/groups.h"
#include "platform/drawing/tables.h"

#include <functional>
#include <QStringList>
#include <unordered_set>

// A drawing: blocks with their entities, layers and styles, groups, and the history for undo.
class AcDbDatabase {
public:
    AcDbDatabase(); // an empty drawing: model space, paper space, layer "0", usual styles and line types
    ~AcDbDatabase();
    AcDbDatabase(const AcDbDatabase&) = delete;

    // The drawing that commands work on. There always is one.
    static AcDbDatabase& working();
    static std::unique_ptr<AcDbDatabase> replaceWorking(std::unique_ptr<AcDbDatabase> next);

    // Blocks. "*U" as a name makes an anonymous block with a number of its own.
    AcDbObjectId modelSpace() const;
    AcDbObjectId paperSpace() const;
    AcDbObjectId addBlock(const QString& name, const AcGePoint3d& origin = {});
    AcDbObjectId findBlock(const QString& name) const;
    AcDbObjectIdArray blocks() const;
    // Removes blocks that no reference shows, also those that become unused by it. Returns how many. Looks at
    // the whole drawing.
    int purgeBlocks(bool anonymousOnly);

    // Entities of model space in the order of their making; the newest that is not erased.
    AcDbObjectIdArray entities() const;
    AcDbObjectId lastEntity() const;
    AcDbObjectIdArray entitiesAfter(AcDbObjectId last) const; // null id: all
    // Those that carry data of the application, found without a look at the others.
    AcDbObjectIdArray entitiesWithXData(const QString& application) const;
    // Those whose data hold the handle of that object.
    AcDbObjectIdArray entitiesNaming(AcDbObjectId object) const;
    // Those whose extents reach into the box, found in the same way.
    AcDbObjectIdArray entitiesNear(const AcDbExtents& box) const;
    bool holdsAny(const RuntimeClass& kind) const; // of just this kind, not of one that derives from it
    AcDbObjectIdArray highlightedEntities() const;
    AcDbObjectId append(std::unique_ptr<AcDbEntity> entity); // to model space
    bool erase(AcDbObjectId id);                             // false when it was erased before
    AcDbObjectId objectByHandle(const QString& hexadecimal) const;

    // Copies entities in list order behind those that the block has, with extended data. The copies come
    // back in the same order; erased ones are left out.
    AcDbObjectIdArray deepClone(const AcDbObjectIdArray& ids, AcDbObjectId intoBlock);
    AcDbObjectId cloneWithMatrix(AcDbObjectId id, const AcGeMatrix3d& matrix); // into model space

    // Tables. Adding a name that exists gives the existing record.
    AcDbObjectId addLayer(const QString& name, bool frozen = false);
    AcDbObjectId findLayer(const QString& name) const;
    QStringList layerNames() const; // in the order of their making
    bool isLayerFrozen(const QString& name) const;
    QString currentLayer() const;
    bool setCurrentLayer(const QString& name);
    AcDbObjectId addRecord(std::unique_ptr<AcDbSymbolTableRecord> record);
    template <class T> AcDbObjectId findRecord(const QString& name) const {
        return findRecord(T::GetThisClass(), name);
    }
    template <class T> AcDbObjectIdArray records() const { return records(T::GetThisClass()); }
    AcDbObjectId currentDimensionStyle() const;
    void setCurrentDimensionStyle(AcDbObjectId style);
    // The coordinate system that the last command left, so that undo can bring the earlier one back.
    const AcGeMatrix3d& userSystem() const;
    void setUserSystem(const AcGeMatrix3d& toWorld);
    bool registerApplication(const QString& name); // harmless when it is registered
    bool isRegistered(const QString& name) const;
    QStringList applications() const;

    // Groups, in the order of their making. An empty name makes an anonymous one.
    AcDbObjectId addGroup(const QString& name, const QString& description = {});
    AcDbObjectId findGroup(const QString& name) const;
    AcDbObjectIdArray groups() const;
    AcDbObjectIdArray groupsOf(AcDbObjectId entity) const;

    bool orthomode() const;
    void setOrthomode(bool on);

    // Undo. Everything between begin and end is one step, also when steps nest; a step without a change
    // doesn't count. undo() inside a running command takes back the last closed group of that command (a
    // nested command is one too). A group that begins outside of a step holds all steps until its end.
    void beginUndoStep(const QString& name = {});
    void endUndoStep(); // harmless without a begin
    void beginUndoGroup();
    void endUndoGroup();
    bool undo();
    bool redo();
    // The names of the steps that these two would take next; empty when there is none, or it has no name.
    QString undoName() const;
    QString redoName() const;

    // Files. A save never writes into the old one, and keeps a foreign one. Success may bring a message too.
    bool save(const QString& path, QString* message = nullptr);
    static std::unique_ptr<AcDbDatabase> read(const QString& path, QString* message = nullptr);
    // The blocks in whose places of damaged solids meshes stand since the drawing was read. Asks once.
    std::unordered_set<AcDbObjectId> takeBlocksWithMeshes();
    int partCount() const; // by their data, see PartHooks
    int partsLost() const; // in another program, before the drawing was read
    int furnitureLost() const;
    QString fileName() const; // empty when it was never saved or opened
    void setFileName(const QString& path);
    bool isModified() const;
    QString fileStamp() const;           // of the file as it was when it was read or saved
    bool isFileChangedElsewhere() const; // since then

    // A copy beside the work, which goes on unsaved. Takes no other thread, so that a process that was split
    // off can write it.
    bool saveCopy(const QString& path) const;
    // This drawing was read from such a copy: it is the unsaved work on that file.
    void standFor(const QString& path, const QString& stamp);

    // Brings in another drawing's model space: as a block of the given name ("*U" for an anonymous one),
    // or as entities of the block `into`, moved by the matrix. With everything they refer to.
    AcDbObjectId insert(const QString& blockName, const AcDbDatabase& source);
    AcDbObjectIdArray insertExploded(const AcDbDatabase& source, const AcGeMatrix3d& matrix);
    // A new drawing that holds copies of these entities, with everything they refer to.
    std::unique_ptr<AcDbDatabase> wblock(const AcDbObjectIdArray& ids, const AcGePoint3d& base) const;

    // Called with everything that changed or vanished (the window draws it anew): after each step, undo and
    // redo, and by reportChanges() for a prompt that waits in the middle of a command. A highlight changes no
    // entity: when nothing else has happened, the list is empty.
    std::function<void(const AcDbObjectIdArray& changed)> onChanged;
    void reportChanges();

    AcDbObject* open(AcDbObjectId id, AcDb::OpenMode mode);

private:
    AcDbObjectId findRecord(const RuntimeClass& kind, const QString& name) const;
    AcDbObjectIdArray records(const RuntimeClass& kind) const;

    struct Empty {};
    explicit AcDbDatabase(Empty); // without anything in it, for a file's content

    friend class Cloner;
    friend class DrawingAttempt;
    std::unique_ptr<struct DrawingData> d;
};

// For work on the working drawing that may fail halfway: what was done since it began is taken back, without
// a trace for undo, unless keep() is called. Attempts may nest.
class DrawingAttempt {
public:
    DrawingAttempt();
    ~DrawingAttempt();
    DrawingAttempt(const DrawingAttempt&) = delete;
    DrawingAttempt& operator=(const DrawingAttempt&) = delete;
    void keep() { kept = true; }

private:
    AcDbDatabase& drawing;
    size_t start;
    size_t startAround; // of the attempt that this one is a part of
    const int formerPickStyle = pickStyle;
    bool kept = false;
};
