#pragma once

#include "kivadd/material/material_records.h"
#include "kivadd/model/board/board_records.h"
#include "platform/host/workbook.h"

// The lines of the price list below its titles. Parts, sections and items are numbered as they come.
class PriceLines {
public:
    // A line for each material. Usage is that of one part; quantity, price and total are those of all.
    void WritePriceListPartRows(const tagBoardMatPriceList& part, qint64 count);
    void addSection(const QString& name);
    void addItems(const QString& section, const std::vector<tagDetailItem>& items); // nothing without items

    QStringList lines;
    QStringList otherPrices;  // the materials whose price or factor isn't what the library has now
    QStringList notInLibrary; // those that it has no longer
    QStringList strangers;    // of which the user knows that already, as labels without a thickness

private:
    void compareWithLibrary(const tagBoardMatPriceList& part);
    void addNumbered(QStringList fields);

    int number = 0;
};

// From the titles and these lines, with the sum of all prices.
Workbook priceWorkbook(const QStringList& lines);
