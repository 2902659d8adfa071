#pragma once

#include <QString>

#include <optional>

class Dialog;

// Answers dialogs and questions in place of a person. The scripts install one; without it dialogs wait for a
// person. Each line answers one dialog, named by its number or its class, step by step from left to right:
//
//     [162] 1054=方形 1011=600 1058="門 左" 1036=on OK
//
//     1011=600     types a text, chooses an entry by its text or place (#2 is the second), ticks (on, off)
//     1088         presses a button
//     1054:3       selects the third row; 1054:1,3 two rows
//     1054:3!      double-clicks it; 1054:3@@ clicks it with the right button
//     1054^2       clicks the head of the second column
//     1001@40,60   clicks at that point of a picture; 1001@40,60! twice; 1001@@40,60 with the right button
//     menu:32792   chooses from the menu that the step before has opened
//     OK Cancel Close, and Back Next Finish in a wizard; tabs=其它 turns to that page
//
// [message] yes answers a question box (ok, cancel, yes, no), [file] cabinet.dxf a file window.
// A dialog that stays open goes on with the next line; what its buttons open takes the following ones. When
// there is no line left, everything is cancelled, so that no run hangs.
class DialogDriver {
public:
    virtual ~DialogDriver() = default;

    virtual std::optional<QString> nextAnswer() = 0; // none: no answer is left, or the run has been stopped
    virtual void print(const QString& text) = 0;     // messages that close by themselves
    virtual void fail(const QString& reason) = 0;    // the last line fitted nothing: stop the run
};

void setDialogDriver(DialogDriver* driver); // null: a person answers
DialogDriver* dialogDriver();

// A line that isn't meant for a prompt: does it answer a window that stays open beside the drawing? It is
// applied at once. False when no such window is open; what doesn't fit its controls goes to fail().
bool answerOpenWindow(const QString& line);

// Is the line meant for a dialog (`[…] …`) and not for a prompt?
bool isDialogAnswer(const QString& line);
