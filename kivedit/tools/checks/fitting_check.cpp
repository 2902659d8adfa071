// CheckFix: doors with too few hinges, boards that meet without being joined, and fittings that have lost
// their boards.

#include "kivadd/model/board/board.h"
#include "kivadd/model/motion.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivedit/shell/units.h"
#include "kivedit/tools/checks/findings.h"
#include "kivhardware/accessories/hinge.h"
#include "kivhardware/model/hardware.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

#include <algorithm>
#include <map>

namespace {

constexpr char kCheckingFittings[] = "正在做漏定位檢查，請稍候";
constexpr size_t kFewestFittings = 2; // a board would turn about a single one

QString labelOf(const Board& board) { return board.name + board.partNo; }

class FittingCheck {
public:
    FittingCheck(const AcDbObjectIdArray& boards, const AcDbObjectIdArray& withoutBoard)
        : boards(boards), withoutBoard(withoutBoard) {}

    void run() {
        ProgressMeter meter(kCheckingFittings, 2 * int(boards.size()));
        // A drawer's box is for the user to look at.
        for (size_t place = 0; place < boards.size(); ++place) {
            meter.step();
            const bool isInDrawer = !unitHolding(boards[place], "Drawer").isNull();
            const auto board = isInDrawer ? nullptr : openAs<Board>(boards[place]);
            if (board && board->mobileStyle != Kiv::MobileStyle::Slides) {
                sort(*board, place);
                readFittings(*board, place);
            }
        }
        for (const auto& [id, fitting] : fittings)
            ++(fitting.isLost ? joints[fitting.boards].lost : joints[fitting.boards].holding);
        for (AcDbObjectId door : doors)
            checkHinges(door);
        checkMeetingBoards();
        for (const auto& [joined, joint] : joints) {
            if (joint.lost > 0)
                addLost(joined, joint);
        }
        addWithoutBoard();
        findings.show("漏定位檢查報告", "無漏定位");
    }

private:
    using Places = std::vector<size_t>; // of boards among those that are checked, in rising order
    struct Fitting {
        Places boards;
        bool isLost = false;
    };
    struct Joint {
        size_t holding = 0, lost = 0;
    };

    void sort(const Board& board, size_t place) {
        if (board.mobileStyle == Kiv::MobileStyle::Turns) {
            doors.push_back(board.id);
            return;
        }
        carriers.push_back(board);
        if (board.takesFittings()) {
            joinable.push_back(board.id);
            places[board.id] = place;
        }
    }

    // A hinge drills only the door, which may hang on another board than the one that it names.
    void readFittings(Board& board, size_t place) {
        const bool isAway = Board::isPulledApart(board.id);
        for (HardWare& hardware : opened<HardWare>(board.GetHardWare())) {
            const AcDbObjectId owner = hardware.boards.front();
            const bool isHinge = isExactly<Hinge>(hardware.id);
            const auto [known, isNew] = fittings.try_emplace(hardware.id);
            Fitting& fitting = known->second;
            fitting.boards.push_back(place);
            if (isNew)
                fitting.isLost = hardware.HasLostBoard();
            const bool isApart = owner != board.id && (isAway || isHinge || Board::isPulledApart(owner));
            fitting.isLost |= !isApart && !hardware.Reaches(board);
        }
    }

