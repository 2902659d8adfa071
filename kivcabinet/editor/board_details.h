#pragma once

#include "kivcabinet/model/kitchen.h"
#include "platform/dialogs/dialog.h"

// The thicknesses and gaps of a run. The details change on OK.
class CCabDetailDlg : public Dialog {
public:
    explicit CCabDetailDlg(CabBoardDetail& details);
    void onOk() override;

private:
    CabBoardDetail& details;
    CabBoardDetail typed;
};

// What can't be built of them, for the user; empty when all can. Older projects and settings may hold such.
QString unbuildable(const CabBoardDetail& details);

// The details that new ground runs begin with. One that isn't stored stays as it is.
void ReadBoardDetailSettings(CabBoardDetail& details);
void WriteBoardDetailSettings(const CabBoardDetail& details);
