#pragma once

#include <QString>

#include <optional>

class Dialog;

// Answers dialogs and questions in place of a person. The scripts install one; without it dialogs wait for a
// person. Each line is what a script holds for one dialog: `[162] 1054=方形 1011=600 OK`.
//
// A dialog that opens takes lines until it closes; what its buttons open takes the following ones. When there
// is no line left, everything is cancelled, so that no run hangs.
class DialogDriver {
public:
    virtual ~DialogDriver() = default;

    virtual std::optional<QString> nextAnswer() = 0;  // none: no answer is left, or the run has been stopped
    virtual void print(const QString& text) = 0;      // messages that close by themselves
    virtual void fail(const QString& reason) = 0;     // the last line fitted nothing: stop the run
};

void setDialogDriver(DialogDriver* driver);  // null: a person answers
DialogDriver* dialogDriver();

// A line that isn't meant for a prompt: does it answer a window that stays open beside the drawing? It is
// applied at once. False when no such window is open; what doesn't fit its controls goes to fail().
bool answerOpenWindow(const QString& line);

// Is the line meant for a dialog (`[…] …`) and not for a prompt?
bool isDialogAnswer(const QString& line);
