#include "kivadd/model/board/caves/caves.h"

#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/plane_geometry.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/geometry/curves.h"
#include "platform/geometry/plane.h"

#include <algorithm>

namespace {

const QString kData = "BOARD_CAVE";
constexpr AcGeTol kDirection{0.1, 0.1};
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
    const AcGeMatrix3d toWorld = kiv_GetUcsMatrix(board.p0, board.p1, board.p2);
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

std::unique_ptr<AcDbCurve> copyOf(const AcDbCurve& curve) {
    return std::unique_ptr<AcDbCurve>(static_cast<AcDbCurve*>(curve.copy().release()));
}

// Of the faces that look the way of a line's plane, the one nearest to it. Null when there is none.
const tagEdgeFaceDir* nearestFace(const std::vector<tagEdgeFaceDir>& faces, const AcGePlane& plane) {
    const tagEdgeFaceDir* nearest = nullptr;
    double least = 0;
    for (const tagEdgeFaceDir& face : faces) {
        if (!(face.dirPoint - face.facePoint).isCodirectionalTo(plane.normal, kDirection))
            continue;
        const double distance = std::abs(plane.signedDistanceTo(face.facePoint));
        if (!nearest || distance < least) {
            nearest = &face;
            least = distance;
        }
    }
    return nearest;
}

// What a flat line cuts out on the side to which `inwards` points, whichever way the line faces.
std::unique_ptr<AcDb3dSolid> toolUnder(const AcDbCurve& line, const AcGeVector3d& inwards, double depth) {
    AcGePlane plane;
    if (!line.isPlanar(&plane))
        return nullptr;
    return RaiseCore(line, plane.normal.dotProduct(inwards) < 0 ? -depth : depth);
}

// Moves a line square to the face until it lies on it. `toWorld` is the frame of the face.
bool layOntoFace(AcDbCurve& line, const AcGeMatrix3d& toWorld) {
    const AcGeMatrix3d toFace = toWorld.inverse();
    const auto seen = copyOf(line);
    AcDbExtents extents;
    if (!seen->transformBy(toFace) || !seen->getGeomExtents(extents))
        return false;
    return line.transformBy(toWorld * AcGeMatrix3d::translation({0, 0, -extents.minPoint.z}) * toFace);
}

// The pane in a cave at a height above its face: a region with strokes on it. Its outline, which a round pane
// doesn't need, goes into the drawing.
void addGlass(const AcDbCurve& baseLine, const AcGeMatrix3d& toWorld, double height, EntityList& glass,
              AcDbObjectIdArray& outlines) {
    auto outline = copyOf(baseLine);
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
        outlines.push_back(AcDbDatabase::working().append(std::move(outline)));
    }
}

} // namespace

bool IsCaveBaseLine(AcDbObjectId line, bool warn) {
    AcDbObjectPointer<AcDbEntity> entity(line);
    static const QStringList kinds{"AcDbCircle", "AcDbSpline", "AcDb2dPolyline", "AcDbPolyline",
                                   "AcDbEllipse"};
    if (entity && kinds.contains(entity->className()))
        return true;
    if (warn)
        messageBox("線的類型必須是復合線,圓,橢圓,樣條曲線!");
    return false;
}

void GetCaveLinesFaceDir(Board& board, AcDbObjectIdArray& lines, std::vector<tagEdgeFaceDir>& faces,
                         AcDbObjectIdArray& flatLines, bool acceptFlat) {
    const std::vector<tagEdgeFaceDir> candidates = allFaces(board);
    faces.clear();
    std::erase_if(lines, [&](AcDbObjectId line) {
        AcGePlane plane;
        if (!planeOf(line, plane))
            return true;
        const tagEdgeFaceDir* nearest = nearestFace(candidates, plane);
        const bool flat =
            !nearest && acceptFlat && plane.normal.isParallelTo(AcGeVector3d::kZAxis, kDirection);
        if (!nearest && !flat)
            return true;
        if (flat)
            flatLines.push_back(line);
        faces.push_back(nearest ? *nearest : tagEdgeFaceDir());
        return false;
    });
}

void KeepLinesParallelToFace(AcDbObjectIdArray& lines, const AcGePoint3d& a, const AcGePoint3d& b,
                             AcDbObjectIdArray& flatLines) {
    std::erase_if(lines, [&](AcDbObjectId line) {
        AcGePlane plane;
        if (!planeOf(line, plane))
            return true;
        if (plane.normal.isParallelTo(b - a, kDirection))
            return false;
        const bool flat = plane.normal.isParallelTo(AcGeVector3d::kZAxis, kDirection);
        if (flat)
            flatLines.push_back(line);
        return !flat;
    });
}

bool Board::GetCaveEdgeFaceCords(const AcGePoint3d& facePoint, const AcGePoint3d& dirPoint,
                                 AcGePoint3d& origin, AcGePoint3d& xPoint, AcGePoint3d& yPoint,
                                 AcGePoint3d& outPoint, bool& onEdge) {
    const AcGeVector3d direction = dirPoint - facePoint, axis = p3 - p0, n = axis.normal();
    onEdge = false;
    if (direction.isParallelTo(axis, kDirection)) {
        const bool top = direction.isCodirectionalTo(axis, kDirection);
        const AcGeVector3d up = top ? n * H : AcGeVector3d{};
        origin = p0 + up;
        xPoint = p1 + up;
        yPoint = p2 + up;
        outPoint = top ? p3 + up : p0 - n * 100;
        return true;
    }
    double least = 0;
    for (const auto& [start, end] : edgeFaces(*this)) {
        const AcGePlane face{start, (end - start).crossProduct(axis)};
        const double distance = std::abs(face.signedDistanceTo(facePoint));
        if (!direction.isCodirectionalTo(face.normal, kDirection) || (onEdge && distance >= least))
            continue;
        least = distance;
        onEdge = true;
        origin = start;
        xPoint = end;
        yPoint = origin + n * 100;
        outPoint = origin + (xPoint - origin).crossProduct(yPoint - origin);
    }
    return onEdge;
}

