/*
 * Selects boards and sums up their pieces for packing and cutting lists. One switch, shared by the
 * whole program, decides whether flat or solid boards are listed, and openListedBoard applies it
 * for both functions that read board data. For cutting, each piece is turned longer side first by
 * asSawn and then merged into its material group by addPiece. The selection goes by the type it is
 * given and ignores the switch.
 */
#include "kivedit/shell/editing_api.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"

namespace {

bool listsOfPartDrawings = false;

// The grain is named by side, so it must change over with the sizes: 400 x 800 with the grain
// along the first becomes 800 x 400 with the grain along the second.
BoardBaseMatData asSawn(BoardBaseMatData piece) {
    using enum BoardBaseMatData::Grain;
    if (piece.size2 > piece.size1) {
        std::swap(piece.size1, piece.size2);
        if (piece.grain != NoGrain)
            piece.grain = piece.grain == AlongFirstSize ? AlongSecondSize : AlongFirstSize;
    }
    // Groups are found by material text, so this suffix keeps grained pieces apart from plain ones
    // of the same material.
    if (piece.grain != NoGrain)
        piece.material += " (有紋理)";
    return piece;
}

void addPiece(const BoardBaseMatData& piece, std::vector<PieceGroup>& groups) {
    auto group = std::ranges::find_if(groups, [&](const PieceGroup& pieces) {
        return !pieces.empty() && sameText(pieces.front().material, piece.material);
    });
    // The insertion can move the groups in memory, so the iterator is taken anew from emplace. The
    // new group is empty, and the search below then ends in adding the piece.
    if (group == groups.end())
        group = groups.emplace(group);
    // Sizes are compared with a tolerance because they are floating-point numbers. Name, code and
    // grain must agree too, or the piece gets its own entry.
    const auto same = std::ranges::find_if(*group, [&](const BoardBaseMatData& other) {
        return std::abs(other.size1 - piece.size1) < 1e-10 && std::abs(other.size2 - piece.size2) < 1e-10 &&
               other.grain == piece.grain && sameText(other.name, piece.name) &&
               sameText(other.code, piece.code);
    });
    if (same == group->end())
        group->push_back(piece);
    else
        same->count += piece.count;
}

} // namespace

bool kiv_IsProcess2dBoard() { return listsOfPartDrawings; }

void kiv_SetProcess2dBoard(bool on) { listsOfPartDrawings = on; }

std::unique_ptr<FurnitureBoard> openListedBoard(AcDbObjectId entity) {
    std::unique_ptr<FurnitureBoard> board = openAs<FurnitureBoard>(entity);
    return board && board->Is2dBoard() == listsOfPartDrawings ? std::move(board) : nullptr;
}

bool kiv_Edit_ssgetPart(AcDbObjectIdArray& ids, KivEdit::ssgetType type, bool wholeDrawing,
                        const QString& prompt) {
    using enum KivEdit::ssgetType;
    const auto wanted = [type](AcDbObjectId id) {
        const auto is = [id](const char* kind) {
            return kiv_IsKivClassPart(id, {kind, nullptr}, Kiv::ClsDerived::KindOf);
        };
        // Flat boards are ruled out by name for SolidBoard, so that the two types never overlap. A
        // type not handled here matches nothing.
        return (type == CustomPart && is("KIV_CustomObj")) ||
               (type == PlandrawBoard && is("PlandrawBoard")) ||
               (type == SolidBoard && is("FurnitureBoard") && !is("PlandrawBoard"));
    };
    return selectParts(ids, wanted, wholeDrawing, prompt);
}

bool kiv_GetBoardDataForPackage(AcDbObjectId entity, QString& name, QString& code, double& L, double& W,
                                double& H) {
    const std::unique_ptr<FurnitureBoard> board = openListedBoard(entity);
    if (!board)
        return false;
    // Name and code are already filled in if reading the dimensions then fails.
    name = board->GetName();
    code = board->GetPartNo();
    return board->GetDimension(L, W, H);
}

bool kiv_ReadBoardBuf(const AcDbObjectIdArray& boards, int multiplier, std::vector<PieceGroup>& groups) {
    for (AcDbObjectId entity : boards) {
        const std::unique_ptr<FurnitureBoard> board = openListedBoard(entity);
        // Boards of other materials are passed over before the check below, so they can't cause
        // its warning.
        if (!board || board->matStyle != Kiv::Board_MatStyle::Wood)
            continue;
        board->takeTapeOffGluedEnds();
        std::vector<BoardBaseMatData> pieces;
        if (!board->GetDataForArrangemat(pieces)) {
            acedAlert("選擇的板有些未指定材料,\n請先全部指定材料!\n請用\"漏指定板材料檢查\"功能檢查一下!");
            // This also drops groups that the caller had passed in, not just those of this call.
            groups.clear();
            return false;
        }
        for (BoardBaseMatData& piece : pieces) {
            // A multiplier below 1 counts as 1. A piece counted 2 with multiplier 3 gives 6, and a
            // board listed twice is counted twice.
            piece.count *= std::max(multiplier, 1);
            addPiece(asSawn(piece), groups);
        }
    }
    return true;
}

void kiv_CreatePlandrawBoard(AcDbObjectId, double, double, double, const QString&, const QString&,
                             AcDbObjectId) {}
