#include "kivoffice/quotation/output_dialog.h"

#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/quotation/area_items_dialog.h"
#include "kivoffice/quotation/furniture_list.h"
#include "kivoffice/quotation/product_tables.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "widgets/diagram.h"

namespace {

constexpr char kSection[] = "CQuoOutPutDlg", kFileKey[] = "m_sFileName";

class CQuoOutPutDlg : public Dialog, QuotationOptions {
public:
    static constexpr int kDrawTables = 206;
    QStringList furnList; // for the tables: another window may write the file before they are drawn

    explicit CQuoOutPutDlg(const QString& file);
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return statistics.BuildStatisticsLines() != linesAtStart; }

private:
    enum Id {
        Floors = 1000,
        Areas = 1001,
        HideDiscount = 1002,
        ShowPictures = 1004,
        PictureWidth = 1005,
        PictureHeight = 1006,
        Wireframe = 1017,
        Template = 1018,
        File = 1033,
        NoEmptyDescriptions = 1038,
        Coloured = 1081,
        Browse = 1297,
    };
    enum Bitmap { Delete = 133, Edit = 144, Up = 765, Down = 766 };

    Control tool(int id, Bitmap bitmap, const QString& name, std::function<void()> handler);
    void layOutLists();
    void layOutOptions();
    Remembered remembered();

    void browse();
    void load();
    bool save();
    void enablePictureOptions();
    void showTemplate();

    tagQuoFlrArea& floor() { return statistics.floors[index(Floors)]; }
    void listAreas();
    void moveFloor(int step);
    void moveArea(int step);
    void deleteFloor();
    void deleteArea();
    void editArea();

    void sendToWorkbook();
    void sendToDrawing();
    void sendToManagementSystem();

    const bool free; // the user says which file
    QString m_sFileName;
    QuotationStatistics statistics;
    QStringList linesAtStart; // of the statistics
};

CQuoOutPutDlg::CQuoOutPutDlg(const QString& file)
    : Dialog(129, "報價數據輸出"), free(file.isEmpty()), m_sFileName(file) {
    row(label("數據文件:"), edit(File, m_sFileName).readOnly().width(480),
        button(Browse, "瀏覽...", [this] { browse(); }));
    layOutLists();
    layOutOptions();
    buttons(button(1008, "輸出到 excel >>", [this] { sendToWorkbook(); }),
            button(1009, "輸出到 ACAD >>", [this] { sendToDrawing(); }),
            button(1007, "輸出到家具管理系統 >>", [this] { sendToManagementSystem(); }));
    buttons(ok("存盤退出"), cancel(), help("CQuoOutPutDlg"));
}

Control CQuoOutPutDlg::tool(int id, Bitmap bitmap, const QString& name, std::function<void()> handler) {
    const Control made = button(id, {}, std::move(handler)).name(name).tip(name);
    setPixmap(id, diagram(QString(":/kivoffice/%1.svg").arg(int(bitmap))));
    return made;
}

void CQuoOutPutDlg::layOutLists() {
    columns(group("樓層", list(Floors).lines(8).onChange([this] { listAreas(); }),
                  buttons(tool(1010, Up, "樓層上移", [this] { moveFloor(-1); }),
                          tool(1011, Down, "樓層下移", [this] { moveFloor(1); }),
                          tool(1012, Delete, "刪除樓層", [this] { deleteFloor(); }))),
            group("區域", list(Areas).lines(8).onDoubleClick([this] { editArea(); }),
                  buttons(tool(1013, Up, "區域上移", [this] { moveArea(-1); }),
                          tool(1014, Down, "區域下移", [this] { moveArea(1); }),
                          tool(1015, Delete, "刪除區域", [this] { deleteArea(); }),
                          tool(1247, Edit, "修改區域的產品", [this] { editArea(); }))));
}

void CQuoOutPutDlg::layOutOptions() {
    // Only what the quotation's list would write as 0 is refused: a factor may also change the currency.
    constexpr double kLeastPicture = 1, kLeastFactor = 0.001, kAnySize = 1e9;
    columns(
        group("圖片",
              row(check(ShowPictures, "顯示圖片", m_nShowpic).onChange([this] { enablePictureOptions(); })),
              row(radio(Coloured, "彩色圖片", m_isXk), radio(Wireframe, "線框圖片", m_isXk)),
              row(label("圖片寬:"), edit(PictureWidth, m_dPicx).range(kLeastPicture, kAnySize)),
              row(label("圖片高:"), edit(PictureHeight, m_dPicy).range(kLeastPicture, kAnySize))),
        group("報價單",
              row(label("折扣:"), edit(1003, m_dDiscount).range(kLeastFactor, kAnySize), label("九折填 0.9")),
              row(check(HideDiscount, "隱藏折扣", m_nHideDiscount).onChange([this] { showTemplate(); })),
              row(check(1091, "輸出編碼項", m_bShowCode))));
    row(check(NoEmptyDescriptions, "當不顯示圖片時, 內容為空的\"描述\"不顯示 (可以節省紙張)", m_NotShowVoid)
            .name("不顯示空描述"));
    row(label("使用模板:"), label(Template, {}));
}

Remembered CQuoOutPutDlg::remembered() {
    return {kSection,
            {{kFileKey, m_sFileName},
             {"m_dPicx", m_dPicx},
             {"m_dPicy", m_dPicy},
             {"m_dDiscount", m_dDiscount},
             {"m_nShowpic", m_nShowpic},
             {"m_nHideDiscount", m_nHideDiscount},
             {"m_isXk", m_isXk},
             {"m_NotShowVoid", m_NotShowVoid},
             {"m_bShowCode", m_bShowCode}}};
}

