#include "kivadd/model/board/line_steps.h"

namespace {

constexpr double kNoStep = 0.01; // shorter ones aren't made

struct Axis {
    double AcGePoint3d::*of;
    double AcGeVector3d::*along;
};
constexpr Axis kAxes[] = {{&AcGePoint3d::x, &AcGeVector3d::x},
                          {&AcGePoint3d::y, &AcGeVector3d::y},
                          {&AcGePoint3d::z, &AcGeVector3d::z}};

// The places on a piece, 0 to 1, where a step ends. Its own start is one when it is a corner.
class Stops {
public:
    Stops(const PlaneSegment& piece, const AcGeMatrix3d& toBoard, const AcGePoint3d& farCorner)
        : piece(piece) {
        for (const auto& [of, along] : kAxes) {
            const double x = toBoard.axis(0).*along, y = toBoard.axis(1).*along;
            const auto onAxis = [&](const AcGePoint2d& point) {
                return toBoard.origin().*of + x * point.x + y * point.y;
            };
            if (piece.round)
                addTurns(onAxis(piece.arc.center), piece.arc.radius * std::hypot(x, y), std::atan2(y, x),
                         farCorner.*of);
            else
                addCrossings(onAxis(piece.start), onAxis(piece.end), farCorner.*of);
        }
        std::ranges::sort(places);
        const auto isSame = [&](double a, double b) { return (b - a) * piece.length() < kNoStep; };
        places.erase(std::unique(places.begin(), places.end(), isSame), places.end());
    }

    std::vector<double> places;

private:
    void add(double place) {
        const double length = piece.length();
        if (place * length > -kNoStep && place * length < length - kNoStep)
            places.push_back(place * length < kNoStep ? 0 : place);
    }

    void addCrossings(double start, double end, double size) {
        for (double face : {0.0, size}) {
            if (std::abs(end - start) > kNoStep)
                add((face - start) / (end - start));
        }
    }

    // `farthest` is the angle at which the circle reaches farthest along the axis.
    void addTurns(double center, double reach, double farthest, double size) {
        if (reach < kNoStep)
            return;
        addAngle(farthest);
        addAngle(farthest + std::numbers::pi);
        for (double face : {0.0, size}) {
            if (std::abs(face - center) < reach) {
                const double angle = std::acos((face - center) / reach);
                addAngle(farthest + angle);
                addAngle(farthest - angle);
            }
        }
    }

    void addAngle(double angle) {
        const auto& [center, radius, startAngle, sweep] = piece.arc;
        double turned = std::fmod(std::copysign(1, sweep) * (angle - startAngle), fullTurn);
        if (turned < 0)
            turned += fullTurn;
        if ((fullTurn - turned) * radius < kNoStep)
            turned = 0;
        add(turned / std::abs(sweep));
    }

    const PlaneSegment& piece;
};

bool runsAlong(const AcGeVector3d& direction, const Axis& axis) {
    constexpr double kAligned = 1e-9;
    return std::abs(direction.*axis.along) > 1 - kAligned;
}

// Within the board, and not in a face that a cut in this direction only passes
bool isCut(const LineStep& step, const AcGeVector3d& direction, const AcGePoint3d& farCorner) {
    const AcGePoint3d middle = step.from + (step.to - step.from) / 2;
    return std::ranges::all_of(kAxes, [&](const Axis& axis) {
        const double size = farCorner.*axis.of, at = middle.*axis.of;
        const bool isInFace = std::abs(step.to.*axis.of - step.from.*axis.of) < kNoStep &&
                              (std::abs(at) < kNoStep || std::abs(at - size) < kNoStep);
        const bool passesFace = std::abs(direction.*axis.along) < kNoStep;
        return isInFace ? !passesFace : at > 0 && at < size;
    });
}

} // namespace

LinePieces piecesOfLine(const Curve& line) {
    constexpr int kSteps = 8;
    OutlineShape outline;
    if (!line.toOutline(outline) && !Curve{PathShape{line.points(kSteps)}}.toOutline(outline))
        return {};
    outline.closed = outline.closed || line.isClosed();
    LinePieces found{segmentsOf(outline), std::move(outline)};
    found.plane.vertices.clear();
    return found;
}

