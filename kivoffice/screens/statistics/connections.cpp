/*
 * Names the joint that a set of arms makes, either by directions alone or by directions and
 * heights. Both ways first bring the arms into fixed roles, such as stem and crossbar, so the
 * order in which they come doesn't change the name. For three or four arms with heights, each
 * height becomes a level digit and the digits are looked up in a table. Nothing is kept between
 * calls except the caller's count of unnamed joints.
 */
#include "kivoffice/screens/statistics/connections.h"

#include "kivadd/shell/drawing/coordinate_systems.h"

#include <map>
#include <optional>

namespace {

using Arms = std::vector<JointArm>;

// Arms lead away from the joint, so two that run straight through point in opposite ways; that
// counts as parallel too.
bool inLine(const JointArm& a, const JointArm& b) { return a.direction.isParallelTo(b.direction); }
bool square(const JointArm& a, const JointArm& b) { return a.direction.isPerpendicularTo(b.direction); }
bool standAt(double degrees, const JointArm& a, const JointArm& b) {
    // The angle has no sign and is at most 180. For 120 degrees, 121 is accepted and 122 is not.
    return std::abs(a.direction.angleTo(b.direction) / fullTurn * 360 - degrees) < 2;
}
bool liesLeftOf(const JointArm& a, const JointArm& b) { return b.direction.crossProduct(a.direction).z > 0; }

// The stem, then the two that are in line.
std::optional<Arms> asTee(const Arms& arms) {
    // Needs three arms and tries each as the stem. East, north, west gives north, east, west.
    for (const auto& [stem, a, b] : {std::array{2, 0, 1}, {1, 0, 2}, {0, 1, 2}})
        if (inLine(arms[a], arms[b]) && square(arms[a], arms[stem]))
            return Arms{arms[stem], arms[a], arms[b]};
    return {};
}

// Two that face each other, then the other two.
std::optional<Arms> asCross(const Arms& arms) {
    // Needs four arms. These are the three ways to split them into two pairs.
    for (const auto& [opposite, a, b] : {std::array{1, 2, 3}, {2, 1, 3}, {3, 1, 2}})
        if (inLine(arms[0], arms[opposite]) && inLine(arms[a], arms[b]) && square(arms[0], arms[a]))
            return Arms{arms[0], arms[opposite], arms[a], arms[b]};
    return {};
}

void sortClockwiseFromFirst(Arms& arms) {
    // The angle is measured counterclockwise from the arm to the first one, which is how far the
    // arm lies clockwise of it. With north first, east has 90 and west 270, so east comes before
    // west.
    std::ranges::stable_sort(arms.begin() + 1, arms.end(), {}, [first = arms.front()](const JointArm& arm) {
        return arm.direction.angleTo(first.direction, AcGeVector3d::kZAxis);
    });
}

tagFS_ConStyleData recordOf(const QString& name, const Arms& arms) {
    tagFS_ConStyleData record{name, int(arms.size())};
    // unitNum counts all arms, but only four fit. More than four occur only under
    // kInvalidConnection; unused places keep height 0 and index -1.
    for (size_t i = 0; i < std::min(arms.size(), record.heights.size()); ++i) {
        record.heights[i] = arms[i].height;
        record.unitIndex[i] = arms[i].unitIndex;
    }
    return record;
}

// A digit for each arm: 0 for the highest, 1 for the next lower height that there is, and so on.
std::string levelsOf(const Arms& arms) {
    Arms falling = arms;
    std::ranges::sort(falling, std::greater(), &JointArm::height);
    std::string levels;
    for (const JointArm& arm : arms) {
        levels += '0';
        // Counts the steps on the way down to the arm's own height; a difference below 1 is no
        // step. Heights 1500, 1200, 1500 give "010".
        for (size_t i = 1; i < falling.size() && falling[i].height >= arm.height; ++i)
            levels.back() += !sameScreenHeight(falling[i - 1].height, falling[i].height);
    }
    return levels;
}

std::string higherFirst(std::string pair) {
    // The two arms of a pair can change places, so "10" and "01" must give the same key.
    std::ranges::sort(pair);
    return pair;
}

// Empty for a joint that has no name.
QString nameByLevels(const Arms& arms) {
    static const std::map<std::string, QString> names = {{"0 00", "T型連接"},
                                                         {"1 00", "T型連接二高一矮"},
                                                         {"0 11", "T型連接一高二矮II"},
                                                         {"1 01", "T型連接一高二矮"},
                                                         {"0 01", "T型連接二高一矮II"},
                                                         {"0 12", "T型連接高中矮III"},
                                                         {"1 02", "T型連接高中矮"},
                                                         {"2 01", "T型連接高中矮II"},
                                                         {"00 00", "十字連接"},
                                                         {"00 01", "十字連接三高一矮"},
                                                         {"00 11", "十字連接二高二矮"},
                                                         {"00 12", "十字連接二高中矮"},
                                                         {"01 01", "十字連接二高二矮II"},
                                                         {"01 02", "十字連接二高一中一矮"},
                                                         {"01 11", "十字連接一高三矮"},
                                                         {"01 22", "十字連接一高一中二矮"},
                                                         {"02 12", "十字連接一高一中二矮II"},
                                                         {"02 11", "十字連接一高二中一矮"},
                                                         {"03 12", "十字連接一高一中一中一矮"},
                                                         {"02 13", "十字連接一高一中一中一矮II"},
                                                         {"01 23", "十字連接一高一中一中一矮III"}};

    const bool three = arms.size() == 3;
    const std::optional<Arms> ordered = three ? asTee(arms) : asCross(arms);
    if (!ordered)
        return {};
    const std::string levels = levelsOf(*ordered);
    // A T has one digit before the last two, a cross has two. A stem of 1200 under a bar of 1500
    // gives "1 00".
    std::string first = higherFirst(levels.substr(0, levels.size() - 2));
    std::string second = higherFirst(levels.substr(levels.size() - 2));
    // Either pair of a cross may come first, so "12 00" is looked up as "00 12". In a T the stem
    // has to stay in front.
    if (!three && second < first)
        first.swap(second);
    const auto found = names.find(first + ' ' + second);
    return found == names.end() ? QString() : found->second;
}

QString nameOfTwo(const JointArm& a, const JointArm& b) {
    const bool level = sameScreenHeight(a.height, b.height);
    // Here an L is any two arms that aren't in line, whatever the angle. For arms in line, an arc
    // decides before the heights do.
    if (!inLine(a, b))
        return level ? "L型連接" : "L型連接落差";
    return a.isArc || b.isArc ? "直線圓弧" : level ? "直線連接" : "直線落差";
}

} // namespace

