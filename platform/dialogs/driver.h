#pragma once

#include <QString>

#include <optional>

class Dialog;

// Answers dialogs and questions in place of a person. The scripts install one; without it dialogs wait for a
// person. Each line answers one dialog, step by step from left to right:
//
//     [通用板] 樣式=方形 長=600 豎放 OK
//
// docs/scripts.md lists all that a line can say. Boxes with one button are printed and close by themselves.
// What the two message windows say is printed behind their titles, but not the steps of a drag. A dialog that
// stays open goes on with the next line; what its buttons open takes the following ones. When there is no
// line left, everything is cancelled, so that no run hangs.
class DialogDriver {
public:
    virtual ~DialogDriver() = default;

    virtual std::optional<QString> nextAnswer() = 0; // none: no answer is left, or the run has been stopped
    // Is the next line for such a box? What older scripts don't know is asked only then.
    virtual bool awaits(const QString&) { return false; }
    virtual void tell(const QString& text) = 0; // messages that close by themselves, asked values
    virtual void ask(const QString& question) { tell(question); } // what the next line answers
    virtual void fail(const QString& reason) = 0; // the last line fitted nothing: stop the run
    virtual void comesBack(bool) {} // a dialog that was shown before, perhaps with unsaved input
};

void setDialogDriver(DialogDriver* driver); // null: a person answers
DialogDriver* dialogDriver();

// Lets a script print what a window shows, behind its title. Does nothing while a person looks at it.
void printShown(const Dialog& dialog, const QString& text);

// A line that isn't meant for a prompt: does it answer a window that stays open beside the drawing? It is
// applied at once. False when no such window is open; what doesn't fit its controls goes to fail().
bool answerOpenWindow(const QString& line);

// Is the line meant for a dialog (`[…] …`) and not for a prompt?
bool isDialogAnswer(const QString& line);
bool isBoxAnswer(const QString& line, const QString& box);
