#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/part_log.h"
#include "platform/drawing/blocks.h"

#include <algorithm>

using enum Kiv::Board_Style;

namespace {

void append(EntityList& list, EntityList more) { std::ranges::move(more, std::back_inserter(list)); }

AcDbPolyline rectangle(double L, double W, double t) {
    return AcDbPolyline({{{t, t}}, {{L - t, t}}, {{L - t, W - t}}, {{t, W - t}}}, true);
}

// A band that goes all the way round begins in the middle of an edge, where there is no corner to mitre.
AcDbPolyline rectanglePath(double L, double W, double t) {
    AcDbPolyline path = rectangle(L, W, t);
    path.vertices.insert(path.vertices.begin(), {{L / 2, t}});
    std::rotate(path.vertices.begin() + 1, path.vertices.begin() + 2, path.vertices.end());
    return path;
}

// The band of a board with no more than one.
struct SingleBand {
    int kind = 0;
    double width = 0;
    std::unique_ptr<AcDbPolyline> section;
};

SingleBand singleBand(Board& board) {
    std::vector<double> widths;
    board.CaculateSealWidth(widths);
    if (widths.empty())
        return {};
    return {board.sealEdge.segments[0].kind, widths[0], board.GetEdgeObjPtr(1)};
}

// A rectangle, with or without rounded corners, has no core when its bands meet in the middle.
bool leavesRoom(const Board& board, double t) {
    return (!board.IsRectangleStyle() && board.style != FilletRect) || std::min(board.L, board.W) > 2 * t;
}

EntityList makeRectangle(Board& board, const SingleBand& band) {
    const double L = board.L, W = board.W, H = board.H, t = band.width;
    EntityList made;
    if (hasHandle(board.style))
        made = board.styleData.MakeDoor(board.style, L, W, H, {t, t, t, t});
    else if (auto core = RaiseCore(rectangle(L, W, t), H))
        made.push_back(std::move(core));
    if (auto strip = BandAlong(rectanglePath(L, W, t), band.kind, band.section.get()))
        made.push_back(std::move(strip));
    return made;
}

EntityList makeDrawnOutline(Board& board, const SingleBand& band, AcDbObjectId outline) {
    BdSty_Random& style = board.styleData.random;
    double length, width;
    AcGePoint3d corner;
    AcDbObjectId path;
    if (!kiv_GetOwnDrawPathId(outline, style.SameSize, board.L, board.W, band.kind != 0, band.width,
                              style.ArcNum, path, length, width, corner))
        return {};
    if (style.SameSize) {
        board.L = length;
        board.W = width;
    }
    style.SetBdLineId(path);
    EntityList made = style.MakeBoard(board.H);
    append(made, style.MakeBoardEdge(band.kind, band.section.get()));
    return made;
}

bool hasCore(const EntityList& entities) {
    return std::ranges::any_of(entities, [](const auto& entity) { return entity->layer() == kCoreLayer; });
}

EntityList makeWithSingleBand(Board& board, const SingleBand& band, AcDbObjectId drawnLine) {
    auto& styles = board.styleData;
    auto [kind, t, section] = std::tuple(band.kind, band.width, band.section.get());
    if (!leavesRoom(board, t))
        return {};
    switch (board.style) {
    case Circle:
        return styles.circle.MakeBoard(kind, t, section);
    case BossDesk:
        return styles.bossDesk.MakeBoard(kind, t, section);
    case Ellipse:
        return styles.ellipse.MakeBoard(kind, t, section);
    case PillarSide:
        return styles.pillarSide.MakeBoard(kind, t, section);
    case FilletRect:
        return styles.filletRect.MakeBoard(kind, t, section);
    case Random:
        return makeDrawnOutline(board, band, drawnLine);
    default:
        return makeRectangle(board, band);
    }
}

// Core and bands in board coordinates. A board that was drawn by the user also gives its line, which its
// block keeps.
EntityList makeShape(Board& board, AcDbObjectId& drawnLine) {
    auto& styles = board.styleData;
    styles.SetBoardDim(board.style, board.L, board.W, board.H);
    if (board.style == RandomSect) {
        board.sealEdge.segments.clear();
        styles.randomSect.GetStyleLineId(drawnLine);
        styles.randomSect.sectionLineId = drawnLine;
        return styles.randomSect.MakeBoard(board.L, board.W, board.H, {});
    }
    if (board.style == Random)
        styles.random.GetStyleLineId(drawnLine);

    if (!board.sealEdge.segments.empty() && !board.sealEdge.OneLoop())
        return board.MakeBoardWithSegEdge();
    const SingleBand band = singleBand(board);
    EntityList made = makeWithSingleBand(board, band, drawnLine);
    if (band.kind == kSealNone || !hasCore(made) || std::ranges::count_if(made, AsSolid) > 1)
        return made;
    board.ReportMissingBand();
    return makeWithSingleBand(board, {}, drawnLine); // the core isn't cut back for a band that is missing
}

bool hasSizeAndPlace(const Board& board) {
    return board.L > 0 && board.W > 0 && board.H > 0 &&
           !(board.p1 - board.p0).isParallelTo(board.p2 - board.p0);
}

// With swept bodies and free curves the modeller may go wrong unnoticed. To check the result takes as long as
// to make it, so boards with plain holes are spared that.
bool hasFreeCuts(const Board& board) {
    return !board.millCaves->empty() || std::ranges::any_of(*board.caves, [](const tagBDCaveData& cave) {
        return std::holds_alternative<EllipseShape>(cave.line.shape) ||
               std::holds_alternative<SplineShape>(cave.line.shape);
    });
}

void keepBandOutlines(Board& board) {
    SealEdge_Data& bands = board.sealEdge;
    int place = 0;
    for (tagOneSegEdgeData& segment : bands.segments) {
        if (segment.kind != kSealCustom)
            continue;
        SealStyle7& profile = segment.styles.style7;
        if (place == 0 || !bands.sameSection) {
            AcDbObjectId outline;
            profile.GetSealEdgeId(outline);
            place = board.keep(outline);
        }
        if (place > 0)
            profile.entityPosition = place;
    }
}

} // namespace

