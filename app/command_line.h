#pragma once

#include <QWidget>

#include <functional>

class QLabel;
class QLineEdit;
class QPlainTextEdit;

// The print-out, and below it the prompt with the line that is being typed. Up and Down bring back earlier
// commands, or earlier answers while one runs; the names of commands are completed while none runs.
class CommandLine : public QWidget {
public:
    explicit CommandLine(QWidget* parent);

    enum Key { Enter, Space, Escape };
    std::function<void(const QString& line, Key endedBy)> onLine;
    std::function<void(QPoint onScreen)> onRightClick = [](QPoint) {}; // beside the open list of names

    void print(const QString& text);
    void echo(const QString& answer);   // the question moves to the print-out, with its answer
    void reject(const QString& reason); // of the answer just echoed
    void remember(const QString& command);
    // With words (blanks may be part of the answer) a blank ends the line only when nothing was typed.
    void ask(const QString& prompt, bool forCommand, bool words);
    void askInLastLine();        // the question is what was printed last
    void type(QKeyEvent* event); // a key that was pressed elsewhere in the window
    void end(Key key);           // as if it had been pressed here
    void dropTyped();            // and not ended
    bool isEmpty() const;        // nothing has been typed

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void recall(int step);
    void putQuestionBack();
    QStringList& history() { return forCommand ? commands : answers; }

    QPlainTextEdit* output;
    QLabel* prompt;
    QLineEdit* input;
    QStringList commands, answers;
    int place = 0; // in the history; its end is the line being typed
    QString unfinished;
    bool isQuestionPrinted = false; // it was taken from the print-out
    QString printedQuestion;        // such a one, which has its answer
    bool forCommand = true, words = false;
};
