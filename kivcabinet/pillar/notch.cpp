#include "kivcabinet/pillar/notch.h"

namespace {

constexpr double kFlushWithNotch = 0.01;

// A size that was stored and turned may be a hair short.
double wholeMillimetres(double size) { return std::trunc(size + std::copysign(1e-6, size)); }

struct Range {
    double low, high;

    bool liesIn(double size) const { return low >= -kFlushWithNotch && high <= size + kFlushWithNotch; }
    bool staysOutOf(double size) const { return high <= kFlushWithNotch || low >= size - kFlushWithNotch; }
    std::vector<Range> without(double size) const {
        std::vector<Range> rest;
        if (low < -kFlushWithNotch)
            rest.push_back({low, 0});
        if (high > size + kFlushWithNotch)
            rest.push_back({size, high});
        return rest;
    }
};

bool leftIsOpen(const Pillar& pillar) { return pillar.position != Pillar::Left; }
bool rightIsOpen(const Pillar& pillar) {
    return pillar.position == Pillar::Left || pillar.position == Pillar::Middle;
}
bool leavesFront(const tagBdSizePoints& worktop, const Pillar& pillar) {
    return wholeMillimetres(pillar.L2) < worktop.W - kFlushWithNotch;
}

// The part of the way from one value (0) to the other (1) that lies between 0 and the size.
Range partWithin(double from, double to, double size) {
    if (std::abs(to - from) <= kFlushWithNotch)
        return Range{from, from}.liesIn(size) ? Range{0, 1} : Range{1, 0};
    const auto [enters, leaves] = std::minmax({-from / (to - from), (size - from) / (to - from)});
    return {std::max(enters, 0.0), std::min(leaves, 1.0)};
}

} // namespace

std::vector<AcGePoint3d> GetPillarOutline(const tagBdSizePoints& worktop, const Pillar& pillar) {
    const double L1 = wholeMillimetres(pillar.L1), L2 = wholeMillimetres(pillar.L2);
    const double left = pillar.position == Pillar::Left     ? 0
                        : pillar.position == Pillar::Middle ? wholeMillimetres(pillar.L3)
                                                            : worktop.L - L1;
    const AcGeVector3d along = worktop.length() * L1, back = worktop.width() * L2;
    const AcGePoint3d corner = worktop.farCorner() - worktop.length() * (worktop.L - left) - back;
    return {corner, corner + along, corner + along + back, corner + back};
}

std::vector<tagBdSizePoints> MakePillarBoardFrames(const tagBdSizePoints& worktop, const Pillar& pillar,
                                                   double thickness, double height) {
    const double BH = wholeMillimetres(thickness), BW = wholeMillimetres(height);
    const std::vector<AcGePoint3d> notch = GetPillarOutline(worktop, pillar),
                                   lined = linedPillarOutline(worktop, pillar, thickness);
    const AcGeVector3d right = worktop.length(), back = worktop.width(), up = worktop.thickness();
    const double side = std::min(notch[0].distanceTo(notch[3]), worktop.W);

    std::vector<tagBdSizePoints> frames;
    if (leavesFront(worktop, pillar))
        frames.push_back(
            BoardFrame::at(lined[0] + back * BH, right, up, -back, lined[0].distanceTo(lined[1]), BW, BH));
    if (rightIsOpen(pillar))
        frames.push_back(BoardFrame::at(notch[2] - back * side, back, up, right, side, BW, BH));
    if (leftIsOpen(pillar))
        frames.push_back(BoardFrame::at(notch[3], -back, up, -right, side, BW, BH));
    return frames;
}

std::vector<AcGePoint3d> linedPillarOutline(const tagBdSizePoints& worktop, const Pillar& pillar,
                                            double thickness) {
    const double BH = wholeMillimetres(thickness);
    const AcGeVector3d front = worktop.width() * (leavesFront(worktop, pillar) ? -BH : 0),
                       left = worktop.length() * (leftIsOpen(pillar) ? -BH : 0),
                       right = worktop.length() * (rightIsOpen(pillar) ? BH : 0);
    const std::vector<AcGePoint3d> notch = GetPillarOutline(worktop, pillar);
    return {notch[0] + front + left, notch[1] + front + right, notch[2] + right, notch[3] + left};
}

std::vector<Stretch> ClipSegmentByRegion(const Stretch& line, const AcGePoint2d& notch,
                                         const AcGeVector2d& thickness) {
    const AcGeVector2d way = line.to - line.from;
    // What lies flush beside the notch stays out of it.
    const AcGeVector2d inside =
        thickness.length() > 0 ? thickness.normal() * (2 * kFlushWithNotch) : AcGeVector2d();
    Range within{1, 0};
    for (const AcGeVector2d& face : {inside, thickness - inside}) {
        const AcGePoint2d from = line.from + face, to = line.to + face;
        const Range x = partWithin(from.x, to.x, notch.x), y = partWithin(from.y, to.y, notch.y);
        const Range part{std::max(x.low, y.low), std::min(x.high, y.high)};
        if ((part.high - part.low) * way.length() > kFlushWithNotch)
            within = {std::min(within.low, part.low), std::max(within.high, part.high)};
    }
    if (within.high <= within.low)
        return {line};
    std::vector<Stretch> rest = {{line.from, line.from + way * within.low},
                                 {line.from + way * within.high, line.to}};
    std::erase_if(rest, [](const Stretch& part) { return part.from.distanceTo(part.to) <= kFlushWithNotch; });
    return rest;
}

std::optional<std::vector<Stretch>> clipRectangle(const Stretch& rectangle, const AcGePoint2d& notch) {
    const Range x{rectangle.from.x, rectangle.to.x}, y{rectangle.from.y, rectangle.to.y};
    if (x.staysOutOf(notch.x) || y.staysOutOf(notch.y))
        return std::vector{rectangle};
    std::vector<Stretch> rest;
    if (x.liesIn(notch.x)) {
        for (const Range& part : y.without(notch.y))
            rest.push_back({{x.low, part.low}, {x.high, part.high}});
    } else if (y.liesIn(notch.y)) {
        for (const Range& part : x.without(notch.x))
            rest.push_back({{part.low, y.low}, {part.high, y.high}});
    } else {
        return std::nullopt;
    }
    return rest;
}
