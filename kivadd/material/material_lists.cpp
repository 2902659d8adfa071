#include "kivadd/material/material_dialogs.h"
#include "kivadd/material/material_library.h"
#include "kivadd/material/material_types.h"
#include "kivadd/shell/texts.h"

#include <QPainter>

namespace {

// A small picture for each kind of material, in the order of the types' icon numbers.
QIcon drawIcon(int number) {
    constexpr int side = 16;
    QPixmap pixmap(side, side);
    pixmap.fill(Qt::transparent);
    QPainter painter(&pixmap);
    painter.setRenderHint(QPainter::Antialiasing);
    const auto shape = [&painter](const QColor& colour, const QPolygonF& points) {
        painter.setPen(QPen(colour.darker(170), 1));
        painter.setBrush(colour);
        painter.drawPolygon(points);
    };
    const QColor wood(222, 184, 135), sheet(120, 170, 220), paint(210, 70, 60), glue(240, 220, 130),
        band(90, 150, 90);
    switch (number) {
    case 1: // board
        shape(wood, {{{1, 10}, {5, 3}, {15, 3}, {15, 6}, {11, 13}, {1, 13}}});
        break;
    case 2: // surface sheet
        shape(sheet, {{{1, 12}, {6, 4}, {15, 4}, {10, 12}}});
        break;
    case 3: // paint: a drop
        painter.setPen(QPen(paint.darker(170), 1));
        painter.setBrush(paint);
        painter.drawEllipse(QRectF(4, 6, 8, 8));
        shape(paint, {{{5, 8}, {8, 1}, {11, 8}}});
        break;
    case 4: // glue: a bottle
        shape(glue, {{{4, 15}, {4, 7}, {7, 4}, {7, 1}, {9, 1}, {9, 4}, {12, 7}, {12, 15}}});
        break;
    case 5: // solid-wood strip
        shape(wood, {{{1, 14}, {1, 10}, {10, 1}, {14, 1}, {14, 5}, {5, 14}}});
        break;
    case 6: // edge band: a roll
        painter.setPen(QPen(band, 3));
        painter.setBrush(Qt::NoBrush);
        painter.drawEllipse(QRectF(3, 3, 9, 9));
        painter.drawLine(QPointF(8, 12), QPointF(15, 13));
        break;
    default:
        shape(Qt::lightGray, {{{3, 3}, {13, 3}, {13, 13}, {3, 13}}});
    }
    return QIcon(pixmap);
}

} // namespace

std::vector<Column> kiv_BdMat_Columns(const std::array<int, 8>& widths) {
    static constexpr const char* titles[] = {"名稱",     "代號", "類型",     "厚度",
                                             "折算系數", "價格", "價格單位", "備注"};
    std::vector<Column> columns;
    for (size_t i = 0; i < widths.size(); ++i)
        columns.push_back({titles[i], widths[i]});
    return columns;
}

const std::vector<QIcon>& kiv_BdMat_PrepareImageList() {
    static const std::vector<QIcon> icons = [] {
        std::vector<QIcon> made;
        for (int number = 0; number <= 6; ++number)
            made.push_back(drawIcon(number));
        return made;
    }();
    return icons;
}

QIcon kiv_BdMat_Icon(const QString& type) { return kiv_BdMat_PrepareImageList()[materialType(type).icon]; }

void kiv_BdMat_SetListItem(Dialog& dialog, ControlId list, int row, const tagBdMaterial& m) {
    const int at = dialog.insertRow(list, row,
                                    {m.name, m.code, m.m_type, m.thickness, kiv_FtoS(m.factor, 2),
                                     kiv_FtoS(m.price, 2), kiv_BdMat_PriceUnit(m.m_type), m.remark});
    dialog.setRowIcon(list, at, kiv_BdMat_Icon(m.m_type));
}

void kiv_BdMat_GetItemData(const Dialog& dialog, ControlId list, int row, tagBdMaterial& m) {
    m.name = dialog.rowText(list, row, MaterialColumn::Name);
    m.code = dialog.rowText(list, row, MaterialColumn::Code);
    m.m_type = dialog.rowText(list, row, MaterialColumn::Type);
    m.thickness = dialog.rowText(list, row, MaterialColumn::Thickness);
    m.factor = leadingNumber(dialog.rowText(list, row, MaterialColumn::Factor));
    m.price = leadingNumber(dialog.rowText(list, row, MaterialColumn::Price));
    m.remark = dialog.rowText(list, row, MaterialColumn::Remark);
}
