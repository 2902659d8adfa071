#pragma once

#include "kivadd/boardshape/board_frame.h"
#include "kivadd/model/board/board.h"
#include "platform/editor/preview.h"

// Furniture that one command builds from a few sizes. It has no entity: the drawing keeps only its boards.
// They stand along the world's axes, measured from a base point: x to the right, y back, z up.
class WholePiece : public FurniturePart {
public:
    void PrepareObject() override {}

protected:
    static constexpr AcGeVector3d kRight{1, 0, 0}, kBack{0, 1, 0}, kUp{0, 0, 1};

    virtual void layOut() = 0; // gives the boards their sizes and places

    bool layOutWhereAsked() {
        layOut();
        const Preview piece([this] { Rebuild(); });
        if (piece.askPoint("\n基點:", m_BasePoint) != RTNORM)
            return false;
        layOut();
        return true;
    }

    // The thickness is the third axis of a right-handed frame.
    void place(Board& board, const AcGeVector3d& origin, const AcGeVector3d& length,
               const AcGeVector3d& width, double L, double W, double H) const {
        board.setFrame(
            BoardFrame::at(m_BasePoint + origin, length, width, length.crossProduct(width), L, W, H));
    }

    // A board that can't be built says so and holds up no other. Gives those that were built.
    static AcDbObjectIdArray rebuildAll(std::initializer_list<Board*> boards) {
        AcDbObjectIdArray built;
        for (Board* board : boards) {
            board->SetId({}); // it may have been built for show
            if (board->Rebuild())
                built.push_back(board->id);
        }
        return built;
    }

    AcGePoint3d m_BasePoint;
};