void CQuoOutPutDlg::onInit() {
    remembered().readExcept({free ? nullptr : &m_sFileName});
    updateData(false);
    enable(Browse, free);
    load();
    enablePictureOptions();
    showTemplate();
}

void CQuoOutPutDlg::onOk() {
    if (!updateData() || !save())
        return;
    remembered().write();
    endDialog(OK);
}

void CQuoOutPutDlg::browse() {
    QString chosen = m_sFileName, path;
    if (!mayLoseInput() || !chooseFileToOpen(chosen, kStatisticsFilter) || !acedFindFile(chosen, path))
        return;
    m_sFileName = chosen;
    setText(File, chosen);
    load();
}

void CQuoOutPutDlg::load() {
    clearRows(Floors);
    statistics = ReadQuotationStatistics(m_sFileName);
    linesAtStart = statistics.BuildStatisticsLines();
    for (const tagQuoFlrArea& each : statistics.floors)
        addRow(Floors, each.floor);
    setIndex(Floors, 0);
    listAreas();
}

// Nothing of a refused file is listed, so saving would empty it.
bool CQuoOutPutDlg::save() {
    return m_sFileName.isEmpty() || statistics.refused ||
           writeStatistics(statistics, statistics.BuildStatisticsLines(), m_sFileName);
}

void CQuoOutPutDlg::enablePictureOptions() {
    const bool shown = isChecked(ShowPictures);
    for (int id : {PictureWidth, PictureHeight, Coloured, Wireframe})
        enable(id, shown);
    enable(NoEmptyDescriptions, !shown);
    if (shown)
        setChecked(NoEmptyDescriptions, false);
}

void CQuoOutPutDlg::showTemplate() {
    m_nHideDiscount = isChecked(HideDiscount);
    if (QString path; FindQuotationTemplate(*this, path))
        setText(Template, path);
}

void CQuoOutPutDlg::listAreas() {
    setRows(Areas, index(Floors) < 0 ? QStringList() : floor().areas);
    setIndex(Areas, 0);
}

void CQuoOutPutDlg::moveFloor(int step) {
    if (const int from = moveSelectedRow(*this, Floors, step); from >= 0)
        std::swap(statistics.floors[from], statistics.floors[from + step]);
}

void CQuoOutPutDlg::moveArea(int step) {
    if (const int from = moveSelectedRow(*this, Areas, step); from >= 0)
        floor().areas.swapItemsAt(from, from + step);
}

void CQuoOutPutDlg::deleteFloor() {
    const int row = index(Floors);
    if (row < 0 || !askYesNo(QString("真要刪除 [%1] 樓層的統計數據?").arg(text(Floors))))
        return;
    statistics.floors.erase(statistics.floors.begin() + row);
    deleteRow(*this, Floors, row);
    listAreas();
}

void CQuoOutPutDlg::deleteArea() {
    const int row = index(Areas);
    if (row < 0 ||
        !askYesNo(QString("真要刪除 [%1] 樓層 [%2] 區域的統計數據?").arg(text(Floors), text(Areas))))
        return;
    floor().areas.removeAt(row);
    deleteRow(*this, Areas, row);
}

void CQuoOutPutDlg::editArea() {
    if (index(Areas) < 0)
        return;
    const QString floorName = text(Floors), area = text(Areas);
    CQuoDataAsseDlg dialog(floorName, area, true);
    dialog.items = statistics.LoadAreaItems(floorName, area);
    if (dialog.exec() != OK)
        return;
    statistics.RemoveAreaLines(floorName, area);
    statistics.addItems(floorName, area, dialog.items);
}

// The quotation's list has three decimals of the factor, too few for some exchange rates.
void CQuoOutPutDlg::sendToWorkbook() {
    if (!updateData() || !WriteFurnList(statistics, *this))
        return;
    if (const QString counted = kiv_FtoS(m_dDiscount, 3); counted != kiv_FtoS(m_dDiscount, 6))
        messageBox(QString("折扣只算三位小數，這份報價單按 %1 計算。").arg(counted));
    openQuotationSheet();
}

void CQuoOutPutDlg::sendToDrawing() {
    if (!updateData() || !WriteFurnList(statistics, *this) ||
        !kiv_AddLineToFile(kQuotationSheet.file, "null") ||
        !kiv_ReadStringFile(kQuotationSheet.file, furnList))
        return;
    if (askYesNo("是否保存數據?") && !save())
        return;
    remembered().write();
    endDialog(kDrawTables);
}

void CQuoOutPutDlg::sendToManagementSystem() {
    if (!updateData())
        return;
    const QStringList lines = statistics.BuildStatisticsLines();
    if (lines.size() == 1) {
        acedAlert("無數據!");
        return;
    }
    QString path;
    if (!chooseFileToSave(path, "家具管理系統文件(*.txt)", "txt"))
        return;
    if (WriteLinesToFile(lines, path))
        messageBox("成功將報價數據轉換為家具管理系統文件:\n\n" + path, Buttons::Ok, Icon::Information);
    else
        acedAlert("轉換數據出錯!");
}

} // namespace

void offerForOutput(const QString& file) { kiv_W(kSection, kFileKey, file); }

void outputQuotation(const QString& file) {
    CQuoOutPutDlg dialog(file);
    if (dialog.exec() == CQuoOutPutDlg::kDrawTables)
        OutputProductTable(dialog.furnList);
}

void cmd_OutputQuoData() { outputQuotation(); }
