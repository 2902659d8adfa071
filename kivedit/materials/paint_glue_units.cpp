#include "kivedit/materials/paint_glue_units.h"

#include "kivadd/material/material_dialogs.h"
#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/plain_number.h"

#include <algorithm>

namespace {

constexpr int kTypeTabs = 1507, kGramsList = 1054, kUnitLabel = 1150, kUnitChoice = 1198, kUnitEffect = 1178,
              kSameForAll = 1187;
constexpr int kGramsColumn = 4;

tagBdMaterial materialOf(const tagPaintGlueUnitData& row) {
    return {{}, row.name, row.code, row.type, row.thickness};
}

const tagPaintGlueUnitData* storedRow(const MaterialFiles& files, const tagBdMaterial& material) {
    const std::vector<tagPaintGlueUnitData>& rows = files.paintAndGlue().rows;
    const auto found = std::ranges::find(rows, material, materialOf);
    return found == rows.end() ? nullptr : &*found;
}

} // namespace

CMatPaintGlueUnitDlg::CMatPaintGlueUnitDlg(const std::vector<tagBdMaterial>& library)
    : Dialog(678, "油漆膠水單位以及平方米與克之間的轉換關系"), library(library) {
    const Control unit =
        row(label(kUnitLabel, {}),
            choice(kUnitChoice, {kPerSquareMetre, kPerGram}).name("單位").onChange([this] { takeUnit(); }),
            label(kUnitEffect, {}).width(300));
    Control materials = report(kGramsList, {{"名稱", 160},
                                            {"代號", 80, Column::Centre},
                                            {"類型", 0},
                                            {"厚度", 50, Column::Centre},
                                            {"1 平方米相當的\"克\"數", 180, Column::Centre}});
    column(tabs(kTypeTabs, {"油漆", "膠水"}).name("類型").onChange([this] { showTab(); }),
           group("", unit,
                 columns(materials.name("材料").lines(8).onDoubleClick([this] { askForGrams(); }),
                         column(button(1011, "1 平方米 = ？克", [this] { askForGrams(); }).name("克數"),
                                button(kSameForAll, "全同", [this] { sameGramsForAll(); }).name("全同")))));
    buttons(ok("確認"), cancel(), help("CMatPaintGlueUnitDlg"));
}

CMatPaintGlueUnitDlg::Table CMatPaintGlueUnitDlg::tableOfLibrary() const {
    const MaterialFiles files;
    Table made;
    kiv_GetPaintGlueUnit(made.paintUnit, made.glueUnit);
    if (library.empty()) // perhaps it only can't be read, and that mustn't cost the grams
        made.rows = files.paintAndGlue().rows;
    for (const tagBdMaterial& m : library) {
        if (!m.IsPaintMat() && !m.IsGlueMat())
            continue;
        const tagPaintGlueUnitData* stored = storedRow(files, m);
        made.rows.push_back(
            {m.name, m.code, m.m_type, m.thickness, stored ? stored->gramsPerSquareMetre : ""});
    }
    return made;
}

// Another window may have written the table since this one was opened.
void CMatPaintGlueUnitDlg::takeOthersChanges() {
    const Table theirs = tableOfLibrary();
    for (const auto& [name, unit] : {std::pair{"油漆", &Table::paintUnit}, {"膠水", &Table::glueUnit}}) {
        if (!keepsMine(name + QString("的價格單位"), {(tableAtStart.*unit).toUtf8()},
                       {(table.*unit).toUtf8()}, {(theirs.*unit).toUtf8()}))
            table.*unit = theirs.*unit;
    }
    table.rows = mergedList(tableAtStart.rows, table.rows, theirs.rows, [](const tagPaintGlueUnitData& row) {
        return ListEntry{QStringList{row.name, row.code, row.type, row.thickness}.join(' '),
                         row.gramsPerSquareMetre.toUtf8()};
    });
}

void CMatPaintGlueUnitDlg::onInit() { showTab(); }

