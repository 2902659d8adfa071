#include "kivedit/carcass/steps/builder_dialog.h"

#include "kivadd/model/board/board.h"

#include <QFile>
#include <QPixmap>

QPixmap editPicture(int number) { return QPixmap(QString(":/kivedit/%1.svg").arg(number)); }

QPixmap editPicture(int number, const QStringList& chosen) {
    QFile file(QString(":/kivedit/%1.svg").arg(number));
    file.open(QFile::ReadOnly);
    QString drawing = file.readAll();
    for (const QString& name : chosen)
        drawing.replace(QString("id=\"%1\" display=\"none\"").arg(name), QString());
    QPixmap picture;
    picture.loadFromData(drawing.toUtf8(), "svg");
    return picture;
}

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
