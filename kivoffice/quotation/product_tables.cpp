#include "kivoffice/quotation/product_tables.h"

#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivoffice/quotation/furniture_list.h"
#include "platform/editor/output.h"
#include "platform/editor/preview.h"
#include "platform/leading_number.h"
#include "platform/plain_number.h"

#include <array>
#include <cmath>
#include <numeric>

namespace {

constexpr char kTableLayer[] = "2d";
constexpr double kGapBetweenTables = 50;
constexpr int kTableColumns = 5, kQuantityColumn = 4;

using tagProductInfo = std::array<QString, kTableColumns>; // code, type, name, standard, quantity

struct ProductTable {
    QString title;
    std::vector<tagProductInfo> rows;
};

struct TableGeometry {
    std::array<double, kTableColumns> widths;
    double rowHeight;

    double leftOf(int column) const { return std::accumulate(widths.begin(), widths.begin() + column, 0.0); }
    double middleOf(int column) const { return leftOf(column) + widths[column] / 2; }
    double width() const { return leftOf(kTableColumns); }
};

struct CTolvaneDlg : RememberingDialog {
    QString m_bNo = "50", m_bStyle = "100", m_bName = "100", m_bSpec = "100", m_bNum = "50", m_bHeight = "20";

    CTolvaneDlg() : RememberingDialog(1606, "產品明細說明表定制") {
        group("列寬", row(label("編    號"), edit(1000, m_bNo)), row(label("產品型號"), edit(1001, m_bStyle)),
              row(label("產品名稱"), edit(1002, m_bName)), row(label("產品規格"), edit(1005, m_bSpec)),
              row(label("數    量"), edit(1003, m_bNum)));
        row(label("行    高"), edit(1004, m_bHeight));
        buttons(ok(), cancel(), help("CTolvaneDlg"));
    }

    Remembered remembered() override {
        return {"CTolvaneDlg",
                {{"m_bName", m_bName},
                 {"m_bNo", m_bNo},
                 {"m_bNum", m_bNum},
                 {"m_bStyle", m_bStyle},
                 {"m_bHeight", m_bHeight},
                 {"m_bSpec", m_bSpec}}};
    }

    TableGeometry geometry() const {
        const auto size = [](const QString& typed) { return leadingNumber(plainNumber(typed)); };
        return {{size(m_bNo), size(m_bStyle), size(m_bName), size(m_bSpec), size(m_bNum)}, size(m_bHeight)};
    }
};

std::vector<ProductTable> ReadFurnList(const QStringList& lines) {
    std::vector<ProductTable> tables;
    for (const QStringList& item : furnListItems(lines.mid(1))) {
        if (tables.empty() || tables.back().title != areaTitle(item))
            tables.push_back({areaTitle(item), {}});
        tables.back().rows.push_back({item[FurnList::Code], item[FurnList::Type], item[FurnList::Name],
                                      item[FurnList::Standard], item[FurnList::Quantity]});
    }
    return tables;
}

// A table is laid out with its upper left corner at the origin; `toWorld` takes it to its place. Its rows
// count from the title.
void DrawProductTableGrid(const AcGeMatrix3d& toWorld, int products, const TableGeometry& geometry) {
    const auto line = [&](double fromX, int fromRow, double toX, int toRow) {
        kiv_MakeLine(toWorld * AcGePoint3d{fromX, -fromRow * geometry.rowHeight, 0},
                     toWorld * AcGePoint3d{toX, -toRow * geometry.rowHeight, 0}, kTableLayer, 0);
    };
    const int rows = products + 2;
    for (int row = 0; row <= rows; ++row)
        line(0, row, geometry.width(), row);
    for (int column = 0; column <= kTableColumns; ++column) {
        const bool border = column == 0 || column == kTableColumns;
        line(geometry.leftOf(column), border ? 0 : 1, geometry.leftOf(column), rows);
    }
}

void DrawProductTableTexts(const AcGeMatrix3d& toWorld, const ProductTable& table,
                           const TableGeometry& geometry) {
    const double margin = std::trunc(0.2 * geometry.rowHeight);
    int row = 0;
    const auto write = [&](double x, const QString& text, AcDb::TextHorzMode mode = AcDb::kTextLeft) {
        if (text.isEmpty())
            return;
        const AcGePoint3d position{x, -(row + 1) * geometry.rowHeight + margin, 0};
        kiv_TransformById(kiv_CreateText(position, text, geometry.rowHeight / 2, true, mode, kTableLayer, 0),
                          toWorld);
    };

    write(margin, table.title);
    ++row;
    const tagProductInfo header{"編碼", "產品型號", "產品名稱", "產品規格", "數量"};
    for (int column = 0; column < kTableColumns; ++column)
        write(geometry.middleOf(column), header[column], AcDb::kTextCenter);
    for (const tagProductInfo& product : table.rows) {
        ++row;
        for (int column = 0; column < kQuantityColumn; ++column)
            write(geometry.leftOf(column) + margin, product[column]);
        write(geometry.middleOf(kQuantityColumn), product[kQuantityColumn]);
    }
}

void DrawProductTables(const std::vector<ProductTable>& tables, const TableGeometry& geometry) {
    const auto draw = [&](AcGePoint3d corner, bool withTexts) {
        for (const ProductTable& table : metered("正在繪制產品明細表", tables)) {
            const AcGeMatrix3d toWorld = ucsMatrix() * AcGeMatrix3d::translation({corner.x, corner.y, 0});
            DrawProductTableGrid(toWorld, int(table.rows.size()), geometry);
            if (withTexts)
                DrawProductTableTexts(toWorld, table, geometry);
            corner.x += geometry.width() + kGapBetweenTables;
        }
    };
    const Preview grid([&] { draw({}, false); });
    if (AcGePoint3d corner; grid.askPoint("\n請確定產品明細表的左上角點", corner) == RTNORM)
        draw(corner, true);
}

} // namespace

void OutputProductTable(const QStringList& furnList) {
    CTolvaneDlg dialog;
    if (dialog.exec() == Dialog::OK)
        DrawProductTables(ReadFurnList(furnList), dialog.geometry());
}
