#include "widgets/diagram.h"

#include <QFile>
#include <QGuiApplication>
#include <QImageReader>
#include <QPixmapCache>

QPixmap diagram(const QString& file) {
    QPixmap pixmap;
    if (!QPixmapCache::find(file, &pixmap)) {
        QFile drawing(file);
        pixmap = diagram(drawing);
        QPixmapCache::insert(file, pixmap);
    }
    return pixmap;
}

QPixmap diagram(QIODevice& drawing) {
    QImageReader reader(&drawing, "svg");
    const double scale = qApp->devicePixelRatio();
    reader.setScaledSize((QSizeF(reader.size()) * scale).toSize());
    QPixmap pixmap = QPixmap::fromImageReader(&reader);
    pixmap.setDevicePixelRatio(scale);
    return pixmap;
}
