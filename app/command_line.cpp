#include "app/command_line.h"

#include "platform/dialogs/screen_fit.h"
#include "platform/editor/input.h"

#include <QAbstractItemView>
#include <QBoxLayout>
#include <QCompleter>
#include <QCoreApplication>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QScreen>
#include <QScrollBar>
#include <QStringListModel>
#include <QTextBlock>

#include <cmath>

namespace {

constexpr int kLinesKept = 2000;
constexpr int kLinesShown = 5, kLinesOnLowScreen = 3, kLowScreen = 600;

void showEnd(QPlainTextEdit& output) {
    output.verticalScrollBar()->setValue(output.verticalScrollBar()->maximum());
}

// While its end is in sight it stays so, whatever its size becomes.
class PrintOut : public QPlainTextEdit {
    void resizeEvent(QResizeEvent* event) override {
        const bool isAtEnd = verticalScrollBar()->value() == verticalScrollBar()->maximum();
        QPlainTextEdit::resizeEvent(event);
        if (isAtEnd)
            showEnd(*this);
    }
};

QString takeLastLine(QPlainTextEdit& output) {
    QTextCursor last(output.document()->lastBlock());
    const QString text = last.block().text();
    last.select(QTextCursor::BlockUnderCursor);
    last.removeSelectedText();
    return text;
}

} // namespace

CommandLine::CommandLine(QWidget* parent)
    : QWidget(parent), output(new PrintOut), prompt(new QLabel), input(new QLineEdit) {
    output->setReadOnly(true);
    output->setFocusPolicy(Qt::NoFocus);
    output->setMaximumBlockCount(kLinesKept);
    output->setFrameShape(QFrame::NoFrame);
    constexpr int kMargins = 10;
    const int lines = screen()->size().height() < kLowScreen ? kLinesOnLowScreen : kLinesShown;
    output->setMinimumHeight(int(std::ceil(lineHeight(output->font()) * lines)) + kMargins);
    input->setFrame(false);
    input->installEventFilter(this);
    setFocusProxy(input);

    auto completer = new QCompleter(new QStringListModel(this), this);
    completer->setCaseSensitivity(Qt::CaseInsensitive);
    input->setCompleter(completer);
    completer->popup()->installEventFilter(this); // after the completer's own, so that keys come here first

    auto line = new QHBoxLayout;
    line->setContentsMargins(4, 2, 4, 4);
    line->addWidget(prompt);
    line->addWidget(input, 1);
    auto column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(output, 1);
    column->addLayout(line);
    setAutoFillBackground(true);
    setBackgroundRole(QPalette::Base);
}

void CommandLine::print(const QString& text) {
    putQuestionBack();
    output->appendPlainText(withoutBreaks(text));
}

void CommandLine::echo(const QString& answer) {
    printedQuestion = std::exchange(isQuestionPrinted, false) ? prompt->text() : QString();
    output->appendPlainText(prompt->text() + ' ' + answer);
    prompt->clear();
}

void CommandLine::reject(const QString& reason) {
    print(reason);
    if (!printedQuestion.isEmpty())
        print(printedQuestion); // or the reason would stand in its place
}

void CommandLine::putQuestionBack() {
    if (std::exchange(isQuestionPrinted, false)) {
        output->appendPlainText(prompt->text());
        prompt->clear();
    }
}

void CommandLine::remember(const QString& command) {
    commands.removeAll(command);
    commands << command;
}

void CommandLine::askInLastLine() {
    if (isQuestionPrinted)
        return;
    const QString last = takeLastLine(*output);
    const bool isAnswered = !printedQuestion.isEmpty() && last.startsWith(printedQuestion);
    ask(isAnswered ? printedQuestion : last, false, false); // a key that changes a choice, or means nothing
    isQuestionPrinted = true;
}

