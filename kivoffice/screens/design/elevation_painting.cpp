#include "kivadd/shell/texts.h"
#include "kivoffice/screens/design/elevation.h"
#include "kivoffice/screens/styles/screen_styles.h"

#include <QPainter>

#include <cmath>

namespace {

struct Inks {
    QColor outline, panel, glass;
};
const Inks kUsualInks{{235, 235, 205}, {25, 188, 145}, {155, 215, 240}};
const Inks kPickedInks{{133, 133, 116}, {16, 125, 95}, {115, 160, 180}};
const QColor kWall(15, 123, 88), kShade(120, 120, 120), kTextShadow(0, 40, 30, 170);
const QColor kProductInk(200, 200, 245), kDistanceInk(255, 120, 120), kOrdinalInk(245, 230, 5);

constexpr int kTextHeight = 12, kTextGap = 4;
const QString kNoProduct = "型號?", kTurn = "轉向";

QString ordinalText(int ordinal) { return QString("第%1塊").arg(ordinal); }

QString sizeText(const RunDraft& draft, int screen) {
    return wholeMillimetres(draft.segments[screen].width) + 'x' + wholeMillimetres(draft.height(screen));
}

bool beginsTurn(const RunDraft& draft, int segment) {
    return segment > 0 && draft.directionOf(segment) != draft.directionOf(segment - 1);
}

QRectF inset(const QRectF& box, double by) { return box.adjusted(by, by, -by, -by); }

class ElevationPainter {
public:
    ElevationPainter(QPainter& painter, const Elevation& elevation, int scrolled, ElevationPick picked)
        : painter(painter), elevation(elevation), draft(elevation.draft), picked(picked),
          shown(QPointF(scrolled, 0), elevation.picture) {}

    void paint() {
        QFont font("Arial");
        font.setPixelSize(kTextHeight);
        painter.setFont(font);
        painter.translate(-shown.topLeft());
        fill(shown, kWall);
        for (int i = 0; i < std::ssize(draft.segments); ++i)
            draft.segments[i].isColumn() ? paintColumn(i) : paintScreen(i);
        labelScreens();
        for (int i = 0; i < std::ssize(draft.segments); ++i)
            if (beginsTurn(draft, i))
                write(kTurn, placeOf(kTurn, elevation.box(i).topLeft()), Qt::white, Qt::blue);
    }

private:
    const Inks& inks(int segment, int layer = -1) const {
        const bool isPicked = picked == ElevationPick{segment} || picked == ElevationPick{segment, layer};
        return isPicked ? kPickedInks : kUsualInks;
    }

    void paintColumn(int segment) {
        const QRectF box = elevation.box(segment);
        const QColor outline = inks(segment).outline;
        const double kick = elevation.pixels(draft.sizes.bottomCoverH);
        const QRectF shaft = box.adjusted(0, elevation.pixels(draft.baseHeight()) - kick + 2, 0, -kick);
        fill(box, outline);
        fill(shaft, kShade);
        fill(inset(shaft, 1), outline);
    }

    void paintScreen(int screen) {
        fill(elevation.box(screen).adjusted(-1, 0, 1, 0), inks(screen).outline);
        const std::vector<QRectF> boxes = elevation.layerBoxes(screen);
        for (int i = 0; i < std::ssize(boxes); ++i)
            paintLayer(draft.segments[screen].side1[i], inset(boxes[i], 1), inks(screen, i));
    }

    void paintLayer(const ScrLay& layer, const QRectF& box, const Inks& ink) {
        if (layer.kind == ScrLay::Glass) {
            fill(box, kShade);
            fill(inset(box, 1), ink.outline);
            fill(inset(box, 2 + elevation.pixels(draft.sizes.glassFrameThick)), ink.glass);
            return;
        }
        fill(box, ink.panel);
        if (layer.kind == ScrLay::Wood)
            fill(box, QBrush(ink.panel.darker(125), Qt::VerPattern));
        if (layer.kind == ScrLay::Empty)
            fill(box, QBrush(ink.outline, Qt::DiagCrossPattern));
    }

    // On a narrow screen a text gives way to its neighbours: the distances first, then what still has room.
    void labelScreens() {
        const std::vector<int> screens = draft.screens();
        if (screens.empty())
            return;
        const double floor = elevation.box(0).bottom() + 3;
        label("0", {elevation.box(0).left(), floor}, kDistanceInk);
        double distance = 0;
        for (int i = 0; i < std::ssize(draft.segments); ++i) {
            distance += draft.segments[i].width;
            if (!draft.segments[i].isColumn())
                label(wholeMillimetres(distance), {elevation.box(i).right(), floor}, kDistanceInk);
        }
        for (int ordinal = 0; const int screen : screens) {
            const double middle = elevation.box(screen).center().x();
            const QString type = draft.segments[screen].product.type;
            label(sizeText(draft, screen), {middle, 2}, Qt::white);
            if (type.isEmpty())
                label(kNoProduct, {middle, 17}, Qt::white, Qt::red);
            else
                label(shortened(type, elevation.box(screen).width()), {middle, 17}, kProductInk);
            label(ordinalText(++ordinal), {middle, floor}, kOrdinalInk);
            labelLayers(screen);
        }
    }

