#include "platform/dialogs/screen_fit.h"

#include <QBoxLayout>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>

constexpr QSize kBorders(8, 40); // a guess: the window manager tells them only when the window is there

QSize roomOnScreen(const QWidget& window) { return window.screen()->availableSize() - kBorders; }

static void moveLastRow(QLayout& from, QBoxLayout& to) {
    QLayout* row = from.takeAt(from.count() - 1)->layout();
    row->setParent(nullptr);
    to.addLayout(row);
}

void fitToScreen(QWidget& frame, QWidget& controls, bool endsWithButtons) {
    const QSize room = roomOnScreen(frame);
    const auto fits = [&](QSize size) { return size.boundedTo(room) == size; };
    QSize wanted = frame.sizeHint();
    if (controls.parentWidget() != &frame || fits(wanted)) // it scrolls already, or needn't
        return;
    if (!fits(frame.minimumSizeHint())) {
        auto* area = new QScrollArea;
        delete frame.layout()->replaceWidget(&controls, area);
        area->setWidget(&controls);
        area->setWidgetResizable(true);
        area->setFrameShape(QFrame::NoFrame);
        area->setFocusPolicy(Qt::NoFocus);
        if (endsWithButtons)
            moveLastRow(*controls.layout(), static_cast<QBoxLayout&>(*frame.layout()));
        const int bar = area->verticalScrollBar()->sizeHint().width();
        wanted += QSize(bar, bar);
    }
    frame.layout()->setSizeConstraint(QLayout::SetMinimumSize);
    frame.layout()->activate();
    frame.resize(wanted.boundedTo(room));
}

void keepTitleOnScreen(QWidget& frame) {
    const QSize size = frame.testAttribute(Qt::WA_Resized) ? frame.size() : frame.sizeHint();
    const QRect screen = frame.screen()->availableGeometry();
    if (frame.testAttribute(Qt::WA_Moved) || size.height() + 4 * kBorders.height() < screen.height())
        return;
    QRect inside({}, size);
    inside.moveCenter(screen.center() + QPoint(0, kBorders.height() / 3)); // most of the border is above
    frame.setGeometry(inside);
}
