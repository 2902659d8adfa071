#include "kivadd/model/attribute_editor.h"
#include "kivadd/model/furniture_part.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/groups.h"
#include "platform/editor/output.h"

void FurniturePart::Attribute() { AttribEditLoop(); }

void FurniturePart::AttribEditLoop() {
    CAttributeDlg editor;
    PrepareDataForAttrib(editor);
    for (;;) {
        switch (editor.exec()) {
        case CAttributeDlg::Copy: {
            AcDbObjectIdArray targets;
            const OpenGroups groups; // the user picks single parts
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
    }
}

void FurniturePart::PrepareDataForAttrib(CAttributeDlg& editor) {
    editor.rows.clear();
    editor.flags.clear();
    GetModifyableStyle(editor.rows, editor.flags);
}

bool FurniturePart::GetModifyableStyle(QStringList& rows, QStringList& flags) {
    rows += {"零件類型\t" + kindText, "零件名稱\t" + GetName(), "零件代號\t" + GetPartNo()};
    flags += QStringList{"DDD", "EED", "EED"};
    return true;
}

void FurniturePart::AttribModify(const QString& row) {
    const QString label = kiv_AttribItemTextExtract(row);
    if (label == "零件名稱")
        ModifyPartName();
    else if (label == "零件代號")
        ModifyPartNo();
    else if (label == "顏色")
        ModifyColor();
    else if (label == "圖層")
        ModifyLayer();
}

void FurniturePart::AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) {
    if (!kiv_ssgetPart(targets, Kiv::ssgetType::Part, false, "\n選擇要復制到的家具零件: "))
        targets.clear();
    std::erase(targets, id);
    static const QStringList own = {"零件名稱", "顏色", "圖層"};
    if (!kiv_HaveAttribCopyItem(rows, own))
        return;
    copyToParts(targets, [&](FurniturePart& target) {
        for (const QString& row : rows) {
            const QString label = kiv_AttribItemTextExtract(row);
            if (label == own[0])
                target.SetName(GetName(), false);
            else if (label == own[1])
                target.setColorIndex(colorIndex());
            else if (label == own[2])
                target.setLayer(Layer());
        }
        return true;
    });
}

void copyToParts(const AcDbObjectIdArray& targets, const std::function<bool(FurniturePart&)>& change) {
    if (targets.empty())
        return;
    ProgressMeter meter("正在復制，請稍候", int(targets.size()));
    for (AcDbObjectId id : targets) {
        meter.step();
        std::unique_ptr<FurniturePart> target;
        if (KIV_OpenPart(target, id) && change(*target))
            target->RebuildData();
    }
}