bool goesOn(const PlaneSegment& piece, const PlaneSegment& next) {
    constexpr AcGeTol kSame{kNoStep, kNoStep};
    if (piece.round || next.round)
        return piece.round && next.round && piece.arc.sweep * next.arc.sweep > 0 &&
               piece.arc.center.isEqualTo(next.arc.center, kSame);
    const AcGeVector2d way = (next.end - piece.start).normal(), toCorner = piece.end - piece.start;
    return std::abs(way.crossProduct(toCorner)) < kNoStep && way.dotProduct(next.end - piece.end) > 0 &&
           way.dotProduct(toCorner) > 0;
}

std::vector<LineStep> stepsOfLine(const Curve& line, const AcGePoint3d& farCorner) {
    const auto [pieces, plane] = piecesOfLine(line);
    const AcGeMatrix3d toBoard =
        AcGeMatrix3d::planeToWorld(plane.normal) * AcGeMatrix3d::translation({0, 0, plane.elevation});
    const auto onBoard = [&](const AcGePoint2d& point) { return toBoard * AcGePoint3d{point.x, point.y}; };
    std::vector<LineStep> steps;
    for (size_t i = 0; i < pieces.size(); ++i) {
        const PlaneSegment& piece = pieces[i];
        std::vector<double> stops = Stops(piece, toBoard, farCorner).places;
        const bool isStart = i == 0 && !plane.closed;
        const bool isCorner = isStart || !goesOn(pieces[i == 0 ? pieces.size() - 1 : i - 1], piece);
        if (isCorner && (stops.empty() || stops.front() > 0))
            stops.insert(stops.begin(), 0);
        for (double stop : stops) {
            LineStep& step = steps.emplace_back(onBoard(piece.at(stop)));
            if (piece.round) {
                step.radius = piece.arc.radius;
                step.outwards = step.from - onBoard(piece.arc.center);
            }
        }
    }
    if (steps.empty())
        return steps;
    for (size_t i = 1; i < steps.size(); ++i)
        steps[i - 1].to = steps[i].from;
    steps.back().to = plane.closed ? steps.front().from : onBoard(pieces.back().end);
    for (LineStep& step : steps) {
        if (step.radius > 0)
            step.outwards += (step.to - step.from) / 2;
    }
    return steps;
}

Curve placed(Curve line, const AcGeMatrix3d& place) {
    line.transformBy(place);
    return line;
}

std::vector<LineStep> edgesOfCut(const Curve& line, const AcGeVector3d& way, const AcGePoint3d& farCorner) {
    const AcGeVector3d direction = way.normal();
    std::vector<LineStep> edges;
    const auto add = [&](const std::vector<LineStep>& steps, const AcGeVector3d& shift = {}) {
        for (LineStep edge : steps) {
            edge.from += shift;
            edge.to += shift;
            if (isCut(edge, direction, farCorner))
                edges.push_back(edge);
        }
    };
    const std::vector<LineStep> outline = stepsOfLine(line, farCorner);
    const Axis* axis =
        std::ranges::find_if(kAxes, [&](const Axis& axis) { return runsAlong(direction, axis); });
    if (outline.empty())
        return edges;
    if (axis == std::end(kAxes)) {
        add(outline);
        add(stepsOfLine(placed(line, AcGeMatrix3d::translation(way)), farCorner));
        for (const LineStep& step : outline)
            add(stepsOfLine({LineShape{step.from, step.from + way}}, farCorner));
        return edges;
    }
    // The cut ends with the board.
    const auto& [of, along] = *axis;
    const double at = outline.front().from.*of, size = farCorner.*of;
    AcGeVector3d toStart, toEnd;
    toStart.*along = std::clamp(at, 0.0, size) - at;
    toEnd.*along = std::clamp(at + way.*along, 0.0, size) - at;
    if ((toEnd - toStart).length() > kNoStep) {
        add(outline, toStart);
        add(outline, toEnd);
    }
    return edges;
}
