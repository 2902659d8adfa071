#include "kivedit/purchased_parts/purchased_library.h"

#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"

namespace {

const QString kPurchasedFile = "ToBuyPrt.lib";
const QString kPurchasedHeader = "AsseHarware DataVersion=1";
constexpr int kPurchasedFields = 7;

bool readPurchasedLines(QStringList& lines, bool warn) {
    return kiv_ReadStringFile(kPurchasedFile, lines, false, warn) &&
           (lines.isEmpty() || sameText(lines.takeFirst().trimmed(), kPurchasedHeader));
}

} // namespace

tagToBuyData tagToBuyData::cut() const {
    return {type.left(kTextWidth),
            name.left(kTextWidth),
            code.left(kTextWidth),
            specification.left(kTextWidth),
            price,
            source,
            maker.left(kMakerWidth)};
}

bool tagToBuyData::isSamePart(const tagToBuyData& other) const {
    return sameText(code + '-' + specification, other.code + '-' + other.specification);
}

std::vector<tagToBuyData> readPurchasedParts() {
    QStringList lines;
    if (!readPurchasedLines(lines, true))
        return {};
    std::vector<tagToBuyData> parts;
    for (const QString& line : lines) {
        QStringList f;
        kiv_StringDivide(line, '^', f);
        if (f.size() == kPurchasedFields)
            parts.push_back(
                tagToBuyData{f[0], f[1], f[2], f[3], leadingNumber(f[4]), leadingInteger(f[5]), f[6]}.cut());
    }
    return parts;
}

void writePurchasedParts(const std::vector<tagToBuyData>& parts) {
    if (QStringList old; !readPurchasedLines(old, false) && !keepUnreadFile(kPurchasedFile))
        return;
    QStringList lines{kPurchasedHeader};
    for (const tagToBuyData& part : parts) {
        const QStringList fields{part.type,
                                 part.name,
                                 part.code,
                                 part.specification,
                                 kiv_FtoS(part.price, 2),
                                 part.source ? "1" : "0",
                                 part.maker};
        lines += fields.join('^') + '^';
    }
    kiv_WriteStringFile(kPurchasedFile, lines, true);
}
