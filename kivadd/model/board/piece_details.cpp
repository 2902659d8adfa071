// What the boards tell of themselves when they are compared.

#include "kivadd/boardshape/board_solids.h"
#include "kivadd/material/material_library.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/board/line_steps.h"
#include "kivadd/model/board/workpiece.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "platform/drawing/curve_entities.h"

#include <map>

namespace {

QString tenths(double size) { return ' ' + QString::number(inTenths(size)); }

// Two materials are the same by their texts, whatever the case.
QString textOf(const tagBdMaterial& material) {
    return QStringList{material.name, material.code, material.m_type, material.thickness}
        .join('\n')
        .toCaseFolded();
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

// The edges of a board, from corner to corner
class Edges {
public:
    explicit Edges(FurnitureBoard& board) {
        const BoardOutline banded = board.bandedOutline();
        for (size_t i = 0; i + 1 < banded.points.size(); ++i) {
            if (banded.isVertex[i] || edges.empty())
                edges.emplace_back();
            edges.back().push_back({banded.points[i]});
        }
        takeArcs(board.fullSizeOutline());
    }

    int count() const { return int(edges.size()); }

    Curve run(int from, int length, double height) const {
        OutlineShape line{.closed = length == count(), .elevation = height};
        for (int i = 0; i < length; ++i)
            std::ranges::copy(edges[(from + i) % count()], std::back_inserter(line.vertices));
        if (!line.closed)
            line.vertices.push_back({edges[(from + length) % count()].front().point});
        return {line};
    }

private:
    // Those of a banded outline are straight steps, stretched a little.
    void takeArcs(const std::optional<Curve>& outline) {
        AcGePoint3d low, high;
        if (!outline || !outline->extents(low, high))
            return;
        const Curve line = edgeByEdge(placed(*outline, AcGeMatrix3d::translation(AcGePoint3d() - low)));
        OutlineShape shape;
        if (!line.toOutline(shape) || shape.vertices.size() != edges.size())
            return; // an ellipse, or one that is really made of steps
        for (size_t i = 0; i < edges.size(); ++i)
            edges[i] = {shape.vertices[i]};
    }

    std::vector<std::vector<OutlineShape::Vertex>> edges; // each up to the next one's first vertex
};

// A rectangle goes without saying, also one that was drawn.
void addOutline(const FurnitureBoard& board, const Edges& edges, Workpiece& piece) {
    constexpr double kSameArea = 0.01;
    const Curve outline = edges.run(0, edges.count(), board.H / 2);
    if (board.L * board.W - std::abs(signedArea(piecesOfLine(outline).pieces)) > kSameArea)
        piece.addLine("outline", outline);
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
        const int count = edges.count();
        for (const auto& [band, isBanded] : bands) {
            const auto& [what, height] = band;
            const AcGePoint3d middle{piece.frame.L / 2, piece.frame.W / 2, height};
            if (std::ranges::count(isBanded, false) == 0) // nearly always
                piece.add(what, middle, middle);
            for (int first = 0; first < count; ++first) {
                if (isBanded[first] && !isBanded[(first + count - 1) % count]) {
                    int length = 1;
                    while (isBanded[(first + length) % count])
                        ++length;
                    piece.addLine(what, edges.run(first, length, height));
                }
            }
        }
    }

private:
    const Edges& edges;
    std::map<std::pair<QString, double>, std::vector<bool>> bands;
};

// What is to be seen of a band's section at each height: its corners, and to which side it is round
std::vector<std::pair<QString, double>> sectionOf(tagOneSegEdgeData& band, double H) {
    SealEdge* profile = band.Profile();
    const CEdge_Connect& joint = band.joint;
    if (band.kind == kSealStrip && joint.type == CEdge_Connect::kGlued)
        return {{"strip" + tenths(profile->width), H / 2}};
    const auto section = profile ? profile->GetEdgeLinePtr(H, 1) : nullptr;
    if (!section)
        return {};
    const QString held = "band" + tenths(joint.type) +
                         (joint.HasGroove() ? tenths(joint.W) + tenths(joint.H) + tenths(joint.H1) : "");
    std::vector<std::pair<QString, double>> seen;
    for (const auto& [from, to, radius, outwards] : stepsOfLine(section->curve(), {0, H})) {
        seen.emplace_back(held + tenths(from.x), from.y);
        if (radius > 0)
            seen.emplace_back(held + tenths(from.x + to.x) + tenths(std::copysign(radius, outwards.x)),
                              (from.y + to.y) / 2);
    }
    return seen;
}

void addBands(FurnitureBoard& board, const Edges& edges, Workpiece& piece) {
    Bands bands(edges);
    for (const tagEdgeMat& band : board.edgeMats) {
        if (!kiv_IsNoSealEdge(band))
            bands.add(textOf(band) + tenths(band.thicknessOfBand()) + tenths(band.heightOfBand(0)) +
                          tenths(band.startAllowance + band.endAllowance),
                      band.from, band.to, board.H / 2);
    }
    const tagOneSegEdgeData* former = nullptr; // mostly the same as the next one
    std::vector<std::pair<QString, double>> section;
    for (tagOneSegEdgeData& segment : board.sealEdge.segments) {
        if (!former || !(*former == segment))
            section = sectionOf(segment, board.H);
        former = &segment;
        for (const auto& [what, height] : section)
            bands.add(what, segment.from, segment.to, height);
    }
    bands.addTo(piece);
}

// Holes, grooves and primitives each have a word of their own, as the process sheet has other steps for them.
void addPrimitives(const FurnitureBoard& board, Workpiece& piece) {
    for (const KivPrimitive& primitive : board.primitives) {
        const bool cutsOut = primitive.operation == KivPrimitive::Subtract;
        const QString what = cutsOut ? "cut" : "solid" + tenths(primitive.operation);
        AcGePoint3d low, high; // an extrusion stands beside its origin
        if (primitive.baseLine)
            primitive.baseLine->extents(low, high);
        const AcGeMatrix3d toWorld = primitive.toWorld();
        const AcGeMatrix3d place =
            piece.fromWorld * board.flattening(toWorld * (low + (high - low) / 2)) * toWorld;
        const double x = primitive.boxLength / 2, y = primitive.boxWidth / 2, z = primitive.height;
        const AcGePoint3d bottom{0, 0, -z / 2};
        const auto raise = [&](const Curve& base, const QString& taper = {}) {
            const AcGeVector3d way = place * AcGeVector3d{0, 0, z};
            if (cutsOut)
                piece.addCutOut(what + taper, placed(base, place), way);
            else
                piece.addBody(what + taper, placed(base, place), way);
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
    piece.addCutOut(cave.addGlass ? "pane" : "hole", placed(withLastSegment(cave.line), piece.fromWorld),
                    piece.fromWorld * (inwards * (cave.through ? kThrough : cave.depth)));
}

// The section, which stands across each step of the path
void addMillCave(const tagMillCaveData& cave, Workpiece& piece) {
    const AcGeVector3d out = piece.fromWorld * (cave.dirPoint - cave.facePoint).normal();
    const AcGeMatrix3d toBase = AcGeMatrix3d::translation(AcGePoint3d() - cave.sectionBase);
    for (const LineStep& step : stepsOfLine(placed(cave.path, piece.fromWorld), piece.farCorner())) {
        if (step.radius > 0)
            piece.add("bend" + tenths(step.radius), step.from, step.to, step.outwards);
        const AcGeVector3d way = step.to - step.from;
        const double side = piece.frame.handedness() * (cave.leftRight ? 1 : -1);
        const AcGeVector3d right = way.crossProduct(out).normal() * side;
        const Curve section =
            placed(cave.section, AcGeMatrix3d().setCoordSystem(step.from, right, out, way.normal()) * toBase);
        if (cave.isGroove())
            piece.addCutOut("groove", section, way);
        else
            piece.addBody("moulding", section, way);
    }
}

void addStyle(Board& board, Workpiece& piece) {
    const double L = board.L, W = board.W, H = board.H;
    double length = L, width = W;
    BoardStyle& style = *board.styleData.Object(board.style);
    style.fitTo(length, width, H);
    for (const MilledArea& area : style.milledAreas())
        piece.addCutOut(area.hasPane ? "milled pane" : "milled",
                        placed(area.outline.curve(), AcGeMatrix3d::translation({0, 0, H})),
                        {0, 0, -area.depth});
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
    piece.addBody("section", placed(section->curve(), upright), swept.Edge1 ? y * W : x * L);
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
    if (!baseLine)
        return;
    const auto [bends, plane] = piecesOfLine(*baseLine);
    AcGePoint3d start, along, above, aside;
    GetFixCords(*baseLine, start, along, above, aside); // where the line is kept, not where the board stands
    const bool isUpright = plane.normal.dotProduct(above - start) > 0;
    const auto add = [&](const QString& what, bool toLeft, double from, double to) {
        const double z = toLeft == isUpright ? 0 : H;
        piece.add(what, {from, W / 2, z}, {to, W / 2, z});
    };
    double way = 0, began = 0;
    for (size_t i = 0; i < bends.size(); ++i) {
        const PlaneSegment& bend = bends[i];
        way += bend.length();
        const bool isLast = i + 1 == bends.size();
        if (!isLast && goesOn(bend, bends[i + 1]))
            continue;
        if (bend.round)
            add("bend" + tenths(bend.arc.radius), bend.arc.sweep > 0, began, way);
        const double corner = isLast ? 0 : turnBetween(bend.direction(1), bends[i + 1].direction(0));
        constexpr double kSmooth = 0.001;
        if (std::abs(corner) > kSmooth)
            add("corner" + tenths(std::abs(corner) * 100), corner > 0, way, way);
        began = way;
    }
}
