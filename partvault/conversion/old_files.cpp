/*
 * Turns the library files of the old catalogue into rows for the database tables. Binary files are
 * cut into records of a fixed size, and each column is read at the offset that its kind gives;
 * text files are split into lines and then at '^'. Both ways meet in commonRow, which lays down
 * the shared columns first, so that the columns of a kind, or a quantity, can be appended behind
 * them.
 */
#include "partvault/conversion/old_files.h"

#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "partvault/catalogue/catalogue.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"
#include "platform/sql/record_set.h"

#include <QtEndian>

#include <cmath>

namespace {

// What all records share. Widths are in characters of two bytes.
constexpr int kLabelWidth = 100, kMakerWidth = 200;
// The maker follows a source number of 4 bytes and takes 2 * 200 = 400 bytes, so the flag lies 404
// bytes behind the source.
constexpr int kSourceToMaker = 4, kSourceToFlag = kSourceToMaker + 2 * kMakerWidth;

// The image that a record had in memory.
struct OldRecord {
    // Points into the bytes of the file and owns nothing: they have to outlive the record, and
    // each offset has to lie within it.
    const char* bytes;

    int integer(int offset) const { return qFromLittleEndian<qint32>(bytes + offset); }

    double real(int offset) const {
        const double number = qFromLittleEndian<double>(bytes + offset);
        // A NaN or an infinity becomes 0, so that it can't reach the database.
        return std::isfinite(number) ? number : 0;
    }

    QString text(int offset, int width) const {
        int length = 0;
        // A text that fills its whole width has no zero behind it, so the width ends the search
        // too.
        while (length < width && qFromLittleEndian<quint16>(bytes + offset + 2 * length) != 0)
            ++length;
        QString text(length, Qt::Uninitialized);
        qFromLittleEndian<quint16>(bytes + offset, length, text.data());
        return text;
    }

