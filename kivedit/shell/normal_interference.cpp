#include "kivedit/shell/normal_interference.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/picking.h"
#include "kivedit/shell/board_frames.h"

#include <algorithm>
#include <array>

namespace {

using ListChange = void (*)(Board& board, const AcDbObjectIdArray& partners);

void changeBothSides(AcDbObjectId first, AcDbObjectIdArray others, ListChange change) {
    // A selection that takes a whole group holds the first board too.
    std::erase_if(others, [&](AcDbObjectId other) { return other == first || !kiv_IsBoard(other); });
    if (others.empty() || !kiv_IsBoard(first))
        return;
    Board board; // nothing but this one list is read and written
    const auto changeList = [&](AcDbObjectId id, const AcDbObjectIdArray& partners) {
        board.SetId(id);
        board.InterfereReadXData(*AcDbObjectPointer<AcDbEntity>(id));
        change(board, partners);
        board.setXData(board.InterferePrepareXData());
    };
    changeList(first, others);
    for (AcDbObjectId other : others)
        changeList(other, {first});
}

void askForPartners(const QString& prompt, decltype(SetNormalInterfere)* change) {
    AcDbObjectId first;
    AcGePoint3d at;
    AcDbObjectIdArray others;
    if (kiv_SelectObject("\n選擇板1:", first, at) &&
        kiv_ssgetPart(others, Kiv::ssgetType::Board, false, prompt))
        change(first, others);
}

bool reaches(const BoardFrame& board, const AcGePoint3d& point) {
    const AcGeVector3d way = point - board.p0;
    const auto within = [](double distance, double size) {
        return distance > -kContactGap && distance < size + kContactGap;
    };
    return within(way.dotProduct(board.length()), board.L) && within(way.dotProduct(board.width()), board.W) &&
           within(way.dotProduct(board.thickness()), board.H);
}

} // namespace

void SetNormalInterfere(AcDbObjectId board, const AcDbObjectIdArray& others) {
    changeBothSides(board, others, [](Board& one, const AcDbObjectIdArray& partners) {
        one.AddNormalInterfereBds(partners);
    });
}

void ClearNormalInterfere(AcDbObjectId board, const AcDbObjectIdArray& others) {
    changeBothSides(board, others, [](Board& one, const AcDbObjectIdArray& partners) {
        AcDbObjectIdArray listed;
        one.GetNormalInterfereBds(listed);
        for (AcDbObjectId partner : partners)
            std::erase(listed, partner);
        one.AssignNormalInterfereBds(listed);
    });
}

bool liesInGrooves(const Board& board) {
    AcDbObjectIdArray listed;
    board.GetNormalInterfereBds(listed);
    std::vector<BoardFrame> neighbours;
    for (AcDbObjectId id : listed) {
        if (Board neighbour; neighbour.FromObjectId(id))
            neighbours.push_back(BoardFrame::of(neighbour));
    }
    const BoardFrame frame = BoardFrame::of(board);
    const AcGePoint3d middle = middleOf(board);
    const AcGeVector3d toEnd = frame.length() * (frame.L / 2), toSide = frame.width() * (frame.W / 2);
    return std::ranges::all_of(std::array{toEnd, -toEnd, toSide, -toSide}, [&](const AcGeVector3d& toEdge) {
        return std::ranges::any_of(neighbours, [&](const BoardFrame& neighbour) {
            return reaches(neighbour, middle + toEdge);
        });
    });
}

void cmd_SetNInterBds() { askForPartners("\n選擇與板1正常干涉的板:", SetNormalInterfere); }

void cmd_DelNInterBds() { askForPartners("\n選擇要刪除與板1正常干涉的板:", ClearNormalInterfere); }
