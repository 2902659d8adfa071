#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/drawing/command_bracket.h"

void cmd_GeneralBd() {
    const CCadCommandStart command;
    GeneralBoard board;
    if (board.GetDataFromDlg())
        board.Rebuild();
}

void cmd_CreateCurveBd() {
    CurveBoard board;
    if (board.GetDataFromDlg())
        board.Rebuild();
}
