#include "platform/dialogs/help_key.h"

#include "platform/dialogs/dialog_window.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWindow>

namespace {

void addTopics(const Dialog& dialog, QStringList& topics) {
    const DialogWindow& window = DialogWindow::of(dialog);
    for (const auto& node : window.nodes) {
        if (const int page = node->front(); page >= 0)
            addTopics(*node->pages[page], topics);
    }
    for (const auto& node : window.nodes) {
        if (!node->helpTopic.isEmpty())
            topics << node->helpTopic;
    }
    topics << dialog.className();
}

class HelpKey : public QObject {
public:
    std::function<void(const QStringList&)> open;

protected:
    // Windows get their keys before menus, lists and controls do.
    bool eventFilter(QObject* watched, QEvent* event) override {
        const bool isF1 = event->type() == QEvent::KeyPress &&
                          static_cast<QKeyEvent*>(event)->keyCombination() == QKeyCombination(Qt::Key_F1);
        auto* window = isF1 ? qobject_cast<QWindow*>(watched) : nullptr;
        if (!window)
            return false;
        while (QWidget* menu = QApplication::activePopupWidget())
            menu->close();
        QStringList topics;
        for (; window; window = window->transientParent()) {
            if (const auto* frame = dynamic_cast<Frame*>(QWidget::find(window->winId())))
                addTopics(*frame->dialog, topics);
        }
        open(topics);
        return true;
    }
};

} // namespace

void setHelpKey(std::function<void(const QStringList&)> open) {
    static HelpKey& key = *new HelpKey; // never destroyed: it outlives the application object
    key.open = std::move(open);
    ensureApplication();
    qApp->installEventFilter(&key);
}
