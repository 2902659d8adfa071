#pragma once

#include "platform/geometry/points.h"

#include <algorithm>
#include <memory>
#include <QString>
#include <variant>
#include <vector>

class AcGeMatrix3d;

// Extended data of an object: one list of items for each application. Group codes in use:
namespace XCode {
enum : short {
    Text = 1000,
    Application = 1001,
    Brace = 1002, // "{" or "}"
    Layer = 1003,
    Handle = 1005,     // any text is accepted
    Point = 1010,      // stays as it is
    WorldPoint = 1011, // moves, turns, mirrors and scales with its entity
    Real = 1040,       // stays as it is
    Distance = 1042,   // scales with its entity
    Short = 1070,
    Long = 1071,
};
}

// One item: a group code and a value of the kind that the code asks for.
struct resbuf {
    short code = 0;
    std::variant<QString, AcGePoint3d, double, int> value;

    resbuf(short code, const QString& text) : code(code), value(text) {}
    resbuf(short code, const char* text) : code(code), value(QString::fromUtf8(text)) {}
    resbuf(short code, const AcGePoint3d& point) : code(code), value(point) {}
    resbuf(short code, double real) : code(code) { setNumber(real); }
    resbuf(short code, int number) : code(code) { setNumber(number); }
    resbuf(short code, bool flag) : code(code), value(int(flag)) {}

    bool operator==(const resbuf& other) const { return code == other.code && value == other.value; }

    // The object looks the same whatever this item says, so a change of it alone needs no new drawing. Only
    // the list that is to be stored tells so, not the stored one.
    resbuf unseen() const {
        resbuf item = *this;
        item.isSeen = false;
        return item;
    }
    bool isSeen = true;

private:
    template <class Number> void setNumber(Number number) {
        if (isInteger(code))
            value = int(number);
        else
            value = double(number);
    }
    static bool isInteger(short code) { return code >= 1060 && code <= 1071; }
};

// A list begins with its application's name (code 1001).
using ResbufList = std::vector<resbuf>;

// A list as an object keeps it. A part's list is most of its weight and the history copies every object that
// is touched, so copies share the list until one of them changes it.
class SharedResbufList {
public:
    const ResbufList& operator*() const { return *list; }
    ResbufList& toChange();
    void replace(const ResbufList& items);
    bool operator==(const SharedResbufList& other) const;

private:
    std::shared_ptr<ResbufList> list = std::make_shared<ResbufList>();
};

// Points of code 1011 and lengths of code 1042 follow the transformation of their entity.
void transformXData(ResbufList& list, const AcGeMatrix3d& matrix);

// Reads a list item by item. An item of another code or a list that ends early makes the reader fail;
// from then on every call returns an empty value, so a caller reads all its items and asks ok() once.
class XDataReader {
public:
    XDataReader(); // at the end of an empty list
    explicit XDataReader(const ResbufList& list) : XDataReader(list, 0, list.size()) {}
    explicit XDataReader(ResbufList&&) = delete;
    XDataReader(const ResbufList& list, size_t begin, size_t end) // reads only that piece
        : list(&list), position(begin), end(end) {}

    QString text(short code = XCode::Text);
    AcGePoint3d point(short code = XCode::WorldPoint);
    double real(short code = XCode::Real);
    int integer(short code = XCode::Short);
    bool flag() { return integer() != 0; }
    // A count of records that follow: fails when it is negative or more than the rest of the list can hold.
    int count(short code = XCode::Short);
    void skip(int items = 1);

    short peek() const; // the code of the next item, 0 at the end

    bool ok() const { return good; }
    bool atEnd() const { return remaining() == 0; }
    void fail() { good = false; }

private:
    size_t remaining() const { return std::max(std::min(end, list->size()), position) - position; }
    template <typename T> T take(short code);

    const ResbufList* list;
    size_t position = 0, end = 0;
    bool good = true;
};
