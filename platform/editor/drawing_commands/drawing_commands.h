#pragma once

#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/prompts.h"

// The commands that a designer needs for drawing, beside those of the modules. Each topic lists its own.
std::vector<Command> drawingCommands();

std::vector<Command> curveCommands();          // LINE … TEXT
std::vector<Command> changeCommands();         // ERASE … CHPROP
std::vector<Command> outlineCommands();        // OFFSET, EXPLODE, PEDIT
std::vector<Command> blockCommands();          // INSERT, WBLOCK, PURGE
std::vector<Command> fileCommands();           // NEW … QUIT
std::vector<Command> viewCommands();           // UCS, PLAN, ZOOM …
std::vector<Command> drawingSettingCommands(); // LAYER, DIMSTYLE, SETVAR, UNDO …
std::vector<Command> listingCommands();        // LIST

inline AcDbDatabase& drawing() { return AcDbDatabase::working(); }

// Questions that many of them ask. False: there is nothing to go on with.
bool askPoint(const QString& prompt, AcGePoint3d& point, const AcGePoint3d* base = nullptr);
bool askEntities(AcDbObjectIdArray& entities);
bool askYesNo(const QString& prompt, bool proposed, bool& yes);

// A drawing's file may be typed without its ".dwg".
QString withExtension(const QString& name);
bool findDrawingFile(const QString& name, QString& path);
bool failWithFile(const QString& message); // false
// After a file was read: the warning of its reader, and how much of it can't be shown.
void tellAboutFile(const AcDbDatabase& read, const QString& warning);

// The name that a typed or pasted one means. A layer that was made with a line end behind its name is found,
// too.
QString layerName(const QString& typed);

// A number or a keyword may be left out: the value then stays as it is.
inline bool isGiven(PromptResult result) { return result == RTNORM || result == RTNONE; }
