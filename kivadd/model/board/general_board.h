#pragma once

#include "kivadd/model/board/board.h"

// The board that stands by itself. It takes every style, also the doors with a handle groove, and can be
// opened: turned about an axis or slid along one.
class KIVADD_API GeneralBoard : public Board {
public:
    KIV_CLASS(GeneralBoard, Board)
    GeneralBoard();

    bool GetDataFromDlg() override; // the dialog, the place and, for drawn styles, the line
    void SetBdStyle(Kiv::Board_Style style, const tagBoardStyleData& data) override;
    void GetSelectStyle(QStringList& names) const override;

    void open() override; // the user turns or slides the board as far as he wants
    void ModifyMobile();  // asks for the motion and its axis

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override;

    std::vector<AttributeRow> attributeRows() override;
};
