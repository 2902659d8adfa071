#pragma once

#include "platform/editor/prompts.h"

#include <functional>
#include <memory>
#include <optional>

class AcDbCurve;
class AcDbDatabase;
class QTextStream;

// Where answers come from: the window, or a script. The prompts ask the source that is set.

// An answer as it was given; the prompts check and convert it. Points that the pointer gives are final:
// object snap and the orthogonal mode are the window's.
struct InputAnswer {
    enum Kind { Text, Enter, Escape, Point, Entities, Key, RightButton } kind = Escape;
    QString text;                        // as typed
    AcGePoint3d point;                   // in the current coordinate system; of a text: where the pointer was
    AcDbObjectIdArray entities;          // for a pick: one; with a point: what lies under the pointer there
    std::optional<AcGePoint3d> onEntity; // and where it was hit, while the point lies on the current plane
    bool hasPoint = false;
    bool moveOnly = false; // the pointer moved there, without a pick
    int key = 0;
    bool endsSelection = false; // a selection is complete with this answer
    bool takesOut = false;      // of the selection
};

using LineEnds = std::vector<AcGePoint3d>; // two for each line, in world coordinates

// What a command is about to make, move, turn, scale or mirror: it is shown where the pointer would put it.
struct Dragged {
    std::function<LineEnds()> lines;                                // asked for once, when somebody sees them
    std::function<AcGeMatrix3d(const AcGePoint3d& pointer)> matrix; // the pointer in the current system
};

// The curve that a point would make; none where it makes no curve.
using Sketch = std::function<std::unique_ptr<AcDbCurve>(const AcGePoint3d& pointer)>;

struct InputRequest {
    enum Kind { Command, Text, Point, Entity, Selection, Track } kind = Text;
    QString prompt;
    const AcGePoint3d* base = nullptr; // a line follows the pointer from here
    bool corner = false;               // or a rectangle
    const Dragged* dragged = nullptr;
    const Sketch* sketch = nullptr;
    bool isPlace = false; // of a point, or one that is tracked: the pointer is drawn to what lies near it
    bool isLevel = false; // which then counts as the place on the current plane
};

// What a command wants to see. Whoever has no view has nothing to do.
struct ViewChange {
    enum Kind { Plan, Extents, Window, Scale, Previous } kind = Extents;
    AcGeMatrix3d system;     // Plan: looks down on its XY plane
    AcGePoint3d first, last; // Window: opposite corners in world coordinates
    double factor = 1;       // Scale: above 1 comes nearer
};

// This class itself stands for nobody: it cancels every prompt, and its messages go to the error output.
class InputSource {
public:
    virtual ~InputSource() = default;
    virtual InputAnswer ask(const InputRequest&) { return {}; }
    virtual void print(const QString& text);
    // The last answer doesn't fit. The same question follows, unless the source has ended.
    virtual void reject(const QString& reason) { print(reason); }
    virtual void showProgress(const QString& /*label*/, int /*percent*/) {} // 100: done
    virtual void redraw() {}          // the temporary vectors or the selection have changed
    virtual void drawingReplaced() {} // ids of the earlier drawing name nothing any more
    virtual void changeView(const ViewChange&) {}
    virtual void changeMenu(const QString& /*request*/) {} // see acedMenuCmd
    virtual void showModuleMenus(bool /*shown*/) {}
    virtual LineEnds linesOf(const AcDbObjectIdArray&) { return {}; } // that are seen of entities
    virtual double aperture() const { return 1; }           // how near a pick must come, in drawing units
    virtual bool mayLoseChanges() { return true; }          // asks before unsaved work goes
    virtual void tell(const QString& text) { print(text); } // also while print() is silenced
    virtual void workFailed() {}                            // what was asked for isn't there
    virtual void quit() {}
    virtual bool isScript() const { return true; }
};

void setInputSource(InputSource* source); // null: nobody
InputSource& inputSource();

// A message or prompt as a source shows it, on lines of its own: without the line breaks that it brings.
QString withoutBreaks(QString text);

// Runs one line as it is typed at the command line. False, without a word, when there is no such command.
bool runCommand(const QString& line);
// What is going on: the outermost command's name, and what a person or script has picked for it.
QString runningCommand();
AcDbObjectIdArray pickedEntities();
QStringList commandNames(); // for completion
// Another command is to run: this one ends as by Escape, and only a dialog with unsaved input comes back.
void leaveCommand();
// What was posted while nothing else could run. Commands do this when they end; a source calls it when it
// waits for the next command.
void runPostedCommands();

// Opens a drawing file in place of the working one. False, with a message, when it can't be read.
bool openDrawing(const QString& path);
bool saveDrawing(AcDbDatabase& drawing, const QString& path); // false, with a message, when it fails
// Their file windows. The second proposes `path`, or the drawing's own name.
bool chooseDrawingToOpen(QString& path, const QString& title = {});
bool chooseDrawingToSave(QString& path, const QString& title = {});

// Answers everything from a script (see docs/scripts.md for its lines) until its end, QUIT or a wrong answer.
// Returns the exit status: 1 after a wrong answer, whose message names the line, and when something couldn't
// be made or read on the way. Somebody who types the lines at a terminal may correct a wrong answer, and sees
// what is typed without us. The script also answers what `start` asks before its first command, and `finish`
// after its end. When `start` gives false, no command is run.
int runScript(QTextStream& script, QTextStream& out, bool typed = false,
              const std::function<bool()>& start = {}, const std::function<void()>& finish = {});
int runScript(const QString& text, QTextStream& out);
