#include "kivedit/reports/prices/price_lines.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/hand_off.h"
#include "kivadd/shell/texts.h"
#include "kivedit/reports/steps/board_rows.h"

namespace {

struct Field {
    enum {
        Number,
        Name,
        Code,
        Specs,
        Parts,
        Material,
        MaterialCode,
        Thickness,
        Type,
        Usage,
        Unit,
        Quantity,
        UnitPrice,
        Factor,
        Price,
        Total,
        Count
    };
};

// The fields from the material to its price.
QStringList materialFields(const tagBoardMatPriceList& part, size_t row, qint64 count) {
    const auto number = row == 0 ? fixedText : kiv_FtoS;
    return {part.names[row],
            part.codes[row],
            part.thicknesses[row],
            part.types[row],
            number(part.amounts[row], 5),
            part.units[row],
            QString::number(part.counts[row] * count),
            kiv_FtoS(part.unitPrices[row], 2),
            kiv_FtoS(part.factors[row], 2),
            number(part.prices[row] * double(count), 3)};
}

void nameOnce(QStringList& labels, const tagBdMaterial& material) {
    if (const QString label = kiv_BdMat_Label(material, true).trimmed(); !labels.contains(label))
        labels += label;
}

} // namespace

// A numbered line ends with an empty field behind the total.
void PriceLines::addNumbered(QStringList fields) {
    fields.prepend(QString::number(++number));
    fields.resize(Field::Count + 1);
    lines += commaLine(fields);
}

void PriceLines::compareWithLibrary(const tagBoardMatPriceList& part) {
    const MaterialFiles files;
    for (size_t row = 0; row < part.names.size(); ++row) {
        const tagBdMaterial listed{{},
                                   part.names[row],
                                   part.codes[row],
                                   part.types[row],
                                   part.thicknesses[row],
                                   part.factors[row],
                                   part.unitPrices[row]};
        // A custom part's own price has no name, and a frame whose material wasn't found no factor.
        if (const tagBdMaterial* newest = files.inLibrary(listed)) {
            if (chargedPrice(*newest) != chargedPrice(listed))
                nameOnce(otherPrices, *newest);
        } else if (!listed.name.isEmpty() && listed.factor > 0 &&
                   !strangers.contains(kiv_BdMat_Label(listed, false), Qt::CaseInsensitive)) {
            nameOnce(notInLibrary, listed);
        }
    }
}

void PriceLines::WritePriceListPartRows(const tagBoardMatPriceList& part, qint64 count) {
    compareWithLibrary(part);
    const size_t rows = part.names.size();
    addNumbered(QStringList{part.partName, part.partCode, part.specification, QString::number(count)} +
                (rows > 0 ? materialFields(part, 0, count) : QStringList()));
    for (size_t row = 1; row < rows; ++row) {
        const QString total = row + 1 == rows ? fixedText(part.total * double(count), 2) : " ";
        lines += commaLine(QStringList(Field::Material, " ") + materialFields(part, row, count) << total);
    }
}

void PriceLines::addSection(const QString& name) { addNumbered({name}); }

void PriceLines::addItems(const QString& section, const std::vector<tagDetailItem>& items) {
    if (!items.empty())
        addSection(section);
    for (const tagDetailItem& item : items)
        addNumbered({item.name, item.code, item.specs, "", "", "", "", "", "", item.unit,
                     QString::number(item.count), fixedText(item.price, 2), "",
                     fixedText(item.count * item.price, 2)});
}

Workbook priceWorkbook(const QStringList& lines) {
    std::vector contents(Field::Count, Workbook::Text);
    for (int field :
         {Field::Number, Field::Parts, Field::Thickness, Field::Usage, Field::Quantity, Field::Factor})
        contents[field] = Workbook::Number;
    for (int field : {Field::UnitPrice, Field::Price, Field::Total})
        contents[field] = Workbook::Money;
    contents[Field::Specs] = Workbook::Size;
    Workbook book{"原材料統計表"};
    book.setColumns(lines.value(0).split(','), contents);

    // The page shows cents, and its totals are those of what it shows. Each part gets one in its last row;
    // the lines give none to a part of a single material.
    double sum = 0, total = 0;
    const auto startsPart = [&](qsizetype line) { return !lines.value(line).startsWith(' '); };
    for (qsizetype line = 1; line < lines.size(); ++line) {
        QStringList cells;
        kiv_StringDivide(lines[line], ',', cells);
        cells.resize(Field::Count);
        if (!cells[Field::Price].isEmpty())
            cells[Field::Price] = kiv_FtoS(cells[Field::Price].toDouble(), 2);
        const double price = cells[Field::Price].toDouble();
        sum += price;
        total = startsPart(line) ? price : total + price;
        if (!cells[Field::Price].isEmpty() && startsPart(line + 1))
            cells[Field::Total] = kiv_FtoS(total, 2);
        const bool section = cells[Field::Parts].isEmpty() && cells[Field::Quantity].isEmpty();
        book.rows.push_back(section ? Workbook::Row{cells.first(Field::Code), Workbook::Row::Heading}
                                    : Workbook::Row{cells});
    }
    book.addSum("合計", Field::Total, sum);
    return book;
}
