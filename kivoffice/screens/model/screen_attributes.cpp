// A screen in the attribute editor.

#include "kivadd/model/attribute_editor.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "kivoffice/screens/model/plan_view.h"
#include "platform/editor/prompts.h"

namespace {

using Screen = FoldScreenBase;

// Who takes a copy of a row: any screen, or one of the same class, where the size means the same.
enum class CopiedTo { Any, SameClass };

struct ScreenRow {
    QString label;
    const char* flags;
    std::function<QString(const Screen&)> value = {};
    std::function<void(const Screen& from, Screen& to)> copy = {};
    CopiedTo copiedTo = CopiedTo::Any;
};

template <class Value>
ScreenRow sizeRow(const QString& label, Value ScreenSizes::*size, bool (Screen::*set)(Value, bool),
                  CopiedTo copiedTo = CopiedTo::Any) {
    return {label, "DED", [=](const Screen& screen) { return kiv_FtoS(screen.*size, 1); },
            [=](const Screen& from, Screen& to) { (to.*set)(from.*size, false); }, copiedTo};
}

QString colourName(const Screen& screen) {
    QString text;
    kiv_GetColorStr(screen.colorIndex(), text);
    return text;
}

// Null for a label that no screen has.
const ScreenRow* screenRow(const QString& label) {
    static const ScreenRow rows[] = {
        {"屏風整體", "EDD"},
        {"屏風布置中心線", "DDE"},
        {"顏色", "EED", colourName},
        {"圖層", "DDD", &Screen::Layer},
        {"零件代號", "EED", &Screen::GetPartNo,
         [](const Screen& from, Screen& to) { to.SetPartNo(from.GetPartNo(), false); }},
        {"外蓋樣式", "EEE", [](const Screen& screen) { return screen.outCoverType ? "自定義" : "系統默認"; },
         [](const Screen& from, Screen& to) {
             to.SetOutCoverType(from.outCoverType, from.outCoverLineInBlock, from.outCoverLineId, false);
         }},
        {"裝飾條", "DED", [](const Screen& screen) { return screen.m_stripFlag ? "有" : "無"; },
         [](const Screen& from, Screen& to) { to.SetStripFlag(from.m_stripFlag, false); },
         CopiedTo::SameClass},
        sizeRow("屏風厚", &Screen::H, &Screen::SetH),
        sizeRow("外蓋厚", &Screen::outCoverThick, &Screen::SetOutCoverThick),
        sizeRow("玻璃框厚", &Screen::glassFrameThick, &Screen::SetGlassFrameThick),
        sizeRow("踢腳板高", &Screen::bottomCoverH, &Screen::SetBottomCoverH),
        sizeRow("圓弧等份數", &Screen::arcNum, &Screen::SetArcNum),
        sizeRow("連接件厚", &Screen::innerCoverThick, &Screen::SetInnerCoverThick, CopiedTo::SameClass),
        sizeRow("頂鋁厚", &Screen::innerCoverThick, &Screen::SetInnerCoverThick, CopiedTo::SameClass),
        sizeRow("膠腳高", &Screen::elevation, &Screen::Setmelvation, CopiedTo::SameClass),
        sizeRow("布板間距", &Screen::bdDist, &Screen::SetBdDist, CopiedTo::SameClass),
    };
    const auto found = std::ranges::find(rows, label, &ScreenRow::label);
    return found == std::end(rows) ? nullptr : found;
}

} // namespace

void FoldScreenBase::Attribute() {
    DisPlayFace1Face2();
    FurniturePart::Attribute();
}

bool FoldScreenBase::GetModifyableStyle(QStringList& rows, QStringList& flags) {
    rows += {"零件類型\t" + kindText, "零件名稱\t" + GetName()};
    flags += QStringList{"DDD", "EED"};
    for (const QString& label : attributeLabels()) {
        if (const ScreenRow* row = screenRow(label)) {
            rows << (row->value ? label + '\t' + row->value(*this) : label);
            flags << row->flags;
        }
    }
    return true;
}

void FoldScreenBase::AttribModify(const QString& row) {
    const QString label = kiv_AttribItemTextExtract(row);
    if (label == "屏風整體") {
        FsModify();
        kiv_FsTransToPlan();
    } else if (label == "外蓋樣式") {
        modifyCover();
    } else {
        FurniturePart::AttribModify(row);
    }
}

void FoldScreenBase::modifyCover() {
    QString answer = "1";
    if (outCoverType != 0) {
        acedInitGet(kNoEmpty, "1 2");
        if (acedGetKword("\n重新選擇外蓋截面線<1>/采用系統默認外蓋樣式<2>:", answer) != RTNORM)
            return;
    }
    if (answer != "1")
        SetOutCoverType(0, false, {}, true);
    else if (AcDbObjectId line; acedEntSel("\n請選擇外蓋截面線：", line) == RTNORM)
        SetOutCoverType(1, false, line, true);
}

void FoldScreenBase::AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) {
    FurniturePart::AttribCopy(targets, rows);
    std::vector<const ScreenRow*> chosen;
    for (const QString& text : rows) {
        if (const ScreenRow* row = screenRow(kiv_AttribItemTextExtract(text)); row && row->copy)
            chosen.push_back(row);
    }
    if (chosen.empty())
        return;
    copyToParts(targets, [&](FurniturePart& target) {
        bool changed = false;
        for (const ScreenRow* row : chosen) {
            if (target.kivIsKindOf(row->copiedTo == CopiedTo::Any ? GetThisClass() : GetRuntimeClass())) {
                row->copy(*this, static_cast<Screen&>(target));
                changed = true;
            }
        }
        return changed;
    });
}

void FoldScreenBase::AttribExtract(const QString& row) {
    if (kiv_AttribItemTextExtract(row) == "外蓋樣式" && ExtractOutCoverLines())
        placeExtracted({outCoverWorkId});
}
