#include "kivadd/model/general_board.h"

#include "kivadd/commands.h"

GeneralBoard::GeneralBoard() { name = "普通板"; }

void GeneralBoard::SetBdStyle(Kiv::Board_Style newStyle, const tagBoardStyleData& data) {
    style = newStyle;
    styleData = data;
}

void GeneralBoard::GetSelectStyle(QStringList&) const {}

bool GeneralBoard::FromObjectId(AcDbObjectId) { return false; }

ResbufList GeneralBoard::PrepareXData() const { return {}; }

bool GeneralBoard::GetDataFromDlg() { return false; }

void GeneralBoard::ModifyMobile() {}

bool GeneralBoard::SetShift(double) { return false; }

void GeneralBoard::open() {}

void GeneralBoard::close() {}

bool GeneralBoard::GetModifyableStyle(QStringList&, QStringList&) { return false; }

void GeneralBoard::AttribModify(const QString&) {}

void commands::GeneralBd() {}
