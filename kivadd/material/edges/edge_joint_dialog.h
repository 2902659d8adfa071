#pragma once

#include "kivadd/material/edges/edge_joint.h"
#include "platform/dialogs/dialog.h"

// Edits a joint. The caller sets it, and takes it back on OK.
struct CSealEdgeConnectDlg : Dialog {
    CEdge_Connect joint;

    CSealEdgeConnectDlg();
    void onInit() override { showType(); }

private:
    void showType(); // only values that mean something for the type can be typed in
};
