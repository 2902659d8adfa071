#pragma once

#include "platform/editor/input.h"

// How the prompts and the program's own commands get their answers. A command that a handler sent has brought
// them along; any other asks the input source.

InputAnswer nextAnswer(const InputRequest& request);
// As acedGrRead(); a plain number that is typed means the point that `measured` gives for it.
bool readTracking(GrEvent& event, const std::function<AcGePoint3d(double number)>& measured);
bool isPointerMoving(); // the last answer was a move of the pointer: what is drawn now follows it

// While it lives, wherever a point is asked for, this is shown as the pointer would make it.
template <class T> class Following {
public:
    explicit Following(T shown) : shown(std::move(shown)) { now = &this->shown; }
    ~Following() { now = before; }
    Following(const Following&) = delete;

    static inline const T* now = nullptr;

private:
    const T shown;
    const T* const before = now;
};
using Dragging = Following<Dragged>;
using Sketching = Following<Sketch>;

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
