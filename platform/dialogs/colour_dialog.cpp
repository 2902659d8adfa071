#include "platform/dialogs/dialog.h"
#include "platform/dialogs/messages.h"

#include <QColor>
#include <QPainter>

// The 255 colours of a drawing: nine plain ones, 24 hues in ten shades, six greys.

namespace {

constexpr int kByBlock = 0, kByLayer = 256, kLast = 255;
constexpr int kFirstHue = 10, kHues = 24, kShades = 10, kFirstGrey = 250;
constexpr int kCell = 16;

// The hues stand side by side, their shades below each other; the plain colours and the greys stand below.
QPoint placeOf(int colour) {
    if (colour < kFirstHue)
        return {colour - 1, kShades + 1};
    if (colour >= kFirstGrey)
        return {colour - kFirstGrey + kFirstHue, kShades + 1};
    return {(colour - kFirstHue) / kShades, (colour - kFirstHue) % kShades};
}

struct ColourDialog : Dialog {
    int colour;

    ColourDialog(int current, bool byBlockAndLayer) : Dialog(0, "選擇顏色"), colour(current) {
        row(picture("palette", kHues * kCell, (kShades + 2) * kCell)
                .onPaint([this](QPainter& painter, QSize) { paint(painter); })
                .onMouse([this](Mouse, QPoint at) { pick(at / kCell); }));
        Control number =
            edit("colour", colour).range(byBlockAndLayer ? kByBlock : 1, byBlockAndLayer ? kByLayer : kLast);
        row(label("顏色(&C):"), number.onAnyChange([this] { repaint("palette"); }));
        if (byBlockAndLayer)
            row(button("ByLayer", "隨層(&L)", [this] { setNumber("colour", kByLayer); }),
                button("ByBlock", "隨塊(&K)", [this] { setNumber("colour", kByBlock); }));
        buttons(ok(), cancel());
    }

    void paint(QPainter& painter) {
        for (int each = 1; each <= kLast; each++) {
            const QRect cell(placeOf(each) * kCell, QSize(kCell, kCell));
            painter.fillRect(cell.adjusted(1, 1, -1, -1), QColor::fromRgb(drawingColour(each)));
            if (each == int(number("colour")))
                painter.drawRect(cell.adjusted(0, 0, -1, -1));
        }
    }

    void pick(QPoint place) {
        for (int each = 1; each <= kLast; each++)
            if (placeOf(each) == place)
                setNumber("colour", each);
    }
};

} // namespace

unsigned drawingColour(int colour) {
    constexpr unsigned kPlain[] = {0xFFFFFF, 0xFF0000, 0xFFFF00, 0x00FF00, 0x00FFFF,
                                   0x0000FF, 0xFF00FF, 0xFFFFFF, 0x808080, 0xC0C0C0};
    constexpr int kBrightness[] = {255, 189, 129, 104, 79}; // of the hues, every second shade is paler
    constexpr int kPale = 85, kFull = 255, kDarkGrey = 51, kGreyStep = 40;
    if (colour < 0 || colour > kLast)
        return kPlain[0];
    if (colour < kFirstHue)
        return kPlain[colour];
    if (colour >= kFirstGrey) {
        const int grey = std::min(kDarkGrey + (colour - kFirstGrey) * kGreyStep, 255);
        return unsigned(grey << 16 | grey << 8 | grey);
    }
    const int hue = (colour - kFirstHue) / kShades * 360 / kHues, shade = colour % kShades;
    return QColor::fromHsv(hue, shade % 2 ? kPale : kFull, kBrightness[shade / 2]).rgb() & 0xFFFFFF;
}

bool acedSetColorDialog(int& colour, bool byBlockAndLayer) {
    ColourDialog dialog(colour, byBlockAndLayer);
    if (dialog.exec() != Dialog::OK)
        return false;
    colour = dialog.colour;
    return true;
}