bool sameScreenHeight(double a, double b) { return std::abs(a - b) < 1; }

AcGeVector3d kiv_GetSegUnitsDir(const AcGePoint2d& node, const SegUnit& unit) {
    const AcGePoint2d start = kiv_Point3dTo2d(unit.startPt), end = kiv_Point3dTo2d(unit.endPt);
    // Leads away from the node: for a unit from (0,0) to (900,0) and a node at (900,0) it is
    // (-900,0). The length stays that of the chord.
    const AcGeVector2d way = node.distanceTo(end) < node.distanceTo(start) ? start - end : end - start;
    return {way.x, way.y, 0};
}

tagFS_ConStyleData connectionByShape(Arms arms) {
    if (arms.size() == 1)
        return recordOf(kFreeEnd, arms);
    if (arms.size() == 2) {
        // Puts the second arm clockwise of the first: east and north become north and east.
        if (liesLeftOf(arms[1], arms[0]))
            std::swap(arms[0], arms[1]);
        return recordOf(inLine(arms[0], arms[1])         ? "直線連接"
                        : square(arms[0], arms[1])       ? "L型連接"
                        : standAt(135, arms[0], arms[1]) ? "L型135度連接"
                        : standAt(120, arms[0], arms[1]) ? "L型120度連接"
                                                         : kInvalidConnection,
                        arms);
    }
    if (const auto tee = arms.size() == 3 ? asTee(arms) : std::nullopt) {
        const JointArm &stem = (*tee)[0], &a = (*tee)[1], &b = (*tee)[2];
        // With the stem to the south, the east arm lies left of it, and the order is east, south,
        // west.
        return recordOf("T型連接", liesLeftOf(a, stem) ? Arms{a, stem, b} : Arms{b, stem, a});
    }
    // All three pairs are tested, because two arms in the same direction would both stand at 120
    // degrees to the third.
    const bool star = arms.size() == 3 && standAt(120, arms[0], arms[1]) && standAt(120, arms[1], arms[2]) &&
                      standAt(120, arms[0], arms[2]);
    if (!star && !(arms.size() == 4 && asCross(arms)))
        return recordOf(kInvalidConnection, arms);
    // asCross served only as a test; the stored order comes from this sort.
    sortClockwiseFromFirst(arms);
    return recordOf(star ? "Y型120度連接" : "十字連接", arms);
}

tagFS_ConStyleData connectionByHeights(Arms arms, int& unnamed) {
    if (arms.size() == 1)
        return recordOf(kFreeEnd, arms);
    if (arms.size() == 2) {
        if (arms[1].height >= arms[0].height)
            std::swap(arms[0], arms[1]);
        return recordOf(nameOfTwo(arms[0], arms[1]), arms);
    }
    // nameByLevels takes whatever isn't three arms for four, so other numbers must not reach it.
    if (arms.size() != 3 && arms.size() != 4)
        return recordOf(kInvalidConnection, arms);

    const QString name = nameByLevels(arms);
    // Each unnamed joint gets a number of its own, so UnionConnectStyle doesn't count two of them
    // as one.
    tagFS_ConStyleData record = recordOf(name.isEmpty() ? QString("未知連接%1").arg(++unnamed) : name, arms);
    if (name == "十字連接")
        record.heights.fill(arms.front().height);
    // Only the heights are sorted. From here on unitIndex[i] need not be the unit of heights[i].
    std::ranges::sort(record.heights, std::greater());
    return record;
}
