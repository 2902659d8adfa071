// What the boards tell of themselves when they are compared.

#include "kivadd/boardshape/board_solids.h"
#include "kivadd/material/material_library.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/board/workpiece.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "platform/drawing/curve_entities.h"

#include <map>

namespace {

using Points = std::vector<AcGePoint3d>;

constexpr int kArcSteps = 8;
constexpr AcGeTol kSameWay{1e-6, 1e-6};
const QString kHole = "hole", kPane = "pane";

QString tenths(double size) { return ' ' + QString::number(qRound64(size * 10)); }

// Two materials are the same by their texts, whatever the case.
QString textOf(const tagBdMaterial& material) {
    return QStringList{material.name, material.code, material.m_type, material.thickness}
        .join('\n')
        .toCaseFolded();
}

// Without points on the way from one corner to the next. A closed line ends with its first point.
Points cornersOf(const Points& points) {
    Points corners;
    for (const AcGePoint3d& point : points) {
        while (corners.size() > 1 &&
               (point - corners.back()).isCodirectionalTo(corners.back() - corners.end()[-2], kSameWay))
            corners.pop_back();
        if (corners.empty() || !point.isEqualTo(corners.back(), kSameWay))
            corners.push_back(point);
    }
    const bool closed = corners.size() > 3 && corners.front().isEqualTo(corners.back(), kSameWay);
    if (closed && (corners[1] - corners[0]).isCodirectionalTo(corners.back() - corners.end()[-2], kSameWay)) {
        corners.erase(corners.begin()); // it began between two corners
        corners.back() = corners.front();
    }
    return corners;
}

Points pointsOf(Curve curve, const AcGeMatrix3d& place) {
    return curve.transformBy(place) ? cornersOf(curve.points(kArcSteps)) : Points();
}

void addLayers(const FurnitureBoard& board, Workpiece& piece) {
    const int count = int(board.boardMats.size());
    for (int i = 0; i < count; ++i) {
        const tagBoardMat& layer = board.boardMats[i];
        const QString material = textOf(layer);
        piece.addLayer(material, i, count);
        const auto [edge1, edge2, edge3, edge4] = layer.allowance;
        if (edge2 + edge4 != 0)
            piece.addLayer(material + tenths(edge2 + edge4), i, count, AcGeVector3d::kXAxis);
        if (edge1 + edge3 != 0)
            piece.addLayer(material + tenths(edge1 + edge3), i, count, AcGeVector3d::kYAxis);
    }
    for (const tagOneLayerFrameData& layer : board.frameLayers) {
        for (const tagFrameBoardTemp& strip : layer.strips) {
            const auto [x, y] = strip.place;
            piece.add(strip.label.toCaseFolded() + tenths(layer.thickness), {x, y, board.H / 2},
                      {x + strip.length, y + strip.width, board.H / 2});
        }
    }
}

AcGePoint3d at(const AcGePoint2d& point, double height) { return {point.x, point.y, height}; }

// The edges of a board, from corner to corner. One that is bent has the ends of others, so it is told by its
// middle too.
class Edges {
public:
    explicit Edges(FurnitureBoard& board) : outline(board.bandedOutline()) {
        for (size_t i = 0; i < outline.points.size(); ++i) {
            if (outline.isVertex[i])
                corners.push_back(i);
        }
    }

    int count() const { return outline.edges(); }

    Points edge(int number, double height) const {
        const size_t first = corners[number], last = corners[number + 1];
        Points points{at(outline.points[first], height), at(outline.points[last], height)};
        if (last - first == 1)
            return points;
        AcGeVector2d sum;
        for (size_t i = first; i <= last; ++i)
            sum = sum + (outline.points[i] - AcGePoint2d());
        points.insert(points.begin() + 1, at(AcGePoint2d() + sum / double(last - first + 1), height));
        return points;
    }

private:
    const BoardOutline outline;
    std::vector<size_t> corners;
};

// A side that runs from one corner of the board to the next goes without saying, so that a drawn rectangle is
// a board like all others.
void addOutline(const FurnitureBoard& board, const Edges& edges, Workpiece& piece) {
    constexpr double kSame = 0.05;
    const auto isAtEnd = [](double at, double size) { return at < kSame || at > size - kSame; };
    const auto isSide = [&](const AcGePoint3d& a, const AcGePoint3d& b) {
        const bool betweenCorners =
            isAtEnd(a.x, board.L) && isAtEnd(a.y, board.W) && isAtEnd(b.x, board.L) && isAtEnd(b.y, board.W);
        return betweenCorners && (std::abs(a.x - b.x) < kSame || std::abs(a.y - b.y) < kSame);
    };
    Points points;
    for (int i = 0; i < edges.count(); ++i)
        std::ranges::copy(edges.edge(i, board.H / 2), std::back_inserter(points));
    const Points corners = cornersOf(points);
    for (size_t i = 1; i < corners.size(); ++i) {
        if (!isSide(corners[i - 1], corners[i]))
            piece.add("outline", corners[i - 1], corners[i]);
    }
}

// What runs along the edges at a height above the back
class Bands {
public:
    explicit Bands(const Edges& edges) : edges(edges) {}

