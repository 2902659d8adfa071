#include "kivadd/shell/record_file.h"

#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <algorithm>

// Bytes that are no text become signs that no editor types.
bool isTextLine(const QString& line) {
    return std::ranges::none_of(line, [](QChar sign) {
        return sign == QChar::ReplacementCharacter || (sign < u' ' && sign != u'\t' && sign != u'\r');
    });
}

void cannotReadFile(const QString& name) { acedAlert("無法讀取文件 " + name); }
void cannotReadWhole(const QString& name) { acedAlert("文件 " + name + " 未能完整讀出"); }

namespace {

enum class State { Missing, Unreadable, InPart, Whole };

// What stays of a list from which the user has deleted all. A file without a single line is a damaged one.
const QStringList kEmptied = {""};

State readRecords(const RecordFile& file, QStringList& records) {
    QString path;
    if (!findInstalledFile(file.name, path))
        return State::Missing;
    if (!kiv_ReadStringFile(path, records))
        return State::Unreadable;
    const bool hasContent = !records.isEmpty() || file.mayBeEmpty;
    const bool hasHeader =
        file.header.isEmpty() || records.isEmpty() || sameText(records.takeFirst().trimmed(), file.header);
    if (file.isRecord || records == kEmptied)
        records.removeIf([](const QString& line) { return line.trimmed().isEmpty(); });
    const auto strange = records.removeIf(
        [&](const QString& line) { return !isTextLine(line) || (file.isRecord && !file.isRecord(line)); });
    return hasContent && hasHeader && strange == 0 ? State::Whole : State::InPart;
}

} // namespace

bool RecordFile::exists() const {
    QString path;
    return findInstalledFile(name, path);
}

QStringList RecordFile::read() const {
    QStringList records;
    switch (readRecords(*this, records)) {
    case State::Missing:
        kiv_CannotFindFile(name);
        break;
    case State::Unreadable:
        cannotReadFile(name);
        break;
    case State::InPart:
        cannotReadWhole(name);
        break;
    case State::Whole:
        break;
    }
    return records;
}

bool RecordFile::write(const QStringList& records, const QStringList& atStart) const {
    const WritingTurn turn;
    QStringList theirs;
    if (readRecords(*this, theirs) != State::Whole) // what lacks there wasn't deleted
        theirs = atStart;
    else if (tidied)
        theirs = tidied(theirs);
    return write(mergedList(atStart, records, theirs, [this](const QString& line) {
        return ListEntry{keyOf ? keyOf(line) : line, line.toUtf8()};
    }));
}

bool RecordFile::write(const QStringList& records) const {
    if (records.isEmpty() && header.isEmpty() && !mayBeEmpty)
        return write(kEmptied);
    QStringList old;
    const State state = readRecords(*this, old);
    if (state == State::Unreadable)
        cannotReadFile(name);
    if (state == State::Unreadable || (state == State::InPart && !keepUnreadFile(name)))
        return false;
    return kiv_WriteStringFile(name, header.isEmpty() ? records : QStringList(header) + records, true,
                               lineEnd);
}
