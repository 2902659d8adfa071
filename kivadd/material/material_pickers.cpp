#include "kivadd/material/material_dialogs.h"
#include "kivadd/material/vertex_ranges.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"

#include <algorithm>

namespace {

constexpr int kLayerTabs = 1060;
constexpr int kLayerList = 1141;
constexpr int kEdgeTabs = 1507;
constexpr int kEdgeList = 1044;

// The types that the tabs stand for, in their order.
const QStringList kLayerTypes{"面材", "其它人造板", "刨花板", "纖維板", "膠合板", "細木工板",
                              "薄木", "木方",       "金屬",   "塑料",   "玻璃"};
const QStringList kEdgeTypes{"木方", "封邊帶"};

int tabOf(const QStringList& types, const QString& type, int otherwise) {
    const auto found = std::ranges::find_if(types, [&](const QString& t) { return sameText(t, type); });
    return found == types.end() ? otherwise : int(found - types.begin());
}

void takeSelected(const Dialog& dialog, int list, tagBdMaterial& m) {
    if (const int row = dialog.index(list); row >= 0)
        kiv_BdMat_GetItemData(dialog, list, row, m);
}

// The chosen material stays selected, with the price that it has now.
void showMaterials(Dialog& dialog, int list, const std::vector<tagBdMaterial>& offered, const QString& type,
                   tagBdMaterial& chosen) {
    dialog.clearRows(list);
    for (const tagBdMaterial& m : offered) {
        if (!sameText(m.m_type, type))
            continue;
        const int row = dialog.rowCount(list);
        kiv_BdMat_SetListItem(dialog, list, row, m);
        if (m == chosen)
            dialog.setIndex(list, row);
    }
    takeSelected(dialog, list, chosen);
}

bool isChosen(const tagBdMaterial& m) {
    if (m.name.isEmpty())
        messageBox("請選擇一種材料!");
    return !m.name.isEmpty();
}

} // namespace

CMatBdDlg::CMatBdDlg() : RememberingDialog(154, "板件的面材與基材") {
    column(tabs(kLayerTabs, kLayerTypes).onChange([this] { showTab(); }),
           report(kLayerList, kiv_BdMat_Columns({340, 200, 0, 100, 0, 0, 0, 0}))
               .lines(9)
               .onChange([this] { takeSelected(*this, kLayerList, Data); })
               .onDoubleClick([this] { onOk(); }));
    row(label("1 邊余量:"), edit(1002, allowance[0]), label("2 邊余量:"), edit(1057, allowance[1]),
        label("3 邊余量:"), edit(1058, allowance[2]), label("4 邊余量:"), edit(1059, allowance[3]));
    label("面材在四邊的余量與系統參數設置中的開料加工余量不一樣,   指的是面材的實際尺寸與板的外形尺寸的差值");
    buttons(ok("確認"), cancel(), help("CMatBdDlg", "幫助"));
}

Remembered CMatBdDlg::remembered() { return {"CMatBdDlg", {{"Data.m_type", Data.m_type}}}; }

void CMatBdDlg::onInit() {
    if (!typeGiven)
        remembered().read();
    setIndex(kLayerTabs, tabOf(kLayerTypes, Data.m_type, 0));
    showTab();
    focus(kLayerList);
}

// Only a surface sheet, the first tab, may differ in size from the board.
void CMatBdDlg::showTab() {
    const int tab = index(kLayerTabs);
    for (int id : {1002, 1057, 1058, 1059})
        enable(id, tab == 0);
    showMaterials(*this, kLayerList, offered, kLayerTypes.value(tab), Data);
}

void CMatBdDlg::onOk() {
    if (!isChosen(Data) || !updateData())
        return;
    if (index(kLayerTabs) != 0 || !Data.IsSurfaceMat()) {
        allowance = {};
        updateData(false);
    }
    RememberingDialog::onOk();
}

CMatEdgeDlg::CMatEdgeDlg(int vertexCount) : Dialog(155, "板件的封邊材料") {
    const Control materials =
        column(tabs(kEdgeTabs, {"封邊木方", "封邊線條"}).onChange([this] { showTab(); }),
               report(kEdgeList, kiv_BdMat_Columns({160, 100, 0, 60, 0, 0, 0, 0}))
                   .lines(10)
                   .onChange([this] { takeMaterial(); })
                   .onDoubleClick([this] { onOk(); }));
    const QStringList vertices = vertexNumbers(vertexCount - 1);
    columns(
        materials,
        column(
            row(label("從"), choice(1101, Data.from, vertices), label("到"), choice(1065, Data.to, vertices)),
            row(label("開始端余量:"), edit(1063, Data.startAllowance)),
            row(label("結束端余量:"), edit(1064, Data.endAllowance)),
            check(1512, "封邊厚度隨材料", Data.thicknessFromMaterial).onChange([this] { showSizes(); }),
            row(label("封邊厚度(&T):"), edit(1509, Data.bandThickness)),
            check(1511, "封邊高度 = 板厚", Data.heightIsBoardThickness).onChange([this] { showSizes(); }),
            row(label("封邊高度(&H):"), edit(1510, Data.bandHeight))));
    label(
        "封邊的開始與結束端余量與系統參數設置中的開料加工余量不一樣,   指的是封邊的實際長度與板的邊長的差值");
    buttons(ok("確認"), cancel(), help("CMatEdgeDlg"));
}

void CMatEdgeDlg::onInit() {
    setIndex(kEdgeTabs, tabOf(kEdgeTypes, Data.m_type, 1));
    showTab();
    showSizes();
    focus(kEdgeList);
}

void CMatEdgeDlg::showTab() {
    showMaterials(*this, kEdgeList, offered, kEdgeTypes.value(index(kEdgeTabs)), Data);
}

// Timber is planed to a thickness that the user types; tape in its place is as thick as it comes. Whoever
// only looks at tape finds the typed one again.
void CMatEdgeDlg::takeMaterial() {
    const bool wasTimber = Data.IsEdgeWoodCube();
    takeSelected(*this, kEdgeList, Data);
    if (wasTimber && !Data.IsEdgeWoodCube())
        isPlaned = !isChecked(1512);
    if (isPlaned && wasTimber != Data.IsEdgeWoodCube())
        setChecked(1512, wasTimber);
    showSizes();
}

void CMatEdgeDlg::showSizes() {
    enable(1509, !isChecked(1512));
    enable(1510, !isChecked(1511));
}

void CMatEdgeDlg::onOk() {
    if (isChosen(Data) && updateData())
        endDialog(OK);
}

CSelectCurMatDlg::CSelectCurMatDlg(const QStringList& texts) : Dialog(1600, "選擇材料") {
    list(1054, selected, texts).lines(12).onDoubleClick([this] { onOk(); });
    buttons(ok(), cancel());
}
