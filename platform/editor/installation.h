#pragma once

#include <QHash>

// The lists to which the user and each release add records, below a header. No release takes one out. A line
// is known by what the function makes of it, once it is trimmed and in small letters.
using LineKey = QByteArray (*)(const QByteArray& line);
using RecordLists = QHash<QString, LineKey>;

// Brings an installation up to this program, or makes a new one, and sets it as the install root: the modules
// are reachable in arx/, and the files of `data` lie in kivdat/, but for the folders LIB/, HwBmp/, HwDwg/ and
// KivOnLine/, which stand beside it. The list of modules, which the build makes, goes to kivdat/ too.
//
// A missing file is put there. One that the user hasn't changed follows the program, one that he has changed
// stays. Only his lists of modules, help topics and records get what is new in the program; a line that he
// has taken out doesn't come back.
//
// What programs were writing when they were killed, at least a day ago, is cleared away.
//
// False when nothing can be written there.
bool prepareRoot(const QString& root, const QString& data, const QString& modules,
                 const RecordLists& records = {});
