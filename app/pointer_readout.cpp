#include "app/pointer_readout.h"

#include "platform/editor/point_text.h"

#include <QPainter>

#include <cmath>
#include <numbers>
#include <numeric>

constexpr int kMargin = 4;
// The most that each field usually holds.
constexpr const char* kWidest[] = {"X -00000.00 ", "Y -00000.00 ", "Z -00000.00 ", "距離 00000.00 ",
                                   "角度 000.00°"};

static QString shortText(double value) {
    constexpr double kSteps = 100; // of a millimetre
    return numberText(std::round(value * kSteps) / kSteps);
}

PointerReadout::PointerReadout() {
    // In a narrow window the status bar may need the room for something else.
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    setToolTip("指針的坐標,以及與上一點的距離和角度");
    std::ranges::transform(kWidest, widths.begin(),
                           [this](const char* field) { return fontMetrics().horizontalAdvance(field); });
}

void PointerReadout::showPlace(const AcGePoint3d& place, const AcGePoint3d* from) {
    decltype(fields) now{"X " + shortText(place.x), "Y " + shortText(place.y), "Z " + shortText(place.z)};
    if (from) {
        constexpr double kDegree = std::numbers::pi / 180;
        now[3] = "距離 " + shortText(from->distanceTo(place));
        if (place.x != from->x || place.y != from->y) // straight up it has none
            now[4] = "角度 " + shortText(acutAngle(*from, place) / kDegree) + "°";
    }
    if (now == fields)
        return;
    fields = now;
    for (size_t i = 0; i < fields.size(); ++i)
        widths[i] = std::max(widths[i], fontMetrics().horizontalAdvance(fields[i] + ' '));
    updateGeometry();
    update();
}

QSize PointerReadout::sizeHint() const {
    return {std::accumulate(widths.begin(), widths.end(), kMargin), fontMetrics().height()};
}

void PointerReadout::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    const QFontMetrics font = fontMetrics();
    const int baseline = (height() + font.ascent() - font.descent()) / 2; // of both scripts
    int x = kMargin;
    for (size_t i = 0; i < fields.size(); ++i) {
        painter.drawText(x, baseline, fields[i]);
        x += widths[i];
    }
}
