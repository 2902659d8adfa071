#include "kivoffice/screens/units/single_unit.h"

#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivoffice/screens/design/screen_design.h"
#include "kivoffice/screens/model/stored_layers.h"
#include "kivoffice/screens/styles/screen_styles.h"
#include "kivoffice/screens/units/column_heights.h"
#include "platform/drawing/text_entities.h"
#include "platform/editor/output.h"

namespace {

enum UnitVersion : int { WithSolidFlag = 2, WithSideAllowance = 3 };

// It would run through itself.
bool exceedsItsCircle(const ScrSegment& segment) {
    return segment.unit.isArc && segment.width > fullTurn * segment.unit.Radius();
}

// The centre line. Empty for a unit without length or direction.
PlanPoints centreLineOf(const ScrSegment& segment, int chords) {
    const SegUnit& unit = segment.unit;
    const AcGePoint2d start = kiv_Point3dTo2d(unit.startPt);
    const AcGePoint2d other = kiv_Point3dTo2d(unit.isArc ? unit.centerPt : unit.endPt);
    if (segment.width <= 0 || other == start)
        return {};
    if (unit.isArc)
        return GetArcPoints(start, other, unit.arcDir, segment.width, chords);
    return {start, start + (other - start).normal() * segment.width};
}

// The same start and direction with another shape. An arc keeps its side; a new one turns left.
SegUnit reshaped(const SegUnit& old, const ScrSegment& designed) {
    const AcGeVector3d ahead = (startOf(old).inward - old.startPt).normal();
    SegUnit unit = old;
    unit.isArc = designed.unit.isArc;
    unit.radius = designed.unit.radius;
    unit.arcDir = old.isArc && unit.isArc && old.arcDir;
    if (unit.isArc)
        unit.centerPt = unit.startPt +
                        AcGeVector3d::kZAxis.crossProduct(ahead) * (unit.arcDir ? -unit.radius : unit.radius);
    else
        unit.endPt = unit.startPt + ahead * designed.width;
    return unit;
}

} // namespace

void FsUnitDesignBase::GetSegUnits(std::vector<SegUnit>& units) {
    units.clear();
    for (const ScrSegment& segment : segments)
        units.push_back(segment.unit);
}

FoldScreen2::FoldScreen2() {
    styleName = "619";
    designWay = kSingleUnitWay;
    H = 40;
    outCoverThick = 15;
    innerCoverThick = 28;
    glassFrameThick = 0;
    bottomCoverH = 105;
    bdDist = 16;
    glassGroove = 5;
    elevation = 25;
    doubleSided = 0;
    keptInt1 = 1;
    InitUnitsData();
    InitSegNumPerDir();
}

bool FoldScreen2::InitData(const QString& style) {
    styleName = style.left(kStyleNameWidth);
    const auto found = findStyle(style, kSingleUnitWay);
    if (found)
        takeStyle(*found);
    return found.has_value();
}

QStringList FoldScreen2::attributeLabels() const {
    return {"屏風整體", "屏風厚",   "外蓋樣式", "外蓋厚",     "頂鋁厚", "玻璃框厚",
            "布板間距", "踢腳板高", "膠腳高",   "圓弧等份數", "顏色",   "圖層"};
}

bool FoldScreen2::DesignUnitsData() { return designScreen(*this); }

void FoldScreen2::FsModify() {
    FoldScreen2 draft;
    draft.CopyStyleValues(*this);
    draft.segments = segments;
    if (!draft.DesignUnitsData())
        return;
    refit(draft, draft.segments.front());
}

void FoldScreen2::refit(const ScreenSizes& sizes, ScrSegment designed) {
    const int ownCover = outCoverType;
    CopyStyleValues(sizes);
    outCoverType = ownCover;
    designed.unit = reshaped(GetSegUnitData(), designed);
    segments = {std::move(designed)};
    RebuildData();
}

bool FoldScreen2::RebuildData() {
    const AcDbObjectIdArray columns = columnsByRule(id);
    const bool done = Rebuild();
    if (done)
        fitToScreens(columns);
    return done;
}

void FoldScreen2::PrepareObject() {
    takeCoverSection();
    ScrSegment& segment = segments.front();
    if (exceedsItsCircle(segment)) {
        tell("\n圓弧屏風的寬不能大于整圓的周長!");
        return;
    }
    const PlanPoints line = centreLineOf(segment, arcNum);
    if (line.size() < 2)
        return;
    segment.unit.endPt = {line.back().x, line.back().y, segment.unit.startPt.z};
    solids().singleUnit(line, segment);
    endBlockWith(std::make_unique<AcDbPoint>());
}

ResbufList FoldScreen2::PrepareXData() const { return storeItems(FsUnitDesignBase::PrepareXData(), *this); }

void FoldScreen2::exchange(ItemExchange& items) {
    ScrSegment& segment = segments.front();
    SegUnit& unit = segment.unit;
    items.passing(QString("FoldScreen2"));
    const int version = items.passing(int(WithSideAllowance));
    items.text(styleName, kStyleNameWidth);
    items(H, outCoverType, outCoverThick, keptInt1, noConnector, innerCoverThick, noGlassFrame,
          glassFrameThick, bottomCoverH, bdDist, glassGroove, elevation, arcNum, curveDivisions);
    items(unit.startPt, unit.endPt, unit.centerPt, unit.isArc, unit.arcDir, glassPerLevel);
    if (version >= WithSideAllowance)
        items(sideAllow);
    items(doubleSided, keptInt2, keptInt3);
    if (version >= WithSolidFlag)
        items(is3d);
    items(segment.width);
    exchangeLayers(items, segment.side1, LayerTexts::With);
    if (version == 1)
        skipOldFaceItems(*items.reader);
    items.passing(QString());
    exchangeLayers(items, segment.side2, LayerTexts::With);
}

bool FoldScreen2::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    if (!FurniturePart::FromObjectId(entity, list))
        return false;
    segments.assign(1, {});
    if (!readItems(list, *this))
        return false;

    ScrSegment& segment = segments.front();
    SegUnit& unit = segment.unit;
    unit.radius = unit.Radius();
    baseZ = unit.startPt.z;
    if (IsMirrored()) {
        segment.ExchangeSide();
        unit.arcDir = unit.isArc && !unit.arcDir;
    }
    InitSegNumPerDir();
    finishReading();
    return true;
}
