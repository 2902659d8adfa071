#pragma once

#include "platform/drawing/xdata.h"
#include "platform/editor/archive.h"

#include <type_traits>

// Stores the values of a record in a list of extended data, or sets them from one. So one function of the
// record serves both ways:
//
//     void Groove::exchange(ItemExchange& items) {
//         items(name, depth, start); // a text, a length and a point that follow their entity
//         items.as(XCode::Real, price);
//     }
class ItemExchange {
public:
    explicit ItemExchange(ResbufList& list) : list(&list) {}
    explicit ItemExchange(XDataReader& reader) : reader(&reader) {}
    explicit ItemExchange(Archive& archive) : archive(&archive) {} // which knows no codes
    explicit ItemExchange(const AcGeVector3d& way) : way(way) {}   // moves the points instead

    template <class... Values> void operator()(Values&... values) { (as(codeOf(values), values), ...); }

    template <class Value> void as(short code, Value& value) {
        if constexpr (std::is_enum_v<Value>) {
            int number = int(value);
            as(code, number);
            value = Value(number);
        } else if (list) {
            list->emplace_back(code, value);
        } else if (reader) {
            if (!mayEnd || !reader->atEnd())
                read(code, value);
        } else if (archive) {
            (*archive)(value);
        } else if constexpr (std::is_same_v<Value, AcGePoint3d>) {
            value += way;
        }
    }

    // A change of these alone needs no new drawing.
    template <class... Values> void unseen(Values&... values) {
        (*this)(values...);
        for (int i = 1; list && i <= int(sizeof...(values)); ++i)
            list->end()[-i].isSeen = false;
    }

    void text(QString& value, int longest, short code = XCode::Text) { // a longer one is cut when it is read
        as(code, value);
        if (reader)
            value.truncate(longest);
    }

    // What the record doesn't keep, as its version: gives what was stored.
    template <class Value> Value passing(Value value) {
        (*this)(value);
        return value;
    }

    // As many records as are stored behind their number
    template <class Record> void resize(std::vector<Record>& records) {
        if (reader)
            records.assign(reader->count(), {});
        else
            passing(int(records.size()));
    }

    template <class Record> void records(std::vector<Record>& records) {
        resize(records);
        for (Record& record : records)
            record.exchange(*this);
    }

    XDataReader* const reader = nullptr; // null unless it reads a list
    Archive* const archive = nullptr;
    bool mayEnd = false; // an older list may lack the last items, which keep their values then

private:
    static short codeOf(const QString&) { return XCode::Text; }
    static short codeOf(double) { return XCode::Distance; }
    static short codeOf(const AcGePoint3d&) { return XCode::WorldPoint; }
    template <class Number> static short codeOf(Number) { return XCode::Short; }

    void read(short code, QString& value) { value = reader->text(code); }
    void read(short code, double& value) { value = reader->real(code); }
    void read(short code, AcGePoint3d& value) { value = reader->point(code); }
    void read(short code, int& value) { value = reader->integer(code); }
    void read(short code, bool& value) { value = reader->integer(code) != 0; }

    ResbufList* const list = nullptr;
    const AcGeVector3d way;
};

// The list with the items of a record behind it. Its exchange() only looks at the values then.
template <class Record> ResbufList storeItems(ResbufList list, const Record& record) {
    ItemExchange items(list);
    const_cast<Record&>(record).exchange(items);
    return list;
}

// False when the list ends early or holds something else.
template <class Record> bool readItems(XDataReader& list, Record& record) {
    ItemExchange items(list);
    record.exchange(items);
    return list.ok();
}
