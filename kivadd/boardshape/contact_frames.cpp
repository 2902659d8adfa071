/*
 * Answers for pairs of boards, and for one board with two directions, that no contact frame is
 * found. Each function returns false and leaves its points and lengths as the caller passed them,
 * so a caller has to test the result before using these.
 */
#include "kivadd/boardshape/board_pairs.h"

#include "kivadd/model/board.h"

bool kiv_ProcessLeftRight(const Board&, const Board&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&,
                          AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, double&, double&, double&,
                          double&, double&, double&) {
    return false;
}

bool kiv_ProcessUpDown(const AcGeVector3d&, const AcGeVector3d&, const Board&, const Board&, AcGePoint3d&,
                       AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&,
                       AcGePoint3d&, double&, double&, double&, double&, double&, double&) {
    return false;
}

bool kiv_ProcessUpOrDown(const AcGeVector3d&, const AcGeVector3d&, const Board&, AcGePoint3d&, AcGePoint3d&,
                         AcGePoint3d&, AcGePoint3d&, double&, double&, double&) {
    return false;
}
