#include "platform/dialogs/screen_fit.h"

#include <QBoxLayout>
#include <QGuiApplication>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QTableView>
#include <QTextLayout>
#include <QWindow>

#include <algorithm>
#include <limits>

constexpr QSize kBorders(8, 40); // a guess: the window manager tells them only when the window is there

double lineHeight(const QFont& font) {
    QTextLayout text("命令", font);
    text.beginLayout();
    QTextLine line = text.createLine();
    line.setLineWidth(QWIDGETSIZE_MAX);
    text.endLayout();
    return line.height();
}

QSize roomOnScreen(const QWidget& window) { return window.screen()->availableSize() - kBorders; }

QPoint borderOf(const QWidget& window) {
    const QMargins margins = window.windowHandle() ? window.windowHandle()->frameMargins() : QMargins();
    return {margins.left(), margins.top()};
}

static void moveLastRow(QLayout& from, QBoxLayout& to) {
    QLayout* row = from.takeAt(from.count() - 1)->layout();
    row->setParent(nullptr);
    to.addLayout(row);
}

// Wide lists scroll their own columns, so that the buttons beside them stay in sight.
static void letListsBeNarrow(QWidget& frame) {
    constexpr int kLeast = 160;
    for (auto* list : frame.findChildren<QTableView*>()) {
        list->setMinimumWidth(std::min(list->minimumWidth(), kLeast));
        for (QWidget* around = list; around != &frame;) {
            around = around->parentWidget();
            if (around->layout()) {
                around->layout()->invalidate();
                around->layout()->activate();
            }
        }
    }
}

void fitToScreen(QWidget& frame, QWidget& controls, bool endsWithButtons) {
    const QSize room = roomOnScreen(frame);
    const auto fits = [&](QSize size) { return size.boundedTo(room) == size; };
    QSize wanted = frame.sizeHint();
    if (controls.parentWidget() != &frame) // it scrolls already
        return;
    if (fits(wanted)) {
        if (!frame.testAttribute(Qt::WA_Resized))
            frame.resize(wanted); // left to itself, Qt would take two thirds of the screen at most
        return;
    }
    if (frame.minimumSizeHint().width() > room.width())
        letListsBeNarrow(frame);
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
    if (frame.testAttribute(Qt::WA_Resized))
        wanted = wanted.expandedTo(frame.size()); // it was asked for, or is what the user has made it
    frame.resize(wanted.boundedTo(room));
}

// Tried are the wanted place and those right beside each area, all of them moved onto the screen.
QPoint freePlace(QPoint wanted, QSize size, const QRect& screen, const std::vector<QRect>& areas) {
    std::vector<int> across = {wanted.x()}, down = {wanted.y()};
    for (const QRect& area : areas) {
        across.insert(across.end(), {area.left() - size.width(), area.right() + 1});
        down.insert(down.end(), {area.top() - size.height(), area.bottom() + 1});
    }
    // What it hides, then the way from the wanted place. Hiding counts in steps, or it would go far for the
    // sake of a few pixels.
    const qint64 step = std::max(size.width() * size.height() / 50, 1);
    std::pair least(std::numeric_limits<qint64>::max(), 0);
    QPoint best;
    for (const int x : across) {
        for (const int y : down) {
            const QPoint corner(std::max(std::min(x, screen.right() + 1 - size.width()), screen.left()),
                                std::max(std::min(y, screen.bottom() + 1 - size.height()), screen.top()));
            qint64 hidden = 0;
            for (const QRect& area : areas) {
                const QRect part = area & QRect(corner, size);
                hidden += qint64(part.width()) * part.height();
            }
            const std::pair cost((hidden + step - 1) / step, (corner - wanted).manhattanLength());
            if (cost < least) {
                least = cost;
                best = corner;
            }
        }
    }
    return best;
}

QPoint placeOnScreen(QWidget& window, const QWidget* above, std::optional<QPoint> wanted,
                     const std::vector<QRect>& areas) {
    const QSize size = (window.testAttribute(Qt::WA_Resized) ? window.size() : window.sizeHint()) + kBorders;
    // Where the desktop has opened a window on another screen, Qt may still name the first one.
    const auto spot = above && !wanted ? above->frameGeometry().center() : wanted;
    const QScreen* there = spot ? QGuiApplication::screenAt(*spot) : nullptr;
    const QRect screen = (there ? there : (above ? above : &window)->screen())->availableGeometry();
    if (!wanted) {
        QRect middle({}, size);
        middle.moveCenter(above ? above->frameGeometry().center() : screen.center());
        wanted = middle.topLeft();
    }
    const QPoint place = freePlace(*wanted, size, screen, areas);
    // A window that was made, but never shown, takes its borders for none: they will be like the other's.
    const bool knowsBorders = !window.windowHandle() || window.frameGeometry() != window.geometry();
    window.move(knowsBorders || !above ? place : place + borderOf(*above));
    return place;
}