    // A range may run all round.
    void add(const QString& what, int from, int to, double height) {
        const int count = edges.count();
        if (from < 0 || to < 0 || from >= count || to >= count)
            return; // the lists say so
        std::vector<bool>& isBanded = bands[{what, height}];
        isBanded.resize(count);
        int edge = from;
        do {
            isBanded[edge] = true;
            edge = (edge + 1) % count;
        } while (edge != to);
    }

    void addTo(Workpiece& piece) const {
        for (const auto& [band, isBanded] : bands) {
            const auto& [what, height] = band;
            const AcGePoint3d middle{piece.frame.L / 2, piece.frame.W / 2, height};
            if (std::ranges::count(isBanded, false) == 0) // nearly always
                piece.add(what, middle, middle);
            else
                for (int edge = 0; edge < edges.count(); ++edge)
                    if (isBanded[edge])
                        piece.addPath(what, edges.edge(edge, height));
        }
    }

private:
    const Edges& edges;
    std::map<std::pair<QString, double>, std::vector<bool>> bands;
};

void addBands(FurnitureBoard& board, const Edges& edges, Workpiece& piece) {
    Bands bands(edges);
    for (const tagEdgeMat& band : board.edgeMats) {
        if (!kiv_IsNoSealEdge(band))
            bands.add(textOf(band) + tenths(band.thicknessOfBand()) + tenths(band.heightOfBand(0)) +
                          tenths(band.startAllowance + band.endAllowance),
                      band.from, band.to, board.H / 2);
    }
    for (tagOneSegEdgeData& segment : board.sealEdge.segments) {
        SealEdge* profile = segment.Profile();
        const CEdge_Connect& joint = segment.joint;
        if (segment.kind == kSealStrip && joint.type == CEdge_Connect::kGlued) {
            bands.add("strip" + tenths(profile->width), segment.from, segment.to, board.H / 2);
            continue;
        }
        const auto section = profile ? profile->GetEdgeLinePtr(board.H, 1) : nullptr;
        if (!section)
            continue;
        const QString held = "band" + tenths(joint.type) +
                             (joint.HasGroove() ? tenths(joint.W) + tenths(joint.H) + tenths(joint.H1) : "");
        for (const auto& [point, bulge] : section->vertices)
            bands.add(held + tenths(point.x) + tenths(std::abs(bulge)), segment.from, segment.to, point.y);
    }
    bands.addTo(piece);
}

void addPrimitives(const FurnitureBoard& board, Workpiece& piece) {
    for (const KivPrimitive& primitive : board.primitives) {
        const bool cutsOut = primitive.operation == KivPrimitive::Subtract;
        const QString what = cutsOut ? kHole : "solid" + tenths(primitive.operation);
        const AcGeMatrix3d place = piece.fromWorld * primitive.toWorld();
        const double x = primitive.boxLength / 2, y = primitive.boxWidth / 2, z = primitive.height;
        const AcGePoint3d bottom{0, 0, -z / 2};
        const auto raise = [&](const Curve& base, const QString& taper = {}) {
            piece.addPrism(what + taper, pointsOf(base, place), place * AcGeVector3d{0, 0, z},
                           cutsOut ? Workpiece::CutOut : Workpiece::Body);
        };
        if (primitive.kind == KivPrimitive::Sphere)
            piece.add(what + tenths(primitive.radius), place.origin(), place.origin());
        else if (primitive.kind == KivPrimitive::Box)
            raise({PathShape{{{-x, -y, -z / 2}, {x, -y, -z / 2}, {x, y, -z / 2}, {-x, y, -z / 2}}, true}});
        else if (primitive.kind == KivPrimitive::Cylinder)
            raise({ArcShape{bottom, AcGeVector3d::kZAxis, primitive.radius}});
        else if (primitive.baseLine)
            raise(*primitive.baseLine, tenths(primitive.taperAngle * 100));
    }
}

// Only where the mark says something that the size doesn't: the grain runs along the longer side.
void addGrain(const FurnitureBoard& board, Workpiece& piece) {
    const bool along = board.hasGrainAlongLength(), across = board.hasGrainAlongWidth();
    const double L = board.L, W = board.W, z = board.H / 2;
    if (!board.tmarkOn || (L > W && along) || (L < W && across))
        return;
    if (along)
        piece.add("grain", {0, W / 2, z}, {L, W / 2, z});
    else if (across)
        piece.add("grain", {L / 2, 0, z}, {L / 2, W, z});
    else { // aslant
        const double rise = std::tan(board.tmark.angle), steep = L < W ? 1 / rise : rise;
        piece.add("grain" + tenths(std::abs(steep)), {0, rise > 0 ? 0 : W, z}, {L, rise > 0 ? W : 0, z});
    }
}

void addCave(const tagBDCaveData& cave, Workpiece& piece) {
    constexpr double kThrough = 10000;
    const AcGeVector3d inwards = (cave.facePoint - cave.dirPoint).normal();
    piece.addPrism(cave.addGlass ? kPane : kHole, pointsOf(withLastSegment(cave.line), piece.fromWorld),
                   piece.fromWorld * (inwards * (cave.through ? kThrough : cave.depth)), Workpiece::CutOut);
}

// The section, which stands across each piece of the path
void addMillCave(const tagMillCaveData& cave, Workpiece& piece) {
    const AcGeVector3d out = (cave.dirPoint - cave.facePoint).normal();
    const Points path = pointsOf(cave.path, {}), section = pointsOf(cave.section, {});
    for (size_t i = 1; i < path.size(); ++i) {
        const AcGeVector3d way = path[i] - path[i - 1];
        const AcGeVector3d right = way.crossProduct(out).normal() * (cave.leftRight ? 1 : -1);
        Points standing;
        for (const AcGePoint3d& point : section) {
            const AcGeVector3d from = point - cave.sectionBase;
            standing.push_back(piece.fromWorld * (path[i - 1] + right * from.x + out * from.y));
        }
        piece.addPrism(cave.isGroove() ? kHole : "moulding", standing, piece.fromWorld * way,
                       cave.isGroove() ? Workpiece::CutOut : Workpiece::Body);
    }
}

void addStyle(Board& board, Workpiece& piece) {
    const double L = board.L, W = board.W, H = board.H;
    double length = L, width = W;
    BoardStyle& style = *board.styleData.Object(board.style);
    style.fitTo(length, width, H);
    for (const MilledArea& area : style.milledAreas())
        piece.addPrism(area.hasPane ? kPane : kHole,
                       pointsOf(area.outline.curve(), AcGeMatrix3d::translation({0, 0, H})),
                       {0, 0, -area.depth}, Workpiece::CutOut);
    if (board.style == Kiv::Board_Style::Dwg)
        piece.add(board.styleData.dwg.dwgName.toCaseFolded());
    if (board.style != Kiv::Board_Style::RandomSect)
        return;
    BdSty_RandomSect& swept = board.styleData.randomSect;
    const AcGeVector3d x = AcGeVector3d::kXAxis, y = AcGeVector3d::kYAxis;
    const auto section = swept.GetSectionObjPtr(swept.Edge1 ? L : W, H);
    if (!section)
        return;
    const AcGeMatrix3d upright =
        AcGeMatrix3d().setCoordSystem({}, swept.Edge1 ? x : y, AcGeVector3d::kZAxis, swept.Edge1 ? y : x);
    piece.addPrism("section", pointsOf(section->curve(), upright), swept.Edge1 ? y * W : x * L,
                   Workpiece::Body);
}

} // namespace

