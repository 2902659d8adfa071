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

    template <class... Values> void operator()(Values&... values) { (as(codeOf(values), values), ...); }

    template <class Value> void as(short code, Value& value) {
        if constexpr (std::is_enum_v<Value>) {
            int number = int(value);
            as(code, number);
            value = Value(number);
        } else if (list) {
            list->emplace_back(code, value);
        } else if (reader) {
            read(code, value);
        } else {
            *archive& value;
        }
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

    XDataReader* const reader = nullptr; // null unless it reads a list
    Archive* const archive = nullptr;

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
};

// Appends the items of a record. Its exchange() only looks at the values then.
template <class Record> void storeItems(ResbufList& list, const Record& record) {
    ItemExchange items(list);
    const_cast<Record&>(record).exchange(items);
}
// Sets a record from its items. False when they are others, or too few.
template <class Record> bool takeItems(XDataReader& list, Record& record) {
    ItemExchange items(list);
    record.exchange(items);
    return list.ok();
}
