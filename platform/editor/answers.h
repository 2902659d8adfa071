#pragma once

#include "platform/editor/input.h"

// For the prompts and the program's own commands: the answers of the command that runs. One that was sent by
// a handler has its answers with it; the others ask the input source.

InputAnswer nextAnswer(const InputRequest& request);

// While it lives, the entities follow the pointer wherever a point is asked for.
class Dragging {
public:
    explicit Dragging(DraggedEntities dragged);
    ~Dragging();
    Dragging(const Dragging&) = delete;

private:
    const DraggedEntities dragged;
};

// A pick that nobody has read yet while the pointer was tracked doesn't reach the next command.
void forgetTracking();

// The answer just given doesn't fit the question. Somebody at the window is asked again; a script stops, and
// a sent command is cancelled: it gets no further answers.
void rejectAnswer(const QString& reason);

// The running command can't do what it was asked for. Whoever sent it hears of it.
void failCommand(const QString& message);

// Whether a person answers, who can be shown a window for choosing a file.
bool isAnsweredByHand();
