/*
 * Asks what the bill of materials shall count: the current drawing, other files with a batch for
 * each, and the form of the output. The rows of the file list and the vector `drawings` stand in
 * the same order, so a row number serves as an index and each change is made to both. The simple
 * settings are remembered by the base class, while the list of files is kept in a variable of this
 * file after OK.
 */
#include "kivedit/reports/bill/detail_dialog.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/messages.h"
#include "platform/dialogs/messages.h"

namespace {

enum { kDrawings = 1042, kOtherDrawings = 1035, kCurrentDrawing = 1154, kToExcel = 1036 };

std::vector<OtherDrawing> lastDrawings; // offered again until the program ends

// Asks for the batch of one file, starting from the number that was remembered.
struct CBatchDlg : RememberingDialog {
    int m_batch = 1;

    CBatchDlg() : RememberingDialog(393, "套數") {
        row(label("套數："), edit(1002, m_batch).range(1, kLargestBatch));
        buttons(ok("確認"), cancel());
    }
    Remembered remembered() override { return {"CBatchDlg", {{"m_batch", m_batch}}}; }
};

QStringList cellsOf(const OtherDrawing& drawing) { return {QString::number(drawing.batch), drawing.path}; }

} // namespace

CDetailTblDlg::CDetailTblDlg(bool partDrawings)
    : RememberingDialog(392, "明細表生成"), partDrawings(partDrawings) {
    // The boxes switch the controls that depend on them, so a batch or a file list can be edited
    // only while it counts.
    row(check(kCurrentDrawing, "統計當前圖形文件中的家具零件(&C)", m_curdwg).onAnyChange([this] {
        enable(1012, isChecked(kCurrentDrawing));
    }));
    row(label("當前圖形批量:"), edit(1012, m_batch).range(1, kLargestBatch));
    row(check(kOtherDrawings, "統計其它圖形文件中的家具零件(&O)", m_otherdwg).onAnyChange([this] {
        // The cast gives the braced list a single type; an enumerator beside plain integers would
        // not compile.
        for (int control : {int(kDrawings), 1010, 1056, 1065})
            enable(control, isChecked(kOtherDrawings));
    }));
    group("選擇其它圖形文件", columns(report(kDrawings, {{"批量", 64, Column::Right}, {"圖形文件", 380}})
                                          .lines(6)
                                          .onDoubleClick([this] { changeBatch(); }),
                                      column(button(1010, "選擇文件(&S)...", [this] { addDrawing(); }),
                                             button(1056, "批量(&B)...", [this] { changeBatch(); }),
                                             button(1065, "刪除 (&D)", [this] { removeDrawing(); }))));
    row(label("明細表預留行數(&L):"), edit(1118, m_num).range(0, 1000));
    row(check(kToExcel, "結果同時輸出到Excel(&E)", m_excel));
    row(check(1045, "Excel 中采用英寸表示(&I)", inch).hidden());
    buttons(ok("確認"), cancel(), help("CDetailTblDlg"));
}

// Neither the files nor `inch` are among the remembered values.
Remembered CDetailTblDlg::remembered() {
    return {"CDetailTblDlg",
            {{"m_batch", m_batch},
             {"m_curdwg", m_curdwg},
             {"m_excel", m_excel},
             {"m_otherdwg", m_otherdwg},
             {"m_num", m_num}}};
}

void CDetailTblDlg::onInit() {
    for (const OtherDrawing& drawing : lastDrawings)
        insertSorted(drawing);
    // The base's step comes before the settings below; in the other order, remembered values could
    // undo them.
    RememberingDialog::onInit();
    // For part drawings the other files are switched off and Excel is switched on, and both boxes
    // are locked that way.
    if (partDrawings) {
        setChecked(kOtherDrawings, false);
        setChecked(kToExcel);
        enable(kOtherDrawings, false);
        enable(kToExcel, false);
    }
}

void CDetailTblDlg::onOk() {
    if (!updateData())
        return;
    // Kept only once the entries are valid, so a cancelled dialog leaves the earlier list.
    lastDrawings = drawings;
    RememberingDialog::onOk();
}

// By their text: the batch first, then the path.
void CDetailTblDlg::insertSorted(const OtherDrawing& drawing) {
    // The batch is compared as text too, so 10 stands before 2.
    const QString line = cellsOf(drawing).join('\t');
    const auto later = std::ranges::find_if(drawings, [&](const OtherDrawing& other) {
        return line.compare(cellsOf(other).join('\t'), Qt::CaseInsensitive) < 0;
    });
    // The row comes first, because inserting into the vector makes `later` invalid.
    insertRow(kDrawings, int(later - drawings.begin()), cellsOf(drawing));
    drawings.insert(later, drawing);
}

void CDetailTblDlg::addDrawing() {
    QString path;
    CBatchDlg batch;
    // The batch is asked for only after a file was chosen, and a cancel of either adds nothing.
    if (!kiv_GetDwgFileName("選擇一圖形文件", false, path) || batch.exec() != OK)
        return;
    // A path stands in the list once. For a second time the existing row is selected and keeps its
    // batch.
    const auto same = std::ranges::find(drawings, path, &OtherDrawing::path);
    if (same == drawings.end())
        return insertSorted({batch.m_batch, path});
    messageBox("已經含有此圖形文件", Buttons::Ok, Icon::Warning, "警告");
    setIndex(kDrawings, int(same - drawings.begin()));
}

void CDetailTblDlg::changeBatch() {
    const int row = index(kDrawings);
    // The row is tested first, so without a selection no dialog opens. The changed row keeps its
    // place, and is sorted by its new batch when the list is offered again.
    if (CBatchDlg batch; row >= 0 && batch.exec() == OK) {
        drawings[row].batch = batch.m_batch;
        setRowCells(kDrawings, row, cellsOf(drawings[row]));
    }
}

// Vector and row are deleted together, or the later rows would point to the wrong files.
void CDetailTblDlg::removeDrawing() {
    if (const int row = index(kDrawings); row >= 0) {
        drawings.erase(drawings.begin() + row);
        deleteRow(*this, kDrawings, row, ThenSelect::Previous);
    }
}
