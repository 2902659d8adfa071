#pragma once

#include "platform/drawing/ids.h"
#include "platform/geometry/matrix.h"

#include <QStringList>

#include <limits>

// What a prompt can end with.
enum PromptResult {
    RTNORM = 5100,   // a value
    RTNONE = 5000,   // an empty answer (Enter)
    RTKWORD = -5005, // a keyword: acedGetInput() tells which
    RTERROR = -5001, // a pick that hit nothing
    RTCAN = -5002,   // Escape, or a script at its end
};

// A person's Escape ends the running command: it asks nothing more, and its dialogs don't open. Whatever
// takes a cancelled question for one that was skipped has to look here before it makes anything.
bool isCancelled();

// While it lives, Escape only skips a question, and the command goes on.
struct EscapeSkips {
    EscapeSkips();
    EscapeSkips(const EscapeSkips&) = delete;
    ~EscapeSkips();
};

// Flags for the next prompt only.
enum InitGetFlags { kNoEmpty = 1, kNoZero = 2, kNoNegative = 4 };

// Keywords are separated by blanks; the capitals of each are its short form.
void acedInitGet(int flags, const QString& keywords = {});
QString acedGetInput();

// Points are in the current coordinate system, on the way in and out. "@10,0" is typed for a place beside the
// base point.
PromptResult acedGetPoint(const QString& prompt, AcGePoint3d& point, const AcGePoint3d* base = nullptr);
PromptResult acedGetCorner(const QString& prompt, const AcGePoint3d& base, AcGePoint3d& point);
PromptResult acedGetDist(const QString& prompt, double& distance, const AcGePoint3d* base = nullptr);
PromptResult acedGetAngle(const QString& prompt, double& radians, const AcGePoint3d* base = nullptr);
PromptResult acedGetReal(const QString& prompt, double& value);
// Where each adds something to the drawing, a slip of the finger mustn't use up the memory: at most so many.
PromptResult acedGetInt(const QString& prompt, int& value, int most = std::numeric_limits<int>::max());
PromptResult acedGetKword(const QString& prompt, QString& keyword);
// The answer ends with Enter, without blanks also with a blank.
PromptResult acedGetString(const QString& prompt, QString& text, bool blanks = true);

// Picks one entity. A word in place of it gives RTKWORD, in a script also without a list of keywords.
PromptResult acedEntSel(const QString& prompt, AcDbObjectId& entity, AcGePoint3d* point = nullptr);
// The entity inside blocks, and the references around it, innermost first. With `at` the point is given
// and nobody is asked.
PromptResult acedNEntSelP(const QString& prompt, AcDbObjectId& entity, AcDbObjectIdArray& references,
                          AcGePoint3d* at = nullptr);

// One event of the pointer or the keyboard while something is dragged.
struct GrEvent {
    enum Type { Key = 2, Pick = 3, Move = 5, RightButton = 11 };
    int type = 0;
    AcGePoint3d point;
    int key = 0;
};
constexpr int kEnterKey = 13, kSpaceKey = 32;
bool acedGrRead(GrEvent& event); // false: cancelled

// Object snap at a point: the nearest point of a curve ("nea"), its middle ("mid") or its end ("end").
bool acedOsnap(const AcGePoint3d& point, const QString& mode, AcGePoint3d& snapped);

// The current coordinate system: from its coordinates to the world's.
const AcGeMatrix3d& ucsMatrix();
AcGePoint3d ucsToWorld(const AcGePoint3d& point);
AcGePoint3d worldToUcs(const AcGePoint3d& point);
