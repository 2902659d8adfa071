#include "kivadd/model/board/caves/caves.h"

#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/plane_geometry.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/part_log.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/geometry/plane.h"

#include <algorithm>

namespace {

const QString kData = "BOARD_CAVE";
// How deep through caves are cut: from an edge, and from a large face beyond the thickness.
constexpr double kThroughEdge = 10000, kBeyondThickness = 1000;

// Where a line faces. False for one that isn't flat.
bool planeOf(AcDbObjectId line, AcGePlane& plane) {
    AcDbObjectPointer<AcDbCurve> curve(line);
    return curve && curve->isPlanar(&plane);
}

// How far the outline between two of its corners stands out beyond the straight way.
double bellyOf(const AcGePoint3d* first, const AcGePoint3d* last, const AcGeVector3d& outwards) {
    double belly = std::max(0.0, BulgeThrough(first, last) * first->distanceTo(*last) / 2);
    for (const AcGePoint3d* point = first + 1; point < last; point++)
        belly = std::max(belly, (*point - *first).dotProduct(outwards));
    return belly;
}

// The lower sides of the edge faces, in the world. The face of an edge that is bent outwards touches it from
// outside: what is cut from there is open to the air.
std::vector<AcGeLineSeg3d> edgeFaces(Board& board) {
    std::vector<AcGePoint3d> points;
    std::vector<bool> isCorner;
    std::vector<AcGeLineSeg3d> faces;
    if (!board.GetContourVertexAtOrgin(points, isCorner))
        return faces;
    const AcGeMatrix3d toWorld = board.toWorld();
    for (size_t from = 0, to = 1; to < points.size(); to++) {
        if (!isCorner[to])
            continue;
        const AcGeVector3d outwards = (points[to] - points[from]).crossProduct(AcGeVector3d::kZAxis).normal();
        const AcGeVector3d belly = outwards * bellyOf(&points[from], &points[to], outwards);
        faces.push_back({toWorld * (points[from] + belly), toWorld * (points[to] + belly)});
        from = to;
    }
    return faces;
}

// The faces of a board that lines may lie on: top, bottom, then those on the edges of the outline.
std::vector<tagEdgeFaceDir> allFaces(Board& board) {
    std::vector<tagEdgeFaceDir> faces{{board.p0, board.p3}, {board.p3, board.p0}};
    for (const auto& [start, end] : edgeFaces(board))
        faces.push_back({start, start + (end - start).crossProduct(board.p3 - board.p0).normal() * 100});
    return faces;
}

// Whether a piece of a straight edge, or a point of it, lies between 0 and its end.
bool reaches(double low, double high, double end) {
    constexpr double kTiny = 1e-6;
    return high - low < kTiny ? low > -kTiny && high < end + kTiny : low < end - kTiny && high > kTiny;
}

// Whether a line, seen square to a face, reaches it.
bool reachesFace(Board& board, const tagEdgeFaceDir& named, Curve line) {
    const auto face = board.caveFace(named.facePoint, named.dirPoint);
    AcGePoint3d low, high;
    if (!face || !line.transformBy(face->toWorld().inverse()) || !line.extents(low, high))
        return false;
    return reaches(low.x, high.x, face->onEdge ? face->x.length() : board.L) &&
           reaches(low.y, high.y, face->onEdge ? board.H : board.W);
}

// The one that lies nearest to a line's plane; null when there is none.
const tagEdgeFaceDir* nearestFace(const std::vector<tagEdgeFaceDir>& faces, const AcGePlane& plane) {
    const auto distance = [&](const tagEdgeFaceDir& face) {
        return std::abs(plane.signedDistanceTo(face.facePoint));
    };
    const auto nearest = std::ranges::min_element(faces, {}, distance);
    return nearest == faces.end() ? nullptr : &*nearest;
}

// What a flat line cuts out on the side to which `inwards` points, whichever way the line faces.
std::unique_ptr<AcDb3dSolid> toolUnder(const Curve& line, const AcGeVector3d& inwards, double depth) {
    AcGePlane plane;
    if (!line.isPlanar(&plane))
        return nullptr;
    return RaiseCore(*AcDbCurve::create(line), plane.normal.dotProduct(inwards) < 0 ? -depth : depth);
}

// The Z axis of a face points out of the board, but into it on the bottom face.
double inwardsOf(const tagBDCaveData& cave) { return cave.onFront ? -1 : 1; }

// Moves a line square to the face until it lies on it. `toWorld` is the frame of the face.
bool layOntoFace(Curve& line, const AcGeMatrix3d& toWorld) {
    const AcGeMatrix3d toFace = toWorld.inverse();
    Curve seen = line;
    AcGePoint3d lowest, highest;
    if (!seen.transformBy(toFace) || !seen.extents(lowest, highest))
        return false;
    return line.transformBy(toWorld * AcGeMatrix3d::translation({0, 0, -lowest.z}) * toFace);
}

// The pane in a cave at a height above its face, a region with strokes on it, and its outline, which a round
// pane doesn't need.
void addGlass(const Curve& baseLine, const AcGeMatrix3d& toWorld, double height, EntityList& glass,
              EntityList& outlines) {
    auto outline = AcDbCurve::create(baseLine);
    AcDbExtents extents;
    outline->transformBy(AcGeMatrix3d::translation({0, 0, height}) * toWorld.inverse());
    auto pane = kiv_MakeRegion(*outline);
    if (!pane || !outline->getGeomExtents(extents))
        return;
    DressGlass(*pane, kPaneLayer);
    pane->transformBy(toWorld);
    glass.push_back(std::move(pane));
    const AcGePoint3d &low = extents.minPoint, &high = extents.maxPoint;
    for (auto& stroke : kiv_CreateGlassLines({low.x, low.y, height}, {high.x, high.y, height})) {
        stroke->transformBy(toWorld);
        glass.push_back(std::move(stroke));
    }
    if (!outline->isKindOf(AcDbCircle::GetThisClass())) {
        DressGlass(*outline, kGlassMarkLayer);
        outline->transformBy(toWorld);
        outlines.push_back(std::move(outline));
    }
}

// Lays the line of a cave onto its face and works out what follows from that. Gives what it cuts out, or null
// when the line encloses no area.
std::unique_ptr<AcDb3dSolid> layCave(const Board& board, tagBDCaveData& cave, const CaveFace& face) {
    if (face.onEdge) {
        cave.facePoint = face.origin;
        cave.dirPoint = face.origin + face.out;
    }
    cave.onFront = face.onEdge ||
                   (cave.dirPoint - cave.facePoint).isCodirectionalTo(board.p3 - board.p0, kFaceDirection);
    if (cave.through)
        cave.depth = face.onEdge ? kThroughEdge : board.H + kBeyondThickness;
    const AcGeMatrix3d toWorld = face.toWorld();
    if (!layOntoFace(cave.line, toWorld))
        return nullptr;
    return toolUnder(cave.line, toWorld.axis(2) * inwardsOf(cave), cave.depth);
}

} // namespace

