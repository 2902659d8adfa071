/*
 * Builds or renews a framed door in the drawing: four frame pieces, the panes and cross rails
 * between them, and the group that holds them. Rebuild settles the geometry, sorts what the group
 * already holds into a Filling, builds the key entity, pieces and filling, then regroups and
 * records which boards may overlap. Existing entities are reused by their place from top to
 * bottom, so the order of the Filling's lists has to match that of the design.
 */
#include "kivedit/carcass/doors/frame_door.h"

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivedit/carcass/doors/hinge_edges.h"
#include "kivedit/shell/normal_interference.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

// The members of a door's group behind its four pieces.
struct FrameDoor::Filling {
    AcDbObjectIdArray panes, rails, strokes, fittings;

    // A door without a group yet gets empty lists, so its first build finds nothing to reuse.
    explicit Filling(const FrameDoor& door) {
        const AcDbObjectPointer<AcDbGroup> group(door.id);
        for (AcDbObjectId member : group ? group->entities() : AcDbObjectIdArray()) {
            // The four pieces are FrameDoorBoards too and would end up among the rails if they
            // weren't left out here.
            if (member != door.keyEntity && std::ranges::count(door.pieces, member) == 0)
                listOf(member).push_back(member);
        }
        sortDownwards(panes, door.design.frame.width());
        sortDownwards(rails, door.design.frame.width());
    }

    static void sortDownwards(AcDbObjectIdArray& boards, const AcGeVector3d& up) {
        // Height is the board's middle measured along the door's width: middles at 300, 1200 and
        // 700 are sorted to 1200, 700, 300. A board that can't be opened counts as 0.
        const auto height = [&](AcDbObjectId id) {
            const std::unique_ptr<Board> board = openAs<Board>(id);
            return board ? (board->middle() - AcGePoint3d{}).dotProduct(up) : 0;
        };
        std::ranges::sort(boards, std::greater(), height);
    }

    AcDbObjectIdArray& listOf(AcDbObjectId member) {
        return isExactly<GeneralBoard>(member)       ? panes
               : isExactly<FrameDoorBoard>(member)   ? rails
               : AcDbObjectPointer<AcDbLine>(member) ? strokes
                                                     : fittings;
    }
};

namespace {

// Keeps so many of the entities; places beyond them are for new ones.
void keepFirst(AcDbObjectIdArray& entities, size_t count) {
    // Surplus entities are erased before their ids are dropped. Where the list grows instead,
    // resize adds null ids, which readDoorMember takes as boards still to be made.
    for (size_t i = count; i < entities.size(); ++i)
        kiv_DeleteObj(entities[i]);
    entities.resize(count);
}

// A board of the door takes the place of the one that `entity` names, if any.
bool readDoorMember(Board& board, AcDbObjectId entity, const QString& name) {
    if (!entity.isNull())
        return board.FromObjectId(entity);
    board.name = name;
    return true;
}

// Frame and outline come from the design each time, so a piece that had a shaped outline goes back
// to a rectangle when its joint no longer needs one. The id is handed back for the caller's list,
// where a new board had a null one.
bool buildDoorMember(Board& board, AcDbObjectId& entity, AcDbObjectId key,
                     const FrameDoorData::Piece& shape) {
    board.setFrame(shape.frame);
    board.SetUpperHandle(key.handle());
    if (shape.outline.empty())
        board.style = Kiv::Board_Style::Rectangle;
    else
        board.takeOutline({polygonThrough(shape.outline, true)});
    const bool done = board.Rebuild();
    entity = board.id;
    return done;
}

bool buildFramePiece(int role, const QString& name, AcDbObjectId& entity, AcDbObjectId key,
                     const FrameDoorData::Piece& shape) {
    FrameDoorBoard piece;
    if (!readDoorMember(piece, entity, name))
        return false;
    // Set after reading, so that the role follows the place in the door even when
    // TurnRoundIfMirrored has exchanged the uprights.
    piece.role = role;
    return buildDoorMember(piece, entity, key, shape);
}

} // namespace

void FrameDoor::PrepareObject() { PrepareKeyPoint(design.pieces().front().frame.p0); }

bool FrameDoor::Rebuild() {
    PrepareGeometry();
    // The lists are sorted along the door's frame, so the geometry must be settled first. They
    // must also be read before MakeGroup empties the group.
    Filling filling(*this);
    if (!BuildKeyEntity() || !BuildPieces() || !BuildFilling(filling))
        return false;
    MakeGroup(filling);
    RecordNeighbours(filling);
    return true;
}

