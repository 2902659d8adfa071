#include "platform/drawing/xdata.h"

#include "platform/geometry/matrix.h"

ResbufList& SharedResbufList::toChange() {
    if (list.use_count() > 1)
        list = std::make_shared<ResbufList>(*list);
    return *list;
}

void SharedResbufList::replace(const ResbufList& items) {
    if (list.use_count() > 1)
        list = std::make_shared<ResbufList>(items);
    else
        *list = items;
}

bool SharedResbufList::operator==(const SharedResbufList& other) const { return *list == *other.list; }

void transformXData(ResbufList& list, const AcGeMatrix3d& matrix) {
    for (resbuf& item : list) {
        if (auto* point = std::get_if<AcGePoint3d>(&item.value); point && item.code == XCode::WorldPoint)
            *point = matrix * *point;
        if (auto* length = std::get_if<double>(&item.value); length && item.code == XCode::Distance)
            *length *= matrix.scale();
    }
}

XDataReader::XDataReader() {
    static const ResbufList none;
    list = &none;
}

template <typename T> T XDataReader::take(short code) {
    const T* value = good && !atEnd() && peek() == code ? std::get_if<T>(&(*list)[position].value) : nullptr;
    if (!value) {
        good = false;
        return {};
    }
    ++position;
    return *value;
}

QString XDataReader::text(short code) { return take<QString>(code); }
AcGePoint3d XDataReader::point(short code) { return take<AcGePoint3d>(code); }
double XDataReader::real(short code) { return take<double>(code); }
int XDataReader::integer(short code) { return take<int>(code); }

int XDataReader::count(short code) {
    int number = integer(code);
    if (number < 0 || size_t(number) > remaining())
        good = false;
    return good ? number : 0;
}

void XDataReader::skip(int items) {
    if (!good || items < 0 || size_t(items) > remaining())
        good = false;
    else
        position += items;
}

short XDataReader::peek() const { return good && !atEnd() ? (*list)[position].code : 0; }
