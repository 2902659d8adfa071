#include "kivedit/carcass/steps/builder_dialog.h"

#include "kivadd/material/edges/edge_dialogs.h"
#include "kivadd/material/material_dialogs.h"
#include "kivadd/model/board/board.h"

#include <QPixmap>

QPixmap editPicture(int number) { return QPixmap(QString(":/kivedit/%1.svg").arg(number)); }

bool BuilderDialog::askFor(Board& board, const QString& nameKey) {
    const QString section = nameSection.isEmpty() ? board.ClassName() : nameSection;
    partName = board.name;
    kiv_R(section, nameKey, partName);
    if (exec() != OK)
        return false;
    board.SetName(partName, false);
    kiv_W(section, nameKey, board.name);
    board.SetPartNo(partNo, false);
    board.sealEdge = edges;
    board.boardMats = materials;
    board.edgeMats = edgeMaterials;
    return true;
}

Control BuilderDialog::edgeButton(ControlId id, const double& L, const double& W, const double& H) {
    return button(id, "封邊樣式 (&E)...", [this, &L, &W, &H] {
        if (updateData())
            kiv_GetSealEdgeData(edges, L, W, H);
    });
}

Control BuilderDialog::informationButton(const double& L, const double& W, const double& H) {
    return button(1505, "其它信息 (&O)...", [this, &L, &W, &H] {
        if (updateData())
            kiv_GetBoardInfo(L, W, H, partName, partNo, materials, edgeMaterials);
    });
}