void Board::PrepareObject() {
    const auto makeNothing = [this](const char* why) {
        entities.clear();
        qCDebug(partLog) << *this << "makes no solids:" << why;
    };
    if (style == Dwg) // MakeEntity shows it
        return;

    sealEdge.AssertDataValid(style);
    AcDbObjectId drawnLine;
    entities = makeShape(*this, drawnLine);
    keep(drawnLine);
    if (!hasCore(entities))
        return makeNothing("its style gives no core at this size and with these bands");
    if (!hasSizeAndPlace(*this))
        return makeNothing("it has no size or no place");
    const AcGeMatrix3d place = toWorld();
    for (auto& entity : entities)
        entity->transformBy(place);
    if (IsFrameBoard() || IsRectangleStyle() || style == Random)
        append(entities, MakeBoardMark());
    keepBandOutlines(*this);

    editCaves();
    EntityList paneOutlines = MakeCave();
    for (tagBDCaveData& cave : *caves)
        cave.lineIndex = keep(cave.line);
    editMillCaves();
    MakeMillCave();
    for (tagMillCaveData& cave : *millCaves) {
        cave.pathIndex = keep(cave.path);
        keep(cave.section);
    }
    if (tmarkOn)
        append(entities, MakeWoodTextureMark());
    SettleCuts(entities);
    BoolOperWithPrimitive();
    if (entities.empty())
        return makeNothing("its cuts leave no core");
    if (hasFreeCuts(*this) && !HasSoundSolids(entities))
        return makeNothing("the modeller got a cut wrong");
    MakeGlassFrame();
    append(entities, std::move(paneOutlines));
}

// A board from the library is the library's drawing itself, stretched to the board's size.
static bool showLibraryDrawing(Board& board) {
    constexpr double kUnseen = 1e-6; // its size is known only when it is there
    AcDbObjectId insert;
    if (!InsertDwgFileInUcs(board.p0, board.p0 + board.length() * 100, board.p0 + board.width() * 100,
                            kUnseen, kUnseen, kUnseen, board.styleData.dwg.dwgName, insert))
        return false;
    double length = 0, width = 0, height = 0;
    bool usable =
        kiv_GetDwgDimByAttdef(insert, length, width, height) && length > 0 && width > 0 && height > 0;
    if (usable && board.id.isNull())
        board.id = insert;
    AcDbObjectPointer<AcDbBlockReference> reference(board.id, AcDb::kForWrite);
    if (usable && reference && board.id != insert) {
        AcDbObjectPointer<AcDbBlockReference> source(insert);
        reference->block = source->block;
        reference->position = source->position;
        reference->rotation = source->rotation;
        reference->normal = source->normal;
    }
    if (board.id != insert)
        kiv_DeleteObj(insert);
    if (!usable || !reference)
        return false;
    reference->scale = {board.L / length, board.W / width, board.H / height};
    return true;
}

bool Board::MakeEntity() {
    if (style != Dwg)
        return FurnitureBoard::MakeEntity();
    sealEdge.ResetEdgeNormal();
    caves.reset();
    millCaves.reset();
    return showLibraryDrawing(*this);
}

bool Board::Rebuild() {
    bool done = FurnitureBoard::Rebuild();
    if (done) {
        // Lines that the user drew are in the board's own block by now, and so are its caves.
        if (!readFrom.isNull())
            readFrom = id;
        if (style == Random)
            styleData.random.SetValue(id, true);
        else if (style == RandomSect)
            styleData.randomSect.SetValue(id, true);
        for (tagOneSegEdgeData& segment : sealEdge.segments) {
            if (segment.kind == kSealCustom)
                segment.styles.style7.SetOldEdgeId(id, true);
        }
        if (!HasPersistentReactors(id))
            kiv_MakeAGroup({id});
    }
    kiv_DeleteObj(drawnCopy);
    caves.reset();
    millCaves.reset();
    return done;
}