void CommandLine::ask(const QString& text, bool commandExpected, bool mayHoldBlanks) {
    putQuestionBack();
    const QString question = withoutBreaks(text);
    const bool isNew = question != prompt->text(); // while something is dragged, it is asked at every step
    forCommand = commandExpected;
    place = int(history().size());
    words = mayHoldBlanks;
    prompt->setText(question);
    if (isNew)
        showEnd(*output); // also for somebody who has scrolled up to read
    input->setPlaceholderText(forCommand ? "鍵入命令的名稱,或從菜單中選擇;按 F1 看入門" : "");
    auto names = static_cast<QStringListModel*>(input->completer()->model());
    names->setStringList(forCommand ? commandNames() : QStringList());
}

void CommandLine::type(QKeyEvent* event) {
    if (!event->spontaneous())
        return; // it comes back: the line didn't want it
    input->setFocus();
    QCoreApplication::sendEvent(input, event);
}

void CommandLine::end(Key key) {
    const QString line = key == Escape ? QString() : input->text();
    dropTyped();
    if (!line.isEmpty() && !forCommand) {
        answers.removeAll(line);
        answers << line;
    }
    place = int(history().size());
    // A command may work for long: the list of names has to be gone from the screen by then.
    QMetaObject::invokeMethod(
        this, [this, line, key] { onLine(line, key); }, Qt::QueuedConnection);
}

void CommandLine::dropTyped() {
    input->completer()->popup()->hide();
    input->clear();
}

bool CommandLine::isEmpty() const { return input->text().isEmpty(); }

void CommandLine::recall(int step) {
    const QStringList& lines = history();
    if (place == lines.size())
        unfinished = input->text();
    place = std::clamp(place + step, 0, int(lines.size()));
    input->setText(place == lines.size() ? unfinished : lines[place]);
}

// The list of command names takes the keys while it is open.
bool CommandLine::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::ShortcutOverride) {
        const auto key = static_cast<QKeyEvent*>(event);
        const bool deletesText = !forCommand || !input->text().isEmpty();
        if (key->matches(QKeySequence::Undo) || key->matches(QKeySequence::Redo) ||
            (key->matches(QKeySequence::Delete) && !deletesText)) {
            event->ignore(); // means the drawing, not the text
            return true;
        }
    }
    QAbstractItemView* names = input->completer()->popup();
    const bool fromNames = watched == names;
    if (fromNames && event->type() == QEvent::MouseButtonPress &&
        static_cast<QMouseEvent*>(event)->button() == Qt::RightButton) {
        names->hide();
        onRightClick(static_cast<QMouseEvent*>(event)->globalPosition().toPoint());
        return true;
    }
    if (event->type() == QEvent::InputMethod) { // some methods make a text of the space bar
        auto* method = static_cast<QInputMethodEvent*>(event);
        const QString chosen = method->commitString();
        QKeyEvent space(QEvent::KeyPress, Qt::Key_Space, Qt::NoModifier, chosen);
        if ((chosen == " " || (chosen == "　" && !words)) && eventFilter(watched, &space))
            method->setCommitString({}); // what was being composed still has to go
        return false;
    }
    if (event->type() != QEvent::KeyPress)
        return QWidget::eventFilter(watched, event);
    const auto endLine = [&](Key key) {
        const QModelIndex chosen = fromNames ? names->currentIndex() : QModelIndex();
        if (chosen.isValid() && key != Escape)
            input->setText(chosen.data().toString());
        end(key);
        return true;
    };
    switch (static_cast<QKeyEvent*>(event)->key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return endLine(Enter);
    case Qt::Key_Escape:
        return endLine(Escape);
    case Qt::Key_Space:
        return !(words && !input->text().isEmpty()) && endLine(Space);
    case Qt::Key_Tab:
        if (fromNames && !names->currentIndex().isValid())
            names->setCurrentIndex(names->model()->index(0, 0));
        return fromNames;
    case Qt::Key_Up:
    case Qt::Key_Down:
        if (fromNames)
            return false;
        recall(static_cast<QKeyEvent*>(event)->key() == Qt::Key_Up ? -1 : 1);
        return true;
    default:
        return false;
    }
}
