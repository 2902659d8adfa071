#include "kivadd/material/edges/edge_joint_dialog.h"

#include "kivadd/material/edges/edge_pictures.h"

CSealEdgeConnectDlg::CSealEdgeConnectDlg() : Dialog(173, "封邊與板的接合方式") {
    const Control values =
        column(row(label("方式:"),
                   choice(1006, joint.type, {"普通膠合", "銑形", "嵌條", "嵌邊", "榫結構"}).onChange([this] {
                       showType();
                   })),
               row(label("槽邊距(L):"), edit(1014, joint.L)), row(label("槽寬(W):"), edit(1083, joint.W)),
               row(label("槽深(H):"), edit(1084, joint.H)), row(label("槽深(H1):"), edit(1085, joint.H1)),
               row(label("槽深單邊余量:"), edit(1081, joint.depthAllowance)),
               row(label("槽寬單邊余量:"), edit(1082, joint.widthAllowance)));
    const Control drawing = picture(1002, 220, 190).onPaint([this](QPainter& painter, QSize size) {
        paintEdgeJoint(painter, size, index(1006));
    });
    columns(values, drawing);
    buttons(ok(), cancel(), help("CSealEdgeConnectDlg"));
}

void CSealEdgeConnectDlg::showType() {
    CEdge_Connect chosen;
    chosen.type = index(1006);
    for (int id : {1014, 1081, 1082, 1083, 1084})
        enable(id, chosen.HasGroove());
    enable(1085, chosen.type == CEdge_Connect::kInlaidStrip);
    repaint(1002);
}
