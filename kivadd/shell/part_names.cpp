#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/small_dialogs.h"
#include "platform/dialogs/messages.h"

static const RecordFile namesFile{.name = "PartName.txt"};

namespace {

// The user's list of part names, one a line in its file.
struct CPartNameListDlg : Dialog {
    static constexpr int names = 1141;
    QString chosen;
    QStringList rowsAtStart;

    CPartNameListDlg() : Dialog(245, "零件名稱列表") {
        row(list(names).sorted().lines(12).onDoubleClick([this] { modify(); }),
            column(button(1010, "增加 (&A)", [this] { add(); }),
                   button(1065, "刪除 (&D)", [this] { remove(); }),
                   button(1247, "修改 (&M)", [this] { modify(); })));
        buttons(ok("確認"), cancel("取消"), help("CPartNameListDlg"));
    }

    void onInit() override {
        setRows(names, namesFile.read());
        rowsAtStart = rows(names);
        if (!chosen.isEmpty())
            setIndex(names, findRowBeginning(names, chosen));
    }

    void add() {
        QString text;
        if (!kiv_ShowEditDlg("零件名稱", "名稱:", text) || text.isEmpty())
            return;
        const int same = findRow(names, text);
        if (same < 0)
            return setIndex(names, addRow(names, text));
        messageBox("名稱相同!", Buttons::Ok, Icon::None);
        setIndex(names, same);
    }

    void remove() {
        if (const int row = index(names); row >= 0)
            deleteRow(*this, names, row, ThenSelect::Previous);
    }

    void modify() {
        QString text = rowText(names, index(names));
        if (index(names) >= 0 && kiv_ShowEditDlg("零件名稱", "名稱:", text))
            setRowText(names, index(names), text);
    }

    bool hasUnsaved() const override { return rows(names) != rowsAtStart; }

    void onOk() override {
        if (rows(names) != rowsAtStart && namesFile.exists() && !namesFile.write(rows(names), rowsAtStart))
            return;
        chosen = rowText(names, index(names));
        endDialog(OK);
    }
};

} // namespace

bool kiv_SelectPartName(QString& name) {
    CPartNameListDlg dialog;
    dialog.chosen = name;
    if (dialog.exec() != Dialog::OK)
        return false;
    name = dialog.chosen;
    return true;
}
