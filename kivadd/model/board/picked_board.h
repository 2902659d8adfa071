#pragma once

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/picking/picking.h"
#include "platform/geometry/points.h"

#include <memory>
#include <optional>

class Board;
class FurnitureBoard;

// Null when the user cancels, or a script picks something else.
template <class Kind = Board> std::unique_ptr<Kind> pickBoard(const QString& prompt) {
    AcDbObjectId id;
    AcGePoint3d at;
    std::unique_ptr<Kind> board;
    do {
        if (!kiv_SelectObject(prompt, id, at))
            return nullptr;
        board = openAs<Kind>(id);
    } while (!board && asksAgain("所選的物體不是板"));
    return board;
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
    explicit LitBoard(const QString& prompt);
    explicit LitBoard(std::unique_ptr<Board> picked);
    ~LitBoard();

    explicit operator bool() const { return bool(board); }
    Board& operator*() const { return *board; }
    Board* operator->() const { return board.get(); }

private:
    std::unique_ptr<Board> board;
    std::optional<HighlightedBoard> light;
};
