#pragma once

#include "kivadd/export.h"
#include "platform/dialogs/dialog.h"

// Asks for one text. False, and the text as it was, on cancel.
KIVADD_API bool kiv_ShowEditDlg(const QString& caption, const QString& label, QString& text);

// Asks for a number, again until it is one. False, and the number as it was, on cancel or without an answer.
KIVADD_API bool askNumber(const QString& caption, const QString& label, double& value, int decimals);

// Asks for a whole number above 0; the field is empty where there is none yet. False, and the quantity as it
// was, on cancel.
KIVADD_API bool askQuantity(const QString& caption, int& quantity);

// Asks into how many pieces arcs are divided, again until that can be built. False, and the number as it was,
// on cancel.
inline constexpr int kMostArcSteps = 1000;
KIVADD_API bool askArcSteps(const QString& caption, int& steps, int least);

struct KIVADD_API CPartNoDlg : Dialog {
    QString text;
    QString caption = "零件代號";
    QString labelText = "代號:";

    CPartNoDlg();
    void onInit() override;
};

// A part's name, typed or taken from the user's list of names.
struct KIVADD_API CPartNameDlg : Dialog {
    QString name;

    CPartNameDlg();
};

// A name from the user's list, which can be changed here.
KIVADD_API bool kiv_SelectPartName(QString& name);

// A board's new length, width or thickness, and the side that stays in place.
struct KIVADD_API CModifyDimDlg : Dialog {
    enum Mode { Length = 1, Width, Thickness };

    double H = 0, L = 0, W = 0;
    int base = 0; // length: 第4邊, 第2邊; width: 第1邊, 第3邊; thickness: 反面, 正面; then 中間

    explicit CModifyDimDlg(Mode mode);
};
