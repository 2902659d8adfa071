// Turns the fittings of a joint over to the other face of their board, and copies them to other joints.

#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivhardware/connectors/bias_connector.h"
#include "kivhardware/model/drawing_fittings.h"
#include "kivhardware/model/hardware_update.h"
#include "kivhardware/placement/joint_picking.h"
#include "platform/editor/output.h"

namespace {

// The narrow face with which one board stands against another.
struct ContactFace {
    const Board &standing, &against;
    AcDbObjectIdArray boards; // that one first
    FaceFrame frame;          // along the joint, through the thickness, into the other board
};

std::optional<ContactFace> contactFace(const Board& against, const Board& standing) {
    int face = 0;
    if (!kiv_GetBoardFixFace(against, standing, face))
        return {};
    return ContactFace{standing, against, {standing.id, against.id}, *standing.face(face)};
}

std::optional<ContactFace> contactOfEither(const Board& board1, const Board& board2) {
    const std::optional<ContactFace> contact = contactFace(board1, board2);
    return contact ? contact : contactFace(board2, board1);
}

// The boards may have got other sizes since. The rows of an older drawing wait for UpdateHw, which reads them
// all at once.
void settle(const ContactFace& contact, const AcDbObjectIdArray& fittings) {
    const auto isTold = [&](AcDbObjectId id) {
        const auto fitting = openAs<HardWare>(id);
        return !fitting || !fitting->rowRule.isEmpty() || !fitting->PlaceInRow(contact.standing);
    };
    if (std::ranges::all_of(fittings, isTold))
        HardwareUpdate().run(fittings);
}

// Asks for the two boards of a joint, and keeps them lit up while the work is done.
void withPickedJoint(const std::function<void(const ContactFace&, const AcDbObjectIdArray& fittings)>& work) {
    const LitBoard board1("\n請選擇板1:");
    if (!board1)
        return;
    const LitBoard board2("\n請選擇板2:");
    if (!board2)
        return;
    const std::optional<ContactFace> contact = contactOfEither(*board1, *board2);
    if (!contact) {
        hint(kBoardsApart);
        return;
    }
    const AcDbObjectIdArray fittings = kiv_Get2BoardHardWares(*board1, *board2);
    settle(*contact, fittings);
    work(*contact, fittings);
}

void flipFittings(const ContactFace& contact, const AcDbObjectIdArray& fittings) {
    const AcGeVector3d through = contact.frame.y;
    const AcGeMatrix3d ontoOtherFace = AcGeMatrix3d::mirroring(contact.frame.origin + through / 2, through);
    for (const AcDbObjectId fitting : fittings)
        if (kiv_IsBiasDowel(fitting))
            kiv_TransformById(fitting, ontoOtherFace);
}

// The way from the standing board to the inside of the furniture: to the middle of the other board, when it
// stands near an end of that. A divider or a shelf has no inside.
std::optional<AcGeVector3d> inwards(const ContactFace& contact) {
    constexpr double kSetBack = 50, kPlinth = 150;
    const auto& [standing, against, boards, frame] = contact;
    const AcGeVector3d through = standing.thickness(), toMiddle = against.middle() - standing.middle();
    const double distance = std::abs(toMiddle.dotProduct(through));
    const AcGeVector3d inwards = toMiddle.dotProduct(through) > 0 ? through : -through;
    const double beyond = standing.reachAlong(inwards).first - against.reachAlong(inwards).first;
    const bool isAtEnd = beyond < (inwards.z > 0.5 ? kPlinth : kSetBack) && beyond + standing.H < distance;
    return isAtEnd ? std::optional(inwards) : std::nullopt;
}

// The way to the large face that has their cams; nothing for dowels alone.
AcGeVector3d camFace(const AcDbObjectIdArray& fittings, const Board& board) {
    const AcGeVector3d through = board.thickness();
    for (const AcDbObjectId fitting : fittings) {
        Holes holes;
        GetHardwareHolesOnBoard(fitting, board.id, holes);
        for (const tagHole& hole : holes) {
            if (hole.kind == tagHole::CamHousing)
                return through * (hole.centre - board.middle()).dotProduct(through);
        }
    }
    return {};
}

// Cams inside a cabinet are copied to the inside, those on the hidden side of a floor to that of the top. An
// upright board at the end of another gets none into its outer face.
ContactFace facedLike(const ContactFace& source, const AcDbObjectIdArray& fittings, ContactFace target) {
    const std::optional<AcGeVector3d> from = inwards(source), to = inwards(target);
    const AcGeVector3d cams = camFace(fittings, source.standing);
    const bool upright = target.standing.thickness().isPerpendicularTo(AcGeVector3d::kZAxis, kContact);
    const bool alike = from && source.standing.isParallelTo(target.standing);
    if (!to || cams.isZeroLength() || (!from && !upright))
        return target;
    const bool inside = (upright && !alike) || cams.dotProduct(*from) > 0;
    AcGeVector3d& through = target.frame.y;
    if ((cams.dotProduct(source.frame.y) > 0) != ((to->dotProduct(through) > 0) == inside)) {
        target.frame.origin += through;
        through = -through;
    }
    return target;
}

// In a board of another thickness a fitting keeps to the large face that it was measured from. False for one
// that isn't copied with its joint.
bool carry(HardWare& fitting, const ContactFace& from, const ContactFace& to) {
    const FaceFrame &a = from.frame, &b = to.frame;
    const AcGeMatrix3d move =
        AcGeMatrix3d().setToAlignCoordSys(a.origin, a.x.normal(), a.y.normal(), a.out.normal(), b.origin,
                                          b.x.normal(), b.y.normal(), b.out.normal());
    const AcGeVector3d oldThickness = a.y, thickness = b.y;
    const double share =
        (fitting.fix[0] - a.origin).dotProduct(oldThickness) / oldThickness.dotProduct(oldThickness);
    for (AcGePoint3d& point : fitting.fix)
        point = move * (point - oldThickness * share) + thickness * share;
    fitting.SetBoardIdArray(to.boards);
    fitting.homeless = false;
    fitting.FollowRule(RowRule(fitting.rowRule), to.standing, a.x.length());
    const std::optional<RowPlace> row = fitting.PlaceInRow(to.standing);
    if (const auto place = row ? RowRule(fitting.rowRule).place(row->length) : std::nullopt)
        for (AcGePoint3d& point : fitting.fix)
            point += row->along * (*place - row->place);
    return fitting.SettleInJoint(to.standing);
}

// A row may go beyond a board that is set back, or end in the middle of a hole.
bool hasRoom(HardWare& fitting) {
    return meetsItsBoards(fitting) && std::ranges::all_of(fitting.boards, [&](AcDbObjectId id) {
               return fitting.Reaches(*openAs<Board>(id));
           });
}

// Gives whether the fitting has a place in the other joint. A copy without one, or one that can't be rebuilt,
// would stay behind on top of its original, so it goes again.
bool copyFitting(AcDbObjectId original, const ContactFace& from, const ContactFace& to) {
    AcDbObjectId clone = kiv_ARX_CloneEntity(original, {});
    const std::unique_ptr<HardWare> copy = openAs<HardWare>(clone);
    const bool isCopied = copy && carry(*copy, from, to);
    const bool hasPlace = !isCopied || hasRoom(*copy);
    if (!isCopied || !hasPlace || !copy->Place())
        kiv_DeleteObj(clone);
    return hasPlace;
}

// Asks for the boards of one more joint. False ends the command; a part that is no board only starts over.
bool copyToPickedJoint(const ContactFace& source, const AcDbObjectIdArray& fittings) {
    AcDbObjectId picked;
    QString className;
    acutPrintf("\n復制到板:");
    if (!KIV_SelectObject_To_GetType("\n板1:", picked, className))
        return false;
    const LitBoard board1(openAs<Board>(picked));
    if (!board1)
        return true;
    if (!KIV_SelectObject_To_GetType("\n板2:", picked, className))
        return false;
    const LitBoard board2(openAs<Board>(picked));
    if (!board2)
        return true;
    const std::optional<ContactFace> contact = contactOfEither(*board1, *board2);
    if (!contact)
        return asksAgain(kBoardsApart);
    const ContactFace target = facedLike(source, fittings, *contact);
    const auto missing = std::ranges::count_if(
        fittings, [&](AcDbObjectId fitting) { return !copyFitting(fitting, source, target); });
    reportLeftOut(int(missing));
    return true;
}

} // namespace

void cmd_biasDowel_CF() {
    const CCadCommandStart command;
    withPickedJoint(flipFittings);
}

void cmd_cpDiasDowel() {
    const CCadCommandStart command;
    const PlacingReport report;
    acutPrintf("\n從板:");
    withPickedJoint([](const ContactFace& source, const AcDbObjectIdArray& fittings) {
        while (copyToPickedJoint(source, fittings)) {
        }
    });
}
