// Bodies that the next commits fill.
#include "platform/editor/archive.h"
#include "platform/editor/commands.h"
#include "platform/editor/input.h"
#include "platform/editor/modules.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/selection.h"
#include "platform/editor/variables.h"

#include <QTextStream>

// Each overload returns the archive itself, so uses can be chained, while the value passed keeps
// what it held before.
Archive& Archive::operator&(int&) { return *this; }
Archive& Archive::operator&(bool&) { return *this; }
Archive& Archive::operator&(double&) { return *this; }
Archive& Archive::operator&(QString&) { return *this; }
Archive& Archive::operator&(AcGePoint3d&) { return *this; }
// Zero, so a loop that runs up to this count has no rounds.
int Archive::count(int, int) { return 0; }

bool acedCommand(const QString&, const std::vector<CommandArgument>&) { return false; }
void acedPostCommand(const QString&) {}
bool addCommand(const QString&, const QString&, std::function<void()>) { return false; }
void removeGroup(const QString&) {}
std::vector<Command> registeredCommands() { return {}; }
bool isCommandActive() { return false; }
void acedDefun(const QString&, int) {}
void acedUndef(const QString&, int) {}
bool acedInvoke(const std::vector<CommandArgument>&) { return false; }
std::vector<QString> recordedCalls() { return {}; }
void acedMenuCmd(const QString&) {}

void setInputSource(InputSource*) {}
// Null, so a caller has to test the pointer before it uses it.
InputSource* inputSource() { return nullptr; }
bool runCommandLine(const QString&) { return false; }
bool runCommand(const QString&) { return false; }
QStringList commandNames() { return {}; }
int runScript(const QString&, QTextStream&) { return 0; }

bool acedArxLoad(const QString&) { return false; }
void unloadModules() {}
void announceDrawing(bool) {}

void acutPrintf(const QString&) {}
void acedAlert(const QString&) {}
ProgressMeter::ProgressMeter(const QString&, int) {}
ProgressMeter::~ProgressMeter() {}
void ProgressMeter::step() {}
void acedGrDraw(const AcGePoint3d&, const AcGePoint3d&, int, bool) {}
const std::vector<TemporaryVector>& temporaryVectors() {
    // A reference goes out, so the empty list must outlive the call; without static the caller
    // would be left with a dangling one.
    static const std::vector<TemporaryVector> none;
    return none;
}
void acedRedraw(AcDbObjectId, RedrawMode) {}

// Holds exactly what setInstallRoot() received, neither made absolute nor cleaned, and is empty
// until then.
static QString root;
QString installRoot() { return root; }
void setInstallRoot(const QString& folder) { root = folder; }
QString nativePath(const QString& name) { return name; }
bool acedFindFile(const QString&, QString&) { return false; }
QStringList searchPath() { return {}; }
bool openWithDesktop(const QString&) { return false; }

void acedInitGet(int, const QString&) {}
QString acedGetInput() { return {}; }
// RTCAN reads as a cancelled prompt, and the out parameter isn't written: a caller that goes on
// regardless works with whatever it put there itself. The prompts down to acedNEntSelP() do the
// same.
PromptResult acedGetPoint(const QString&, AcGePoint3d&, const AcGePoint3d*) { return RTCAN; }
PromptResult acedGetCorner(const QString&, const AcGePoint3d&, AcGePoint3d&) { return RTCAN; }
PromptResult acedGetDist(const QString&, double&, const AcGePoint3d*) { return RTCAN; }
PromptResult acedGetAngle(const QString&, double&, const AcGePoint3d*) { return RTCAN; }
PromptResult acedGetReal(const QString&, double&) { return RTCAN; }
PromptResult acedGetInt(const QString&, int&) { return RTCAN; }
PromptResult acedGetKword(const QString&, QString&) { return RTCAN; }
PromptResult acedGetString(const QString&, QString&, bool) { return RTCAN; }
PromptResult acedEntSel(const QString&, AcDbObjectId&, AcGePoint3d*) { return RTCAN; }
PromptResult acedNEntSelP(const QString&, AcDbObjectId&, AcDbObjectIdArray&, AcGePoint3d*) { return RTCAN; }
bool acedGrRead(GrEvent&) { return false; }
bool acedOsnap(const AcGePoint3d&, const QString&, AcGePoint3d&) { return false; }
const AcGeMatrix3d& ucsMatrix() {
    // Static for the same reason as the empty list above: the caller gets a reference.
    static const AcGeMatrix3d world;
    return world;
}
// This and worldToUcs() return the point unchanged, so a round trip through both gives exactly the
// point that went in.
AcGePoint3d ucsToWorld(const AcGePoint3d& point) { return point; }
AcGePoint3d worldToUcs(const AcGePoint3d& point) { return point; }

PromptResult acedSSGet(const QString&, const QString&, const SelectionFilter&, AcDbObjectIdArray&) { return RTCAN; }
AcDbObjectIdArray selectAll(const SelectionFilter&) { return {}; }
// Hands back the same entities in the same order, so the result is never smaller than what was
// passed.
AcDbObjectIdArray widenByGroups(const AcDbObjectIdArray& entities) { return entities; }

// An invalid QVariant: toInt() on it gives 0 and toString() an empty text, so only isValid() tells
// it from a stored zero.
QVariant acedGetVar(const QString&) { return {}; }
bool acedSetVar(const QString&, const QVariant&) { return false; }
