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

// What is wrong with a board that was picked; an empty text when it fits.
template <class Kind> using BoardFault = std::function<QString(const Kind&)>;

// Null when the user cancels, or a script picks something else than a board. A person is asked again until he
// picks a board that fits, and none of those that he has picked before.
template <class Kind = Board>
std::unique_ptr<Kind> pickBoard(const QString& prompt, const AcDbObjectIdArray& before = {},
                                const BoardFault<Kind>& faultOf = {}) {
    AcDbObjectId id;
    AcGePoint3d at;
    std::unique_ptr<Kind> board;
    const auto faultOfPick = [&]() -> QString {
        board = openAs<Kind>(id);
        if (std::ranges::count(before, id) > 0)
            return kPickedBefore;
        if (!board)
            return "所選的物體不是板";
        return faultOf ? faultOf(*board) : QString();
    };
    const bool isPicked = askUntilFit([&] { return kiv_SelectObject(prompt, id, at); }, faultOfPick);
    return isPicked ? std::move(board) : nullptr;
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
    explicit LitBoard(const QString& prompt, const AcDbObjectIdArray& before = {},
                      const BoardFault<Board>& faultOf = {});
    explicit LitBoard(std::unique_ptr<Board> picked);
    ~LitBoard();

    explicit operator bool() const { return bool(board); }
    Board& operator*() const { return *board; }
    Board* operator->() const { return board.get(); }

private:
    std::unique_ptr<Board> board;
    std::optional<HighlightedBoard> light;
};
