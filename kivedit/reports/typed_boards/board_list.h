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
    void startAnew();               // with no board and no file: that of the last order keeps what it has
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
    QStringList unread;        // canonical paths
};