void CMatPaintGlueUnitDlg::onOk() {
    const WritingTurn turn;
    takeOthersChanges();
    for (const tagPaintGlueUnitData& row : table.rows) {
        if (row.gramsPerSquareMetre.isEmpty() && unitOf(row.type) == kPerGram) {
            messageBox(QString("%1將按<克>為單位進行統計,\n但有些%1還未指定平方米與克之間的對應關系!")
                           .arg(row.type));
            return;
        }
    }
    if (kiv_WritePaintGlueUnitDataFile(table.paintUnit, table.glueUnit, table.rows))
        endDialog(OK);
}

QString CMatPaintGlueUnitDlg::shownType() const { return text(kTypeTabs); }

QString& CMatPaintGlueUnitDlg::unitOf(const QString& type) {
    return type == "油漆" ? table.paintUnit : table.glueUnit;
}

tagPaintGlueUnitData* CMatPaintGlueUnitDlg::selectedRow() {
    const int row = index(kGramsList);
    return row < 0 ? nullptr : &table.rows[rowData(kGramsList, row)];
}

void CMatPaintGlueUnitDlg::showTab() {
    const QString type = shownType();
    setText(kUnitLabel, type + "的價格單位為");
    setText(kSameForAll, type + "全同");
    clearRows(kGramsList);
    for (int i = 0; i < int(table.rows.size()); ++i) {
        const tagPaintGlueUnitData& m = table.rows[i];
        if (m.type != type)
            continue;
        const int row = addRow(kGramsList, {m.name, m.code, m.type, m.thickness, m.gramsPerSquareMetre});
        setRowData(kGramsList, row, i);
        setRowIcon(kGramsList, row, kiv_BdMat_Icon(type));
    }
    setIndex(kUnitChoice, findRow(kUnitChoice, unitOf(type)));
    takeUnit();
}

void CMatPaintGlueUnitDlg::takeUnit() {
    const QString unit = unitOf(shownType()) = text(kUnitChoice);
    setText(kUnitEffect,
            QString(", %1將以<%2>為單位進行統計輸出").arg(shownType(), unit == kPerGram ? "克" : "平方米"));
}

void CMatPaintGlueUnitDlg::askForGrams() {
    const tagPaintGlueUnitData* selected = selectedRow();
    if (!selected)
        return;
    QString grams = selected->gramsPerSquareMetre;
    if (!kiv_ShowEditDlg("1 平方米= ? 克", "克數:", grams) || grams.trimmed().isEmpty())
        return;
    for (tagPaintGlueUnitData& row : table.rows) {
        if (materialOf(row) == materialOf(*selected))
            row.gramsPerSquareMetre = grams.trimmed();
    }
    setRowText(kGramsList, index(kGramsList), grams.trimmed(), kGramsColumn);
}

void CMatPaintGlueUnitDlg::sameGramsForAll() {
    const tagPaintGlueUnitData* selected = selectedRow();
    if (!selected || !askYesNo(QString("全部設為 1平方米 = %1 克!").arg(selected->gramsPerSquareMetre)))
        return;
    for (tagPaintGlueUnitData& row : table.rows) {
        if (row.type == selected->type)
            row.gramsPerSquareMetre = selected->gramsPerSquareMetre;
    }
    showTab();
}

bool LookUpPaintGlueEqualValue(const tagBdMaterial& material, double& grams) {
    const MaterialFiles files;
    const tagPaintGlueUnitData* row = storedRow(files, material);
    if (row)
        grams = leadingNumber(plainNumber(row->gramsPerSquareMetre));
    else
        files.complainOnce("有些油漆或膠水沒有指定油漆膠水的對應克數,\n"
                           "請從<工料>菜單中選擇<油漆膠水單位>功能來指定,\n否則輸出結果將為0克!");
    return row;
}

void cmd_PaintGlueUnit() {
    std::vector<tagBdMaterial> library;
    kiv_ReadMatLibData(library);
    CMatPaintGlueUnitDlg(library).exec();
}
