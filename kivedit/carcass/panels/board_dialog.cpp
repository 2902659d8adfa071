/*
 * Asks for the sizes of a single board, with wording and picture chosen by the board's class. The
 * constructor looks the class up in a small table, and onInit then decides which sizes come from
 * memory and which stay as the caller set them.
 */
#include "kivedit/carcass/panels/board_dialog.h"

#include "kivadd/shell/piece_size.h"

namespace {

struct BoardKind {
    const char *name, *title, *length, *width;
    int picture;
    bool sizeGiven;
};

BoardKind boardKind(const QString& name) {
    constexpr BoardKind kKinds[] = {{"LEFTSIDEBOARD", "左旁板", "深(L)", "高(W)", 200, false},
                                    {"RIGHTSIDEBOARD", "右旁板", "深(L)", "高(W)", 201, false},
                                    {"PT_TOPBOARD", "平頭頂板", "寬(L)", "深(W)", 202, true},
                                    {"PT_FLOORBOARD", "平頭底板", "寬(L)", "深(W)", 203, true}};
    for (const BoardKind& kind : kKinds) {
        if (name.toUpper() == kind.name)
            return kind;
    }
    // A class that isn't in the table still gets a usable dialog, with general labels and all
    // three sizes open.
    return {"", "板", "長(&L)", "寬(&W)", 0, false};
}

} // namespace

CBoardDlg::CBoardDlg(const QString& kindName) : BuilderDialog(130, boardKind(kindName).title) {
    const BoardKind kind = boardKind(kindName);
    sizeGiven = kind.sizeGiven;
    columns(picture(1162, editPicture(kind.picture)),
            column(group("尺寸", row(label(1163, kind.length), pieceSize(edit(1011, L))),
                         row(label(1164, kind.width), pieceSize(edit(1003, W))),
                         row(label(1165, "厚(&H)"), pieceSize(edit(1004, H)))),
                   row(edgeButton(1064, L, W, H), informationButton(L, W, H))));
    buttons(ok("確認"), cancel(), help("CBoardDlg"));
}

void CBoardDlg::onInit() {
    // The caller's L and W must be set before this runs. They are left out of the reading, as the
    // shared memory may hold those of another board; only H is recalled.
    if (sizeGiven)
        remembered().readExcept({&L, &W});
    else
        remembered().read();
    updateData(false);
    enable(1011, !sizeGiven);
    enable(1003, !sizeGiven);
}
