#pragma once

#include "platform/drawing/curve_entities.h"

#include <functional>

// The furniture framework that the modules expect beside the CAD program: libraries of drawings, the mark of
// a library drawing, points along curves, and the ways by which its own menus reach the modules.

// Cells that a module lends the framework: how to store and how to fetch a value.
void ZQ_setPrimitive1(std::function<void(AcDbObjectId)> store, std::function<AcDbObjectId()> fetch);
void ZQ_setPrimitive2(std::function<void(const QString&)> store, std::function<QString()> fetch);
// Opens the attribute editor of a part. The second slot stays empty.
void ZQ_setPrimitive3(std::function<bool(AcDbObjectId)> editor,
                      std::function<bool(AcDbObjectId)> unused = {});
// Opens the data of a library drawing.
void ZQ_setFurnitureAttribDataEditor(std::function<void(AcDbObjectId)> editor);
// What a double click on an entity does: one of the editors handed over above. False when none is for it.
bool editAttributes(AcDbObjectId entity);

// Libraries of drawings: the folders <install root>/LIB/<library>/<folder>. A drawing is named by its place
// there, "$:\\LIB\\<library>\\<folder>\\<name>", wherever the program is installed.
using ZqStringArray = QStringList;
bool ZQ_GetFolderId(const QString& library, const QString& folder, int flag, QString& folderId);
void reportNoDrawingsIn(const QString& folder);
// The user picks a drawing by its picture. With a topic the window has a help button.
bool ZQ_SelectLibrary(const QString& folderId, QString& item, const QString& helpTopic = {});
bool selectFromAnyLibrary(QString& item); // and its folder too
// "DWGNAME|" and the drawing's place without ".dwg", "ID|" and a text of its own, "PROGTYPE|" and the way in
// which it is placed: what "progtype.txt" in its folder says, or "INSERT2D".
bool ZQ_LibraryGetObjData(const QString& item, ZqStringArray& data);
bool QORFindCDFile(const QString& name, QString& path);

// The command LIBINSERT offers a drawing's data to the plug-ins, in the order of their first registration,
// until one knows its type. The command stands in the menu section "圖庫".
enum class LibraryInsert { Handled = 0, NothingInserted = 1, OtherType = 2 };
struct PluginLibraryCallBack {
    QString typeName;
    LibraryInsert (*insert)(const ZqStringArray& item);
};
void ZQ_registerPluginLibrary(const PluginLibraryCallBack& plugin); // replaces one of the same type

// The mark that tells a library drawing apart.
struct Normal_Data {
    QString text; // up to 29 characters
    QString handle;
    double real = 0;
    QString objectId;
    QString drawingName;
    bool flag = false;
};
bool ZQ_getNormalData(AcDbObjectId entity, Normal_Data& data);
bool ZQ_setNormalData(AcDbObjectId entity, const Normal_Data& data);

// Points along a curve in world coordinates, first to last, each arc in the given number of steps. A closed
// curve ends with its first point.
std::vector<AcGePoint3d> ZQ_getPlinePoints(const AcDbCurve& curve, int stepsPerArc);

// For other modules; nothing here calls these.

QString ZQ_mtu(); // the user's name
void ZQ_saveWorkview();
// Whether a point lies on the arc about the centre, counter-clockwise from start to end.
bool PointOnArc(const AcGePoint3d& point, const AcGePoint3d& center, const AcGePoint3d& start,
                const AcGePoint3d& end);