PlainBoard::PlainBoard(Board& board) : board(board) {
    std::vector<AcGePoint3d> points;
    std::vector<bool> corners;
    if (!board.GetContourVertexAtOrgin(points, corners))
        return;
    AcDbPolyline outline;
    for (const AcGePoint3d& point : points)
        outline.addVertex({point.x, point.y});
    body = RaiseCore(outline, board.H);
    if (body)
        body->transformBy(board.toWorld());
}

bool PlainBoard::isCutBy(const AcDb3dSolid& tool) const { return !body || body->overlaps(tool); }

bool PlainBoard::isCutBy(tagBDCaveData cave) const {
    const auto face = board.caveFace(cave.facePoint, cave.dirPoint);
    if (face) { // a tool that is no longer than it must be has edges in the board, which are soon found
        const double enough = face->onEdge ? board.L + board.W : board.H / 2;
        cave.depth = std::exchange(cave.through, false) ? enough : std::min(cave.depth, enough);
    }
    const auto tool = face ? layCave(board, cave, *face) : nullptr;
    return tool && isCutBy(*tool);
}

void tellUnusable(size_t count) {
    acedAlert(QString("%1 條基線沒有圍成區域，或不在板上，不能用來開孔!").arg(count));
}

AcDbObjectIdArray addCaves(Board& board, const AcDbObjectIdArray& lines,
                           const std::vector<tagEdgeFaceDir>& faces, const tagBDCaveData& design) {
    AcDbObjectIdArray used;
    const PlainBoard plain(board);
    for (size_t i = 0; i < lines.size(); ++i) {
        tagBDCaveData cave = design;
        cave.line = withLastSegment(*curveOf(lines[i]));
        cave.facePoint = faces[i].facePoint;
        cave.dirPoint = faces[i].dirPoint;
        if (!plain.isCutBy(cave)) { // maybe only since small steps make it cross itself
            cave.line = closedOutline(cave.line).value_or(cave.line);
            if (!plain.isCutBy(cave))
                continue;
        }
        board.editCaves().push_back(cave);
        used.push_back(lines[i]);
    }
    if (used.size() < lines.size())
        tellUnusable(lines.size() - used.size());
    return used;
}

