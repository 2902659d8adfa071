#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/plane_geometry.h"
#include "kivadd/shell/part_log.h"
#include "platform/editor/output.h"
#include "platform/geometry/plane_segments.h"
#include "platform/solids/soundness.h"

#include <algorithm>
#include <numbers>
#include <optional>

namespace {

using Vertices = std::vector<AcDbPolyline::Vertex>;

constexpr double kDegree = std::numbers::pi / 180;

// The board's outline without the points that only shape an arc: solids with real arcs are made, and cut,
// many times as fast.
struct Contour {
    Vertices vertices;
    std::vector<int> corners; // by the number that edge bands count; the first vertex again at the end

    Contour(const std::vector<AcGePoint3d>& points, const std::vector<bool>& isCorner) {
        const int last = int(points.size()) - 1;
        for (int i = 0; i < last;) {
            if (isCorner[i])
                corners.push_back(int(vertices.size()));
            int next = i + 1;
            while (next < last && !isCorner[next])
                next++;
            const double bulge = BulgeThrough(&points[i], &points[next]);
            const int end = bulge != 0 ? i + 1 : next;
            for (int k = i; k < end; k++)
                vertices.push_back({{points[k].x, points[k].y}, bulge});
            i = next;
        }
        if (isCorner[last])
            corners.push_back(int(vertices.size()));
    }

    int indexOfCorner(int number) const {
        return number >= 0 && number < int(corners.size()) ? corners[number] : -1;
    }
    // Indices run on past the last vertex and before the first.
    const AcDbPolyline::Vertex& at(int index) const {
        return vertices[(index + vertices.size()) % vertices.size()];
    }

    // Of the edge that begins at a vertex, at its start or its end.
    AcGeVector2d direction(int index, bool atEnd) const {
        const double half = 2 * std::atan(at(index).bulge);
        AcGeVector2d chord = at(index + 1).point - at(index).point;
        return chord.rotateBy(atEnd ? half : -half);
    }
    // Whether the edge that begins at a vertex is a rounding from which a band of this width leaves nothing.
    bool vanishes(int index, double width) const {
        constexpr double kNothing = 1e-6;
        const double bulge = at(index).bulge, chord = at(index).point.distanceTo(at(index + 1).point);
        return bulge > 0 && chord * (1 + bulge * bulge) / (4 * bulge) - width < kNothing;
    }
    // The board's size square to the edge that begins at a vertex.
    double sizeAcross(int index) const {
        const AcGeVector2d way = at(index + 1).point - at(index).point;
        Curve turned = AcDbPolyline(vertices, true).curve();
        turned.transformBy(AcGeMatrix3d::rotation(-way.angle(), AcGeVector3d::kZAxis, {}));
        AcGePoint3d low, high;
        return turned.extents(low, high) ? high.y - low.y : 0;
    }
    // At a vertex, above zero to the left.
    double turnAt(int index) const {
        return turnBetween(direction(index - 1, true), direction(index, false));
    }
};

constexpr double kGentlest = 6 * kDegree; // the contour runs on where it turns by less

// Where the last edge of `a` and the first one of `b` cross, extended, and nearest to the end of `a`.
std::optional<AcGePoint2d> crossingOf(const Vertices& a, const Vertices& b) {
    const std::vector<PlaneSegment> last = segmentsOf(OutlineShape{{a[a.size() - 2], a.back()}}),
                                    first = segmentsOf(OutlineShape{{b[0], b[1]}});
    if (last.empty() || first.empty()) // without length
        return {};
    const std::vector<Meeting> found = meetings(last.front(), first.front());
    if (found.empty())
        return {};
    return std::ranges::min(found, {}, [&](const Meeting& m) { return m.point.distanceTo(a.back().point); })
        .point;
}

// Lets `a` end and `b` begin where their edges meet. False when they don't, or an edge would be turned round.
bool meet(Vertices& a, Vertices& b) {
    const std::optional<AcGePoint2d> crossing = crossingOf(a, b);
    if (!crossing)
        return false;
    AcGePoint2d &end = a.back().point, &start = b[0].point;
    const AcGePoint2d before = a[a.size() - 2].point, after = b[1].point, corner = *crossing;
    if ((corner - before).dotProduct(end - before) <= 0 || (after - corner).dotProduct(after - start) <= 0)
        return false;
    // An arc stays on its circle: it gains twice the angle by which its chord swings.
    const auto lengthen = [](double& bulge, double swing) {
        bulge = bulge == 0 ? 0 : std::tan(std::atan(bulge) + swing / 2);
    };
    lengthen(a[a.size() - 2].bulge, turnBetween(end - before, corner - before));
    lengthen(b[0].bulge, turnBetween(after - corner, after - start));
    end = start = corner;
    return true;
}

// A part of the contour with one band, or without.
struct Run {
    int from, to; // vertices; the second one may lie beyond the last
    double width = 0;
    Vertices line; // its inner side

