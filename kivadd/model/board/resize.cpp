#include "kivadd/model/board/resize.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/moved_end.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"

namespace {

void moveFrame(FurnitureBoard& board, const AcGeVector3d& way) { board.setFrame(board.movedBy(way)); }

AcGeVector3d originShift(const FurnitureBoard& board, const Resize& r, double from, double to) {
    return (board.*r.axisPoint - board.p0).normal() * ((from - to) * r.atOrigin);
}

} // namespace

Resize lengthOf(const FurnitureBoard& board) { return {&FurnitureBoard::L, &FurnitureBoard::p1, board.L}; }
Resize widthOf(const FurnitureBoard& board) { return {&FurnitureBoard::W, &FurnitureBoard::p2, board.W}; }
Resize thicknessOf(const FurnitureBoard& board) { return {&FurnitureBoard::H, &FurnitureBoard::p3, board.H}; }

// Empty when the board has got the size.
static QString whyOverruled(const FurnitureBoard& board, double FurnitureBoard::*size, double wanted) {
    constexpr double kSame = 1e-3;
    if (std::abs(board.*size - wanted) < kSame)
        return {};
    const QString name = size == &FurnitureBoard::L   ? board.lengthCaption + "(L)"
                         : size == &FurnitureBoard::W ? board.widthCaption + "(W)"
                                                      : "厚(H)";
    return QString("%1的%2由板的外形決定，為 %3。").arg(board.name, name, kiv_FtoS(board.*size, 1));
}

static void tellOverruled(const FurnitureBoard& board, const std::vector<Resize>& sizes) {
    QStringList overruled;
    for (const Resize& r : sizes) {
        if (const QString why = whyOverruled(board, r.size, r.wanted); !why.isEmpty())
            overruled << why;
    }
    if (!overruled.isEmpty())
        messageBox(overruled.join('\n'));
}

void fitToStyle(Board& board) {
    if (board.styleData.Drawn(board.style))
        return;
    const std::vector<Resize> typed{lengthOf(board), widthOf(board)};
    board.styleData.Object(board.style)->fitTo(board.L, board.W, board.H);
    tellOverruled(board, typed);
}

void tellOfStretching(const Board& board) {
    AcGePoint3d low, high;
    if (!board.IsStretchedOutline() || !board.styleData.random.drawn->extents(low, high))
        return;
    const QString drawn = kiv_FtoS(high.x - low.x, 1) + "x" + kiv_FtoS(high.y - low.y, 1);
    if (const QString made = kiv_FtoS(board.L, 1) + "x" + kiv_FtoS(board.W, 1); made != drawn)
        tell("\n外形線 " + drawn + " 拉伸成了 " + made + "，因為沒有勾「按外形線實際大小」。");
}

void rebuildWith(FurnitureBoard& board, std::vector<Resize> sizes) {
    const BoardOutline former = board.bandedOutline();
    if (!moveOutlineEnds(board, sizes)) {
        for (const Resize& r : sizes) {
            moveFrame(board, originShift(board, r, board.*r.size, r.wanted));
            board.*r.size = r.wanted;
        }
    }
    for (Resize& r : sizes) // a slanted edge may have changed the other one, which is no fault to tell of
        r.wanted = board.*r.size;
    if (!board.rebuildKeepingBands(former))
        return;
    if (sizes.front().size == &FurnitureBoard::H)
        board.tellMisfit();
    // Where the shape has overruled the size, less has changed at the origin.
    AcGeVector3d back;
    for (const Resize& r : sizes)
        back += originShift(board, r, r.wanted, board.*r.size);
    tellOverruled(board, sizes);
    if (back.isZeroLength())
        return;
    moveFrame(board, back);
    board.Rebuild();
}
