#include "platform/dialogs/dialog_window.h"

#include <QApplication>
#include <QWindow>

namespace {

// Where a question and its dialog close together, some desktops are still about to give the keyboard to the
// dialog, and then nobody has it. So each window that closes hands it on.
class KeyboardReturn : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        const auto* closed = event->type() == QEvent::Hide ? qobject_cast<QWidget*>(target) : nullptr;
        if (!closed || closed->windowType() != Qt::Dialog || !closed->windowHandle() ||
            !(closed->isModal() || closed->isActiveWindow()))
            return false;
        QWindow *const own = closed->windowHandle(), *const parent = own->transientParent();
        QWindow* next = parent;
        while (next && !next->isVisible())
            next = next->transientParent();
        if (next) {
            // Within a family Qt takes the keyboard without asking the desktop. That only then hears that
            // this window has closed, and gives the keyboard to another.
            own->setTransientParent(nullptr);
            next->requestActivate();
            own->setTransientParent(parent);
        }
        return false;
    }
};

} // namespace

void returnKeyboard() { watchAllWindows<KeyboardReturn>(); }