static bool canBeBaseLine(const Curve& curve) {
    return !std::holds_alternative<LineShape>(curve.shape) &&
           !std::holds_alternative<PathShape>(curve.shape) &&
           (!std::holds_alternative<ArcShape>(curve.shape) || curve.isClosed());
}

bool IsCaveBaseLine(AcDbObjectId line, bool warn) {
    const auto curve = curveOf(line);
    const bool can = curve && canBeBaseLine(*curve);
    if (!can && warn)
        acedAlert("線的類型必須是復合線,圓,橢圓,樣條曲線!");
    return can;
}

std::optional<Curve> storedBaseLine(AcDbObjectId board, int place) {
    const auto line = lineAsDrawn(board, place);
    return line && canBeBaseLine(*line) ? line : std::nullopt;
}

void GetCaveLinesFaceDir(Board& board, AcDbObjectIdArray& lines, std::vector<tagEdgeFaceDir>& faces,
                         AcDbObjectIdArray& flatLines, bool acceptFlat) {
    const std::vector<tagEdgeFaceDir> candidates = allFaces(board);
    faces.clear();
    std::erase_if(lines, [&](AcDbObjectId line) {
        AcGePlane plane;
        if (!planeOf(line, plane))
            return true;
        const Curve curve = *curveOf(line);
        std::vector<tagEdgeFaceDir> facing; // the way that the line does
        std::ranges::copy_if(candidates, std::back_inserter(facing), [&](const tagEdgeFaceDir& face) {
            return (face.dirPoint - face.facePoint).isCodirectionalTo(plane.normal, kFaceDirection);
        });
        std::vector<tagEdgeFaceDir> reached = facing;
        std::erase_if(reached, [&](const tagEdgeFaceDir& face) { return !reachesFace(board, face, curve); });
        const tagEdgeFaceDir* nearest = nearestFace(reached, plane);
        const bool flat =
            !nearest && acceptFlat && plane.normal.isParallelTo(AcGeVector3d::kZAxis, kFaceDirection);
        if (!nearest && !flat)
            nearest = nearestFace(facing, plane);
        if (!nearest && !flat)
            return true;
        if (flat)
            flatLines.push_back(line);
        faces.push_back(nearest ? *nearest : tagEdgeFaceDir());
        return false;
    });
}

std::optional<CaveFace> Board::caveFace(const AcGePoint3d& facePoint, const AcGePoint3d& dirPoint) {
    const AcGeVector3d direction = dirPoint - facePoint, axis = p3 - p0, n = axis.normal();
    if (direction.isCodirectionalTo(axis, kFaceDirection))
        return CaveFace{{p0 + n * H, p1 - p0, p2 - p0, axis}};
    if (direction.isParallelTo(axis, kFaceDirection))
        return CaveFace{{p0, p1 - p0, p2 - p0, n * -100}};
    std::optional<CaveFace> nearest;
    double least = 0;
    for (const auto& [start, end] : edgeFaces(*this)) {
        const AcGeVector3d x = end - start, y = n * 100;
        const CaveFace face{{start, x, y, x.crossProduct(y)}, true};
        const double distance = std::abs(face.plane().signedDistanceTo(facePoint));
        if (!direction.isCodirectionalTo(face.out, kFaceDirection) || (nearest && distance >= least))
            continue;
        least = distance;
        nearest = face;
    }
    return nearest;
}

