#include "kivadd/shell/small_dialogs.h"

#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/plain_number.h"

#include <cmath>

CPartNoDlg::CPartNoDlg() : Dialog(180) {
    row(label(1044, labelText), edit(1136, text));
    buttons(ok(), cancel());
}

void CPartNoDlg::onInit() {
    setTitle(caption);
    setText(1044, labelText);
}

bool kiv_ShowEditDlg(const QString& caption, const QString& label, QString& text) {
    CPartNoDlg dialog;
    dialog.caption = caption;
    dialog.labelText = label;
    dialog.text = text;
    if (dialog.exec() != Dialog::OK)
        return false;
    text = dialog.text;
    return true;
}

bool askNumber(const QString& caption, const QString& label, double& value, int decimals) {
    constexpr double kFarthest = 1e9; // as in other dialogs
    const QString shown = kiv_FtoS(value, decimals);
    QString text = shown;
    while (kiv_ShowEditDlg(caption, label, text) && !text.trimmed().isEmpty()) {
        bool isNumber = false;
        const double typed = plainNumber(text).toDouble(&isNumber);
        if (isNumber && std::abs(typed) <= kFarthest) {
            if (text != shown) // an OK alone must not round it
                value = typed;
            return true;
        }
        messageBox(isNumber ? "請輸入 -1000000000 到 1000000000 之間的數字。" : "請輸入一個數字。");
    }
    return false;
}

struct QuantityDlg : Dialog {
    int quantity;

    QuantityDlg(const QString& title, int quantity) : Dialog(180, title), quantity(quantity) {
        constexpr int kMost = 1000000;
        row(label("數量:"), edit(kQuantity, this->quantity).range(1, kMost));
        buttons(ok(), cancel());
    }

    void onInit() override {
        if (quantity == 0)
            setText(kQuantity, {});
    }

private:
    static constexpr int kQuantity = 1136;
};

bool askQuantity(const QString& caption, int& quantity) {
    QuantityDlg dialog(caption, quantity);
    if (dialog.exec() != Dialog::OK)
        return false;
    quantity = dialog.quantity;
    return true;
}

bool askArcSteps(const QString& caption, int& steps, int least) {
    QString text = QString::number(steps);
    while (kiv_ShowEditDlg(caption, "等分數:", text)) {
        if (const int typed = leadingInteger(plainNumber(text)); typed >= least && typed <= kMostArcSteps) {
            steps = typed;
            return true;
        }
        messageBox(QString("請輸入 %1 到 %2 之間的數字。").arg(least).arg(kMostArcSteps));
    }
    return false;
}

CPartNameDlg::CPartNameDlg() : Dialog(246, "零件名稱") {
    row(label("名稱:"), edit(1058, name), button(1001, "選擇(&S)...", [this] {
            QString chosen;
            if (kiv_SelectPartName(chosen))
                setText(1058, chosen);
        }));
    buttons(ok("確認"), cancel(), help("CPartNameDlg"));
}

static QStringList fixedSides(CModifyDimDlg::Mode mode) {
    switch (mode) {
    case CModifyDimDlg::Length:
        return {"第4邊", "第2邊", "中間"};
    case CModifyDimDlg::Width:
        return {"第1邊", "第3邊", "中間"};
    case CModifyDimDlg::Thickness:
        return {"反面", "正面", "中間"};
    }
    return {};
}

CModifyDimDlg::CModifyDimDlg(Mode mode) : Dialog(244, "修改尺寸") {
    const auto size = [&](int id, double& value, Mode own) {
        Control control = edit(id, value);
        return mode == own ? pieceSize(control) : control.disabled();
    };
    row(label("長(L):"), size(1011, L, Length));
    row(label("寬(W):"), size(1003, W, Width));
    row(label("厚(H):"), size(1004, H, Thickness));
    row(label("基准:"), choice(1151, base, fixedSides(mode)));
    buttons(ok("確認"), cancel(), help("CModifyDimDlg"));
}
