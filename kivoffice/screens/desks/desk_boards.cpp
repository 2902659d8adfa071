#include "kivoffice/screens/desks/desk_boards.h"

#include "kivadd/boardshape/board_frame.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/screens/joins/unit_ends.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <array>
#include <optional>

namespace {

using Desk = tagScreenTableBoardData;
using Outline = std::vector<AcDbPolyline::Vertex>;

constexpr double kQuarterLeft = std::numbers::sqrt2 - 1, kHalfRight = -1; // bulges
constexpr int kStraightDeskColour = 130;

// The centre line of one segment of a screen, seen from one of its ends.
struct Arm {
    AcGePoint2d near, far;
    double thick = 0, floor = 0;

    double length() const { return near.distanceTo(far); }
    AcGeVector2d along() const { return (far - near).normal(); }
    Arm reversed() const { return {far, near, thick, floor}; }
    bool hasOnItsLeft(const AcGeVector2d& v) const { return along().crossProduct(v) > 0; }
    AcGePoint2d leftFace() const { return near + along().perpVector() * (thick / 2); }
    AcGePoint2d rightFace() const { return near - along().perpVector() * (thick / 2); }
};

// Where a board lies in plan: the corner of the rectangle around its outline. Y is to the left of X.
struct Place {
    AcGePoint2d origin;
    AcGeVector2d x;
    double floor;
};

Place leftOf(const Arm& arm) { return {arm.leftFace(), arm.along(), arm.floor}; }
Place rightOf(const Arm& arm) { return {arm.rightFace(), -arm.along().perpVector(), arm.floor}; }

std::optional<Arm> segmentBeside(FoldScreenBase& screen, const AcGePoint2d& point) {
    std::vector<SegUnit> units;
    screen.GetSegUnits(units);
    std::optional<Arm> nearest;
    double least = screen.H;
    for (const SegUnit& unit : units) {
        const Arm arm{kiv_Point3dTo2d(unit.startPt), kiv_Point3dTo2d(unit.endPt), screen.H, screen.baseZ};
        const double along = arm.along().dotProduct(point - arm.near);
        const double beside = std::abs(arm.along().crossProduct(point - arm.near));
        if (beside <= least && along > 0 && along < arm.length()) {
            least = beside;
            nearest = arm;
        }
    }
    return nearest;
}

// To 3 mm along the shorter one: in a slanted plan, their ends may be whole millimetres.
bool areSquare(const Arm& a, const Arm& b) {
    return std::abs(a.along().dotProduct(b.along())) * std::min(a.length(), b.length()) <= 3;
}

// One that is square to the other, if there is one. A person is asked again until he picks such a one.
std::optional<Arm> pickSegment(const QString& prompt, AcGePoint3d& point, const Arm* other = nullptr) {
    std::optional<Arm> arm;
    pickScreenEnd(prompt, [&](const PickedScreen& picked) {
        point = picked.at;
        const auto screen = openAs<FoldScreenBase>(picked.screen);
        arm = screen ? segmentBeside(*screen, kiv_Point3dTo2d(point)) : std::nullopt;
        if (!arm)
            return "所選的物體不是屏風";
        if (!other || areSquare(*arm, *other))
            return "";
        arm.reset();
        return "兩塊屏風不成直角，請選另一塊";
    });
    return arm;
}

// Two segments that are square to each other, each seen from the end that is nearest to the other.
struct Corner {
    Arm a, b;

