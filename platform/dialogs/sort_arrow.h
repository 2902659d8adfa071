#pragma once

#include <QHeaderView>

// It points upwards for a rising order; Qt's style would draw it the other way round.
inline void showSortArrow(QHeaderView& head, int column, bool ascending) {
    head.setSortIndicator(column, ascending ? Qt::DescendingOrder : Qt::AscendingOrder);
    head.setSortIndicatorShown(true);
}
