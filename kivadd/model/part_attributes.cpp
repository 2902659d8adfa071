#include "kivadd/model/attribute_editor.h"
#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/board/copied_rows.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "platform/editor/output.h"

#include <QScopedValueRollback>

void FurniturePart::Attribute() { AttribEditLoop(); }

QStringList* FurniturePart::unbuilt = nullptr;

// The editor comes back at once, and would cover a line about what couldn't be built.
static void tellUnbuilt(QStringList names, const QStringList& changedRows) {
    if (names.isEmpty())
        return;
    names.removeDuplicates();
    QString fault = "無法生成 " + names.join(", ");
    if (kiv_HaveAttribCopyItem(changedRows, {"封邊樣式"}))
        fault += "\n\n封邊比圓角寬時，要把相鄰的邊合成一段，或者按「封一圈」。";
    acedAlert(fault);
}

void FurniturePart::AttribEditLoop() {
    CAttributeDlg editor;
    PrepareDataForAttrib(editor);
    for (;;) {
        QStringList names;
        const QScopedValueRollback noting(unbuilt, &names);
        switch (editor.exec()) {
        case CAttributeDlg::Copy: {
            AcDbObjectIdArray targets;
            AttribCopy(targets, editor.chosen);
            break;
        }
        case CAttributeDlg::Modify:
            AttribModify(editor.chosen.value(0));
            FromObjectId(id); // a change that the drawing refused is forgotten
            PrepareDataForAttrib(editor);
            break;
        case CAttributeDlg::Extract:
            AttribExtract(editor.chosen.value(0));
            break;
        default:
            return;
        }
        tellUnbuilt(names, editor.chosen);
    }
}

void FurniturePart::PrepareDataForAttrib(CAttributeDlg& editor) {
    editor.rows.clear();
    editor.flags.clear();
    GetModifyableStyle(editor.rows, editor.flags);
}

std::vector<AttributeRow> FurniturePart::attributeRows() {
    return {
        {"零件類型", kindText, "DDD"},
        {kPartNameRow, GetName(), "EED", [this] { ModifyPartName(); },
         [this](FurniturePart& to) { to.SetName(GetName(), false); }},
        // A number means something among parts of one kind only, so it is their class that copies it.
        {kPartNoRow, GetPartNo(), "EED", [this] { ModifyPartNo(); }},
    };
}

AttributeRow FurniturePart::colourRow() {
    QString colourName;
    kiv_GetColorStr(colorIndex(), colourName);
    return {"顏色", colourName, "EED", [this] { ModifyColor(); },
            [this](FurniturePart& to) { to.setColorIndex(colorIndex()); }};
}

AttributeRow FurniturePart::layerRow() {
    return {"圖層", Layer(), "EED", [this] { ModifyLayer(); },
            [this](FurniturePart& to) { to.setLayer(Layer()); }};
}

AttributeRow& rowNamed(std::vector<AttributeRow>& rows, const QString& label) {
    const auto row = std::ranges::find(rows, label, &AttributeRow::label);
    if (row == rows.end())
        qFatal("no attribute row is called %s", qPrintable(label));
    return *row;
}

void insertBefore(const QString& label, std::vector<AttributeRow>& rows,
                  const std::vector<AttributeRow>& own) {
    const auto place = &rowNamed(rows, label) - rows.data();
    rows.insert(rows.begin() + place, own.begin(), own.end());
}

bool FurniturePart::GetModifyableStyle(QStringList& rows, QStringList& flags) {
    for (const AttributeRow& row : attributeRows()) {
        if (row.allowed == kNotShown)
            continue;
        rows << row.label + '\t' + row.value;
        flags << row.allowed;
    }
    return true;
}

// Those of the part's rows that the texts name.
static std::vector<AttributeRow> chosenRows(FurniturePart& part, const QStringList& texts) {
    std::vector<AttributeRow> rows = part.attributeRows();
    std::erase_if(rows, [&](const AttributeRow& row) { return !kiv_HaveAttribCopyItem(texts, {row.label}); });
    return rows;
}

void FurniturePart::AttribModify(const QString& row) {
    for (const AttributeRow& chosen : chosenRows(*this, {row})) {
        if (chosen.modify)
            chosen.modify();
    }
}

void FurniturePart::AttribExtract(const QString& row) {
    for (const AttributeRow& chosen : chosenRows(*this, {row})) {
        if (chosen.extract)
            chosen.extract();
    }
}

void FurniturePart::AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) {
    std::vector<AttributeRow> chosen = chosenRows(*this, rows);
    std::erase_if(chosen, [](const AttributeRow& row) { return !row.copy; });
    copyRows(targets, chosen);
}

void FurniturePart::copyRows(AcDbObjectIdArray& targets, const std::vector<AttributeRow>& rows) {
    pickSingly(targets, Kiv::ssgetType::Part, "\n選擇要復制到的家具零件: ");
    std::erase(targets, id);
    if (targets.empty() || rows.empty())
        return;
    UntakenRows untaken;
    for (AcDbObjectId entity : metered("正在復制，請稍候", targets)) {
        std::unique_ptr<FurniturePart> target;
        if (!KIV_OpenPart(target, entity))
            continue;
        const QString formerName = target->name;
        if (!copyRowsTo(*target, rows) || target->RebuildData())
            untaken.look(*this, *target, formerName, rows);
    }
    untaken.tell();
}