AcDbObjectIdArray Board::MakeCave() {
    EntityList glass;
    AcDbObjectIdArray outlines;
    std::erase_if(caves, [&](tagBDCaveData& cave) {
        AcGePoint3d origin, xPoint, yPoint, outPoint;
        bool onEdge;
        if (!GetCaveEdgeFaceCords(cave.facePoint, cave.dirPoint, origin, xPoint, yPoint, outPoint, onEdge)) {
            kiv_DeleteObj(cave.lineId);
            return true;
        }
        if (onEdge) {
            cave.facePoint = origin;
            cave.dirPoint = outPoint;
        }
        cave.onFront = onEdge || (cave.dirPoint - cave.facePoint).isCodirectionalTo(p3 - p0, kDirection);
        if (cave.through)
            cave.depth = onEdge ? kThroughEdge : H + kBeyondThickness;

        const AcGeMatrix3d toWorld = kiv_GetUcsMatrix(origin, xPoint, yPoint);
        AcDbObjectPointer<AcDbCurve> baseLine(cave.lineId, AcDb::kForWrite);
        if (!baseLine || !layOntoFace(*baseLine, toWorld))
            return false;
        // The Z axis of the face points out of the board, but into it on the bottom face.
        const double inwards = cave.onFront ? -1 : 1;
        if (cave.addGlass) {
            constexpr double kBehindFace = 2;
            const double depth = cave.through && !onEdge ? H / 2 : kBehindFace;
            addGlass(*baseLine, toWorld, inwards * depth, glass, outlines);
        }
        if (const auto tool = toolUnder(*baseLine, toWorld.axis(2) * inwards, cave.depth))
            CutOut(entities, *tool);
        return false;
    });
    std::ranges::move(glass, std::back_inserter(entities));
    return outlines;
}

bool Board::HaveCave() const {
    AcDbObjectPointer<AcDbEntity> entity(id);
    return entity && entity->hasXData(kData);
}

ResbufList Board::CavePrepareXData() const {
    ResbufList list{{XCode::Application, kData}};
    for (const tagBDCaveData& cave : caves) {
        // The last four items mean nothing any more.
        const ResbufList items{{XCode::Short, cave.lineIndex},
                               {XCode::Short, cave.through},
                               {XCode::Distance, cave.depth},
                               {XCode::WorldPoint, cave.facePoint},
                               {XCode::WorldPoint, cave.dirPoint},
                               {XCode::Short, cave.addGlass},
                               {XCode::Distance, 0.0},
                               {XCode::Distance, 0.0},
                               {XCode::WorldPoint, cave.facePoint},
                               {XCode::WorldPoint, cave.facePoint}};
        list.insert(list.end(), items.begin(), items.end());
    }
    return list;
}

bool Board::CaveReadXData(const AcDbObject& entity) {
    caves.clear();
    XDataReader list(entity.xData(kData));
    if (!list.atEnd())
        list.skip();
    while (list.ok() && !list.atEnd()) {
        tagBDCaveData& cave = caves.emplace_back();
        cave.lineIndex = list.integer();
        cave.through = list.flag();
        cave.depth = list.real(XCode::Distance);
        cave.facePoint = list.point();
        cave.dirPoint = list.point();
        cave.addGlass = list.flag();
        list.skip(4);
        cave.onFront = !(cave.dirPoint - cave.facePoint).isCodirectionalTo(p0 - p3);
    }
    if (!list.ok())
        caves.clear();
    return list.ok();
}

void Board::ExtractCaveLineData() {
    caves.clear();
    const AcDbObjectId keeper = caveSourceId.isNull() ? id : caveSourceId;
    if (const AcDbObjectPointer<AcDbBlockReference> source(keeper); source)
        CaveReadXData(*source);
    const int count = int(kiv_RetrieveBlock(keeper).size());
    std::erase_if(caves, [&](tagBDCaveData& cave) {
        if (cave.lineIndex > 0 && cave.lineIndex < count)
            cave.lineId = kiv_ARX_ExtractEntity(keeper, count - cave.lineIndex, true);
        if (IsCaveBaseLine(cave.lineId, false))
            return false;
        kiv_DeleteObj(cave.lineId);
        return true;
    });
}

void Board::GetCaveData(std::vector<tagBDCaveData>& list) const { list = caves; }

void Board::AppendCaveLineAndData(const std::vector<tagBDCaveData>& list) {
    for (const tagBDCaveData& cave : list) {
        if (std::ranges::find(caves, cave.lineId, &tagBDCaveData::lineId) == caves.end())
            caves.push_back(cave);
    }
}

void Board::DeleteCaveLines() {
    for (tagBDCaveData& cave : caves)
        kiv_DeleteObj(cave.lineId);
    caves.clear();
}
