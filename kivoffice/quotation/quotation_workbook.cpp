#include "kivoffice/quotation/quotation_workbook.h"

#include "kivadd/shell/texts.h"
#include "kivoffice/quotation/furniture_list.h"
#include "platform/editor/paths.h"
#include "platform/leading_number.h"

#include <QHash>

#include <cmath>

namespace {

// Money is counted in whole cents, so that what is printed multiplies and adds up to the last digit.
double centsOf(const QString& price) { return std::round(leadingNumber(price) * 100); }
QString moneyText(double cents) { return kiv_FtoS(cents / 100, 2); }

// The factor has three decimals. As a whole number it lets half a cent be exactly that.
double discounted(double cents, const QString& factor) {
    return std::round(cents * std::round(leadingNumber(factor) * 1000) / 1000);
}

class QuotationSheet {
public:
    QuotationSheet(const QString& optionLine, bool withPictures, bool roomForDescriptions)
        : roomForDescriptions(roomForDescriptions) {
        kiv_StringDivide(optionLine, '^', options);
        if (chosen(FurnList::CodeShown))
            addColumn("編碼", FurnList::Code);
        addColumn("名稱", FurnList::Name);
        if (withPictures)
            addColumn("圖片", FurnList::Picture, Workbook::Picture);
        addColumn("型號", FurnList::Type);
        addColumn("規格", FurnList::Standard, Workbook::Size);
        addColumn("顏色", FurnList::Colour);
        addColumn("材料", FurnList::Material);
        addColumn("數量", FurnList::Quantity, Workbook::Number);
        addColumn("單位", FurnList::Unit);
        addColumn("單價", FurnList::Price, Workbook::Money);
        book.columns.push_back({"金額", Workbook::Money});
        book.pictureSize = {leadingInteger(options.value(FurnList::PictureWidth)),
                            leadingInteger(options.value(FurnList::PictureHeight))};
    }

    void addHeading(const QString& title) { book.rows.push_back({{title}, Workbook::Row::Heading}); }

    void addItem(QStringList item) {
        double price = centsOf(item[FurnList::Price]);
        if (!chosen(FurnList::DiscountShown))
            price = discounted(price, factor());
        const double amount = price * leadingInteger(item[FurnList::Quantity]);
        sum += amount;

        item[FurnList::Price] = moneyText(price);
        item[FurnList::Picture] = pictureFile(item[FurnList::Picture]);
        QStringList cells;
        for (FurnList::Field field : shownFields)
            cells << item[field];
        book.rows.push_back({cells << moneyText(amount)});
        if (roomForDescriptions || !item[FurnList::Description].isEmpty())
            book.rows.push_back({{"描述: " + item[FurnList::Description]}, Workbook::Row::Remark});
    }

    Workbook finish() {
        addSum("合計", sum);
        if (chosen(FurnList::DiscountShown) && leadingNumber(factor()) != 1) {
            const double toPay = discounted(sum, factor());
            addSum("折扣 " + factor(), toPay - sum);
            addSum("折后合計", toPay);
        }
        return std::move(book);
    }

private:
    bool chosen(FurnList::Option option) const { return sameText(options.value(option), "yes"); }
    QString factor() const { return options.value(FurnList::Discount, "1"); }

    void addColumn(const QString& title, FurnList::Field field, Workbook::Content content = Workbook::Text) {
        book.columns.push_back({title, content});
        shownFields.push_back(field);
    }

    void addSum(const QString& title, double cents) {
        book.addSum(title, int(book.columns.size()) - 1, cents / 100);
    }

    // The list may name a picture as the database does: in the older form, or on the search path.
    QString pictureFile(const QString& name) {
        if (QString path; !pictureFiles.contains(name))
            pictureFiles[name] = acedFindFile(name, path) ? path : QString();
        return pictureFiles[name];
    }

    Workbook book{.title = "產品報價單"};
    QStringList options;
    const bool roomForDescriptions;
    std::vector<FurnList::Field> shownFields;
    QHash<QString, QString> pictureFiles;
    double sum = 0;
};

} // namespace

Workbook quotationWorkbook(const QStringList& lines, bool roomForDescriptions) {
    const std::vector<QStringList> items = furnListItems(lines);
    const auto hasPicture = [](const QStringList& item) { return !item[FurnList::Picture].isEmpty(); };
    QuotationSheet sheet(lines.value(FurnList::Options), std::ranges::any_of(items, hasPicture),
                         roomForDescriptions);
    QStringList place; // floor and area of the item before
    for (const QStringList& item : items) {
        if (const QStringList own = item.first(FurnList::Quantity); std::exchange(place, own) != own)
            sheet.addHeading(areaTitle(item));
        sheet.addItem(item);
    }
    return sheet.finish();
}
