#include "kivhardware/model/item_choice.h"

#include "kivadd/shell/texts.h"
#include "platform/dialogs/dialog.h"
#include "widgets/column_combo_box.h"

bool sameHwLabel(const tagHwLabel& a, const tagHwLabel& b) {
    const auto same = [&](QString tagHwLabel::*text) {
        return sameText((a.*text).trimmed(), (b.*text).trimmed());
    };
    return same(&tagHwLabel::m_partname) && same(&tagHwLabel::m_partno) && same(&tagHwLabel::m_styleno);
}

int FindHwLabelInCombo(const CJComboBox& box, const tagHwLabel& label) {
    for (int row = 0; row < box.count(); ++row) {
        tagHwLabel shown;
        box.GetColumnText(row, shown.m_partname, 0);
        box.GetColumnText(row, shown.m_partno, 1);
        box.GetColumnText(row, shown.m_styleno, 2);
        if (sameHwLabel(shown, label))
            return row;
    }
    return -1;
}

struct CHwItemDlg : Dialog {
    static constexpr int kItems = 1141;
    const std::vector<tagHwLabel>& items;
    tagHwLabel& chosen;

    CHwItemDlg(const std::vector<tagHwLabel>& items, tagHwLabel& chosen)
        : Dialog(0, "選擇五金件"), items(items), chosen(chosen) {
        row(report(kItems, {{"名稱", 160}, {"代號", 100}, {"規格", 140}}).onDoubleClick([this] { onOk(); }));
        buttons(ok("確認"), cancel("取消"));
    }

    void onInit() override {
        for (const tagHwLabel& item : items) {
            const int place = addRow(kItems, QStringList{item.m_partname, item.m_partno, item.m_styleno});
            if (place == 0 || sameHwLabel(item, chosen))
                setIndex(kItems, place);
        }
    }

    void onOk() override {
        if (index(kItems) < 0)
            return;
        chosen = items[index(kItems)];
        endDialog(OK);
    }
};

bool chooseHwItem(const std::vector<tagHwLabel>& items, tagHwLabel& label) {
    return CHwItemDlg(items, label).exec() == Dialog::OK;
}
