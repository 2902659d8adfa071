#pragma once

#include "platform/editor/prompts.h"

// Where answers come from: the window, or a script. The prompts ask the source that is set; without one
// every prompt is cancelled. A source returns raw answers; the prompts check and convert them.
struct InputAnswer {
    enum Kind { Text, Enter, Escape, Point, Entities, Key, Missed, RightButton } kind = Escape;
    QString text;                // as typed
    AcGePoint3d point;           // in the current coordinate system
    AcDbObjectIdArray entities;  // for a pick: one
    bool hasPoint = false;
    bool moveOnly = false;  // the pointer moved there, without a pick
    int key = 0;
};

struct InputRequest {
    enum Kind { Command, Text, Point, Entity, Selection, Track } kind = Text;
    QString prompt;
    const AcGePoint3d* base = nullptr;  // a line follows the pointer from here
    bool corner = false;                // or a rectangle
};

class InputSource {
public:
    virtual ~InputSource() = default;
    virtual InputAnswer ask(const InputRequest& request) = 0;
    virtual void print(const QString& text) = 0;
    virtual void showProgress(const QString& label, int percent) { Q_UNUSED(label) Q_UNUSED(percent) }
    virtual void redraw() {}
    virtual bool isScript() const = 0;
};

void setInputSource(InputSource* source);
InputSource* inputSource();

// Runs one line as it is typed at the command line. False when there is no such command.
bool runCommandLine(const QString& line);
bool runCommand(const QString& name);
QStringList commandNames();  // for completion

// Answers everything from a script (see the README for its lines) until its end, QUIT or a wrong answer.
// Returns the exit status; the message names the line.
int runScript(const QString& text, class QTextStream& out);
