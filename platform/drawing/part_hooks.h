#pragma once

#include "platform/drawing/ids.h"

#include <QString>

class AcDbBlockReference;
class AcDbDatabase;
class AcDbEntity;
class AcDbGroup;

// What only the module of the parts knows of the drawings that are read here. It fills this in at its start.
struct PartHooks {
    // Parts have this extended data. They are counted in every file, so a drawing knows how many of them
    // another program has dropped, or has taken the data from.
    QString application;
    // What they are built anew from lies in their blocks on this layer. It is never shown, also where others
    // have a layer of that name in sight.
    QString unseenLayer;
    // Whether a reference that was read shows such a block. All of one that somebody has drawn is seen, also
    // when it was made a part.
    bool (*isBuilt)(const AcDbBlockReference& reference) = nullptr;
    // Whoever adds up this data of all entities must find it once. Copies beside their original have it under
    // the other name.
    QString countedData, spareData;
    // What a group is about comes first in it, but other programs write the members in any order. Null: any
    // may be the first.
    AcDbObjectId (*headOfGroup)(const AcDbGroup& group) = nullptr;
    // What the user has to hear of a drawing that is opened or inserted. An empty text: nothing.
    QString (*findings)(const AcDbDatabase& drawing) = nullptr;
    // Builds anew what has come in without its exact shape.
    void (*repair)() = nullptr;
    // Parts have come out of a block. Another program that made it has left the handles in their data as they
    // were.
    void (*linkAgain)(const AcDbObjectIdArray& pieces) = nullptr;
};
PartHooks& partHooks();
bool isUnseen(const AcDbEntity& member); // what a part keeps in its block for itself

// Furniture from the libraries has this extended data, and is counted like the parts.
inline const QString kLibraryMark = QStringLiteral("LIBRARY_DRAWING");
// Boards and cabinets of a kitchen have this. It finds them by it when it is drawn anew.
inline const QString kKitchenMark = QStringLiteral("KIV_KITCHEN_PART");
