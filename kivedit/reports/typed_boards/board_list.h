#pragma once

#include "kivedit/reports/typed_boards/board_file.h"

#include <QStringList>

enum class Saving { Done, Cancelled, Failed }; // a failure has been reported

// The typed boards with the file that they belong to. A file that couldn't be read whole is never saved over.
class BoardList {
public:
    TypedBoards boards;

    const QString& fileName() const { return name; }
    bool isChanged() const; // since they were last read or written

    void open(const QString& file); // it becomes the list's file, also when it can't be read
    bool askAndOpen();              // false when the user cancels
    // What is left without any of the file's boards is the next order: the file keeps what it has, and the
    // list has none from then on.
    void remove(const std::vector<int>& rows); // the last one first
    // Asks for a name where it has none that it may write to. What another window has saved in the file since
    // it was read joins the list.
    Saving save();
    Saving saveAs();

private:
    bool mayReplace(const QString& file) const; // says why not
    Saving saveTo(const QString& file);
    bool takeOthersChanges();

    QString name;
    TypedBoards boardsAtStart; // as the file held them when it was last read or written here
    int ofFile = 0;            // how many of them are left, changed or not; new boards stand behind them
    QStringList unread;        // canonical paths
};