    // Where the gap between its ends is smaller than the band, they meet and the band closes.
    bool closes() const { return line.size() > 2 && line.front().point.isEqualTo(line.back().point); }
};

// The contour from one vertex to another, moved inwards, or outwards below 0.
Vertices innerLine(const Contour& contour, int from, int to, double distance) {
    AcDbPolyline run;
    for (int i = from; i <= to; i++)
        run.vertices.push_back(contour.at(i));
    run.vertices.back().bulge = 0;
    if (distance == 0)
        return run.vertices;
    std::vector<std::unique_ptr<AcDbCurve>> moved;
    if (!run.getOffsetCurves(-distance, moved) || moved.empty() ||
        !moved[0]->isKindOf(AcDbPolyline::GetThisClass()))
        return {};
    auto& line = static_cast<AcDbPolyline&>(*moved[0]);
    if (line.closed)
        line.vertices.push_back({line.vertices[0].point});
    return line.vertices;
}

bool isWiderThanBoard(const Contour& contour, const Run& run) {
    constexpr double kNothing = 1e-6;
    for (int edge = run.from; edge < run.to; edge++) {
        if (contour.sizeAcross(edge) - run.width < kNothing)
            return true;
    }
    return false;
}

// False for a run without a band. A band can't begin or end in a rounding that is too small for it.
bool findLine(const Contour& contour, Run& run) {
    const int whole = int(contour.vertices.size());
    if (run.from == run.to || run.width <= 0)
        return false;
    while (run.from < run.to && contour.vanishes(run.from, run.width))
        run.from++;
    while (run.from < run.to && contour.vanishes(run.to - 1, run.width))
        run.to--;
    if (run.from >= whole) {
        run.from -= whole;
        run.to -= whole;
    }
    run.line = innerLine(contour, run.from, run.to, run.width);
    return run.line.size() >= 2;
}

// A band ends square to its edge. Where the contour turns away gently, its inner side runs on to the next
// edge, and what stands out there is cut off. Tells whether there is something to cut off.
bool fitEnds(const Contour& contour, Run& run) {
    constexpr double kSquare = 90 * kDegree, kAny = 1e-6;
    const double before = contour.turnAt(run.from), after = contour.turnAt(run.to);
    Vertices edge = innerLine(contour, run.from - 1, run.from, 0);
    if (before > kGentlest && before < kSquare - kAny)
        meet(edge, run.line);
    edge = innerLine(contour, run.to, run.to + 1, 0);
    if (after > kGentlest && after < kSquare - kAny)
        meet(run.line, edge);
    auto standsOut = [](double angle) { return angle > kGentlest && std::abs(angle - kSquare) > kAny; };
    return standsOut(before) || standsOut(after);
}

// The contour without the bands. Empty where their inner sides and the edges between them don't make an
// outline by themselves.
Vertices coreOutline(const Contour& contour, std::vector<Run> runs) {
    if (runs.empty())
        return contour.vertices;
    if (const auto ring = std::ranges::find_if(runs, &Run::closes); ring != runs.end())
        return ring->line;
    std::ranges::sort(runs, {}, &Run::from);
    const int whole = int(contour.vertices.size());
    std::vector<Run> pieces;
    for (size_t i = 0; i < runs.size(); i++) {
        const int end = runs[i].to, next = i + 1 < runs.size() ? runs[i + 1].from : runs[0].from + whole;
        if (next < end)
            return {};
        pieces.push_back(runs[i]);
        if (next > end)
            pieces.push_back({end, next, 0, innerLine(contour, end, next, 0)});
    }
    Vertices outline;
    for (size_t i = 0; i < pieces.size(); i++) {
        const double angle = contour.turnAt(pieces[i].to);
        if (angle > kGentlest && !meet(pieces[i].line, pieces[(i + 1) % pieces.size()].line))
            return {};
        if (angle < -kGentlest)
            pieces[i].line.push_back({contour.at(pieces[i].to).point});
    }
    for (const Run& piece : pieces)
        outline.insert(outline.end(), piece.line.begin(), piece.line.end());
    return outline;
}

// A column over an outline, far higher and lower than the board: it trims only sideways, however deep a band
// is.
std::unique_ptr<AcDb3dSolid> column(const AcDbPolyline& outline, double H) {
    constexpr double kBeyondFaces = 1000;
    auto solid = RaiseCore(outline, H + 2 * kBeyondFaces);
    if (solid)
        solid->transformBy(AcGeMatrix3d::translation({0, 0, -kBeyondFaces}));
    return solid;
}

// What trims the ends of a band. Along the band it keeps clear: the modeller loses pieces where bent faces
// coincide.
std::unique_ptr<AcDb3dSolid> columnForEnds(const Contour& contour, const Run& run, double H) {
    constexpr double kClear = -1;
    const Run outside{run.from, run.to, kClear, innerLine(contour, run.from, run.to, kClear)};
    return outside.line.size() < 2 ? nullptr : column(AcDbPolyline(coreOutline(contour, {outside}), true), H);
}

// Null when it can't be made. It stands out at slanted ends, and over edges that are smaller than it is.
std::unique_ptr<AcDb3dSolid> makeBand(const Contour& contour, Run& run, int kind, const AcDbPolyline& section,
                                      double H) {
    const bool closes = run.closes(), endsStandOut = !closes && fitEnds(contour, run);
    const bool lostEdge = closes || int(run.line.size()) <= run.to - run.from;
    auto band = BandAlong(AcDbPolyline(run.line, closes), kind, &section);
    if (!band || !(endsStandOut || lostEdge))
        return band;
    auto around = lostEdge ? nullptr : columnForEnds(contour, run, H);
    if (!around)
        around = column(AcDbPolyline(contour.vertices, true), H);
    auto trimmed = std::make_unique<AcDb3dSolid>(*band);
    const bool done = around && trimmed->booleanOper(AcDb::kBoolIntersect, *around) && !trimmed->isNull();
    return std::move(done ? trimmed : band);
}

// Takes the space of the bands away from the core. One outline for what remains is made in a moment; only
// where there is none the spaces are cut out one by one. False when nothing remains, or loose pieces:
// the bands on both sides of a small rounding cut it off.
bool makeRoom(AcDb3dSolid& core, const Contour& contour, const std::vector<Run>& runs, double H) {
    if (runs.empty())
        return true;
    if (auto remains = column(AcDbPolyline(coreOutline(contour, runs), true), H))
        return core.booleanOper(AcDb::kBoolIntersect, *remains);
    for (const Run& run : runs) {
        const AcDbPolyline space({{{0, -1}}, {{0, H + 1}}, {{-run.width, H + 1}}, {{-run.width, -1}}}, true);
        if (auto cutter = BandAlong(AcDbPolyline(run.line), kSealStrip, &space))
            core.booleanOper(AcDb::kBoolSubtract, *cutter);
    }
    return pieceCount(core) == 1;
}

// The board without the space of its bands; other things than solids may follow. Empty when nothing remains.
EntityList unbandedBoard(const Board& board, const Contour& contour, const std::vector<Run>& runs) {
    auto core = RaiseCore(AcDbPolyline(coreOutline(contour, runs), true), board.H);
    if (!core) {
        core = RaiseCore(AcDbPolyline(contour.vertices, true), board.H);
        if (!core || !makeRoom(*core, contour, runs, board.H))
            return {};
    }
    EntityList made;
    made.push_back(std::move(core));
    board.styleData.Object(board.style)->finishCore(made);
    return made;
}

} // namespace