void FurnitureBoard::describe(Workpiece& piece) {
    if (matStyle != Kiv::Board_MatStyle::Wood)
        piece.add("kind" + tenths(int(matStyle)));
    addLayers(*this, piece);
    if (!IsRectangleStyle() || !edgeMats.empty() || !sealEdge.segments.empty()) {
        const Edges edges(*this);
        if (!IsRectangleStyle())
            addOutline(*this, edges, piece);
        addBands(*this, edges, piece);
    }
    addPrimitives(*this, piece);
    addGrain(*this, piece);
}

void Board::describe(Workpiece& piece) {
    FurnitureBoard::describe(piece);
    addStyle(*this, piece);
    if (HaveCave()) {
        for (const tagBDCaveData& cave : storedCaves())
            addCave(cave, piece);
    }
    for (const tagMillCaveData& cave : storedMillCaves())
        addMillCave(cave, piece);
}

// Where the board bends, how much, and towards which face
void CurveBoard::describe(Workpiece& piece) {
    FurnitureBoard::describe(piece);
    const Points line = baseLine ? pointsOf(*baseLine, {}) : Points();
    double way = 0;
    for (size_t i = 2; i < line.size(); ++i) {
        const AcGeVector3d before = line[i - 1] - line[i - 2], after = line[i] - line[i - 1];
        way += before.length();
        const bool toFront = before.crossProduct(after).dotProduct(width()) * handedness() < 0;
        const double z = toFront ? H : 0;
        piece.add("bend" + tenths(before.angleTo(after) * 100), {way, 0, z}, {way, W, z});
    }
}
