/*
 * Reads and replaces the accessories of one product in a text file shared by all products. A line
 * holds nineteen fields, the first being the number of the owning product. Reading and writing use
 * the same field list, so they can't drift apart. Lines that don't fit the format are passed over
 * on reading and survive a replacement.
 */
#include "kivoffice/products/accessories.h"

#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_fields.h"

#include <optional>
#include <tuple>

namespace {

const RecordFile kAccessoryFile{.name = "Quo_Asse.dat", .mayBeEmpty = true}; // foreign lines stay in it

// The fields of a line, in their order.
template <class Accessory, class Owner> auto fieldsOf(Accessory& accessory, Owner& owner) {
    auto& p = accessory.product;
    // This order is the file's format: moving or adding a field makes existing lines unreadable or
    // puts values in the wrong place. The tuple holds references, so filling it fills the
    // accessory.
    return std::tie(owner, accessory.quantity, accessory.width, accessory.depth, accessory.height, p.number,
                    p.cpbm, p.name, p.type, p.standard, p.color, p.unit, p.unitprice, p.material, p.explain,
                    p.dwgname, p.productClass, p.colorpic, p.framepic);
}

QString FormatQuoAsseLine(const tagQuoAsseData& accessory, int owner) {
    return fieldTexts(fieldsOf(accessory, owner)).join('^') + '^';
}

bool ParseQuoAsseLine(const QString& line, tagQuoAsseData& accessory, int& owner) {
    QStringList parts;
    kiv_StringDivide(line, '^', parts);
    const auto fields = fieldsOf(accessory, owner);
    // Any other number of fields marks a foreign line.
    if (parts.size() != std::tuple_size_v<decltype(fields)>)
        return false;
    takeFields(parts, fields);
    for (QString* size : {&accessory.width, &accessory.depth, &accessory.height})
        size->truncate(tagQuoAsseData::kLongestSize);
    cutToFieldWidths(accessory.product);
    return true;
}

std::optional<tagQuoAsseData> accessoryOf(int number, const QString& line) {
    tagQuoAsseData accessory;
    int owner = 0;
    // Gives nothing both for a foreign line and for another product's, so the callers treat the
    // two alike.
    return ParseQuoAsseLine(line, accessory, owner) && owner == number ? std::optional(accessory)
                                                                       : std::nullopt;
}

} // namespace

void kiv_GetQuoAsseDataFromFileById(int number, std::vector<tagQuoAsseData>& accessories) {
    accessories.clear();
    for (const QString& line : kAccessoryFile.read()) {
        if (const auto accessory = accessoryOf(number, line))
            accessories.push_back(*accessory);
    }
}

bool replaceAccessories(int number, const std::vector<tagQuoAsseData>& accessories,
                        const std::vector<tagQuoAsseData>& atStart) {
    // Taken before the file is read and held until it is written, since a change made by another
    // window in between would be overwritten.
    const WritingTurn turn;
    // Before the first accessory is saved there may be no file yet; that counts as no lines.
    QStringList lines = kAccessoryFile.exists() ? kAccessoryFile.read() : QStringList();
    std::vector<tagQuoAsseData> theirs;
    // Splits the file: this product's lines go to `theirs` as they stand now, and the others stay
    // in `lines` in their order.
    lines.removeIf([&](const QString& line) {
        const auto accessory = accessoryOf(number, line);
        if (accessory)
            theirs.push_back(*accessory);
        return accessory.has_value();
    });
    const auto entryOf = [number](const tagQuoAsseData& accessory) {
        const QuotationData& product = accessory.product;
        // The first text names the accessory, the second is its whole line. A new quantity leaves
        // the name alone but shows in the line.
        return ListEntry{QStringList{product.name, product.type, product.standard}.join(' '),
                         FormatQuoAsseLine(accessory, number).toUtf8()};
    };
    // Merges three states: the list when editing began, the user's list, and what the file holds
    // now.
    for (const tagQuoAsseData& accessory : mergedList(atStart, accessories, theirs, entryOf))
        lines << FormatQuoAsseLine(accessory, number);
    return kAccessoryFile.write(lines);
}
