#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivedit/reports/steps/form_titles.h"
#include "platform/dialogs/messages.h"

namespace {

class CExcelFormDlg : public Dialog {
public:
    CExcelFormDlg() : Dialog(1607, "EXCEL表格標題欄定制") {
        row(label("報表名稱："),
            choice(kForms, {"原材料統計表", "工藝流程表", "投料明細表", "櫥柜報價"}).onChange([this] {
                showChosenForm();
            }));
        columns(column(label("標題欄列表項:"), list(kTitles)
                                                   .name("標題")
                                                   .lines(12)
                                                   .onChange([this] { showButtons(); })
                                                   .onDoubleClick([this] { change(); })),
                column(button(kUp, "上移", [this] { move(-1); }), button(kDown, "下移", [this] { move(1); }),
                       button(1000, "增加", [this] { add(); }), button(1001, "刪除", [this] { remove(); }),
                       button(1002, "修改", [this] { change(); }), button(4, "恢復", [this] { restore(); })));
        buttons(ok(), cancel(), help("CExcelFormDlg", "幫助"));
    }

    void onInit() override {
        setIndex(kForms, shown);
        showTitles(titles[shown]);
    }

    void onOk() override {
        titles[shown] = rows(kTitles);
        if (WriteFormTitleFile(titles, titlesAtStart))
            endDialog(OK);
    }

    bool hasUnsaved() const override { return titles != titlesAtStart || rows(kTitles) != titles[shown]; }

private:
    static constexpr int kForms = 1007, kTitles = 1005, kUp = 1003, kDown = 1004;

    void showChosenForm() {
        titles[shown] = rows(kTitles);
        shown = index(kForms);
        showTitles(titles[shown]);
    }

    void showTitles(const QStringList& texts) {
        setRows(kTitles, texts);
        select(0);
    }

    void select(int row) {
        setIndex(kTitles, row);
        showButtons();
    }

    void showButtons() {
        enable(kUp, index(kTitles) != 0);
        enable(kDown, index(kTitles) != rowCount(kTitles) - 1);
    }

    // The row that has this title already, after a message; -1 when there is none.
    int takenBy(const QString& title) {
        const int row = int(rows(kTitles).indexOf(title));
        if (row >= 0)
            messageBox("已經有相同的標題!");
        return row;
    }

    void add() {
        if (QString title; kiv_ShowEditDlg("增加", "標題欄:", title)) {
            const int same = takenBy(title);
            select(same >= 0 ? same : addRow(kTitles, title));
        }
    }

    void change() {
        const int row = index(kTitles);
        if (QString title = text(kTitles);
            row >= 0 && kiv_ShowEditDlg("修改", "標題欄:", title) && takenBy(title) < 0)
            setRowText(kTitles, row, title);
    }

    void remove() {
        if (const int row = rowToDelete(*this, kTitles); row >= 0)
            deleteRow(*this, kTitles, row);
        showButtons();
    }

    void move(int step) {
        moveSelectedRow(*this, kTitles, step);
        showButtons();
    }

    void restore() {
        if (askYesNo("真要恢復系統默認表格樣式?"))
            showTitles(GetDefaultFormTitles(Form(shown)));
    }

    const FormTitles titlesAtStart = ReadFormTitleFile();
    FormTitles titles = titlesAtStart;
    int shown = 0; // the form whose titles the list holds
};

} // namespace

void cmd_ExcelFormDef() { CExcelFormDlg().exec(); }
