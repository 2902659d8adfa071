#include "kivadd/material/material_dialogs.h"
#include "kivadd/material/material_remarks.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivadd/shell/texts.h"
#include "kivedit/reports/bill/detail_dialog.h"
#include "kivedit/reports/typed_boards/board_list.h"
#include "kivedit/reports/typed_boards/typed_reports.h"
#include "platform/dialogs/messages.h"
#include "platform/host/workbook.h"

#include <QFileInfo>
#include <QIcon>

#include <numeric>

// "ReportNoDwg": reports over boards that are typed in, before anything is drawn.

namespace {

struct CReportNoDwgDataDlg : Dialog {
    VirtualBd board;

    explicit CReportNoDwgDataDlg(VirtualBd edited = {}) : Dialog(167, "板件數據"), board(std::move(edited)) {
        const auto size = [this](int id, double& value) {
            return edit(id, value).range(VirtualBd::kSmallest, VirtualBd::kLargest);
        };
        row(label("名稱"), edit(1058, board.name).width(180));
        row(label("代號"), edit(1136, board.partNo).width(180));
        row(label("長"), size(1011, board.length));
        row(label("寬"), size(1003, board.width));
        row(label("厚"), size(1004, board.thickness));
        row(label("數量"), edit(1118, board.quantity).range(1, VirtualBd::kMostBoards));
        buttons(ok("確認"), cancel());
    }

    void onOk() override {
        if (!updateData())
            return;
        board.name = board.name.trimmed();
        board.partNo = board.partNo.trimmed();
        if (board.name.isEmpty() && board.partNo.isEmpty())
            messageBox("名稱,代號中必須有一個不為空!");
        else
            endDialog(OK);
    }
};

struct CReportNoDwgOutPutDlg : RememberingDialog {
    enum Report { Bill, Other }; // the others take only the batch
    int m_nBatch = 1;
    bool inch = false;
    int m_nLineNum = 6;
    bool m_bToExcel = false;

    explicit CReportNoDwgOutPutDlg(Report report) : RememberingDialog(169, "報表輸出") {
        const auto forBill = [report](Control control) {
            return report == Bill ? control : control.disabled();
        };
        row(label("批量:"), edit(1012, m_nBatch).range(1, kLargestBatch));
        row(label("預留行數:"), forBill(edit(1079, m_nLineNum).range(1, 10000)));
        row(forBill(check(1008, "輸出到Excel", m_bToExcel)));
        row(forBill(check(1045, "以英寸為單位輸出", inch).hidden()));
        buttons(ok("確認"), cancel(), help("CReportNoDwgOutPutDlg", {}));
    }

    Remembered remembered() override {
        return {"CReportNoDwgOutPutDlg",
                {{"m_nBatch", m_nBatch}, {"m_nLineNum", m_nLineNum}, {"m_bToExcel", m_bToExcel}}};
    }
};

class CReportNoDwgDlg : public Dialog {
public:
    // The bill asks for a point in the drawing, so the dialog makes way for it.
    static constexpr int kBillWanted = 500;

    CReportNoDwgDlg() : Dialog(166, "報表生成器") {
        group("數據文件", row(label(kFileName, "當前文件名").name("當前文件名")),
              buttons(button(1041, "打開 ...", [this] { openFile(); }),
                      button(1012, "保存 ...", [this] { save(); }),
                      button(1069, "另存為 ...", [this] { saveAs(); })));
        columns(boardTable(),
                column(button(1010, "增加", [this] { add(); }), button(1247, "修改", [this] { change(); }),
                       button(1065, "刪除", [this] { removeSelected(); }),
                       button(1264, "清空", [this] { clear(); }),
                       button(1236, "材料", [this] { assignMaterials(); })));
        group("報表", row(button(1071, "零件明細表 >>", [this] { askForBill(); }),
                          button(1073, "投料明細表 >>", [this] { runWithBatch(reportFeedingDetail); }),
                          button(1072, "原材料統計表 >>", [this] { runWithBatch(reportPrices); }),
                          button(1074, "工藝流程表 >>", [this] { runProcesses(); })));
        buttons(ok("確認"), cancel(), help("CReportNoDwgDlg", "幫助"));
    }

    // After the bill the list is still at hand: reading its file again could only lose what isn't in it.
    void onInit() override {
        if (QString last;
            !std::exchange(shownBefore, true) && kiv_R(kSection, kFileKey, last) && !last.isEmpty())
            typed.open(last);
        setText(kFileName, typed.fileName());
        refill(boards.empty() ? std::vector<int>{} : std::vector{0});
    }

    void onOk() override { saveAndEnd(OK); }
    bool hasUnsaved() const override { return typed.isChanged(); }

    void runBill() const {
        const ListSubject file = subject();
        reportDetailTable(boards, billBatch, billOutput);
    }

private:
    enum { kFileName = 1033, kBoards = 1054 };
    static constexpr char kSection[] = "CReportNoDwgDlg", kFileKey[] = "m_sFileName";

