#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/part_log.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/blocks.h"
#include "platform/editor/warnings.h"

#include <algorithm>

using enum Kiv::Board_Style;

namespace {

void append(EntityList& list, EntityList more) { std::ranges::move(more, std::back_inserter(list)); }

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

bool hasCore(const EntityList& entities) { return std::ranges::any_of(entities, IsCore); }

// Core and bands in board coordinates.
EntityList makeShape(Board& board) {
    BoardStyle& shape = *board.styleData.Object(board.style);
    shape.fitTo(board.L, board.W, board.H);
    if (shape.bands() == BoardOutline::None)
        board.sealEdge.segments.clear();
    if (!board.sealEdge.segments.empty() && !board.sealEdge.OneLoop())
        return board.MakeBoardWithSegEdge();
    const SingleBand band = singleBand(board);
    EntityList made = shape.MakeBoard(band.kind, band.width, band.section.get());
    if (band.kind != kSealNone && hasCore(made) && std::ranges::count_if(made, AsSolid) < 2) {
        board.ReportMissingBand();
        made = shape.MakeBoard(kSealNone, 0, nullptr); // the core isn't cut back for a band that is missing
    }
    board.SetDimension(shape.L, shape.W, shape.H);
    return made;
}

bool lacksPull(const Board& door) {
    const auto* pull = dynamic_cast<const HandleGroove*>(door.styleData.Object(door.style));
    return pull && pull->misses(door.L);
}

void tellOfPull(const Board& door) {
    if (!lacksPull(door))
        return;
    if (const auto before = openAs<Board>(door.id); !before || !lacksPull(*before))
        tellOnce("\n" + door.name + " 只寬 " + kiv_FtoS(door.L, 1) +
                 "，摳手在板外，沒有開。要改摳手的位置，修改屬性「板樣式」的「樣式數據」。");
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
    const SealStyle7* shared = nullptr; // whose outline serves all
    for (tagOneSegEdgeData& segment : board.sealEdge.segments) {
        SealStyle7& profile = segment.styles.style7;
        if (segment.kind == kSealCustom && shared) {
            profile.outline = shared->outline;
            profile.entityPosition = shared->entityPosition;
        } else if (segment.kind == kSealCustom && profile.outline) {
            profile.entityPosition = board.keep(*profile.outline);
            if (board.sealEdge.sameSection)
                shared = &profile;
        }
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

    sealEdge.AssertDataValid(styleData.Object(style)->hasOneBand());
    entities = makeShape(*this);
    if (const DrawnStyle* shape = styleData.Drawn(style); shape && shape->drawn)
        keep(*shape->drawn);
    if (!hasCore(entities))
        return makeNothing("its style gives no core at this size and with these bands");
    tellOfPull(*this);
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
    takeAxisAlong(); // its outline has given the board its size by now
    if (style != Dwg)
        return FurnitureBoard::MakeEntity();
    sealEdge.ResetEdgeNormal();
    caves.reset();
    millCaves.reset();
    return showLibraryDrawing(*this);
}

bool Board::Rebuild() {
    if (isOpenAtHinges())
        return rebuildShut();
    bool done = FurnitureBoard::Rebuild();
    if (done) {
        if (!readFrom.isNull()) // its caves are in its own block by now
            readFrom = id;
        ownGroup(*this); // makes it
    }
    caves.reset();
    millCaves.reset();
    knownOpenings.reset();
    return done;
}