void FrameDoor::PrepareGeometry() {
    TurnRoundIfMirrored();
    design.settle();
}

// Each pane lies in the grooves of the boards around it, and the boxes of mitred pieces share the corners.
void FrameDoor::RecordNeighbours(const Filling& filling) const {
    const auto [left, right, top, bottom] = pieces;
    // Pane i lies between rails i - 1 and i, with the top and bottom pieces at the ends. Of three
    // panes and two rails, pane 1 touches both rails, and pane 2 touches rail 1 and the bottom.
    // There must be one rail fewer than panes.
    for (size_t i = 0; i < filling.panes.size(); ++i) {
        const AcDbObjectId above = i == 0 ? top : filling.rails[i - 1];
        const AcDbObjectId below = i + 1 == filling.panes.size() ? bottom : filling.rails[i];
        SetNormalInterfere(filling.panes[i], {left, right, above, below});
    }
    if (design.joint == FrameJoint::Mitred) {
        SetNormalInterfere(left, {top, bottom});
        SetNormalInterfere(right, {top, bottom});
    }
}

// Boards are built in right-handed frames: the mirror image is the door of the other hand.
void FrameDoor::TurnRoundIfMirrored() {
    BoardFrame& frame = design.frame;
    if (frame.handedness() >= 0)
        return;
    // These changes belong together. Reversing the length puts the origin at the other upright, so
    // the design's left and right, the ids of the uprights and the opening side have to follow.
    frame = frame.withLengthReversed();
    design.exchangeLeftAndRight();
    std::swap(pieces[0], pieces[1]);
    openStyle = otherHand(openStyle);
}

bool FrameDoor::BuildPieces() {
    static const char* const names[] = {"左邊框", "右邊框", "上邊框", "下邊框"};
    // Shapes, names and ids share one order: left, right, top, bottom. The index is also stored as
    // the piece's role.
    const std::array<FrameDoorData::Piece, 4> shapes = design.pieces();
    for (size_t i = 0; i < shapes.size(); ++i) {
        if (!buildFramePiece(int(i), names[i], pieces[i], keyEntity, shapes[i]))
            return false;
    }
    return true;
}

bool FrameDoor::BuildFilling(Filling& filling) {
    const std::vector<BoardFrame> panes = design.panes(), rails = design.crossRails();
    keepFirst(filling.panes, panes.size());
    keepFirst(filling.rails, rails.size());
    // The strokes are drawn anew each time, so none are kept. Fittings aren't touched, and
    // MakeGroup puts them back.
    keepFirst(filling.strokes, 0);
    std::vector<GeneralBoard> glass(panes.size());
    for (size_t i = 0; i < panes.size(); ++i) {
        glass[i].colour = kGlassMarkColour;
        glass[i].layer = "玻璃";
        if (!readDoorMember(glass[i], filling.panes[i], "玻璃") ||
            !buildDoorMember(glass[i], filling.panes[i], keyEntity, {panes[i], {}}))
            return false;
    }
    for (size_t i = 0; i < rails.size(); ++i) {
        if (!buildFramePiece(FrameDoorBoard::CrossRail, "橫擋", filling.rails[i], keyEntity, {rails[i], {}}))
            return false;
    }
    // The panes stay in memory until here because their lines are drawn from the built boards.
    for (GeneralBoard& pane : glass)
        std::ranges::copy(pane.CreateBdGlassLines(), std::back_inserter(filling.strokes));
    return true;
}

void FrameDoor::MakeGroup(const Filling& filling) {
    AcDbObjectIdArray members{keyEntity, pieces[0], pieces[1], pieces[2], pieces[3]};
    for (const AcDbObjectIdArray* more :
         {&filling.panes, &filling.rails, &filling.strokes, &filling.fittings})
        members.insert(members.end(), more->begin(), more->end());
    if (id.isNull()) {
        id = kiv_MakeKivGroup(members, "框架門編組", false);
        return;
    }
    // Emptying the group keeps its id and drops members that were erased. Each temporary pointer
    // closes the group at the end of its statement, which lets the next one open it. The key
    // entity goes in first because the loop adds the others by way of it.
    AcDbObjectPointer<AcDbGroup>(id, AcDb::kForWrite)->clear();
    AcDbObjectPointer<AcDbGroup>(id, AcDb::kForWrite)->append(keyEntity);
    for (AcDbObjectId member : members) // the new ones join the furniture too
        kiv_AddToObjectGroup(member, keyEntity, true);
}
