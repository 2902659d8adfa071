/*
 * Gives runs of screens their starting values and attribute rows, and designs a new run on a line
 * that the user picks. The command takes the sizes of the style, then turns the pieces of the line
 * into segments, and only then opens the design. A step that fails ends it before anything is
 * built. The run lives only as long as the command.
 */
#include "kivoffice/screens/runs/fold_screen.h"

#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/screens/design/screen_design.h"
#include "kivoffice/screens/styles/screen_styles.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

// Both label lists use this text and attributeRows finds the row by it, so the three have to
// agree.
static const QString kCentreLineRow = "屏風布置中心線";

FoldScreen::FoldScreen() {
    styleName = kRegularSeries;
    designWay = kMultiUnitWay;
    H = 50;
    outCoverThick = 20;
    innerCoverThick = 15;
    glassFrameThick = 40;
    arcNum = 8;
    doubleSided = 0;
    m_stripFlag = 1;
}

// The constructor of FoldScreen runs first, so what isn't set here keeps its value from there,
// such as glassFrameThick at 40.
FoldScreen1::FoldScreen1() {
    styleName = "2.5";
    H = 60;
    outCoverThick = 15;
    innerCoverThick = 0;
    bottomCoverH = 105;
    elevation = 25;
    arcNum = 12;
    m_stripFlag = 0;
}

bool FoldScreen::InitData(const QString& style) {
    // Set before the search, which uses the uncut name: an unknown style leaves the new name
    // beside the old sizes.
    styleName = style.left(kStyleNameWidth);
    const auto sizes = findRegularStyle(style);
    if (sizes)
        takeStyle(*sizes);
    return sizes.has_value();
}

bool FoldScreen1::InitData(const QString& style) {
    styleName = style.left(kStyleNameWidth);
    const auto sizes = findStyle(style, kMultiUnitWay);
    if (sizes)
        takeStyle(*sizes);
    sideAllow = 0; // only single units have one
    return sizes.has_value();
}

bool FoldScreen::InitUnitsData(AcDbObjectId drawnLine) {
    constexpr double kUsualPanelHeight = 1200;
    centreCurve = curveOf(drawnLine);
    // Without a curve the line is empty, so no segment is made and the result is false.
    const CentreLine line = centreCurve ? ReadPath(*centreCurve) : CentreLine();
    segNumPerDir = line.piecesPerDir;
    segments.clear();
    for (const double length : line.pieceLengths)
        segments.emplace_back(length, kUsualPanelHeight);
    return !segments.empty();
}

bool FoldScreen::DesignUnitsData() { return designScreen(*this); }

QStringList FoldScreen::attributeLabels() const {
    return {"屏風整體", "屏風厚",       "外蓋厚",     "連接件厚", "玻璃框厚", "踢腳板高",
            "外蓋樣式", kCentreLineRow, "圓弧等份數", "裝飾條",   "顏色",     "圖層"};
}

QStringList FoldScreen1::attributeLabels() const {
    return {"屏風整體", "屏風厚", "外蓋樣式",     "外蓋厚",     "頂鋁厚", "玻璃框厚", "布板間距",
            "踢腳板高", "膠腳高", kCentreLineRow, "圓弧等份數", "顏色",   "圖層"};
}

std::vector<AttributeRow> FoldScreen::attributeRows() {
    std::vector<AttributeRow> rows = FoldScreenBase::attributeRows();
    // The function holds `this`, so the rows mustn't be used after the run is gone.
    rowNamed(rows, kCentreLineRow).extract = [this] {
        if (centreCurve)
            placeExtracted({drawCurve(*centreCurve)});
    };
    return rows;
}

void DesignMultiUnitScreens(const QString& style) {
    const TemporaryUcs world;
    const std::unique_ptr<FoldScreen> run =
        sameText(style, kRegularSeries) ? std::make_unique<FoldScreen>() : std::make_unique<FoldScreen1>();
    AcDbObjectId line;
    // The style is tried first, so an unknown one ends the command before the user is asked for a
    // line.
    if (!run->InitData(style) || acedEntSel("\n請選擇屏風布置中心線：", line) != RTNORM)
        return;
    if (!run->InitUnitsData(line))
        return reportFault("\n中心線必須是平面上的直線或多段線。");
    if (run->DesignUnitsData()) {
        run->SelectOutCover();
        run->Rebuild();
    }
}

bool kiv_CheckFsIdArrayValid(const AcDbObjectIdArray& entities) {
    std::optional<QString> style;
    for (const FoldScreenBase& screen : opened<FoldScreenBase>(entities)) {
        // The first screen sets the style for the rest; with no screens at all the answer is true.
        if (!style)
            style = screen.styleName;
        if (!sameText(*style, screen.styleName)) {
            acedAlert("只能選擇一種款式的屏風!");
            return false;
        }
    }
    return true;
}
