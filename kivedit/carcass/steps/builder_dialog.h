#pragma once

#include "kivadd/material/material_dialogs.h"

class Board;

// One of the module's numbered pictures, "pictures/<number>.svg": picture(1162, editPicture(223)).
QPixmap editPicture(int number);
// One that shows what is chosen: its groups with these names, which are hidden otherwise.
QPixmap editPicture(int number, const QStringList& chosen);

// The dialog of a command that builds a board. Sizes that it works out stand in disabled edits, and OK reads
// them as shown.
class BuilderDialog : public BoardDesignDialog {
public:
    using BoardDesignDialog::BoardDesignDialog;

    // Shows the dialog with the name that the last board of this class got. On OK the board takes the design,
    // and its name is remembered. The caller still has to call kiv_SelectRandomEdge.
    bool askFor(Board& board, const QString& nameKey = "m_sPartName");
    QString nameSection; // where the name is remembered, if not under the board's class
};
