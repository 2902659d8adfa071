/*
 * Loads the numbered pictures and runs a builder dialog around the board's remembered name.
 */
#include "kivedit/carcass/steps/builder_dialog.h"

#include "kivadd/model/board/board.h"
#include "widgets/diagram.h"

#include <QBuffer>
#include <QFile>

QPixmap editPicture(int number) { return diagram(QString(":/kivedit/%1.svg").arg(number)); }

QPixmap editPicture(int number, const QStringList& chosen) {
    QFile file(QString(":/kivedit/%1.svg").arg(number));
    file.open(QFile::ReadOnly);
    QByteArray drawing = file.readAll();
    // Removing the display attribute makes a group visible. The id and the attribute must stand
    // side by side in the SVG exactly as written here, or the group stays hidden.
    for (const QString& name : chosen)
        drawing.replace(QString("id=\"%1\" display=\"none\"").arg(name).toUtf8(), {});
    QBuffer changed(&drawing);
    return diagram(changed);
}

bool BuilderDialog::askFor(Board& board, const QString& nameKey) {
    const QString section = nameSection.isEmpty() ? board.ClassName() : nameSection;
    design.name = board.name;
    // The board's own name, set just before, is the fallback when none is stored.
    kiv_R(section, nameKey, design.name);
    if (exec() != OK)
        return false;
    board.setDesign(design);
    // Stores the name that the board holds after taking the design.
    kiv_W(section, nameKey, board.name);
    return true;
}
