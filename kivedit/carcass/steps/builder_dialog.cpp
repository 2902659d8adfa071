#include "kivedit/carcass/steps/builder_dialog.h"

#include "kivadd/model/board/board.h"

#include <QPixmap>

QPixmap editPicture(int number) { return QPixmap(QString(":/kivedit/%1.svg").arg(number)); }

bool BuilderDialog::askFor(Board& board, const QString& nameKey) {
    const QString section = nameSection.isEmpty() ? board.ClassName() : nameSection;
    design.name = board.name;
    kiv_R(section, nameKey, design.name);
    if (exec() != OK)
        return false;
    board.setDesign(design);
    kiv_W(section, nameKey, board.name);
    return true;
}
