#pragma once

// How the user chooses the shape of a board and its values.

#include "kivadd/boardshape/board_styles.h"
#include "platform/dialogs/dialog.h"

// The dialog with the values of a style, given by its display name. What the user confirms goes into
// `data` and becomes his default. Nothing happens for a style without values.
KIVADD_API void kiv_GetBdStyleData(const QString& name, double L, double W, double H,
                                   tagBoardStyleData& data);
KIVADD_API bool hasStyleValues(const QString& name);

// No list counts the pane in such a board, nor in a hole. Whoever chooses one learns it from this label.
KIVADD_API bool hasPane(const QString& styleName);
constexpr char kPaneNote[] = "pane note";
constexpr char kPaneText[] = "玻璃不列入清單。列清單時，\n把它加在「附加外購件」裡。";

// The style picker. The caller fills the members, and reads `chosen` and `data` after OK.
class KIVADD_API CSelStyleDlg : public Dialog {
public:
    CSelStyleDlg();
    void onInit() override;

    QString chosen;    // display name
    QStringList names; // the styles on offer
    double L = 0;
    double W = 0;
    double H = 0;
    tagBoardStyleData data;
};
