/*
 * Keeps the lists of boards that may overlap, stored in the extended data of each board. Setting
 * and clearing both go through changeBothSides, which makes the same kind of change on the first
 * board and on each partner, so that the two sides agree. The commands only ask for the boards and
 * pass them on.
 */
#include "kivedit/shell/normal_interference.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"

namespace {

using ListChange = void (*)(Board& board, const AcDbObjectIdArray& partners);

// The partners are taken by value, so the filtering below leaves the caller's list alone.
void changeBothSides(AcDbObjectId first, AcDbObjectIdArray others, ListChange change) {
    // A selection that takes a whole group holds the first board too.
    std::erase_if(others, [&](AcDbObjectId other) { return other == first || !kiv_IsBoard(other); });
    if (others.empty() || !kiv_IsBoard(first))
        return;
    Board board; // nothing but this one list is read and written
    const auto changeList = [&](AcDbObjectId id, const AcDbObjectIdArray& partners) {
        board.SetId(id);
        // The stored list has to be read before the change, because the object is reused and would
        // otherwise not hold this board's partners.
        board.InterfereReadXData(*AcDbObjectPointer<AcDbEntity>(id));
        change(board, partners);
        board.setXData(board.InterferePrepareXData());
    };
    changeList(first, others);
    // Partners are tied to the first board, not to each other: for A with B and C, A lists both,
    // while B and C each list A.
    for (AcDbObjectId other : others)
        changeList(other, {first});
}

void askForPartners(const QString& prompt, decltype(SetNormalInterfere)* change) {
    const auto first = pickBoard("\n選擇板1:");
    // If no first board is picked, the second question isn't asked.
    if (AcDbObjectIdArray others; first && kiv_ssgetPart(others, Kiv::ssgetType::Board, false, prompt))
        change(first->id, others);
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
        // A partner that isn't listed changes nothing, and entries for other boards stay.
        for (AcDbObjectId partner : partners)
            std::erase(listed, partner);
        one.AssignNormalInterfereBds(listed);
    });
}

void cmd_SetNInterBds() { askForPartners("\n選擇與板1正常干涉的板:", SetNormalInterfere); }

void cmd_DelNInterBds() { askForPartners("\n選擇要刪除與板1正常干涉的板:", ClearNormalInterfere); }