    bool turnsLeft() const { return a.hasOnItsLeft(b.along()); }
    // The one that has the other on its left, and that other.
    const Arm& right() const { return turnsLeft() ? a : b; }
    const Arm& left() const { return turnsLeft() ? b : a; }
};

std::optional<Corner> pickCorner(const QString& firstPrompt = "\n請選擇屏風1:",
                                 const QString& secondPrompt = "\n請選擇屏風2:") {
    AcGePoint3d point;
    auto a = pickSegment(firstPrompt, point);
    const auto b = a ? pickSegment(secondPrompt, point, &*a) : std::nullopt;
    if (!b)
        return {};
    a->thick = b->thick;
    return std::ranges::min(
        {Corner{*a, *b}, {*a, b->reversed()}, {a->reversed(), *b}, {a->reversed(), b->reversed()}}, {},
        [](const Corner& corner) { return corner.a.near.distanceTo(corner.b.near); });
}

// A segment, seen so that the side that the user shows is on its left.
std::optional<Arm> pickFace() {
    AcGePoint3d picked, shown;
    const auto arm = pickSegment("\n請選擇屏風:", picked);
    if (!arm || acedGetPoint("\n請給定方向:", shown, &picked) != RTNORM)
        return {};
    return arm->hasOnItsLeft(kiv_Point3dTo2d(picked) - kiv_Point3dTo2d(shown)) ? arm->reversed() : arm;
}

BoardFrame deskFrame(const Desk& desk, const Place& place) {
    const AcGeVector3d x{place.x.x, place.x.y, 0}, z = AcGeVector3d::kZAxis;
    return BoardFrame::at({place.origin.x, place.origin.y, place.floor + desk.height - desk.thick}, x,
                          z.crossProduct(x), z, 0, desk.depth1, desk.thick);
}

AcDbObjectId makeDeskTop(const Desk& desk, const Place& place, Outline outline) {
    const BoardFrame frame = deskFrame(desk, place);
    AcDbObjectId line;
    kiv_addToModelSpace(line, std::make_unique<AcDbPolyline>(std::move(outline), true), true);
    const AcDbObjectId board =
        kiv_MakeBoardByContour({}, frame.H, frame.p0, frame.p1, frame.p2, frame.p3, line);
    kiv_DeleteObj(line);
    return board;
}

AcDbObjectId placeStraight(const Desk& desk) {
    const auto arm = pickFace();
    if (!arm)
        return {};
    const BoardFrame frame = deskFrame(desk, leftOf(*arm));
    return kiv_MakeBoard({}, arm->length(), frame.W, frame.H, frame.p0, frame.p1, frame.p2, frame.p3,
                         kStraightDeskColour);
}

// In a slanted plan, a screen that leaves just enough may be off by less than a millimetre.
double withoutHair(double length, double enough) { return std::abs(length - enough) < 1 ? enough : length; }

AcDbObjectId placeRounded(const Desk& desk) {
    const auto arm = pickFace();
    if (!arm)
        return {};
    const double len1 = withoutHair(arm->length(), 2 * desk.depth1), straight = desk.depth1 - len1 / 2;
    if (straight < 0) {
        acedAlert(
            QString("屏風長%1, U型桌板的深度W不能小于%2!").arg(kiv_FtoS(len1, 1), kiv_FtoS(len1 / 2, 1)));
        return {};
    }
    Outline outline{{{0, straight}, kHalfRight}, {{len1, straight}}};
    if (straight > 0)
        outline.insert(outline.end(), {{{len1, 0}}, {{0, 0}}});
    return makeDeskTop(desk, leftOf(*arm), std::move(outline));
}

// An L with its inner corner rounded.
Outline lOutline(double lengthY, double depthY, double lengthX, double depthX, double R) {
    return {{{0, 0}},
            {{0, lengthY}},
            {{depthY, lengthY}},
            {{depthY, depthX + R}, kQuarterLeft},
            {{depthY + R, depthX}},
            {{lengthX, depthX}},
            {{lengthX, 0}}};
}

AcDbObjectId placeWhole(const Desk& desk) {
    const auto corner = pickCorner("\n請選擇與主桌板相連的屏風:", "\n請選擇另一屏風:");
    if (!corner)
        return {};
    const double len1 = withoutHair(corner->a.length(), desk.depth2 + desk.radius);
    const double len2 = withoutHair(corner->b.length(), desk.depth1 + desk.radius);
    if (desk.depth1 + desk.radius > len2 || desk.depth2 + desk.radius > len1) {
        acedAlert(QString("主桌面深W1加轉角半徑R不能大于%1,\n輔桌面深W2加轉角半徑R不能大于%2!")
                      .arg(kiv_FtoS(len2, 1), kiv_FtoS(len1, 1)));
        return {};
    }
    if (corner->turnsLeft())
        return makeDeskTop(desk, leftOf(corner->a),
                           lOutline(len2, desk.depth2, len1, desk.depth1, desk.radius));
    return makeDeskTop(desk, rightOf(corner->a), lOutline(len1, desk.depth1, len2, desk.depth2, desk.radius));
}

AcDbObjectId placeCorner(const Desk& desk) {
    const auto corner = pickCorner();
    if (!corner)
        return {};
    const double W = desk.depth1, side = W + desk.radius;
    return makeDeskTop(desk, rightOf(corner->left()),
                       {{{0, 0}}, {{0, side}}, {{W, side}, kQuarterLeft}, {{side, W}}, {{side, 0}}});
}

// It goes round the outside of the corner, from the end of one straight desk to that of the next.
AcDbObjectId placeQuarterDisc(const Desk& desk) {
    const auto corner = pickCorner();
    if (!corner)
        return {};
    const Arm& arm = corner->right();
    const double R = desk.radius;
    return makeDeskTop(desk, {arm.leftFace(), -arm.along(), arm.floor},
                       {{{0, 0}}, {{0, R}, -kQuarterLeft}, {{R, 0}}});
}

AcDbObjectId placeHalfDisc(const Desk& desk) {
    AcGePoint3d picked;
    auto arm = pickSegment("\n請選擇屏風(點取布置的一端):", picked);
    if (!arm)
        return {};
    if (const AcGePoint2d at = kiv_Point3dTo2d(picked); at.distanceTo(arm->far) < at.distanceTo(arm->near))
        arm = arm->reversed();
    const double R = desk.radius;
    const AcGeVector2d across = arm->along().perpVector();
    return makeDeskTop(desk, {arm->near - across * R, across, arm->floor}, {{{-R, 0}, kHalfRight}, {{R, 0}}});
}

} // namespace

bool placeDeskBoard(const tagScreenTableBoardData& desk) {
    constexpr std::array kPlacers{placeStraight,    placeWhole,    placeCorner,
                                  placeQuarterDisc, placeHalfDisc, placeRounded};
    if (size_t(desk.kind) >= kPlacers.size())
        return false;
    const CCadCommandStart command;
    DrawingAttempt attempt;
    if (kPlacers[desk.kind](desk).isNull())
        return false;
    attempt.keep();
    return true;
}
