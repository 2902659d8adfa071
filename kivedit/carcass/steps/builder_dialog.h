#pragma once

#include "kivadd/material/edges/edge_data.h"
#include "kivadd/material/material_records.h"
#include "kivadd/shell/remembering_dialog.h"

class Board;

// One of the module's numbered pictures, "pictures/<number>.svg": picture(1162, editPicture(223)).
QPixmap editPicture(int number);

// The dialog of a command that builds a board. Besides its own sizes it asks for what every board has: bands,
// name, number and materials. Sizes that it works out stand in disabled edits, and OK reads them as shown.
class BuilderDialog : public RememberingDialog {
public:
    using RememberingDialog::RememberingDialog;

    // Shows the dialog with the name that the last board of this class got. On OK the board takes what is
    // listed below, and its name is remembered. The caller still has to call kiv_SelectRandomEdge.
    bool askFor(Board& board, const QString& nameKey = "m_sPartName");
    QString nameSection; // where the name is remembered, if not under the board's class

    SealEdge_Data edges;
    QString partName;
    QString partNo;
    std::vector<tagBoardMat> materials;
    std::vector<tagEdgeMat> edgeMaterials;

protected:
    // The two buttons, for a board whose sizes stand in these members.
    Control edgeButton(ControlId id, const double& L, const double& W, const double& H);
    Control informationButton(const double& L, const double& W, const double& H);
};
