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
#include "platform/editor/answers.h"
#include "platform/editor/output.h"

#include <set>

namespace {

// The narrow face with which one board stands against another.
struct ContactFace {
    const Board &standing, &against;
    AcDbObjectIdArray boards; // that one first
    FaceFrame frame;          // along the joint, through the thickness, into the other board
};

// Empty for boards that don't meet. Where narrow faces do, as in a frame, either board may be the standing
// one.
std::vector<ContactFace> contactsOf(Board& board1, Board& board2) {
    std::vector<ContactFace> contacts;
    for (const auto& [first, second] : {std::pair(&board1, &board2), {&board2, &board1}}) {
        int face = 0;
        bool found = false, isNarrow = false;
        AcDbObjectIdArray boards;
        Board* standing = nullptr;
        kiv_AdjustAndGetTwoBdsPos(first->id, second->id, *first, *second, face, found, boards, standing,
                                  isNarrow);
        if (found)
            contacts.push_back(
                {*standing, standing == first ? *second : *first, boards, *standing->face(face)});
    }
    return contacts;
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
    const std::vector<ContactFace> contacts = contactsOf(*board1, *board2);
    const AcDbObjectIdArray fittings = kiv_Get2BoardHardWares(*board1, *board2);
    if (contacts.empty()) {
        hint(fittings.empty() ? kBoardsApart : "所選的兩塊板不是直角相接，這些五金件不能復制或翻轉。");
        return;
    }
    const auto joined = fittings.empty() ? nullptr : openAs<HardWare>(fittings.front());
    const bool isOtherWay = joined && joined->boards == contacts.back().boards;
    const ContactFace& contact = isOtherWay ? contacts.back() : contacts.front();
    settle(contact, fittings);
    work(contact, fittings);
}

void flipFittings(const ContactFace& contact, const AcDbObjectIdArray& fittings) {
    const AcGeVector3d through = contact.frame.y;
    const AcGeMatrix3d ontoOtherFace = AcGeMatrix3d::mirroring(contact.frame.origin + through / 2, through);
    for (const AcDbObjectId fitting : fittings)
        if (kiv_IsBiasDowel(fitting))
            kiv_TransformById(fitting, ontoOtherFace);
}

bool isSide(const Board& board) {
    return board.closedEnd() == CarcassEnd::Left || board.closedEnd() == CarcassEnd::Right;
}

// From the standing board into the carcass that it closes. The other one's axes run to the right and up
// there, also in a mirrored carcass, whose boards may count their large faces anew. A side or a floor that
// was copied to the opposite end has the inside where the other board goes on.
AcGeVector3d inwards(const ContactFace& contact) {
    const auto& [standing, against, boards, frame] = contact;
    const CarcassEnd end = standing.closedEnd();
    if (end == CarcassEnd::None)
        return {};
    const bool lengthwise = against.length().isParallelTo(frame.y, kContact);
    const AcGeVector3d axis = lengthwise ? against.length() : against.width();
    const AcGeVector3d way = end == CarcassEnd::Left || end == CarcassEnd::Floor ? axis : -axis;
    const double goesOn = against.reachAlong(way).second - standing.reachAlong(way).second;
    return goesOn < kContactGap ? -way : way;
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

// Cams inside a carcass are copied to the inside, those on the hidden side of a floor to that of the top. No
// side gets them into its outer face, unless another side has them there.
ContactFace facedLike(const ContactFace& source, const AcDbObjectIdArray& fittings, ContactFace target) {
    const AcGeVector3d from = inwards(source), to = inwards(target);
    const AcGeVector3d cams = camFace(fittings, source.standing);
    const bool intoSide = isSide(target.standing) && !isSide(source.standing);
    if (to.isZeroLength() || cams.isZeroLength() || (from.isZeroLength() && !intoSide))
        return target;
    const AcGeVector3d wished = intoSide || cams.dotProduct(from) > 0 ? to : -to;
    AcGeVector3d& through = target.frame.y;
    if ((cams.dotProduct(source.frame.y) > 0) != (wished.dotProduct(through) > 0)) {
        target.frame.origin += through;
        through = -through;
    }
    return target;
}

// Where both boards would be, if one hadn't a notch there.
bool standsInNotch(HardWare& fitting) { return liesOnItsBoards(fitting) && missesWood(fitting); }

// In a board of another thickness a fitting keeps to the large face that it was measured from. False for one
// that isn't copied with its joint.
bool carry(HardWare& fitting, const ContactFace& from, const ContactFace& to) {
    const bool wasInNotch = standsInNotch(fitting);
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
    fitting.FollowRule(RowRule(fitting.rowRule), to.standing, a.x.length());
    // It stands where its rule says, unless that has left the line of the original for want of wood.
    const std::optional<RowPlace> row = fitting.PlaceInRow(to.standing);
    if (const auto place = row ? RowRule(fitting.rowRule).place(row->length) : std::nullopt) {
        for (AcGePoint3d& point : fitting.fix)
            point += row->along * (*place - row->place);
        fitting.homeless &= !wasInNotch; // its own joint only
    }
    return fitting.SettleInJoint(to.standing);
}

// A row may go beyond a board that is set back, or end in the middle of a hole. What has found no place in
// its own joint, and gets none by its rule, is left out, too.
bool hasRoom(HardWare& fitting) {
    return liesOnItsBoards(fitting) && std::ranges::all_of(fitting.boards, [&](AcDbObjectId id) {
               return fitting.Reaches(*openAs<Board>(id));
           });
}

// Puts it where its row has the one of this number.
bool takePlace(HardWare& fitting, const Board& standing, int number) {
    RowRule rule(fitting.rowRule);
    const std::optional<RowPlace> row = fitting.PlaceInRow(standing);
    const std::optional<double> now = row ? rule.place(row->length) : std::nullopt;
    rule.number = number;
    const std::optional<double> wished = now ? rule.place(row->length) : std::nullopt;
    if (!wished)
        return false;
    for (AcGePoint3d& point : fitting.fix)
        point += row->along * (*wished - *now);
    fitting.rowRule = rule.text();
    fitting.homeless = false;
    return true;
}

// What stands in the joint, or one like it that was left out there.
struct Original {
    AcDbObjectId fitting;
    std::optional<int> number; // in its row, of the one that was left out
};

// The others of the usual rows for which there is no wood, as in a notch. Another joint may have it. What the
// user has erased has wood.
std::vector<Original> leftOutOf(const ContactFace& joint, const AcDbObjectIdArray& fittings) {
    std::set<std::tuple<int, int, int>> known;
    const auto isNew = [&](const RowRule& rule, int number) {
        return known.emplace(rule.kind, rule.count, number).second;
    };
    for (const HardWare& fitting : opened<HardWare>(fittings)) {
        const RowRule rule(fitting.rowRule);
        isNew(rule, rule.number);
    }
    std::vector<Original> leftOut;
    const double length = joint.frame.x.length();
    for (HardWare& fitting : opened<HardWare>(fittings)) {
        const RowRule rule(fitting.rowRule);
        if (rule.kind < RowRule::Automatic || !rule.place(length))
            continue;
        const std::vector<LayoutRow> rows =
            automaticRows(LayoutStyle(rule.kind - RowRule::Automatic), rule.count, length - rule.rest, 0);
        for (const auto& [row, measured] : stationsOf(rows)) {
            const int number = row.rule.number;
            if (row.kind == rows[rule.number].kind && isNew(rule, number) &&
                takePlace(fitting, joint.standing, number) && standsInNotch(fitting))
                leftOut.push_back({fitting.id, number});
        }
    }
    return leftOut;
}

// Gives whether the fitting has a place in the other joint. A copy without one, or one that can't be rebuilt,
// would stay behind on top of its original, so it goes again.
bool copyFitting(const Original& original, const ContactFace& from, const ContactFace& to) {
    AcDbObjectId clone = kiv_ARX_CloneEntity(original.fitting, {});
    const std::unique_ptr<HardWare> copy = openAs<HardWare>(clone);
    const bool isCopied = copy && (!original.number || takePlace(*copy, from.standing, *original.number)) &&
                          carry(*copy, from, to) && hasDepthInBoards(*copy);
    const bool hasPlace = !isCopied || hasRoom(*copy);
    if (!isCopied || !hasPlace || !copy->Place())
        kiv_DeleteObj(clone);
    return hasPlace;
}

// Asks for the boards of one more joint. False ends the command; a part that is no board only starts over.
// Nobody sees the copies inside the boards, so a joint is easily picked again: it's done already.
bool copyToPickedJoint(const ContactFace& source, const AcDbObjectIdArray& fittings,
                       std::set<std::set<AcDbObjectId>>& done) {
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
    const std::vector<ContactFace> contacts = contactsOf(*board1, *board2);
    if (contacts.empty()) {
        hint(kBoardsApart);
        return isAnsweredByHand();
    }
    const auto unlike = [&](const ContactFace& contact) {
        return std::abs(contact.frame.x.length() - source.frame.x.length());
    };
    const ContactFace target = facedLike(source, fittings, *std::ranges::min_element(contacts, {}, unlike));
    if (!done.insert({board1->id, board2->id}).second) {
        hint("這兩塊板剛才已經選過了。");
        return true;
    }
    const auto missing = std::ranges::count_if(fittings, [&](AcDbObjectId fitting) {
        return !copyFitting({fitting, {}}, source, target);
    });
    for (const Original& original : leftOutOf(source, fittings))
        copyFitting(original, source, target);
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
        std::set<std::set<AcDbObjectId>> done{{source.boards.begin(), source.boards.end()}};
        while (copyToPickedJoint(source, fittings, done)) {
        }
    });
}
