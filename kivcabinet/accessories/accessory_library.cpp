#include "kivcabinet/accessories/accessory_library.h"

#include "kivadd/shell/texts.h"
#include "platform/editor/paths.h"

RecordFile accessoryFile() {
    return {.name = installRoot() + "/kivdat/TV_Product.dat",
            .isRecord = [](const QString& line) { return !parseAccessories({line}).empty(); },
            .keyOf =
                [](const QString& line) {
                    const auto texts = parseAccessories({line}).front().texts;
                    return texts[tagTav_ProductInfo::Code] + ' ' + texts[tagTav_ProductInfo::Model];
                },
            .tidied = [](const QStringList& lines) { return accessoryLines(parseAccessories(lines)); }};
}

AccessoryProducts parseAccessories(const QStringList& lines) {
    AccessoryProducts products;
    for (const QString& line : lines) {
        QStringList fields;
        kiv_StringDivide(line.trimmed(), ',', fields);
        if (fields.size() == tagTav_ProductInfo::FieldCount)
            std::ranges::copy(fields, products.emplace_back().texts.begin());
    }
    return products;
}

QStringList accessoryLines(const AccessoryProducts& products) {
    QStringList lines;
    for (const tagTav_ProductInfo& product : products)
        lines << QStringList(product.texts.begin(), product.texts.end()).join(',') + ',';
    return lines;
}

QString asAccessoryField(const QString& text) { return text.trimmed().replace('\n', ' ').replace(',', "，"); }

bool isSameAccessory(const tagTav_ProductInfo& a, const tagTav_ProductInfo& b) {
    using enum tagTav_ProductInfo::Field;
    return a.texts[Code] == b.texts[Code] && a.texts[Model] == b.texts[Model];
}
