#pragma once

#include "kivcabinet/model/kitchen.h"
#include "platform/dialogs/dialog.h"

// The thicknesses and gaps of a run. The details change on OK. Only a ground run with a corner has boards in
// the gap between two segments.
class CCabDetailDlg : public Dialog {
public:
    CCabDetailDlg(CabBoardDetail& details, bool hasGroundCorner);
    void onOk() override;

private:
    CabBoardDetail& details;
    const bool hasGroundCorner;
    CabBoardDetail typed;
};

// What can't be built of them, for the user; empty when all can. Older projects and settings may hold such.
QString unbuildable(const CabBoardDetail& details, bool hasGroundCorner);

// The details that new ground runs begin with. One that isn't stored stays as it is.
void ReadBoardDetailSettings(CabBoardDetail& details);
void WriteBoardDetailSettings(const CabBoardDetail& details);