void Board::ReportMissingBand() const {
    reportFault("\n" + name + " 有一段封邊做不出來，已略過。請檢查封邊線是否封閉。");
}

EntityList Board::MakeBoardWithSegEdge() {
    std::vector<AcGePoint3d> points;
    std::vector<bool> isCorner;
    if (sealEdge.segments.empty() || !GetContourVertexAtOrgin(points, isCorner) || points.size() < 4)
        return {};
    const Contour contour(points, isCorner);

    EntityList board;
    std::vector<Run> runs;
    std::vector<double> widths;
    CaculateSealWidth(widths);
    for (size_t i = 0; i < sealEdge.segments.size() && i < widths.size();) {
        const tagOneSegEdgeData& segment = sealEdge.segments[i];
        Run run{contour.indexOfCorner(segment.from), contour.indexOfCorner(segment.to), widths[i]};
        if (run.from < 0 || run.to < 0) {
            qCDebug(partLog) << *this << "drops a band: its corners are gone";
            sealEdge.segments.erase(sealEdge.segments.begin() + i);
            widths.erase(widths.begin() + i);
            continue;
        }
        if (run.to < run.from)
            run.to += int(contour.vertices.size());
        if (run.width >= std::min(L, W) && isWiderThanBoard(contour, run))
            return {};
        auto section = GetEdgeObjPtr(int(++i));
        if (!section)
            continue;
        if (!findLine(contour, run)) {
            qCDebug(partLog) << *this << "has no room for band" << i;
            continue;
        }
        if (auto band = makeBand(contour, run, segment.kind, *section, H)) {
            board.push_back(std::move(band));
            runs.push_back(std::move(run));
        } else {
            ReportMissingBand();
        }
    }

    EntityList rest = unbandedBoard(*this, contour, runs);
    if (rest.empty())
        return {};
    std::ranges::move(rest, std::back_inserter(board));
    return board;
}
