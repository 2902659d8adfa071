#pragma once

#include "platform/geometry/points.h"

#include <QByteArray>
#include <QString>

#include <functional>

// Reads and writes the binary files of older releases: little-endian, 32-bit integers, 64-bit reals, texts
// with their length in UTF-16 units. One function serves both ways:
//     archive(length, width, name);
// After a short or wrong read ok() is false and every further value stays as it is.
class Archive {
public:
    Archive() = default;                                                          // writes
    explicit Archive(const QByteArray& content) : data(content), loading(true) {} // reads

    bool isLoading() const { return loading; }
    bool ok() const { return good; }
    bool atEnd() const { return position >= data.size(); }
    void fail() { good = false; }
    const QByteArray& content() const { return data; }

    template <class... Values> void operator()(Values&... values) { (exchange(values), ...); }

    // The number of records that follow: fails below 0 and above what the rest of the file can hold.
    int count(int current, int leastBytesEach = 4);
    // The same in 16 bits; from FFFF on, FFFF and 32 bits.
    int shortCount(int current, int leastBytesEach);

    // For records that were stored as they lay in memory.
    void padding(int bytes);                  // zeros; skipped, whatever it holds
    void textField(QString& text, int units); // so many UTF-16 units, the text ending at the first zero

private:
    void exchange(int& value);
    void exchange(double& value);
    void exchange(QString& text);
    void exchange(AcGePoint3d& point); // 24 bytes
    template <class T>
    requires(std::is_enum_v<T> || std::is_same_v<T, bool>) void exchange(T& value) { // as an integer
        int number = int(value);
        exchange(number);
        value = T(number);
    }
    bool take(void* to, int bytes);
    void put(const void* from, int bytes);
    template <class T> bool takeNumber(T& value);
    template <class T> void putNumber(T value);
    template <class T> void exchangeNumber(T& value);
    int checkedCount(int count, int leastBytesEach);
    bool takeLength(qsizetype& length, bool& wide);

    QByteArray data;
    qsizetype position = 0;
    bool loading = false;
    bool good = true;
};

// A record as it is written.
template <class Record> QByteArray archived(Record record) {
    Archive archive;
    record.Serialize(archive);
    return archive.content();
}

// Writes or reads so many records, each through `exchange(record, archive)`. The list grows as records are
// read, so a false count never asks for much memory.
template <class List> void exchangeRecords(Archive& archive, List& list, int count, auto exchange) {
    if (archive.isLoading())
        list.clear();
    for (int i = 0; i < count && archive.ok(); ++i) {
        if (archive.isLoading())
            list.emplace_back();
        std::invoke(exchange, list[i], archive);
    }
}

// The same, with the count ahead of them.
template <class List> void exchangeList(Archive& archive, List& list, auto exchange) {
    exchangeRecords(archive, list, archive.count(int(list.size()), 1), exchange);
}
