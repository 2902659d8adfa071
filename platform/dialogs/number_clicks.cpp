#include "platform/dialogs/dialog_window.h"
#include "platform/text_encoding.h"

#include <QApplication>
#include <QLineEdit>
#include <QMouseEvent>
#include <QRegularExpression>

namespace {

// A minus belongs to the number where nothing stands before it to be subtracted from.
QRegularExpressionMatch numberAt(const QString& text, int place) {
    static const QRegularExpression number(
        QStringLiteral(R"((?<![\w.)])[-+]?(\d+\.?\d*|\.\d+)([eE][-+]?\d+)?(?![\w.]))"));
    for (const QRegularExpressionMatch& match : number.globalMatch(halfWidth(text)))
        if (match.capturedStart() <= place && place <= match.capturedEnd())
            return match;
    return {};
}

// Left to itself, Qt would select the digits without sign or decimals, and "-1" becomes "-16".
class NumberClicks : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* target, QEvent* event) override {
        auto* line = qobject_cast<QLineEdit*>(target);
        if (!line)
            return false;
        switch (event->type()) {
        case QEvent::MouseButtonDblClick:
            clicked = line;
            clickedAt = static_cast<QMouseEvent*>(event)->position().toPoint();
            line->event(event);
            selectNumber();
            return true;
        case QEvent::MouseMove: { // a hand that isn't quite still would take a part of it back
            const QPoint way = static_cast<QMouseEvent*>(event)->position().toPoint() - clickedAt;
            return line == clicked && way.manhattanLength() < QApplication::startDragDistance();
        }
        case QEvent::MouseButtonRelease:
            clicked = nullptr;
            return false;
        default:
            return false;
        }
    }

private:
    void selectNumber() {
        const QRegularExpressionMatch number =
            numberAt(clicked->text(), clicked->cursorPositionAt(clickedAt));
        if (number.hasMatch() && clicked->hasSelectedText()) // not after the right button
            clicked->setSelection(int(number.capturedStart()), int(number.capturedLength()));
    }

    QPointer<QLineEdit> clicked;
    QPoint clickedAt;
};

} // namespace

void selectWholeNumbers() { watchAllWindows<NumberClicks>(); }
