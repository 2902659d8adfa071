#pragma once

#include "platform/editor/input.h"

// How the prompts and the program's own commands get their answers. A command that a handler sent has brought
// them along; any other asks the input source.

InputAnswer nextAnswer(const InputRequest& request);
bool readPlace(GrEvent& event); // as acedGrRead(), for a place on the current plane, not for what lies there
bool isPointerMoving();         // the last answer was a move of the pointer: what is drawn now follows it

// While it lives, it holds wherever a point is asked for.
template <class T> class ForPoints {
public:
    explicit ForPoints(T value = {}) : value(std::move(value)) { now() = &this->value; }
    ~ForPoints() { now() = before; }
    ForPoints(const ForPoints&) = delete;

    static const T*& now(); // one for all modules

private:
    const T value;
    const T* const before = now();
};
// Shown as the pointer would make it.
using Dragging = ForPoints<Dragged>;
using Sketching = ForPoints<Sketch>;
// The point that a plain number means which is typed.
using Measuring = ForPoints<std::function<AcGePoint3d(double number)>>;
// What is placed stands on the current plane: a corner above it that the user clicks counts as the place
// under it.
struct Level {};
using KeepingLevel = ForPoints<Level>;

// Nobody hears of what this does: its messages are dropped and its questions cancelled.
void workUnheard(const std::function<void()>& work);

// A pick that nobody has read yet while the pointer was tracked doesn't reach the next command.
void forgetTracking();

// The answer just given doesn't fit the question. Somebody at the window is asked again; a script stops, and
// a sent command is cancelled: it gets no further answers.
void rejectAnswer(const QString& reason);

// The running command doesn't do all that it was asked for. Whoever sent it hears of it.
void failCommand();

// For the selection that stands when a command starts. It is withdrawn by any other question.
void offerSelection();
void withdrawSelection();
void endSelection(); // with the command

// Whether a handler sent the running command.
bool isSentCommand();

// Whether a person answers, who can be shown a window for choosing a file.
bool isAnsweredByHand();
