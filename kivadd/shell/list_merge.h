#pragma once

#include "kivadd/export.h"

#include <QByteArray>
#include <QString>

#include <vector>

// A dialog reads a list, changes it and writes it back whole, and meanwhile another window may have written
// the same list. So the writer looks again: what the user has changed is taken from his list, everything else
// from the file. The user is asked when both have changed the same record.

struct ListEntry {
    QString key;        // names the record; records of one key change together
    QByteArray content; // tells whether it was changed
    Qt::CaseSensitivity keyCase = Qt::CaseInsensitive;

    bool operator==(const ListEntry&) const = default;
};

// Whether the user's own state of something stays, or what another window has made of it.
KIVADD_API bool keepsMine(const QString& name, const QByteArrayList& atStart, const QByteArrayList& mine,
                          const QByteArrayList& theirs);

// Places in `mine` and, counted on behind its end, in `theirs`.
KIVADD_API std::vector<size_t> mergedPlaces(const std::vector<ListEntry>& atStart,
                                            const std::vector<ListEntry>& mine,
                                            const std::vector<ListEntry>& theirs);

template <class List>
List mergedList(const List& atStart, const List& mine, const List& theirs, const auto& entryOf) {
    const auto entriesOf = [&](const List& list) {
        std::vector<ListEntry> entries;
        for (const auto& record : list)
            entries.push_back(entryOf(record));
        return entries;
    };
    List merged;
    for (const size_t place : mergedPlaces(entriesOf(atStart), entriesOf(mine), entriesOf(theirs)))
        merged.push_back(place < size_t(mine.size()) ? mine[place] : theirs[place - mine.size()]);
    return merged;
}
