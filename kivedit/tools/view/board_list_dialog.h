#pragma once

#include "kivadd/model/furniture_part.h"
#include "platform/dialogs/dialog.h"

inline QString boardLine(const FurniturePart& board) { return board.GetName() + '\t' + board.GetPartNo(); }

// A dialog in which boards are chosen by their names and numbers.
class BoardListDialog : public Dialog {
protected:
    static constexpr int kBoards = 1141;
    using Dialog::Dialog;

    // Lays out the list of such lines under its headings.
    Control boardList(const QStringList& lines) {
        constexpr int kNameWidth = 150;
        row(label("零件名稱").width(kNameWidth), label("零件代號"));
        return list(kBoards, lines).tabStops({kNameWidth}).lines(14).width(2 * kNameWidth);
    }
};
