// A screen in the attribute editor.

#include "kivadd/model/attribute_rows.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "kivoffice/screens/model/plan_view.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

// A new design moves the numbers of its faces.
void FoldScreenBase::PrepareDataForAttrib(CAttributeDlg& editor) {
    FurniturePart::PrepareDataForAttrib(editor);
    clearTemporaryVectors();
    DisPlayFace1Face2();
}

std::vector<AttributeRow> FoldScreenBase::attributeRows() {
    const auto design = [this] {
        FsModify();
        kiv_FsTransToPlan();
    };
    const auto copyCover = [this](FoldScreenBase& to) {
        to.outCoverType = outCoverType;
        to.outCoverLine = outCoverLine;
    };
    const auto extractCover = [this] {
        if (outCoverType == 1 && outCoverLine)
            placeExtracted({drawCurve(*outCoverLine)});
    };
    const RuntimeClass &anyScreen = GetThisClass(), &sameClass = GetRuntimeClass();
    const auto size = [this](const QString& label, auto ScreenSizes::*size, const RuntimeClass& takers) {
        return AttributeRow{label,
                            kiv_FtoS(this->*size, 1),
                            "DED",
                            {},
                            {[=, this](FoldScreenBase& to) { to.*size = this->*size; }, takers}};
    };
    AttributeRow layer = layerRow();
    layer.allowed = "DDD";
    std::vector<AttributeRow> known = {
        {"屏風整體", "", "EDD", design},
        {"屏風布置中心線", "", "DDE"},
        {"外蓋樣式", outCoverType ? "自定義" : "系統默認", "EEE", [this] { modifyCover(); }, copyCover,
         extractCover},
        {"裝飾條",
         m_stripFlag ? "有" : "無",
         "DED",
         {},
         {[this](FoldScreenBase& to) { to.m_stripFlag = m_stripFlag; }, sameClass}},
        size("屏風厚", &ScreenSizes::H, anyScreen),
        size("外蓋厚", &ScreenSizes::outCoverThick, anyScreen),
        size("玻璃框厚", &ScreenSizes::glassFrameThick, anyScreen),
        size("踢腳板高", &ScreenSizes::bottomCoverH, anyScreen),
        size("圓弧等份數", &ScreenSizes::arcNum, anyScreen),
        size("連接件厚", &ScreenSizes::innerCoverThick, sameClass),
        size("頂鋁厚", &ScreenSizes::innerCoverThick, sameClass),
        size("膠腳高", &ScreenSizes::elevation, sameClass),
        size("布板間距", &ScreenSizes::bdDist, sameClass),
        colourRow(),
        layer,
    };

    std::vector<AttributeRow> rows = FurniturePart::attributeRows();
    rowNamed(rows, kPartNoRow).allowed = kNotShown;
    rowNamed(rows, kPartNoRow).copy = [this](FoldScreenBase& to) { to.SetPartNo(GetPartNo(), false); };
    for (const QString& label : attributeLabels())
        rows.push_back(rowNamed(known, label));
    return rows;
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
