#pragma once

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/picking/picking.h"
#include "platform/geometry/points.h"

#include <algorithm>
#include <memory>
#include <optional>

class Board;
class FurnitureBoard;

inline constexpr char kPickedBefore[] = "這塊板已經選過，請選另一塊";

// Null when the user cancels, or a script picks something else. A person is asked again until he picks a
// board, and none of those that he has picked before.
template <class Kind = Board>
std::unique_ptr<Kind> pickBoard(const QString& prompt, const AcDbObjectIdArray& before = {}) {
    for (;;) {
        AcDbObjectId id;
        AcGePoint3d at;
        if (!kiv_SelectObject(prompt, id, at))
            return nullptr;
        std::unique_ptr<Kind> board = openAs<Kind>(id);
        const bool isTaken = std::ranges::count(before, id) > 0;
        if ((board && !isTaken) || !asksAgain(isTaken ? kPickedBefore : "所選的物體不是板"))
            return board;
    }
}

// The board stays lit up while a command works on it. One that was lit before stays so afterwards, too.
class KIVADD_API HighlightedBoard {
public:
    explicit HighlightedBoard(const FurnitureBoard& board);
    ~HighlightedBoard();
    HighlightedBoard(const HighlightedBoard&) = delete;
    HighlightedBoard& operator=(const HighlightedBoard&) = delete;

private:
    const FurnitureBoard& board;
    const bool wasLit;
};

// Asks for a board, which stays lit up while this lives. False when the user picks none.
class KIVADD_API LitBoard {
public:
    explicit LitBoard(const QString& prompt, const AcDbObjectIdArray& before = {});
    explicit LitBoard(std::unique_ptr<Board> picked);
    ~LitBoard();

    explicit operator bool() const { return bool(board); }
    Board& operator*() const { return *board; }
    Board* operator->() const { return board.get(); }

private:
    std::unique_ptr<Board> board;
    std::optional<HighlightedBoard> light;
};
