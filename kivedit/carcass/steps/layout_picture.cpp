/*
 * Draws a carcass opening with its parts and handles the mouse on it. LayoutView converts between
 * millimetres, with the origin at the opening's lower left corner, and pixels; LayoutPainter draws
 * through it, and LayoutDialog uses its inverse to find the part under a click. A right click
 * offers the actions that suit the present selection. Running one clears the selection and
 * repaints.
 */
#include "kivedit/carcass/steps/layout_picture.h"

#include "kivadd/shell/texts.h"

#include <QPainter>

namespace {

constexpr char kHowToBegin[] = "按鼠標右鍵開始";

// QTransform applies the last call first: a point is moved in by the board thickness, then scaled,
// then set at the frame's lower left. The height scale is negative because millimetres run up and
// pixels down. Both scales fill the frame independently, so proportions are not kept. Without
// closed ends, nothing is reserved above and below the opening.
QTransform millimetresToPixels(const LayoutView& view) {
    const QRectF frame = view.frame();
    const double below = view.closed ? LayoutView::kBoard : 0;
    return QTransform()
        .translate(frame.left(), frame.bottom())
        .scale(frame.width() / (view.opening.width() + 2 * LayoutView::kBoard),
               -frame.height() / (view.opening.height() + 2 * below))
        .translate(LayoutView::kBoard, below);
}

} // namespace

QRectF LayoutView::frame() const {
    constexpr int kAbove = 36, kBelow = 18;
    // A picture of 400 by 300 with a margin of 40 leaves a frame from 40 to 360 across and from 36
    // to 282 down. The border holds the captions.
    return QRectF(QPointF(), size).adjusted(margin, kAbove, -margin, -kBelow);
}

QPointF LayoutView::toPixel(QPointF point) const { return millimetresToPixels(*this).map(point); }

// mapRect gives a box with positive width and height although the vertical axis is flipped.
QRectF LayoutView::toPixels(const QRectF& box) const { return millimetresToPixels(*this).mapRect(box); }

QPointF LayoutView::fromPixel(QPointF pixel) const {
    return millimetresToPixels(*this).inverted().map(pixel);
}

void LayoutPainter::fill(const QRectF& box, QColor colour) const {
    painter.fillRect(view.toPixels(box), colour);
}

// The rim keeps parts that touch apart.
void LayoutPainter::part(const QRectF& box, bool selected) const {
    fill(box, selected ? Qt::green : Qt::blue);
    painter.setPen(Qt::black);
    painter.drawRect(view.toPixels(box));
}

void LayoutPainter::text(QPointF at, const QString& text, Qt::Alignment side, QColor colour) const {
    if (!(side & Qt::AlignHorizontal_Mask))
        side |= Qt::AlignHCenter;
    if (!(side & Qt::AlignVertical_Mask))
        side |= Qt::AlignVCenter;
    const auto draw = [&](QPointF offset, QColor pen) {
        painter.setPen(pen);
        // The rectangle has no size, so the alignment decides on which side of the point the text
        // lies: AlignLeft starts it there, AlignRight ends it there. TextDontClip is what lets it
        // show at all.
        painter.drawText(QRectF(at + offset, QSizeF(0, 0)), int(side) | Qt::TextDontClip, text);
    };
    // Without a dark rim, yellow is lost on the green of a selected part.
    for (QPointF offset : {QPointF(-1, 0), QPointF(1, 0), QPointF(0, -1), QPointF(0, 1)})
        draw(offset, Qt::black);
    draw({}, colour);
}

Control LayoutDialog::layoutPicture(int width, int height, QColor opening) {
    return picture(kPicture, width, height)
        .tip(kHowToBegin)
        .onPaint([this, opening](QPainter& painter, QSize) { paintAll(painter, opening); })
        .onMouse([this](Mouse button, QPoint at) {
            if (button == Mouse::Right)
                return offerActions();
            // Other buttons than the right one select. The right one leaves the selection alone,
            // since the menu depends on it.
            m_Selected = partAt(view().fromPixel(at));
            repaint(kPicture);
        });
}

void LayoutDialog::layoutChanged() {
    // After a change the old index may stand for another part or for none.
    m_Selected = -1;
    repaint(kPicture);
}

void LayoutDialog::paintAll(QPainter& painter, QColor opening) const {
    QFont font = painter.font();
    font.setPixelSize(12);
    painter.setFont(font);

    const LayoutPainter picture{painter, view()};
    const QRectF frame = picture.view.frame();
    // Later fills cover earlier ones, so the order is ground, frame, opening, captions and then
    // the parts.
    painter.fillRect(QRect({}, picture.view.size), LayoutPainter::kGround);
    painter.fillRect(frame, QColor(118, 229, 230));
    picture.fill({{}, picture.view.opening}, opening);
    picture.text({frame.center().x(), 1},
                 "左右板內間距=" + fixedText(m_InnerWidth, 1) +
                     "       上下板內間距=" + fixedText(m_InnerHeight, 1),
                 Qt::AlignTop);
    picture.text({frame.left(), frame.center().y() - 12}, "左板", Qt::AlignRight | Qt::AlignBottom);
    picture.text({frame.right(), frame.center().y() - 12}, "右板", Qt::AlignLeft | Qt::AlignBottom);
    paint(picture);
    if (isEmpty())
        picture.text(frame.center(), kHowToBegin);
}

void LayoutDialog::offerActions() {
    // The actions should work with the values as typed; if these are not accepted, no menu
    // appears.
    if (!updateData())
        return;
    const std::vector<Action> all = actions();
    std::vector<MenuItem> menu;
    for (const Action& action : all) {
        // Apart from NotEmpty, an action is offered when its need for a selection matches the
        // state: with m_Selected at -1 a OneSelected action is not offered, and the remaining kind
        // is.
        const bool offered = action.offered == Action::NotEmpty
                                 ? !isEmpty()
                                 : (m_Selected >= 0) == (action.offered == Action::OneSelected);
        menu.push_back({action.id, action.text, offered});
    }
    // 0 means that nothing was chosen, so no action may have that id. The ids must also differ, as
    // the first match is run.
    if (const int chosen = popupMenu(menu)) {
        std::ranges::find(all, chosen, &Action::id)->run();
        layoutChanged();
    }
}