    void labelLayers(int screen) {
        const std::vector<QRectF> boxes = elevation.layerBoxes(screen);
        for (int i = 0; i < std::ssize(boxes); ++i) {
            const ScrLay& layer = draft.segments[screen].side1[i];
            const QString height = wholeMillimetres(layer.height), named = "層高: " + height;
            const QPointF half(0, kTextHeight / 2);
            label(widthOf(named) <= boxes[i].width() ? named : height, boxes[i].center() - half, Qt::yellow,
                  kTextShadow);
            if (draft.sizes.styleName != kRegularSeries && !layer.text1.isEmpty())
                label(shortened(layer.text1, boxes[i].width()), boxes[i].center() + half, Qt::yellow,
                      kTextShadow);
        }
    }

    double widthOf(const QString& text) const {
        return painter.fontMetrics().horizontalAdvance(text) + kTextGap;
    }

    QString shortened(const QString& text, double room) const {
        return painter.fontMetrics().elidedText(text, Qt::ElideRight,
                                                int(std::min(room - kTextGap, shown.width())));
    }

    // Centred below the point, but within the drawing.
    QRectF placeOf(const QString& text, QPointF top) const {
        const double width = widthOf(text), end = elevation.lastScrollPosition() + shown.width();
        return {std::max(0.0, std::min(top.x() - width / 2, end - width)), std::round(top.y()), width,
                kTextHeight};
    }

    void label(const QString& text, QPointF top, const QColor& ink, const QColor& ground = Qt::transparent) {
        const QRectF place = placeOf(text, top);
        if (std::ranges::any_of(taken, [&](const QRectF& other) { return other.intersects(place); }))
            return;
        taken.push_back(place);
        write(text, place, ink, ground);
    }

    void write(const QString& text, const QRectF& place, const QColor& ink, const QColor& ground) {
        if (!place.intersects(shown))
            return;
        fill(place.adjusted(0, -1, 0, 1), ground);
        painter.setPen(ink);
        painter.drawText(place, Qt::AlignCenter | Qt::TextDontClip, text);
    }

    void fill(const QRectF& box, const QBrush& brush) {
        if (box.isValid())
            painter.fillRect(box & shown, brush);
    }

    QPainter& painter;
    const Elevation& elevation;
    const RunDraft& draft;
    const ElevationPick picked;
    const QRectF shown;
    std::vector<QRectF> taken; // by texts
};

QString layersInWords(const ScrSide& face, int picked) {
    static const std::map<int, QString> kKinds = {
        {ScrLay::Glass, "玻璃"}, {ScrLay::Wood, "木紋"}, {ScrLay::Empty, "空"}};
    QStringList layers;
    for (const ScrLay& layer : face)
        layers << (layers.size() == picked ? ">" : "") + wholeMillimetres(layer.height) +
                      (kKinds.contains(layer.kind) ? kKinds.at(layer.kind) : QString());
    return layers.join(' ');
}

} // namespace

void paintElevation(QPainter& painter, const Elevation& elevation, int scrolled, ElevationPick picked) {
    ElevationPainter(painter, elevation, scrolled, picked).paint();
}

QString elevationInWords(const RunDraft& draft, ElevationPick picked) {
    QString text = draft.onFace2 ? "面2" : "面1";
    for (int i = 0, ordinal = 0; i < std::ssize(draft.segments); ++i) {
        const ScrSegment& segment = draft.segments[i];
        QStringList words;
        if (beginsTurn(draft, i))
            words << kTurn;
        if (segment.isColumn())
            words << "聯結柱" << wholeMillimetres(segment.width);
        else
            words << ordinalText(++ordinal) << sizeText(draft, i)
                  << (segment.product.type.isEmpty() ? kNoProduct : segment.product.type)
                  << "層高:" << layersInWords(segment.side1, picked.segment == i ? picked.layer : -1);
        text += (picked.segment == i ? "\n> " : "\n  ") + words.join(' ');
    }
    return text;
}

QString wholeMillimetres(double length) {
    constexpr double kRounding = 1e-6; // a sum that should be 1200 may come out just below
    return fixedText(std::floor(length + kRounding), 0);
}
