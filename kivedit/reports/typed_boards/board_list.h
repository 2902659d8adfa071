#pragma once

#include "kivedit/reports/typed_boards/board_file.h"

#include <QStringList>

enum class Saving { Done, Cancelled, Failed }; // a failure has been reported

// The typed boards with the file that they belong to. A file that couldn't be read whole is never saved over.
class BoardList {
public:
    TypedBoards boards;

    const QString& fileName() const { return name; }

    void open(const QString& file); // it becomes the list's file, also when it can't be read
    bool askAndOpen();              // false when the user cancels
    Saving save();                  // asks for a name where it has none that it may write to
    Saving saveAs();

private:
    bool mayReplace(const QString& file) const; // says why not
    Saving saveTo(const QString& file);

    QString name;
    QStringList unread; // canonical paths
};
