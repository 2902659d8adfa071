#include "platform/dialogs/dialog_window.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QGroupBox>
#include <QKeyEvent>
#include <QPushButton>
#include <QStackedWidget>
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

// On some desktops Enter would press the box that was clicked last, or the frame around it, or open the list,
// not confirm the dialog.
class EnterConfirms : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() : 0;
        if (key != Qt::Key_Return && key != Qt::Key_Enter)
            return false;
        const auto* list = qobject_cast<QComboBox*>(target);
        const auto* button = qobject_cast<QPushButton*>(target);
        const bool isPassedOn =
            list     ? !list->isEditable() && !liesIn<QAbstractItemView>(list)
            : button ? !button->autoDefault() && liesIn<QStackedWidget>(button) // a wizard goes on
                     : qobject_cast<QAbstractButton*>(target) || qobject_cast<QGroupBox*>(target);
        if (isPassedOn)
            event->ignore(); // so that the dialog gets it
        return isPassedOn;
    }

private:
    template <class Around> static bool liesIn(const QWidget* widget) {
        while (!widget->isWindow() && !qobject_cast<const Around*>(widget))
            widget = widget->parentWidget();
        return !widget->isWindow();
    }
};

} // namespace

void returnKeyboard() { watchAllWindows<KeyboardReturn>(); }
void letEnterConfirm() { watchAllWindows<EnterConfirms>(); }