    Control boardTable() {
        std::vector<Column> titles{{"序號", 64}, {"名稱", 130}, {"代號", 90}, {"長", 66},
                                   {"寬", 66},   {"厚", 50},    {"數量", 60}, {"材料", 64}};
        for (Column& title : titles)
            title.align = Column::Centre;
        return report(kBoards, titles).name("板件").multi().lines(12).onDoubleClick([this] { change(); });
    }

    void refill(const std::vector<int>& selected = {}) {
        const QIcon icon = kiv_BdMat_Icon("纖維板");
        clearRows(kBoards);
        int number = 0;
        for (const VirtualBd& board : boards) {
            const QStringList cells{QString::number(++number),
                                    board.name,
                                    board.partNo,
                                    kiv_FtoS(board.length, 1),
                                    kiv_FtoS(board.width, 1),
                                    kiv_FtoS(board.thickness, 1),
                                    QString::number(board.quantity),
                                    board.boardMats.empty() ? "" : "已指定"};
            setRowIcon(kBoards, addRow(kBoards, cells), icon);
        }
        selectRows(kBoards, selected);
        for (int report : {1071, 1072, 1073, 1074})
            enable(report, !boards.empty());
    }

    void openFile() {
        if (mayLoseInput() && typed.askAndOpen()) {
            setText(kFileName, typed.fileName());
            refill();
        }
    }

    Saving save() { return showName(typed.save()); }
    Saving saveAs() { return showName(typed.saveAs()); }
    Saving showName(Saving outcome) {
        setText(kFileName, typed.fileName());
        // Another window may have changed some, or added its own.
        refill(rowCount(kBoards) == int(boards.size()) ? selectedRows(kBoards) : std::vector<int>{});
        return outcome;
    }

    // After the bill the boards are still here; after OK only their file is.
    void saveAndEnd(int result) {
        const Saving outcome = save();
        if (result == OK && (outcome == Saving::Failed || (outcome == Saving::Cancelled && !boards.empty())))
            return;
        kiv_W(kSection, kFileKey, typed.fileName());
        endDialog(result);
    }

    void add() {
        if (CReportNoDwgDataDlg dialog; dialog.exec() == OK) {
            boards.push_back(dialog.board);
            refill({int(boards.size()) - 1});
        }
    }

    void change() {
        const std::vector<int> rows = selectedRows(kBoards);
        if (rows.size() != 1)
            return;
        if (CReportNoDwgDataDlg dialog(boards[rows[0]]); dialog.exec() == OK) {
            boards[rows[0]] = dialog.board;
            refill(rows);
        }
    }

    void removeSelected() {
        if (const std::vector<int> rows = rowsToDelete(*this, kBoards); !rows.empty())
            remove(rows);
    }

    void clear() {
        if (!boards.empty() && askToDelete(typed.isChanged() ? "所做的修改還沒有保存。" : "")) {
            std::vector<int> rows(boards.size());
            std::iota(rows.rbegin(), rows.rend(), 0);
            remove(rows);
        }
    }

    void remove(const std::vector<int>& rows) {
        typed.remove(rows);
        setText(kFileName, typed.fileName());
        refill();
    }

    void assignMaterials() {
        const std::vector<int> rows = selectedRows(kBoards);
        if (rows.empty())
            return;
        VirtualBd& first = boards[rows[0]];
        const BoardMakeup former = first;
        if (!kiv_RectBdMatAssign(first.length, first.width, first.thickness, first.boardMats, first.edgeMats))
            return;
        bool hadOthers = false;
        for (int row : rows) {
            VirtualBd& board = boards[row];
            hadOthers |= hadOtherMaterials(board, former, first);
            board.boardMats = first.boardMats;
            board.edgeMats = first.edgeMats;
            tellMisfit(board.name.isEmpty() ? board.partNo : board.name, board.boardMats, board.thickness);
        }
        refill(rows);
        if (hadOthers)
            messageBox(kOthersReplaced);
    }

    void askForBill() {
        CReportNoDwgOutPutDlg options(CReportNoDwgOutPutDlg::Bill);
        if (options.exec() != OK)
            return;
        billBatch = options.m_nBatch;
        billOutput = {options.m_nLineNum, options.inch, options.m_bToExcel};
        saveAndEnd(kBillWanted);
    }

    void runWithBatch(void (*run)(const TypedBoards&, int batch)) {
        const ListSubject file = subject();
        if (CReportNoDwgOutPutDlg options(CReportNoDwgOutPutDlg::Other); options.exec() == OK)
            run(boards, options.m_nBatch);
    }

    void runProcesses() {
        const ListSubject file = subject();
        reportProcesses(boards);
    }

    ListSubject subject() const { return ListSubject(QFileInfo(typed.fileName()).completeBaseName()); }

    BoardList typed;
    TypedBoards& boards = typed.boards;
    bool shownBefore = false;
    int billBatch = 1;
    DetailOutput billOutput;
};

} // namespace

void cmd_ReportNoDwg() {
    const CCadCommandStart command;
    CReportNoDwgDlg generator;
    while (generator.exec() == CReportNoDwgDlg::kBillWanted)
        generator.runBill();
}
