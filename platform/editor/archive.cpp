#include "platform/editor/archive.h"

#include "platform/text_encoding.h"

#include <QtEndian>

#include <bit>
#include <cstring>

// A text begins with its length: one byte, or kLong and 16 bits, or kLong, kLonger and 32 bits. kWide in the
// place of the 16 bits says that UTF-16 units follow, and the length comes after it.
namespace {
constexpr quint8 kLong = 0xFF;
constexpr quint16 kWide = 0xFFFE, kLonger = 0xFFFF;
} // namespace

bool Archive::take(void* to, int bytes) {
    good = good && bytes <= data.size() - position;
    if (good) {
        std::memcpy(to, data.constData() + position, bytes);
        position += bytes;
    }
    return good;
}

void Archive::put(const void* from, int bytes) { data.append(static_cast<const char*>(from), bytes); }

template <class T> bool Archive::takeNumber(T& value) {
    T raw;
    if (!take(&raw, sizeof raw))
        return false;
    value = qFromLittleEndian(raw);
    return true;
}

template <class T> void Archive::putNumber(T value) {
    value = qToLittleEndian(value);
    put(&value, sizeof value);
}

template <class T> void Archive::exchangeNumber(T& value) {
    if (loading)
        takeNumber(value);
    else
        putNumber(value);
}

void Archive::exchange(int& value) { exchangeNumber(value); }

void Archive::exchange(double& value) {
    auto bits = std::bit_cast<quint64>(value);
    exchangeNumber(bits);
    value = std::bit_cast<double>(bits);
}

void Archive::exchange(AcGePoint3d& point) {
    AcGePoint3d whole = point;
    (*this)(whole.x, whole.y, whole.z);
    if (good)
        point = whole;
}

bool Archive::takeLength(qsizetype& length, bool& wide) {
    quint8 small;
    quint16 medium;
    quint32 large;
    if (!takeNumber(small))
        return false;
    if (small != kLong) {
        length = small;
        return true;
    }
    if (!takeNumber(medium))
        return false;
    if (medium == kWide && !wide) {
        wide = true;
        return takeLength(length, wide);
    }
    if (medium != kLonger) {
        length = medium;
        return true;
    }
    if (!takeNumber(large))
        return false;
    length = large;
    return true;
}

void Archive::exchange(QString& text) {
    if (!loading) {
        putNumber(kLong);
        putNumber(kWide);
        if (text.size() < kLong) {
            putNumber(quint8(text.size()));
        } else {
            putNumber(kLong);
            if (text.size() < kWide) {
                putNumber(quint16(text.size()));
            } else {
                putNumber(kLonger);
                putNumber(quint32(text.size()));
            }
        }
        for (QChar unit : text)
            putNumber(quint16(unit.unicode()));
        return;
    }
    qsizetype length = 0;
    bool wide = false;
    if (!takeLength(length, wide))
        return;
    const qsizetype bytes = wide ? length * 2 : length;
    if (bytes > data.size() - position) {
        good = false;
        return;
    }
    const char* from = data.constData() + position;
    position += bytes;
    if (!wide) {
        text = decodeText(QByteArray(from, bytes));
        return;
    }
    text.resize(length);
    for (qsizetype i = 0; i < length; ++i)
        text[i] = QChar(qFromLittleEndian<quint16>(from + 2 * i));
}

int Archive::checkedCount(int count, int leastBytesEach) {
    if (!loading)
        return count;
    if (!good || count < 0 || count > (data.size() - position) / std::max(leastBytesEach, 1)) {
        good = false;
        return 0;
    }
    return count;
}

int Archive::count(int current, int leastBytesEach) {
    exchange(current);
    return checkedCount(current, leastBytesEach);
}

int Archive::shortCount(int current, int leastBytesEach) {
    auto small = quint16(std::min<int>(current, kLonger));
    exchangeNumber(small);
    return small == kLonger ? count(current, leastBytesEach) : checkedCount(small, leastBytesEach);
}

void Archive::padding(int bytes) {
    QByteArray filling(bytes, '\0');
    if (loading)
        take(filling.data(), bytes);
    else
        put(filling.constData(), bytes);
}

void Archive::textField(QString& text, int units) {
    QString field = text.left(units - 1).leftJustified(units, QChar::Null);
    for (QChar& unit : field)
        exchangeNumber(unit.unicode());
    if (loading && good)
        text = field.left(field.indexOf(QChar::Null));
}