    QVariant value(const HwColumn& column) const {
        const int offset = column.oldOffset;
        // The old file has no place for such a column, so the value comes from the column's own
        // description.
        if (offset == HwColumn::kNotInOldFile)
            return column.oldValue;
        if (column.holds<QString>())
            return text(offset, column.oldWidth);
        if (column.holds<double>())
            return real(offset);
        // A yes/no value took four bytes like a whole number; whatever isn't 0 becomes 1.
        return column.holds<bool>() ? int(integer(offset) != 0) : integer(offset);
    }
};

SqlRow commonRow(const tagHwLabel& label, double price, int source, const QString& maker) {
    // In the order of commonColumns(), which must not name more columns than there are values
    // here.
    const QVariant values[] = {label.m_partname, label.m_partno, label.m_styleno, price,
                               source,           maker,          QString("")};
    SqlRow row;
    row.reserve(std::size(values));
    for (const HwColumn& column : commonColumns()) {
        // The row's size before the append is the index of the next value: 0 for the first column,
        // 1 for the second.
        const QVariant& value = values[row.size()];
        row.emplace_back(column.name,
                         column.holds<QString>() ? cutText(value.toString(), column.longest) : value);
    }
    return row;
}

std::optional<SqlRow> itemOf(OldRecord record, const HwKind& kind) {
    const OldLibraryFile& file = kind.oldFile;
    // The three texts of the label lie one behind the other, at bytes 0, 200 and 400.
    const auto labelText = [&](int place) { return record.text(place * 2 * kLabelWidth, kLabelWidth); };
    tagHwLabel label{labelText(0), labelText(1), labelText(2)};
    if (!file.onlyName.isEmpty() && label.m_partname != file.onlyName)
        return {};
    // Comes after the test for onlyName, which has to see the name as the file holds it.
    if (!file.defaultName.isEmpty() && record.integer(file.sourceOffset + kSourceToFlag) == 1)
        label.m_partname = file.defaultName;
    SqlRow row = commonRow(label, record.real(file.priceOffset), record.integer(file.sourceOffset),
                           record.text(file.sourceOffset + kSourceToMaker, kMakerWidth));
    row.reserve(row.size() + kind.columns.size());
    for (const HwColumn& column : kind.columns)
        row.emplace_back(column.name, record.value(column));
    return row;
}

std::optional<OldLibrary> ReadLegacyRecords(const HwKind& kind) {
    OldLibrary library{nativePath(GetDataFolder() + kind.oldFile.name)};
    const std::optional<QByteArray> bytes = bytesOfFile(library.path);
    if (!bytes)
        return {};
    // Counts by the end of each record, so an incomplete one at the end of the file is left out:
    // with records of 1000 bytes, a file of 2500 gives two. The record size has to be above 0, or
    // the loop would never end.
    for (qsizetype end = kind.oldFile.recordSize; end <= bytes->size(); end += kind.oldFile.recordSize) {
        if (std::optional<SqlRow> item = itemOf({bytes->data() + end - kind.oldFile.recordSize}, kind))
            library.items.push_back(std::move(*item));
    }
    return library;
}

// Lines with another number of fields are dropped, and with them a heading that has no '^'.
std::vector<QStringList> linesOfFields(const QStringList& lines, int count) {
    std::vector<QStringList> whole;
    for (const QString& line : lines) {
        QStringList fields;
        kiv_StringDivide(line, '^', fields);
        if (fields.size() == count)
            whole.push_back(fields);
    }
    return whole;
}

int wholeNumberIn(const QString& text) {
    CDBField field(CDBField::Type::Long);
    field.SetFromString(text);
    return field.GetAsInt();
}

std::optional<OldLibrary> ReadLegacyAsseHwFile() {
    OldLibrary library{nativePath(GetDataFolder() + "AsseHwData.lib")};
    QStringList lines;
    if (!kiv_ReadStringFile(library.path, lines) ||
        !sameText(lines.value(0).trimmed(), "AsseHarware DataVersion=1"))
        return {};
    // An empty last field isn't counted. The file is deleted afterwards, so an item without a maker would be
    // lost.
    for (QString& line : lines) {
        // With an empty maker the added '^' closes the seventh field, so that it counts. With a
        // maker it only opens an empty eighth, which doesn't count, so both lines give seven
        // fields.
        if (line.count('^') == 6)
            line += '^';
    }
    for (const QStringList& field : linesOfFields(lines, 7)) {
        // The first field isn't carried over; the label begins with the second.
        library.items.push_back(commonRow({field[1], field[2], field[3]}, leadingNumber(field[4]),
                                          wholeNumberIn(field[5]), field[6]));
    }
    return library;
}

} // namespace

std::optional<OldLibrary> ReadLegacyLibFile(const HwKind& kind) {
    // This kind has a text file of its own format, so it is picked out before the binary records
    // are tried.
    if (kind.name == AsseHwData::kind)
        return ReadLegacyAsseHwFile();
    return kind.oldFile.name.isEmpty() ? std::nullopt : ReadLegacyRecords(kind);
}

std::vector<OldAttachment> ReadLegacyAssemblyList(const QString& name) {
    QStringList lines;
    kiv_ReadStringFile(GetDataFolder() + name, lines);
    std::vector<OldAttachment> attachments;
    for (const QStringList& field : linesOfFields(lines, 6)) {
        QStringList main;
        kiv_StringDivide(field[0], '-', main);
        // The main item is written as table, code and size: "T-A1-20" gives table T, code A1 and
        // size 20. Any other number of pieces drops the line.
        if (main.size() != 3)
            continue;
        SqlRow part = commonRow({field[1], field[2], field[3]}, leadingNumber(field[4]), 0, "");
        part.emplace_back("數量", wholeNumberIn(field[5]));
        attachments.push_back(
            {main[0], {{}, heldToLabelWidth("代號", main[1]), heldToLabelWidth("規格", main[2])}, part});
    }
    return attachments;
}
