// Which boards the fittings of a block sit in that another program has made.

#include "kivadd/model/own_group.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivhardware/model/board_corners.h"
#include "kivhardware/model/drawing_fittings.h"
#include "platform/drawing/database.h"

#include <map>
#include <set>
#include <unordered_map>
#include <unordered_set>

// What has come out of a block.
class HardWare::BlockPieces {
public:
    // Opens each board at most once and owns it, so the pointers from board() last only as long as
    // this object.
    explicit BlockPieces(const AcDbObjectIdArray& pieces) : pieces(pieces.begin(), pieces.end()) {}

    bool holds(AcDbObjectId id) const { return pieces.contains(id); }
    const Board* board(AcDbObjectId id) { // null for any other piece
        // The empty entry stays for an outsider or a piece that is no board, so the next question
        // about it is answered without opening anything.
        const auto [place, isNew] = opened.try_emplace(id);
        if (isNew && holds(id))
            place->second = openAs<Board>(id);
        return place->second.get();
    }
    bool touches(AcDbObjectId id, const AcGePoint3d& point) {
        return board(id) && board(id)->distanceTo(point) < kContactGap;
    }
    bool hasMiddle(AcDbObjectId id, const AcGePoint3d& middle) {
        return board(id) && board(id)->middle().distanceTo(middle) < kSamePlace;
    }
    AcDbObjectIdArray piecesAt(const AcGePoint3d& point) const { // but for fittings
        const AcGeVector3d reach(kContactGap, kContactGap, kContactGap);
        // The box is only a coarse search; touches() measures the real distance to a board
        // afterwards.
        AcDbObjectIdArray near = AcDbDatabase::working().entitiesNear({point - reach, point + reach, false});
        std::erase_if(near, [&](AcDbObjectId id) { return !holds(id) || isHardware(id); });
        return near;
    }

private:
    std::unordered_set<AcDbObjectId> pieces;
    std::unordered_map<AcDbObjectId, std::unique_ptr<Board>> opened;
};

// Finds the boards of each fitting again by position, because the handles stored with it may lead
// out of the block. It first checks whether those handles can be kept, then matches the fittings,
// drops rivals for one place, and writes the part lists of the winners.
void HardWare::JoinBoardsOf(const AcDbObjectIdArray& pieces) {
    BlockPieces block(pieces);
    AcDbObjectIdArray fittings;
    bool namesOwn = false, namesOthers = false; // in our own blocks a name that led out is gone
    for (AcDbObjectId id : pieces) {
        if (!isHardware(id))
            continue;
        fittings.push_back(id);
        for (const resbuf& item : AcDbObjectPointer<AcDbEntity>(id)->xData("KIV_FURPART")) {
            const QString* handle = item.code == XCode::Handle ? std::get_if<QString>(&item.value) : nullptr;
            // A handle of zero names nothing and counts for neither side.
            if (!handle || handle->toULongLong(nullptr, 16) == 0)
                continue;
            const bool isOwn = block.holds(AcDbDatabase::working().objectByHandle(*handle));
            (isOwn ? namesOwn : namesOthers) = true;
        }
    }
    // Stored names are kept only if at least one leads to a piece of this block and none leads
    // elsewhere. With no names at all the search goes on.
    if (namesOwn && !namesOthers)
        return;
    // An erased board may have left some behind. Of those in one place of a board, the one that fits it best
    // counts, and of several such the newest.
    using Place = std::tuple<AcDbObjectId, QString, double, double, double>;
    std::map<Place, std::pair<int, std::unique_ptr<HardWare>>> joined;
    for (AcDbObjectId id : fittings) {
        auto fitting = openAs<HardWare>(id);
        const int fit = fitting && isKnown(fitting->boardThen) ? fitting->JoinBoardsAt(block) : 0;
        if (fit == 0)
            continue;
        // A fitting without boards has just had its carrier set by JoinBoardsAt, so this has to
        // come after that call.
        const AcDbObjectId first = fitting->boards.empty() ? fitting->Carried() : fitting->boards[0];
        // Unshifted, 10.499 and 10.501 would round to 10 and 11 and count as two places; shifted
        // by 0.25 both give 11.
        const AcGePoint3d at = fitting->fix[0] + AcGeVector3d(0.25, 0.25, 0.25); // halves are usual, too
        auto& [bestFit, best] =
            joined[{first, fitting->ClassName(), std::round(at.x), std::round(at.y), std::round(at.z)}];
        // A new entry starts at fit 0, so the first fitting gets in, and on a tie the later piece
        // replaces the earlier.
        if (fit >= bestFit) {
            bestFit = fit;
            best = std::move(fitting);
        }
    }
    // Several fittings on one board leave a single entry here, hence one ownGroup call for that
    // board.
    std::set<AcDbObjectId> firsts;
    for (const auto& [place, found] : joined) {
        found.second->setXData(found.second->PartList());
        firsts.insert(std::get<AcDbObjectId>(place));
    }
    for (AcDbObjectId piece : pieces) { // always in the same order
        if (firsts.contains(piece))
            ownGroup(piece);
    }
}

// Returns how well the first board matches, and 0 when none does, in which case the fitting is
// unchanged. The second board doesn't affect the result.
int HardWare::JoinBoardsAt(BlockPieces& block) {
    const auto asFirst = [&](AcDbObjectId id) {
        if (!block.touches(id, fix[0]))
            return 0;
        const Board& board = *block.board(id);
        if (boards.empty())
            return int(StandsUnder(board, cornersOf(board)));
        // Scores 3 for the old size and middle, 2 for the size alone, 1 if an end is unmoved in
        // each direction. A board cut from 600 to 500 with one end kept scores 1.
        return hasSizeOf(board, boardThen) ? 2 + block.hasMiddle(id, middleOf(boardThen))
                                           : sharesEnds(board, boardThen);
    };
    const AcDbObjectIdArray near = block.piecesAt(fix[0]);
    const auto first = std::ranges::max_element(near, {}, asFirst);
    const int fit = first == near.end() ? 0 : asFirst(*first);
    if (fit == 0)
        return 0;
    if (boards.empty())
        carried = first->handle();
    else
        boards[0] = *first;
    // A default secondThen tells nothing about the second board, so its id is left as it was.
    if (boards.size() > 1 && secondThen != AcGePoint3d()) {
        // The old first corner in secondThen marks a second piece that is no board; only pieces
        // that don't open as one are then considered.
        const bool isOnLeg = secondThen == boardThen[0];
        const auto asSecond = [&](AcDbObjectId id) {
            const bool canBe = id != *first && (isOnLeg ? !block.board(id) : block.touches(id, fix[0]));
            return canBe ? 1 + block.hasMiddle(id, secondThen) : 0;
        };
        // `near` holds at least the first board here, so `second` can be read. It may still score
        // 0, and then boards[1] stays.
        if (const auto second = std::ranges::max_element(near, {}, asSecond); asSecond(*second) > 0)
            boards[1] = *second;
    }
    return fit;
}
