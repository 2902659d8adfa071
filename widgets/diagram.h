#pragma once

#include <QPixmap>

class QIODevice;

// A picture that is drawn in SVG, as sharp as the finest screen can show it: ":/kivoffice/161.svg".
Q_DECL_EXPORT QPixmap diagram(const QString& file);
Q_DECL_EXPORT QPixmap diagram(QIODevice& drawing);
