#include "kivadd/shell/list_merge.h"

#include "platform/dialogs/messages.h"

#include <QHash>

#include <algorithm>
#include <numeric>

namespace {

class Entries {
public:
    Entries(const std::vector<ListEntry>& list, size_t firstPlace = 0) {
        for (size_t i = 0; i < list.size(); ++i) {
            const QString key = list[i].keyCase == Qt::CaseSensitive ? list[i].key : list[i].key.toLower();
            if (!groups.contains(key))
                keys << key;
            Group& group = groups[key];
            group.name = list[i].key;
            group.contents << list[i].content;
            group.places.push_back(firstPlace + i);
        }
    }

    const QStringList& order() const { return keys; }
    QStringList orderOfThoseIn(const Entries& other) const {
        QStringList common = keys;
        common.removeIf([&](const QString& key) { return !other.groups.contains(key); });
        return common;
    }

    QString name(const QString& key) const { return groups.value(key).name; }
    QByteArrayList contents(const QString& key) const { return groups.value(key).contents; }
    std::vector<size_t> places(const QString& key) const { return groups.value(key).places; }

private:
    struct Group {
        QString name;
        QByteArrayList contents;
        std::vector<size_t> places;
    };
    QStringList keys; // in the order in which they first appear
    QHash<QString, Group> groups;
};

// Each key that only the other list has stands behind the one that it follows there.
QStringList joinedOrder(QStringList keys, const QStringList& others) {
    qsizetype next = 0;
    for (const QString& key : others) {
        const qsizetype ahead = keys.indexOf(key, next), place = ahead < 0 ? keys.indexOf(key) : ahead;
        if (place < 0)
            keys.insert(next++, key);
        else
            next = place + 1;
    }
    return keys;
}

} // namespace

bool keepsMine(const QString& name, const QByteArrayList& atStart, const QByteArrayList& mine,
               const QByteArrayList& theirs) {
    if (mine == atStart || theirs == atStart || mine == theirs)
        return mine != atStart;
    return askYesNo(QString("「%1」同時在另一個視窗中修改了。\n如果保存您的修改,請選擇[是],\n"
                            "如果保留另一個視窗的修改,請選擇[否]")
                        .arg(name));
}

std::vector<size_t> mergedPlaces(const std::vector<ListEntry>& atStart, const std::vector<ListEntry>& mine,
                                 const std::vector<ListEntry>& theirs) {
    if (theirs == atStart) {
        std::vector<size_t> all(mine.size());
        std::iota(all.begin(), all.end(), 0);
        return all;
    }
    const Entries before(atStart), own(mine), others(theirs, mine.size());
    const bool isRearranged = own.orderOfThoseIn(before) != before.orderOfThoseIn(own);
    std::vector<size_t> merged;
    for (const QString& key :
         isRearranged ? joinedOrder(own.order(), others.order()) : joinedOrder(others.order(), own.order())) {
        const bool isMine = keepsMine(own.contents(key).isEmpty() ? others.name(key) : own.name(key),
                                      before.contents(key), own.contents(key), others.contents(key));
        std::ranges::copy((isMine ? own : others).places(key), std::back_inserter(merged));
    }
    return merged;
}
