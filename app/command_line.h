#pragma once

#include <QWidget>

#include <functional>

class QLabel;
class QLineEdit;
class QPlainTextEdit;

// The print-out, and below it the prompt with the line that is being typed. Up and Down bring back earlier
// lines; the names of commands are completed while none runs.
class CommandLine : public QWidget {
public:
    explicit CommandLine(QWidget* parent);

    enum Key { Enter, Space, Escape };
    std::function<void(const QString& line, Key endedBy)> onLine;

    void print(const QString& text);
    // With words (blanks may be part of the answer) a blank ends the line only when nothing was typed.
    void ask(const QString& prompt, bool forCommand, bool words);
    void type(QKeyEvent* event); // a key that was pressed elsewhere in the window

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void end(Key key);
    void recall(int step);

    QPlainTextEdit* output;
    QLabel* prompt;
    QLineEdit* input;
    QStringList history;
    int place = 0; // in the history; its end is the line being typed
    QString unfinished;
    bool forCommand = true, words = false;
};
