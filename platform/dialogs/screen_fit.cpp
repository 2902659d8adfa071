#include "platform/dialogs/screen_fit.h"

#include <QLayout>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>

QSize roomOnScreen(const QWidget& window) {
    constexpr QSize kBorders(8, 40); // a guess: the window manager tells them only when the window is there
    return window.screen()->availableSize() - kBorders;
}

void fitToScreen(QWidget& frame, QWidget& controls) {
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
        const int bar = area->verticalScrollBar()->sizeHint().width();
        wanted += QSize(bar, bar);
    }
    frame.layout()->setSizeConstraint(QLayout::SetMinimumSize);
    frame.layout()->activate();
    frame.resize(wanted.boundedTo(room));
}
