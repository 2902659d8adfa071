#pragma once

// All styles of boards in one table, which also says where each is on offer. A new style is a class in
// board_styles.h, its row and, if it has values, its dialog.

#include "kivadd/export.h"
#include "kivadd/shell/part_kinds.h"

#include <QStringList>

// The lists of styles from which users choose.
enum StyleList : unsigned {
    kPlainBoards = 1,
    kHandleDoors = 2, // doors with a handle groove, which plain boards can't be
    kDoors = 4,
    kDrawerFronts = 8,
    kTops = 16,
    kParamBoards = 32,
};

KIVADD_API bool isIn(unsigned list, Kiv::Board_Style style);
KIVADD_API bool hasHandle(Kiv::Board_Style style);

// The styles that stand in all of these lists, in the order of the table, and their names.
KIVADD_API QList<Kiv::Board_Style> stylesIn(unsigned lists);
KIVADD_API QStringList styleNames(unsigned lists);

// Between a style and its name. What isn't known leaves the other as it is.
KIVADD_API void kiv_translateStyle(Kiv::Board_Style& style, QString& text, bool toText);
