/*
 * Reads the class name from an entity's extended data and turns a scrambled one back into clear
 * text. kiv_GetPartClassName takes the fifth item of the list and passes it to
 * UnscrambleClassName, which cuts the key off the end and has `mix` derive the two numbers for the
 * letters.
 */
#include "kivadd/shell/blocks/part_class_name.h"

#include "platform/drawing/database.h"

#include <array>
#include <bit>
#include <vector>

using Key = std::array<quint16, 3>;

static const QString mark = "00";

// The two numbers that are laid over every letter.
static std::array<quint16, 2> mix(const Key& key) {
    constexpr quint16 constants[8] = {0x9E37, 0x79B9, 0x7F4A, 0x7C15, 0xF39C, 0xC060, 0x5CED, 0xC834};
    quint16 a = key[0], b = key[1];
    for (quint16 constant : constants) {
        // The operands are promoted to int, so the casts bring them back to 16 bits before the
        // rotation and let sums wrap. `b` uses the new `a`; the order of the two lines matters.
        a = quint16(std::rotl(quint16(a ^ constant), 3) + key[2]);
        b = quint16(std::rotl(quint16(b + constant), 5) ^ a);
    }
    return {a, b};
}

QString UnscrambleClassName(const QString& text) {
    if (text.size() <= mark.size() || !text.startsWith(mark))
        return text;
    std::vector<quint16> numbers;
    // Fewer than four digits at the end are ignored, and a group that isn't hexadecimal counts as
    // 0.
    for (qsizetype at = mark.size(); at + 4 <= text.size(); at += 4)
        numbers.push_back(text.mid(at, 4).toUShort(nullptr, 16));
    if (numbers.size() < std::tuple_size_v<Key>)
        return {};
    const auto key = numbers.end() - std::tuple_size_v<Key>;
    const auto [a, b] = mix({key[0], key[1], key[2]});
    QString name;
    // The last three groups are the key, so five groups give two letters and three give an empty
    // name.
    for (auto number = numbers.begin(); number != key; ++number)
        name += QChar(quint16((*number - b) ^ a));
    return name;
}

bool kiv_GetPartClassName(AcDbObjectId entity, QString& className) {
    constexpr int itemsBefore = 4;
    AcDbObjectPointer<AcDbObject> object(entity);
    if (!object || !object->hasXData("KIV_FURPART"))
        return false;
    XDataReader list(object->xData("KIV_FURPART"));
    list.skip(itemsBefore);
    const QString stored = list.text();
    if (!list.ok())
        return false;
    className = UnscrambleClassName(stored);
    return true;
}
