/*
 * Draws a measure as a line with a tick across each end and its name at the middle.
 */
#include "kivadd/material/sketches.h"

#include <QLineF>
#include <QPainter>

void drawMeasure(QPainter& painter, QPointF from, QPointF to, const QString& name) {
    constexpr double kShort = 24, kTick = 3, kBeside = 9;
    const QLineF line(from, to);
    // Only a direction, one unit long; it stays zero for a line without length, which has none.
    const QPointF across = line.length() > 0 ? line.normalVector().unitVector().p2() - from : QPointF();
    painter.setPen(QPen(kMeasureColour, 1));
    painter.drawLine(line);
    for (QPointF end : {from, to})
        painter.drawLine(end - across * kTick, end + across * kTick);

    QRectF box(0, 0, 40, 16);
    box.moveCenter(line.center());
    // Half the box is 8 high, so moving it by 9 clears a level line.
    if (line.length() < kShort)
        box.translate(-across * kBeside);
    else
        painter.fillRect(painter.boundingRect(box, Qt::AlignCenter, name).adjusted(-1, 0, 1, 0), kPaper);
    painter.drawText(box, Qt::AlignCenter, name);
}
