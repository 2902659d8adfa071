#include "partvault/manager/picture_pane.h"

#include <QFileInfo>
#include <QImageReader>
#include <QPainter>

CBmpStatic::CBmpStatic() {
    constexpr int kLeastSize = 60;
    setMinimumSize(kLeastSize, kLeastSize);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

bool CBmpStatic::showFile(const QString& file) {
    path = file;
    picture = fitted = {};
    update();
    if (const QFileInfo info(path); !info.isFile() || info.size() == 0)
        return true;
    QImageReader reader(path);
    reader.setAutoTransform(true); // cameras note how they were held
    isDiagram = reader.format() == "svg";
    picture = reader.read();
    return !picture.isNull();
}

QImage CBmpStatic::fittedTo(QSize pixels) const {
    if (!isDiagram)
        return picture.scaled(pixels, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    QImageReader reader(path);
    reader.setScaledSize(pixels);
    return reader.read();
}

void CBmpStatic::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::white);
    if (picture.isNull())
        return;
    QSize shown = picture.size().scaled(size(), Qt::KeepAspectRatio);
    if (!isDiagram)
        shown = shown.boundedTo(picture.size());
    if (const QSize pixels = shown * devicePixelRatio(); fitted.size() != pixels)
        fitted = fittedTo(pixels);
    const QPoint corner((width() - shown.width()) / 2, (height() - shown.height()) / 2);
    painter.drawImage(QRect(corner, shown), fitted);
}
