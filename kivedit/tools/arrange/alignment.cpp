// Boards are put at a distance from a base board, flush with it, or against it. They only move square to it.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/system_parameters.h"
#include "kivedit/tools/arrange/followers.h"
#include "kivedit/tools/reshape/board_span.h"
#include "kivedit/tools/reshape/face_distance.h"
#include "platform/editor/prompts.h"

#include <array>
#include <functional>

namespace {

constexpr char kBasePrompt[] = "\n選擇基准板：";
constexpr char kJustifyPrompt[] = "\n選擇要對齊的板:";

// The boards that the user wants to move, and the base, which reaches from its plane up to its thickness.
struct Alignment {
    AcDbObjectIdArray boards;
    AcGePlane plane;
    double thickness = 0;
    std::optional<LitBoard> lit; // the base, until the command ends

    enum class Base {
        LeavesTheSet,
        StaysInTheSet
    }; // where it stays, it counts as one board and can't follow

    // A person picks a base beside which at least one of the boards lies so that it can move.
    bool ask(const QString& prompt, bool (*fits)(const Board&, const AcGePlane&), const char* otherwise,
             Base picked = Base::LeavesTheSet) {
        if (!pickSingly(boards, Kiv::ssgetType::Board, prompt))
            return false;
        const bool isAlone = picked == Base::LeavesTheSet && boards.size() == 1;
        const auto faultOf = [&](const Board& base) {
            const bool any = std::ranges::any_of(boards, [&](AcDbObjectId id) {
                const auto board = id != base.id ? openAs<Board>(id) : nullptr;
                return board && fits(*board, base.nearFace());
            });
            return any ? "" : otherwise;
        };
        const LitBoard& base = lit.emplace(kBasePrompt, isAlone ? boards : AcDbObjectIdArray(), faultOf);
        if (!base)
            return false;
        if (picked == Base::LeavesTheSet)
            std::erase(boards, base->id);
        plane = base->nearFace();
        thickness = base->H;
        return !boards.empty();
    }

    // `rise` tells how far a board goes along the normal of the plane.
    void move(bool withFollowers, const std::function<double(const Board&)>& rise) const {
        Followers followers;
        if (!followers.SelectFollowers(boards, withFollowers))
            return;
        for (AcDbObjectId id : boards) {
            const auto board = openAs<Board>(id);
            if (const double way = board ? rise(*board) : 0; way != 0)
                MoveBoardEntity(id, plane.normal * way);
        }
        followers.MoveFollowers();
    }
};

constexpr char kNotParallel[] = "所選的板與基准板不平行，不能移動。";

// The distance holds so much of both thicknesses: nothing, half, or all.
void AdjustBoardDistance(const QString& prompt, double partOfThickness) {
    const CCadCommandStart command;
    Alignment job;
    if (!job.ask("\n選擇要改變位置的板:", liesParallel, kNotParallel))
        return;
    double distance;
    if (acedGetDist(prompt, distance) != RTNORM)
        return;
    job.move(systemParameters().Dist_Follow, [&](const Board& board) -> double {
        if (!liesParallel(board, job.plane))
            return 0;
        const double gap = distance - (job.thickness + board.H) * partOfThickness;
        const Span span = spanOf(board, job.plane);
        const bool isAbove = job.plane.signedDistanceTo(board.p0) > kContact.equalPoint;
        return isAbove ? job.thickness + gap - span.low : -gap - span.high;
    });
}

// So much of what the base is thicker lies between the origins. Which way a board faces isn't looked at.
void JustifyParallel(double partOfDifference) {
    const CCadCommandStart command;
    Alignment job;
    if (!job.ask(kJustifyPrompt, liesParallel, kNotParallel))
        return;
    job.move(systemParameters().Justify_Follow, [&](const Board& board) -> double {
        if (!liesParallel(board, job.plane))
            return 0;
        return (job.thickness - board.H) * partOfDifference - job.plane.signedDistanceTo(board.p0);
    });
}

bool standsUpOn(const Board& board, const AcGePlane& plane) {
    return std::ranges::any_of(std::array{board.length(), board.width()}, [&](const AcGeVector3d& axis) {
        return axis.isParallelTo(plane.normal, kAligned);
    });
}

void JustifyPerpendicular(bool onTop) {
    const CCadCommandStart command;
    Alignment job;
    if (!job.ask(kJustifyPrompt, standsUpOn, "所選的板與基准板不垂直，不能移動。",
                 Alignment::Base::StaysInTheSet))
        return;
    job.move(systemParameters().Justify_Follow, [&](const Board& board) -> double {
        if (!standsUpOn(board, job.plane))
            return 0;
        const Span span = spanOf(board, job.plane);
        return onTop ? job.thickness - span.low : -span.high;
    });
}

// The user chooses a face; its mark stays unless it is the one that is going to move.
using FacePicker = std::optional<FaceFrame> (*)(Board& board, bool moves);

std::optional<FaceFrame> pickBoxFace(Board& board, bool moves) {
    const int face = pickFaceNo(board);
    if (!face)
        return {};
    if (moves)
        board.GrdrawFaceOrEdge(face, {}, {}, 0);
    return board.face(face);
}

void FaceFixBoards(FacePicker pickFace) {
    const CCadCommandStart command;
    const LitBoard base(kBasePrompt);
    const auto baseFace = base ? pickFace(*base, false) : std::nullopt;
    if (!baseFace)
        return;
    const LitBoard board("\n選擇要移動的板：", {base->id});
    const auto face = board ? pickFace(*board, true) : std::nullopt;
    const auto way = face ? askWayOfFace(baseFace->plane(), face->plane()) : std::nullopt;
    Followers followers;
    if (!way || !followers.SelectFollowers({board->id}, systemParameters().FaceFix_Follow))
        return;
    MoveBoardEntity(board->id, *way);
    followers.MoveFollowers();
}

} // namespace

void cmd_Adjust_InnerDist() { AdjustBoardDistance("\n板與基板的內側距", 0); }
void cmd_Adjust_CenDist() { AdjustBoardDistance("\n板與基板的中心距", 0.5); }
void cmd_Adjust_OutDist() { AdjustBoardDistance("\n板與基板的外側距", 1); }

void cmd_Par_Justify1() { JustifyParallel(1); }
void cmd_Par_Justify2() { JustifyParallel(0.5); }
void cmd_Par_Justify3() { JustifyParallel(0); }

void cmd_Per_Justify1() { JustifyPerpendicular(true); }
void cmd_Per_Justify2() { JustifyPerpendicular(false); }

void cmd_FaceFix() { FaceFixBoards(pickBoxFace); }
void cmd_EdgeFaceFix() {
    FaceFixBoards([](Board& board, bool moves) { return board.pickOutlineFace(moves); });
}
