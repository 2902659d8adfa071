#include "kivhardware/schemes/scheme_preview.h"

#include <QPainter>

#include <algorithm>

namespace {

const QColor kBackground(15, 123, 88), kOutline(255, 5, 0), kLines(255, 255, 0);
const QColor kFitting(50, 50, 200), kCurrentFitting(50, 200, 200);
constexpr int kLeftMargin = 12, kMargins = 36, kFontHeight = 12;
constexpr int kArrowLength = 6, kArrowHalfWidth = 4;
constexpr int kValueAbove = 12, kLabelBelowValue = 36, kTitleLine = 18, kFootLine = 6;

// The point is the middle of the text's lower edge.
void textAbove(QPainter& painter, int x, int y, const QString& text) {
    painter.drawText(QRect(x, y, 0, 0), Qt::AlignHCenter | Qt::AlignBottom | Qt::TextDontClip, text);
}

void arrowHead(QPainter& painter, QPoint tip, int length) {
    for (const int side : {-kArrowHalfWidth, kArrowHalfWidth})
        painter.drawLine(tip, tip + QPoint(length, side));
}

} // namespace

void SchemePreview::paintBackground(QPainter& painter, QSize size) {
    painter.fillRect(QRect({}, size), kBackground);
}

SchemePreview::SchemePreview(const CDiposeScheme& scheme, std::optional<double> jointLength, QSize size)
    : scheme(scheme), jointLength(jointLength), width(size.width()), height(size.height()) {
    if (const double shown = std::max(scheme.total(), jointLength.value_or(0)); shown > 0)
        scale = (width - kMargins) / shown;
}

void SchemePreview::paint(QPainter& painter, int currentRow) const {
    if (scale == 0)
        return;
    QFont font("Arial");
    font.setPixelSize(kFontHeight);
    painter.setFont(font);
    paintFittings(painter, currentRow);
    painter.setPen(kLines);
    paintEnds(painter);
    paintDimensions(painter);
}

int SchemePreview::rowAt(QPoint point) const {
    const std::vector<QRect> boxes = fittingBoxes();
    const auto hit = std::ranges::find_if(boxes, [point](const QRect& box) { return box.contains(point); });
    return scale == 0 || hit == boxes.end() ? -1 : int(hit - boxes.begin());
}

// An increment that reaches beyond the joint is split where that ends.
std::vector<SchemePreview::Dimension> SchemePreview::dimensions() const {
    const int outside = jointLength ? scheme.firstOutside(*jointLength) : -1;
    std::vector<Dimension> chain;
    double sum = 0;
    for (int row = 0; const CHardwarePos& position : scheme.positions) {
        if (row++ == outside && sum + position.increment > *jointLength) {
            chain.push_back({*jointLength - sum, position.parameter});
            chain.push_back({sum + position.increment - *jointLength});
        } else {
            chain.push_back({position.increment, position.parameter});
        }
        sum += position.increment;
    }
    if (jointLength && outside < 0)
        chain.push_back({*jointLength - sum});
    return chain;
}

std::vector<QRect> SchemePreview::fittingBoxes() const {
    const QPoint halfCam(height / 8, height / 8), halfDowel(height / 12, height / 6);
    std::vector<QRect> boxes;
    double sum = 0;
    for (const CHardwarePos& position : scheme.positions) {
        sum += position.increment;
        const QPoint centre(xOf(sum), height / 2), half = position.isEccentric() ? halfCam : halfDowel;
        boxes.emplace_back(centre - half, centre + half - QPoint(1, 1));
    }
    return boxes;
}

void SchemePreview::paintFittings(QPainter& painter, int currentRow) const {
    painter.setPen(kOutline);
    for (int row = 0; const QRect& box : fittingBoxes()) {
        painter.setBrush(row == currentRow ? kCurrentFitting : kFitting);
        if (scheme.positions[row++].isEccentric())
            painter.drawEllipse(box);
        else
            painter.drawRect(box);
    }
}

void SchemePreview::paintEnds(QPainter& painter) const {
    const auto mark = [&](double distance, const QString& text) {
        painter.drawLine(xOf(distance), height / 4, xOf(distance), 3 * height / 4);
        textAbove(painter, xOf(distance), height - kFootLine, text);
    };
    mark(0, "基准");
    if (jointLength) {
        mark(*jointLength, "邊界");
        textAbove(painter, width / 2, kTitleLine, QString::asprintf("定位面的長度為%.f", *jointLength));
    }
}

void SchemePreview::paintDimensions(QPainter& painter) const {
    const int line = height / 2, valueLine = line - kValueAbove;
    double sum = 0;
    for (const auto& [value, label] : dimensions()) {
        const QPoint from(xOf(sum), line), to(xOf(sum + value), line);
        painter.drawLine(from, to);
        arrowHead(painter, from, kArrowLength);
        arrowHead(painter, to, -kArrowLength);
        const int middle = xOf(sum + value / 2);
        textAbove(painter, middle, valueLine, QString::asprintf("%.f", value));
        textAbove(painter, middle, valueLine + kLabelBelowValue, label);
        sum += value;
    }
}

// Increments of both signs can lead anywhere; what lies far outside need not be exact.
int SchemePreview::xOf(double distance) const {
    return int(std::clamp<double>(distance * scale, -width, 2 * width)) + kLeftMargin;
}
