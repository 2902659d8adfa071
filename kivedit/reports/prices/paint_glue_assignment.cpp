#include "kivedit/reports/prices/paint_glue_assignment.h"

#include "kivadd/material/material_library.h"
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/texts.h"
#include "kivedit/materials/current_materials.h"
#include "platform/dialogs/messages.h"

#include <algorithm>

static const RecordFile kAssignmentFile{
    .name = "PGlueSet.dat",
    .header = "Paint & Glue DataVersion=1",
    .isRecord = isMaterialLine,
    .tidied = [](const QStringList& lines) { return materialLines(readMaterialLines(lines).materials); }};

void ReadPaintGlueAssignFile(std::vector<tagBdMaterial>& assignments) {
    assignments = readMaterialLines(kAssignmentFile.read()).materials;
}

bool WritePaintGlueAssignFile(const std::vector<tagBdMaterial>& assignments,
                              const std::vector<tagBdMaterial>& atStart) {
    return kAssignmentFile.write(materialLines(assignments), materialLines(atStart));
}

CMatAssignPaintGlueDlg::CMatAssignPaintGlueDlg(QStringList faces, QStringList others)
    : RememberingDialog(621, "板件的油漆/膠水給定以及材料統計的其它設置"), faceLabels(std::move(faces)),
      otherLabels(std::move(others)), paint{"油漆", "人造板不貼面材外表面", "所有木方", 1497,
                                            1499,   {*this, 1499}},
      glue{"膠水", "人造板之間", "所有封邊木方", 1498, 1500, {*this, 1500}} {
    const auto style = [this](int id, const QString& text) {
        return radio(id, text, m_AssignStyle).onChange([this] {
            updateData();
            showTargets();
        });
    };
    label("說明：同一種表面可以給定多種油漆或膠水(如底漆與面漆)；不用油漆或膠水的表面可以不給定。");
    row(label("給定方式:"), style(1501, "統一給定"), style(1502, "不同面材分開給定"),
        style(1503, "不同材料分開給定"));
    columns(layOut(paint, "油漆給定 (&O)", button(1006, "選擇(&S)...", [this] { assign(paint); }),
                   button(1325, "刪除(&D)", [this] { takeBack(paint); })),
            layOut(glue, "膠水給定 (&G)", button(1011, "選擇(&F)...", [this] { assign(glue); }),
                   button(1326, "刪除(&R)", [this] { takeBack(glue); })));
    check(1089, "按材料庫中最新價格統計(&U)", m_bUpdatePrice);
    check(1045, "采用英寸輸出(&H)", inch).hidden();
    buttons(ok("繼續(&C)>"), cancel(), help("CMatAssignPaintGlueDlg"));
}

Control CMatAssignPaintGlueDlg::layOut(Coating& coating, const QString& title, Control choose,
                                       Control remove) {
    return group(title, choice(coating.targets).onChange([this, &coating] { showAssigned(coating); }),
                 coating.shown.brief().name(coating.type).lines(5),
                 buttons(choose.name("選擇" + coating.type), remove.name("刪除" + coating.type)));
}

Remembered CMatAssignPaintGlueDlg::remembered() {
    return {"CMatAssignPaintGlueDlg", {{"m_AssignStyle", m_AssignStyle}, {"m_bUpdatePrice", m_bUpdatePrice}}};
}

void CMatAssignPaintGlueDlg::onInit() {
    remembered().read();
    if (m_AssignStyle != Uniform && m_AssignStyle != ByFaceMaterial)
        m_AssignStyle = ByMaterial;
    updateData(false);
    ReadPaintGlueAssignFile(assignments);
    assignmentsAtStart = assignments;
    showTargets();
}

// A file that can't be written holds up the report only when changes would be lost.
void CMatAssignPaintGlueDlg::onOk() {
    if (WritePaintGlueAssignFile(assignments, assignmentsAtStart) || !hasUnsaved())
        RememberingDialog::onOk();
}

bool CMatAssignPaintGlueDlg::hasUnsaved() const {
    return materialLines(assignments) != materialLines(assignmentsAtStart);
}

QStringList CMatAssignPaintGlueDlg::targetsFromBefore(const QStringList& paints) const {
    const auto paintsOf = [this](std::vector<tagBdMaterial> materials) {
        std::erase_if(materials, [this](const tagBdMaterial& m) { return !sameText(m.m_type, paint.type); });
        return materialLines(materials);
    };
    if (paintsOf(assignments) != paintsOf(assignmentsAtStart))
        return {};
    QStringList targets = targetsOf(paint);
    targets.removeIf([&](const QString& target) {
        return std::ranges::none_of(assignments, [&](const tagBdMaterial& material) {
            return material.group == target && paints.contains(material.name);
        });
    });
    return targets;
}

QStringList CMatAssignPaintGlueDlg::targetsOf(const Coating& coating) const {
    const QStringList kinds{coating.ofBareBoards, coating.ofTimber, "所有封邊帶"};
    QStringList targets = m_AssignStyle == Uniform          ? QStringList{"所有面材"} + kinds
                          : m_AssignStyle == ByFaceMaterial ? kinds + faceLabels
                                                            : kinds.first(1) + faceLabels + otherLabels;
    for (QString& target : targets)
        target += "使用的" + coating.type;
    return targets;
}

void CMatAssignPaintGlueDlg::showTargets() {
    for (Coating* coating : {&paint, &glue}) {
        setRows(coating->targets, targetsOf(*coating));
        setIndex(coating->targets, 0);
        showAssigned(*coating);
    }
}

void CMatAssignPaintGlueDlg::showAssigned(Coating& coating) {
    coating.shown.showGroup(assignments, text(coating.targets));
}

void CMatAssignPaintGlueDlg::assign(Coating& coating) {
    std::optional<tagBdMaterial> material = pickCurrentMaterial();
    if (!material)
        return;
    if (!sameText(material->m_type, coating.type)) {
        messageBox(QString("只能選擇%1!").arg(coating.type));
        return;
    }
    material->group = text(coating.targets);
    assignments.push_back(*material);
    coating.shown.append(*material);
}

void CMatAssignPaintGlueDlg::takeBack(Coating& coating) {
    if (const int row = rowToDelete(*this, coating.list); row >= 0) {
        assignments.erase(coating.shown.recordOf(row, assignments));
        coating.shown.remove(row);
    }
}
