#pragma once

#include <QString>

#include <optional>

class Dialog;

// Answers dialogs and questions in place of a person. The scripts install one; without it dialogs wait for a
// person. Each line answers one dialog, step by step from left to right. These two say the same:
//
//     [通用板] 樣式=方形 長=600 豎放 OK
//     [162] 1054=方形 1011=600 1080 OK
//
// A dialog is named by its title, its number or its class; a control by its number, its key or its label.
// The label of a button, check box or radio button is its own text; that of any other control is the text or
// group title right before it. Access key, colon and blanks are left out, and "..." or ">>" may be:
// "其它信息 (&O)..." is 其它信息. Controls that show come before those that are hidden or on another page. A
// label that still fits two controls is a wrong answer, which lists their numbers.
//
//     1011=600     types a text, chooses an entry by its text or place (#2 is the second), ticks (on, off)
//     1058="門 左"  a text with blanks; "" within it is one quotation mark
//     1011?        prints what it shows, also when it is greyed: [通用板] 1011=600. A list prints its rows,
//                  one a line, with | between the cells and > before the selected ones; a picture its
//                  description; a scroll bar its position and the last one, 250/800
//     1088         presses a button
//     1054:3       selects the third row; 1054:1,3-5 four rows
//     1054:3!      double-clicks it; 1054:3@@ clicks it with the right button
//     1054^2       clicks the head of the second column; 1054^規格 the one with that title
//     1008=鉸鏈    chooses the node of a tree with that text; its rows are its nodes from top to bottom
//     1009:2/規格=M6   types into the second row's cell under that title, and ends the edit
//     1001@40,60   clicks at that point of a picture; 1001@40,60! twice; 1001@@40,60 with the right button
//     1010@@20,40  the same in a list, also an empty one; a click below its rows selects none
//     1000=250     drags a scroll bar there; 1000=line+ line- page+ page- click its arrows and its trough
//     menu:玻璃     chooses from the menu that the step before has opened; menu:32806 goes by the number
//     menu?        prints that menu, greyed entries in brackets; menu:玻璃 may follow
//     OK Cancel Close, and Back Next Finish in a wizard; tabs=其它 turns to that page.
//                  Cancel is also the Esc key, Close the window's close button
//
// [message] yes answers a question box (ok, cancel, yes, no), [file] cabinet.dxf a file window. [message?] yes
// does so only if there is a question: a script that runs again may be asked whether to replace its files.
// In the same way [櫥柜設計?] 項目列表=林宅 1004 goes only as far as the dialog lets it: here, if there is a 林宅.
// Boxes with one button are printed and close by themselves. What the two message windows say is printed
// behind their titles, but not the steps of a drag. A dialog that stays open goes on with the next line; what
// its buttons open takes the following ones. When there is no line left, everything is cancelled, so that no
// run hangs.
class DialogDriver {
public:
    virtual ~DialogDriver() = default;

    virtual std::optional<QString> nextAnswer() = 0; // none: no answer is left, or the run has been stopped
    virtual void tell(const QString& text) = 0;      // messages that close by themselves, asked values
    virtual void ask(const QString& question) { tell(question); } // what the next line answers
    virtual void fail(const QString& reason) = 0;    // the last line fitted nothing: stop the run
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
