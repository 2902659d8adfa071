#pragma once

#include "kivadd/model/board/board.h"

// What doors and drawer fronts share. They may have a handle groove, and they have a front: where the mirror
// image of another board is read from its other face, theirs is read from the other end of its length.
//
// No drawing names this class, so it has no run-time class of its own.
class FrontBoard : public Board {
public:
    void Update(bool rebuild) override;
    bool isSeenAllRound() const override { return true; }

    // Moves the handle groove to the other end of the length, and turns the outline round.
    void MirrorHandleStyles();

protected:
    FrontBoard(const QString& partName, const QString& layerName);

    // The list up to the class's name and the values of its handle. The reader leaves `rest` behind them.
    ResbufList PrepareFrontXData(const QString& className) const;
    bool ReadFront(AcDbObjectId entity, XDataReader& rest);
};
