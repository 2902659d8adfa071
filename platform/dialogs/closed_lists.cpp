#include "platform/dialogs/dialog_window.h"

#include <QComboBox>

namespace {

// Left to itself, Qt would also give them the keyboard, and the next number that is typed would choose there.
class ClosedLists : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        auto* list = qobject_cast<QComboBox*>(target);
        if (!list)
            return false;
        if (event->type() == QEvent::Polish)
            list->setFocusPolicy(Qt::FocusPolicy(list->focusPolicy() & Qt::StrongFocus));
        if (event->type() != QEvent::Wheel)
            return false;
        event->ignore(); // what stands around the list may scroll
        return true;
    }
};

} // namespace

void keepListsFromWheel() { watchAllWindows<ClosedLists>(); }
