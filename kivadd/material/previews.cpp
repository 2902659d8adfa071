#include "kivadd/material/previews.h"

#include <QLineF>
#include <QPainter>

#include <algorithm>

namespace {

const QColor kBackground(15, 123, 88);
const QColor kBoard(248, 148, 48);
const QColor kBoardOutline(180, 100, 10);
const QColor kGreen(0, 255, 0);
const QString kFront = QStringLiteral("前");
constexpr int kMargin = 20;
constexpr int kTextHeight = 12;
constexpr int kGap = 3; // between a line and its text

void prepare(QPainter& painter, QSize size) {
    painter.fillRect(QRect({}, size), kBackground);
    painter.setRenderHint(QPainter::Antialiasing);
    QFont font("Arial");
    font.setPixelSize(kTextHeight);
    painter.setFont(font);
}

// Text beside a point: above or below it, left or right of it, as the alignment says.
void drawText(QPainter& painter, QPointF at, int alignment, const QColor& colour, const QString& text) {
    constexpr double reach = 500;
    QRectF box(at, QSizeF(0, 0));
    if (alignment & Qt::AlignHCenter)
        box.adjust(-reach, 0, reach, 0);
    if (alignment & Qt::AlignLeft)
        box.adjust(0, 0, reach, 0);
    if (alignment & Qt::AlignRight)
        box.adjust(-reach, 0, 0, 0);
    if (alignment & Qt::AlignVCenter)
        box.adjust(0, -reach, 0, reach);
    if (alignment & Qt::AlignTop)
        box.adjust(0, 0, 0, reach);
    if (alignment & Qt::AlignBottom)
        box.adjust(0, -reach, 0, 0);
    // Green on orange and red on green are about equally bright.
    if (colour == kGreen)
        painter.fillRect(painter.boundingRect(box, alignment, text).adjusted(-2, 0, 2, 0), Qt::black);
    if (colour == Qt::red) {
        painter.setPen(Qt::white);
        for (int x : {-1, 0, 1}) {
            for (int y : {-1, 0, 1})
                painter.drawText(box.translated(x, y), alignment, text);
        }
    }
    painter.setPen(colour);
    painter.drawText(box, alignment, text);
}

} // namespace

QTransform fitInto(const QRectF& figure, QSize picture, double margin) {
    const double unitsPerPixel = std::max({figure.width() / (picture.width() - 2 * margin),
                                           figure.height() / (picture.height() - 2 * margin), 1e-6});
    return QTransform::fromTranslate(picture.width() / 2.0, picture.height() / 2.0)
        .scale(1 / unitsPerPixel, -1 / unitsPerPixel)
        .translate(-figure.center().x(), -figure.center().y());
}

void BoardFacePreview::paint(QPainter& painter, QSize size) const {
    prepare(painter, size);
    if (L <= 0 || W <= 0)
        return;
    const QRectF face(0, 0, L, W), board = fitInto(face, size, kMargin).mapRect(face);
    painter.setPen(QPen(kBoardOutline, 2));
    painter.setBrush(kBoard);
    painter.drawRect(board);

    const double middleX = size.width() / 2.0, middleY = size.height() / 2.0;
    const QString length = QString::number(L, 'f', 0), width = QString::number(W, 'f', 0);
    const auto nameOf = [this](int edge) {
        const QString separator = edge % 2 == 0 ? "\n" : " "; // there is little room at the ends
        return QString("邊%1").arg(edge) + (edge == front ? separator + kFront : QString());
    };
    drawText(painter, {middleX, board.bottom() + kGap}, Qt::AlignHCenter | Qt::AlignTop, Qt::white,
             nameOf(1));
    drawText(painter, {board.right() + 1, middleY}, Qt::AlignLeft | Qt::AlignVCenter, Qt::white, nameOf(2));
    // The sizes stand on the board, or beyond the names of their edges where it is too narrow.
    const QSizeF room = board.size() - 2 * QSizeF(kGap, kGap);
    const double line = painter.fontMetrics().height();
    if (room.height() > line)
        drawText(painter, {middleX, board.bottom() - kGap}, Qt::AlignHCenter | Qt::AlignBottom, kGreen,
                 length);
    else
        drawText(painter, {middleX, board.bottom() + kGap + line}, Qt::AlignHCenter | Qt::AlignTop, kGreen,
                 length);
    if (room.width() > painter.fontMetrics().horizontalAdvance(width))
        drawText(painter, {board.right() - kGap, middleY}, Qt::AlignRight | Qt::AlignVCenter, kGreen, width);
    else
        drawText(painter, {board.right() + kGap, middleY + line / 2}, Qt::AlignLeft | Qt::AlignTop, kGreen,
                 width);
    drawText(painter, {middleX, board.top() - kGap}, Qt::AlignHCenter | Qt::AlignBottom, Qt::white,
             nameOf(3));
    drawText(painter, {board.left() - 1, middleY}, Qt::AlignRight | Qt::AlignVCenter, Qt::white, nameOf(4));
}

int OutlinePreview::vertexCount() const { return int(std::ranges::count(isVertex, true)); }

void OutlinePreview::paint(QPainter& painter, QSize size, const VertexRange* marked) const {
    prepare(painter, size);
    if (points.size() < 4 || isVertex.size() != points.size())
        return;
    const auto [lowX, highX] = std::ranges::minmax(points, {}, &AcGePoint2d::x);
    const auto [lowY, highY] = std::ranges::minmax(points, {}, &AcGePoint2d::y);
    const QRectF box(QPointF(lowX.x, lowY.y), QPointF(highX.x, highY.y));
    if (box.isEmpty())
        return;
    const QTransform toPixels = fitInto(box, size, kMargin);
    const auto place = [&](const AcGePoint2d& p) { return toPixels.map(QPointF(p.x, p.y)); };

    const int last = vertexCount() - 1;
    const auto ranges = marked ? plainRanges(*marked, last) : std::vector<VertexRange>();
    const auto isMarked = [&](int edge) {
        return std::ranges::any_of(ranges, [=](VertexRange r) { return r.from <= edge && edge < r.to; });
    };
    int edge = -1; // the one that the point begins or lies on
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        edge += isVertex[i];
        painter.setPen(QPen(isMarked(edge) ? markColour : kGreen, 2));
        painter.drawLine(place(points[i]), place(points[i + 1]));
    }
    // The numbers stand outside, clear of the lines.
    int number = 0;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        if (!isVertex[i])
            continue;
        QLineF outward(QRectF({}, size).center(), place(points[i]));
        outward.setLength(outward.length() + kMargin / 2);
        drawText(painter, outward.p2(), Qt::AlignCenter, numberColour, QString::number(++number));
    }
    const QRectF board = toPixels.mapRect(box);
    const double beside = kMargin / 2.0;
    const QPointF sides[] = {{board.center().x(), board.bottom() + beside},
                             {board.right() + beside, board.center().y()},
                             {board.center().x(), board.top() - beside},
                             {board.left() - beside, board.center().y()}};
    if (front > 0)
        drawText(painter, sides[front - 1], Qt::AlignCenter, Qt::white, kFront);
}