    // The door's edge has to stand beside a board that carries it.
    void checkHinges(AcDbObjectId id) {
        constexpr double kWidestGap = 20; // at a door that lies between the sides
        const auto door = openAs<Board>(id);
        const bool isOpen = std::abs(door->shift) > kClosed;
        const double reach = kWidestGap + (isOpen ? 2 * door->H : 0); // an open door has turned its edge away
        const auto holdsDoor = [&](AcDbObjectId fitting) {
            if (fittings[fitting].isLost)
                return false;
            const auto hinge = openAs<HardWare>(fitting);
            const auto carries = [&](const BoardFrame& board) {
                return board.distanceTo(hinge->fix[0]) < reach;
            };
            const auto named = openAs<Board>(hinge->boards.back());
            return Board::isPulledApart(id) || (named && named->id != id && carries(*named)) ||
                   std::ranges::any_of(carriers, carries);
        };
        AcDbObjectIdArray hinges = door->GetHardWare();
        std::erase_if(hinges, [&](AcDbObjectId fitting) {
            return !isExactly<Hinge>(fitting) || !fittings.contains(fitting); // which can't be read
        });
        const size_t holding = std::ranges::count_if(hinges, holdsDoor);
        if (holding >= kFewestFittings)
            return;
        add(door->name + ' ' + door->partNo + " 少鉸鏈", hinges.size() - holding, {id});
        for (AcDbObjectId hinge : hinges)
            joints.erase(fittings[hinge].boards);
    }

    void checkMeetingBoards() {
        forNearPairs(joinable, kCheckingFittings, [&](Board& a, Board& b) {
            int face = 0;
            if (!kiv_GetBoardFixFace(b, a, face) && !kiv_GetBoardFixFace(a, b, face))
                return;
            const Places joined{places[a.id], places[b.id]};
            const auto known = joints.find(joined);
            const Joint joint = known == joints.end() ? Joint() : known->second;
            if (joint.holding >= kFewestFittings)
                return;
            addUnjoined(a, b, joint.lost);
            joints.erase(joined);
        });
    }

    void addUnjoined(const Board& a, const Board& b, size_t lost) {
        add(labelOf(a) + "與" + labelOf(b) + "可能少偏心件，圓榫或擱板銷", lost, {a.id, b.id});
    }

    void addLost(const Places& joined, const Joint& joint) {
        std::vector<std::unique_ptr<Board>> parts;
        AcDbObjectIdArray ids;
        QStringList labels;
        for (size_t place : joined) {
            ids.push_back(boards[place]);
            parts.push_back(openAs<Board>(boards[place]));
            labels << labelOf(*parts.back());
        }
        if (parts.size() == 2 && joint.holding < kFewestFittings)
            addUnjoined(*parts[0], *parts[1], joint.lost);
        else
            add(labels.join("與"), joint.lost, ids);
    }

    // None of their boards is there to tell them, as of the handle of a deleted door.
    void addWithoutBoard() {
        std::map<QString, AcDbObjectIdArray> items;
        for (const HardWare& fitting : opened<HardWare>(withoutBoard)) {
            if (!fittings.contains(fitting.id))
                items[fitting.itemText()].push_back(fitting.id);
        }
        for (const auto& [item, ids] : items)
            add(item, ids.size(), ids);
    }

    void add(const QString& line, size_t lost, const AcDbObjectIdArray& ids) {
        constexpr char kLost[] = "：有 %1 個五金件不在板上，請更新五金件，或刪除後重新布置";
        findings.add(lost > 0 ? line + QString(kLost).arg(lost) : line, ids);
    }

    const AcDbObjectIdArray &boards, &withoutBoard;
    Findings findings;
    AcDbObjectIdArray doors, joinable;
    std::vector<BoardFrame> carriers;
    std::map<AcDbObjectId, size_t> places; // of the joinable boards
    std::map<AcDbObjectId, Fitting> fittings;
    std::map<Places, Joint> joints; // without those that have been reported
};

} // namespace

void cmd_CheckFix() {
    const auto hasLostBoard = [](AcDbObjectId id) {
        const auto fitting = openAs<HardWare>(id);
        return fitting && fitting->HasLostBoard();
    };
    AcDbObjectIdArray boards;
    if (!selectParts(
            boards, [&](AcDbObjectId id) { return kiv_IsBoard(id) || hasLostBoard(id); }, false,
            "\n請選擇板："))
        return;
    const auto fittings = std::ranges::stable_partition(boards, kiv_IsBoard);
    const AcDbObjectIdArray withoutBoard(fittings.begin(), fittings.end());
    boards.erase(fittings.begin(), fittings.end());
    FittingCheck(boards, withoutBoard).run();
}
