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
const QColor kWall(15, 123, 88), kShade(120, 120, 120), kTextShadow(0, 40, 30, 190);
const QColor kProductInk(200, 200, 245), kDistanceInk(255, 120, 120), kOrdinalInk(245, 230, 5);

constexpr int kTextHeight = 12, kTextGap = 4, kSizeRow = 2, kProductRow = 17;
constexpr double kNarrowestText = 0.6, kAmpleRoom = 1e9;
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
        labelDistances();
        for (int ordinal = 0; const int screen : draft.screens())
            labelScreen(screen, ++ordinal);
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
        fill(elevation.box(screen).adjusted(screen == 0 ? -1 : 0, 0, 1, 0), inks(screen).outline);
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
    }

    void labelDistances() {
        double distance = 0;
        for (int i = 0; i < std::ssize(draft.segments); ++i) {
            const QRectF box = elevation.box(i);
            if (i == 0)
                label("0", {box.left(), floorRow()}, kDistanceInk);
            distance += draft.segments[i].width;
            if (!draft.segments[i].isColumn())
                label(wholeMillimetres(distance), {box.right(), floorRow()}, kDistanceInk);
        }
    }

    void labelScreen(int screen, int ordinal) {
        const QRectF box = elevation.box(screen);
        const double x = middleOf(box);
        const QString type = draft.segments[screen].product.type;
        label(sizeText(draft, screen), {x, kSizeRow}, Qt::white, Qt::transparent, box.width());
        if (type.isEmpty())
            label(kNoProduct, {x, kProductRow}, Qt::white, Qt::red, box.width());
        else
            label(shortened(type, box), {x, kProductRow}, kProductInk, Qt::transparent, box.width());
        if (!label(ordinalText(ordinal), {x, floorRow()}, kOrdinalInk))
            label(QString::number(ordinal), {x, floorRow()}, kOrdinalInk);
        const std::vector<QRectF> boxes = elevation.layerBoxes(screen);
        for (int i = 0; i < std::ssize(boxes); ++i)
            labelLayer(draft.segments[screen].side1[i], boxes[i]);
    }

    void labelLayer(const ScrLay& layer, const QRectF& box) {
        const QString height = wholeMillimetres(layer.height), named = "層高: " + height;
        const QPointF middle(middleOf(box), box.center().y()), half(0, kTextHeight / 2);
        // Yellow can't be read on the light blue of glass.
        const QColor ground = layer.kind == ScrLay::Glass ? kTextShadow : QColor(Qt::transparent);
        label(widthOf(named) <= box.width() ? named : height, middle - half, Qt::yellow, ground);
        if (draft.sizes.styleName != kRegularSeries && !layer.text1.isEmpty())
            label(shortened(layer.text1, box), middle + half, Qt::yellow, ground, box.width());
    }

    double floorRow() const { return shown.height() - kTextHeight - 3; }

    // A screen that is wider than the picture has its texts on the part that shows.
    double middleOf(const QRectF& box) const {
        return (box.width() > shown.width() && box.intersects(shown) ? box & shown : box).center().x();
    }

    double widthOf(const QString& text) const {
        return painter.fontMetrics().horizontalAdvance(text) + kTextGap;
    }

    QString shortened(const QString& text, const QRectF& box) const {
        const double room = std::min(box.width() / kNarrowestText, shown.width()) - kTextGap;
        return painter.fontMetrics().elidedText(text, Qt::ElideRight, int(room));
    }

    // Centred below the point, but within the drawing. Where room is short the letters get narrower.
    QRectF placeOf(const QString& text, QPointF top, double room = kAmpleRoom) const {
        const double width = std::clamp(room - 1, widthOf(text) * kNarrowestText, widthOf(text));
        const double end = lastScrollPosition + shown.width();
        return {std::max(0.0, std::min(top.x() - width / 2, end - width)), std::round(top.y()), width,
                kTextHeight};
    }

    // False when an earlier text has taken its place.
    bool label(const QString& text, QPointF top, const QColor& ink, const QColor& ground = Qt::transparent,
               double room = kAmpleRoom) {
        const QRectF place = placeOf(text, top, room);
        if (std::ranges::any_of(taken, [&](const QRectF& other) { return other.intersects(place); }))
            return false;
        write(text, place, ink, ground);
        return true;
    }

    void write(const QString& text, const QRectF& place, const QColor& ink, const QColor& ground) {
        if (!place.intersects(shown))
            return;
        taken.push_back(place);
        fill(place.adjusted(0, -1, 0, 1), ground);
        painter.save();
        painter.setPen(ink);
        painter.translate(place.topLeft());
        painter.scale(place.width() / widthOf(text), 1);
        painter.drawText(QRectF(0, 0, widthOf(text), kTextHeight), Qt::AlignCenter | Qt::TextDontClip, text);
        painter.restore();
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
    const int lastScrollPosition = elevation.lastScrollPosition();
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
    constexpr double kRounding = 0.01; // what should be 1200 may come out just below
    return fixedText(std::floor(length + kRounding), 0);
}