bool Board::GetCaveEdgeFaceCords(const AcGePoint3d& facePoint, const AcGePoint3d& dirPoint,
                                 AcGePoint3d& origin, AcGePoint3d& xPoint, AcGePoint3d& yPoint,
                                 AcGePoint3d& outPoint, bool& onEdge) {
    const auto face = caveFace(facePoint, dirPoint);
    onEdge = face && face->onEdge;
    return asPoints(face, origin, xPoint, yPoint, outPoint);
}

EntityList Board::MakeCave() {
    EntityList glass, outlines;
    std::optional<PlainBoard> plain; // only panes need it
    std::erase_if(*caves, [&](tagBDCaveData& cave) {
        const auto face = caveFace(cave.facePoint, cave.dirPoint);
        if (!face) {
            qCDebug(partLog) << *this << "loses a hole whose face is gone";
            return true;
        }
        const auto tool = layCave(*this, cave, *face);
        if (!tool) {
            qCDebug(partLog) << *this << "keeps a hole without cutting it: its line encloses no area";
            return false;
        }
        CutOut(entities, *tool);
        if (cave.addGlass && !plain)
            plain.emplace(*this);
        if (cave.addGlass && plain->isCutBy(cave)) { // no pane stands in the air beside a shortened board
            constexpr double kBehindFace = 2;
            const double depth = cave.through && !face->onEdge ? H / 2 : kBehindFace;
            addGlass(cave.line, face->toWorld(), inwardsOf(cave) * depth, glass, outlines);
        }
        return false;
    });
    std::ranges::move(glass, std::back_inserter(entities));
    return outlines;
}

bool Board::HaveCave() const {
    AcDbObjectPointer<AcDbEntity> entity(id);
    return entity && entity->hasXData(kData);
}

static void exchange(ItemExchange& items, tagBDCaveData& cave) {
    items(cave.lineIndex, cave.through, cave.depth, cave.facePoint, cave.dirPoint, cave.addGlass);
}

ResbufList Board::CavePrepareXData() const {
    ResbufList list{{XCode::Application, kData}};
    ItemExchange items(list);
    for (tagBDCaveData& cave : caves.value_or(std::vector<tagBDCaveData>())) {
        double none = 0; // the last four items mean nothing any more
        ::exchange(items, cave);
        items(none, none, cave.facePoint, cave.facePoint);
    }
    return list;
}

std::optional<std::vector<tagBDCaveData>> Board::CaveReadXData(const AcDbObject& entity) const {
    std::vector<tagBDCaveData> read;
    XDataReader list(entity.xData(kData));
    if (!list.atEnd())
        list.skip();
    while (list.ok() && !list.atEnd()) {
        tagBDCaveData& cave = read.emplace_back();
        ItemExchange items(list);
        ::exchange(items, cave);
        list.skip(4);
        cave.onFront = !(cave.dirPoint - cave.facePoint).isCodirectionalTo(p0 - p3, kAligned);
    }
    return list.ok() ? std::optional(std::move(read)) : std::nullopt;
}

std::vector<tagBDCaveData> Board::storedCaves() const {
    const AcDbObjectPointer<AcDbBlockReference> holder(caveHolder());
    auto stored = holder ? CaveReadXData(*holder) : std::nullopt;
    if (!stored || stored->empty())
        return {};
    std::erase_if(*stored, [&](tagBDCaveData& cave) {
        const auto line = storedBaseLine(caveHolder(), cave.lineIndex);
        cave.line = line.value_or(Curve());
        if (line && cave.line.transformBy(holder->blockTransform()))
            return false;
        qCDebug(partLog) << *this << "has no line for a hole at place" << cave.lineIndex;
        return true;
    });
    return *stored;
}

std::vector<tagBDCaveData>& Board::editCaves() { return caves ? *caves : caves.emplace(storedCaves()); }
