#pragma once

#include "kivadd/model/hand_off.h"
#include "kivoffice/quotation/statistics_file.h"

// The file by which a quotation reaches its workbook and the tables in the drawing. Its lines: where to save
// the workbook, the template, the options, then one for each item.
KIVOFFICE_API extern const HandOff kQuotationSheet;

// The places of the fields in its lines.
struct FurnList {
    enum Line { Template, Options, FirstItem }; // below the path
    enum Option { DiscountShown, Discount, PictureWidth, PictureHeight, EmptyDescriptionsShown, CodeShown };
    enum Field {
        Floor,
        Area,
        Quantity,
        Code,
        Name,
        Type,
        Standard,
        Colour,
        Material,
        Price,
        Description,
        Picture,
        Unit
    };
};

struct QuotationOptions {
    double m_dPicx = 100, m_dPicy = 100; // pixels
    double m_dDiscount = 1;              // a factor
    bool m_nShowpic = true;
    bool m_nHideDiscount = false;
    int m_isXk = 0;            // 1: wireframe pictures in place of the coloured ones
    bool m_NotShowVoid = true; // empty descriptions are left out
    bool m_bShowCode = false;
};

// False after a warning. The built-in sheet needs no template, so the bare name does for it.
bool FindQuotationTemplate(const QuotationOptions& options, QString& path);

// Writes all but the path. False after a message, also when there is no item.
KIVOFFICE_API bool WriteFurnList(const QuotationStatistics& statistics, const QuotationOptions& options);

// Asks where to keep the workbook, and opens it.
void openQuotationSheet();

// The fields of the items, from the lines below the path.
std::vector<QStringList> furnListItems(const QStringList& lines);
QString areaTitle(const QStringList& item);
