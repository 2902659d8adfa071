#include "kivoffice/screens/units/unit_run.h"

#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivoffice/screens/columns/column_placing.h"
#include "kivoffice/screens/units/single_unit.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

namespace {

// Single units go straight on or turn by a right angle.
AcGeVector2d snapped(const AcGeVector2d& picked, const AcGeVector2d& before) {
    const AcGeVector2d ahead = before.normal();
    const double left = ahead.crossProduct(picked);
    if (ahead.dotProduct(picked) > std::abs(left))
        return ahead * picked.length();
    return ahead.perpVector() * (left > 0 ? picked.length() : -picked.length());
}

// A run while it is designed, with a segment for each screen. It is never in the drawing itself.
class FoldScreen2_Array : public FoldScreen2 {
public:
    bool PickUnitPath();
    bool Rebuild() override;

private:
    bool pickPoints();
    AcGeVector2d stepOf(size_t screen) const { return unitPoints[screen + 1] - unitPoints[screen]; }
    bool turnsAt(size_t screen) const;
    bool turnsLeftAt(size_t screen) const { return stepOf(screen - 1).crossProduct(stepOf(screen)) > 0; }
    AcGeVector2d directionBehind(const ScreenEnd& previous, size_t screen) const;
    AcGePoint2d joinTo(size_t screen, const ScreenEnd& previous, const AcGeVector2d& ahead) const;
    bool makeUnit(size_t screen, const AcGePoint2d& start, const AcGeVector2d& ahead,
                  ScreenEnd& finish) const;

    PlanPoints unitPoints; // the start, then the end of each screen; columns take no room here
};

bool FoldScreen2_Array::pickPoints() {
    constexpr size_t kColours = 6;
    AcGePoint3d picked;
    if (acedGetPoint("\n第1塊屏風的開始點:", picked) != RTNORM)
        return false;
    unitPoints = {kiv_Point3dTo2d(picked)};
    for (;;) {
        const size_t screen = unitPoints.size() - 1;
        const AcGePoint2d last = unitPoints.back();
        const AcGePoint3d base = kiv_Point2dTo3d(last);
        const PromptResult result =
            acedGetPoint(QString("\n第%1塊屏風的方向:").arg(screen + 1), picked, &base);
        if (result != RTNORM)
            return result == RTNONE && screen > 0;
        const AcGeVector2d step = kiv_Point3dTo2d(picked) - last;
        if (step == AcGeVector2d{}) // a double click shows no direction
            continue;
        unitPoints.push_back(last + (screen > 0 ? snapped(step, stepOf(screen - 1)) : step));
        acedGrDraw(base, kiv_Point2dTo3d(unitPoints.back()), int(screen % kColours) + 1);
    }
}

bool FoldScreen2_Array::turnsAt(size_t screen) const {
    return stepOf(screen - 1).normal().dotProduct(stepOf(screen).normal()) < 0.5; // it is 1 or 0
}

bool FoldScreen2_Array::PickUnitPath() {
    if (!pickPoints())
        return false;
    segments.clear();
    segNumPerDir.clear();
    for (size_t screen = 0; screen + 1 < unitPoints.size(); ++screen) {
        segments.emplace_back(stepOf(screen).length() - 2 * sideAllow, kFirstLayerHeight);
        if (screen == 0 || turnsAt(screen))
            segNumPerDir.push_back(0);
        ++segNumPerDir.back();
    }
    return true;
}

// Straight on from where the one before ends, also when that one is bent, or square to it.
AcGeVector2d FoldScreen2_Array::directionBehind(const ScreenEnd& previous, size_t screen) const {
    const AcGeVector2d ahead = kiv_Point3dTo2d(previous.end) - kiv_Point3dTo2d(previous.inward);
    if (!turnsAt(screen))
        return ahead.normal();
    return ahead.normal().perpVector() * (turnsLeftAt(screen) ? 1 : -1);
}

// Stands the column before a screen, and gives the screen's start. A style may do without straight columns.
AcGePoint2d FoldScreen2_Array::joinTo(size_t screen, const ScreenEnd& previous,
                                      const AcGeVector2d& ahead) const {
    const bool turns = turnsAt(screen);
    const AcGeVector3d onFeet = AcGeVector3d::kZAxis * elevation;
    const auto [lower, higher] = std::minmax(
        {getUnitheight(segments[screen - 1]) - elevation, getUnitheight(segments[screen]) - elevation});
    AcGePoint3d next;
    if (PlaceColoumAtEnd(previous.inward + onFeet, previous.end + onFeet, styleName,
                         turns ? FsClmType::L : FsClmType::Straight, turns && turnsLeftAt(screen), higher,
                         lower, next, turns))
        return kiv_Point3dTo2d(next);
    const AcGePoint2d end = kiv_Point3dTo2d(previous.end);
    return turns
               ? kiv_CaculateCornerArc(kiv_Point3dTo2d(previous.inward), end, end, end + ahead, H, end).start
               : end;
}

bool FoldScreen2_Array::makeUnit(size_t screen, const AcGePoint2d& start, const AcGeVector2d& ahead,
                                 ScreenEnd& finish) const {
    FoldScreen2 part;
    part.CopyStyleValues(*this);
    part.outCoverLine = outCoverLine;
    part.segments = {segments[screen]};
    SegUnit& unit = part.segments.front().unit;
    unit.startPt = kiv_Point2dTo3d(start);
    unit.endPt = kiv_Point2dTo3d(start + ahead * segments[screen].width);
    if (unit.isArc)
        unit.centerPt = kiv_Point2dTo3d(start + ahead.perpVector() * unit.radius);
    const bool built = part.Rebuild();
    finish = finishOf(unit);
    return built;
}

bool FoldScreen2_Array::Rebuild() {
    bool built = false;
    AcGePoint2d start = unitPoints.front();
    AcGeVector2d ahead = stepOf(0).normal();
    ScreenEnd previous;
    for (size_t screen = 0; screen < segments.size(); ++screen) {
        if (screen > 0) {
            ahead = directionBehind(previous, screen);
            start = joinTo(screen, previous, ahead);
        }
        built = makeUnit(screen, start, ahead, previous);
    }
    return built;
}

} // namespace

void DesignSingleUnitScreens(const QString& style) {
    const TemporaryUcs world;
    FoldScreen2_Array run;
    if (!run.InitData(style) || !run.PickUnitPath() || !run.DesignUnitsData())
        return;
    run.SelectOutCover();
    run.Rebuild();
}
