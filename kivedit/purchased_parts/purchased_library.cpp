/*
 * Turns purchased parts into lines of text and back, and leaves the file itself to a RecordFile. A
 * line holds seven fields, each closed by '^'. The same conversions serve reading, writing and the
 * record file's own callbacks, so a change of the fields must be made in fieldsOf, partsIn,
 * linesOf and the key together.
 */
#include "kivedit/purchased_parts/purchased_library.h"

#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"

namespace {

// An empty list stands for a line that is no record, which is what isRecord tests.
QStringList fieldsOf(const QString& line) {
    constexpr int kFields = 7;
    QStringList fields;
    kiv_StringDivide(line, '^', fields);
    return fields.size() == kFields ? fields : QStringList();
}

// Takes the seven fields without a test, so the lines must be ones that isRecord accepts. Texts
// that are too long in the file are cut here.
std::vector<tagToBuyData> partsIn(const QStringList& lines) {
    std::vector<tagToBuyData> parts;
    for (const QString& line : lines) {
        const QStringList f = fieldsOf(line);
        parts.push_back(
            tagToBuyData{f[0], f[1], f[2], f[3], leadingNumber(f[4]), leadingInteger(f[5]), f[6]}.cut());
    }
    return parts;
}

QStringList linesOf(const std::vector<tagToBuyData>& parts) {
    QStringList lines;
    for (const tagToBuyData& part : parts) {
        const QStringList fields{part.type,
                                 part.name,
                                 part.code,
                                 part.specification,
                                 kiv_FtoS(part.price, 2),
                                 part.source ? "1" : "0",
                                 part.maker};
        // The last field is closed as well: a to g become "a^b^c^d^e^f^g^".
        lines += fields.join('^') + '^';
    }
    return lines;
}

const RecordFile kPurchasedFile{.name = "ToBuyPrt.lib",
                                .header = "AsseHarware DataVersion=1",
                                .isRecord = [](const QString& line) { return !fieldsOf(line).isEmpty(); },
                                .keyOf =
                                    [](const QString& line) {
                                        // Type, code and specification, by which the dialog finds
                                        // a part too. A new name, price, source or maker leaves
                                        // the key as it was.
                                        const QStringList f = fieldsOf(line);
                                        return QStringList{f[0], f[2], f[3]}.join(' ');
                                    },
                                .tidied = [](const QStringList& lines) { return linesOf(partsIn(lines)); }};

} // namespace

// Shorter texts stay as they are, and a name of 120 characters keeps its first 99. Price and
// source pass unchanged.
tagToBuyData tagToBuyData::cut() const {
    return {type.left(kTextWidth),
            name.left(kTextWidth),
            code.left(kTextWidth),
            specification.left(kTextWidth),
            price,
            source,
            maker.left(kMakerWidth)};
}

// The type isn't compared, so the caller has to restrict the parts to one type.
bool tagToBuyData::isSamePart(const tagToBuyData& other) const {
    return sameText(code + '-' + specification, other.code + '-' + other.specification);
}

std::vector<tagToBuyData> readPurchasedParts() {
    QStringList lines;
    // The header is tested here on the raw lines. A file that can't be read or has no line passes
    // this test and is left to read() below.
    if (kiv_ReadStringFile(kPurchasedFile.name, lines) && !lines.isEmpty() &&
        !sameText(lines.first().trimmed(), kPurchasedFile.header)) {
        cannotReadWhole(kPurchasedFile.name); // in another version the fields may mean something else
        return {};
    }
    return partsIn(kPurchasedFile.read());
}

// Both states are turned into lines in the same way, so prices that agree in the decimals written
// count as unchanged.
bool writePurchasedParts(const std::vector<tagToBuyData>& parts, const std::vector<tagToBuyData>& atStart) {
    return kPurchasedFile.write(linesOf(parts), linesOf(atStart));
}
