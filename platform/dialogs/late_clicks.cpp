#include "platform/dialogs/dialog_window.h"

#include <QApplication>
#include <QMouseEvent>
#include <QStyleHints>

namespace {

// Whoever double-clicks 確定 means that button, and not what comes to light under it. So a click that follows
// another in the same place counts only in the window that got the first.
class LateClicks : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        if (!target->isWidgetType())
            return false;
        switch (event->type()) {
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
            isLate = !counts(static_cast<QMouseEvent&>(*event), *static_cast<QWidget*>(target)->window());
            return isLate;
        case QEvent::MouseButtonRelease:
            return std::exchange(isLate, false);
        default:
            return false;
        }
    }

private:
    bool counts(const QMouseEvent& click, QWidget& window) {
        const QStyleHints& hand = *QGuiApplication::styleHints();
        const QPoint at = click.globalPosition().toPoint();
        const bool follows = click.button() == button &&
                             click.timestamp() < lastTime + hand.mouseDoubleClickInterval() &&
                             (at - place).manhattanLength() <= hand.mouseDoubleClickDistance();
        if (!click.timestamp() || !window.geometry().contains(at))
            return true; // the program's own, or one beside an open list, which only closes that
        if (follows && &window != first)
            return false;
        lastTime = click.timestamp();
        if (follows)
            return true;
        first = &window;
        button = click.button();
        place = at;
        return true;
    }

    QPointer<QWidget> first; // the window that got the first click
    Qt::MouseButton button = Qt::NoButton;
    QPoint place;
    quint64 lastTime = 0;
    bool isLate = false; // the button that is held
};

} // namespace

void dropLateClicks() { watchAllWindows<LateClicks>(); }
