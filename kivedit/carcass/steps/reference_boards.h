#pragma once

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivedit/carcass/steps/opening.h"

#include <deque>

// The boards between which something is built. They stay lit while this lives:
//
//     ReferenceBoards picked;
//     if (!picked.ask({"\n選擇左板：", "\n選擇右板："}))
//         return false;
//     const std::optional<Sides> sides = fitSides(picked[0], picked[1]);
class ReferenceBoards {
public:
    // One more board for each prompt, all of them different. False at the first that the user answers with no
    // board.
    bool ask(const QStringList& prompts) {
        AcDbObjectIdArray before;
        return std::ranges::all_of(prompts, [&](const QString& prompt) {
            const LitBoard& board = boards.emplace_back(prompt, before);
            if (board)
                before.push_back(board->id);
            return bool(board);
        });
    }

    // Two more, fitted as the sides of a carcass.
    std::optional<Sides> askForSides(const QString& leftPrompt, const QString& rightPrompt) {
        return ask({leftPrompt, rightPrompt}) ? orSay(fitSides((*this)[-2], (*this)[-1])) : std::nullopt;
    }

    // In the order of picking; -1 is the last.
    Board& operator[](int index) const { return *boards[index < 0 ? boards.size() + index : index]; }

private:
    std::deque<LitBoard> boards;
};
