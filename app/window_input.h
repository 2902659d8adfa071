#pragma once

#include "app/drawing_view.h"
#include "platform/editor/input.h"

#include <QTimer>

#include <deque>

class CommandLine;
class QEventLoop;
class QProgressBar;

// Answers the prompts from the window: what is typed, picked and dragged. Commands run on the one thread and
// wait inside ask(), in an event loop of its own.
class WindowInput : public InputSource, public PointerListener {
public:
    WindowInput(DrawingView& view, CommandLine& line, QProgressBar& progress);
    ~WindowInput() override;

    // Starts a command that wasn't typed. One that is waiting is cancelled first, unless the new one runs
    // beside others. The first question may have its answer already.
    void start(const QString& command, std::optional<InputAnswer> first = {});

    void waitForCommand(); // one of those that are registered by now

    std::function<void()> onIdle = [] {}; // a command has ended
    std::function<void()> onDrawingReplaced = [] {};
    std::function<void()> onQuit = [] {};
    // The pointer has moved: a click would give this point, in the current system, and count from that one.
    std::function<void(const AcGePoint3d& place, const AcGePoint3d* from)> onPointer = [](auto...) {};
    std::function<void(const QString& command, bool enabled)> onMenuChange = [](auto...) {};
    std::function<void(bool shown)> onModuleMenus = [](bool) {};

    InputAnswer ask(const InputRequest& request) override;
    void print(const QString& text) override;
    void reject(const QString& reason) override;
    void showProgress(const QString& label, int percent) override;
    void redraw() override;
    void changeView(const ViewChange& change) override;
    void changeMenu(const QString& request) override;
    void showModuleMenus(bool shown) override { onModuleMenus(shown); }
    LineEnds linesOf(const AcDbObjectIdArray& entities) override { return view.linesOf(entities); }
    double aperture() const override;
    bool mayLoseChanges() override;
    void drawingReplaced() override { onDrawingReplaced(); }
    void quit() override { onQuit(); }
    bool isScript() const override { return false; }

private:
    void run(const QString& command, std::optional<InputAnswer> first);
    void readTyped();                // gives the next line to whoever waits for one
    void answer(InputAnswer answer); // to the question that waits
    void answerByClick(InputAnswer answer);
    void settle(); // after a command

    void moved(QPoint at) override;
    void pressed(QPoint at) override;
    void released(QPoint at, bool withShift) override;
    void doubleClicked(QPoint at) override;
    void rightClicked(QPoint at) override;
    bool isEarly(std::function<void()> click);

    AcGePoint3d pointAt(QPoint at, std::vector<Mark>* marks = nullptr);
    AcGePoint3d freePlace(QPoint at, const AcGePoint3d& base) const;
    bool isGroundFromAbove(const AcGePoint3d& place, double level) const;
    void addWay(InputAnswer& typed);
    InputAnswer trackingAnswer(QPoint at, bool moveOnly);
    std::optional<InputAnswer> pickAt(QPoint at); // an entity
    void answerEntity(QPoint at);
    bool isSelecting() const; // also between commands
    void dragWindow(QPoint at);
    void select(const AcDbObjectIdArray& entities, bool takeOut);
    void showMarks();
    void showPoint(const AcGePoint3d& to, std::vector<Mark>& marks);
    void addSelectionWindow(std::vector<Mark>& marks) const;

    DrawingView& view;
    CommandLine& line;
    QProgressBar& progress;

    struct Waiting {
        const InputRequest& request;
        QEventLoop& loop;
        std::optional<InputAnswer> answer;
    };
    Waiting* waiting = nullptr;             // the innermost question
    std::optional<AcGePoint3d> firstCorner; // of a selection window, which stays there when the view moves
    std::optional<QPoint> heldFrom;         // the left button, until it drags a window from there

    struct TypedLine {
        QString text;
        int endedBy;
    };
    std::deque<TypedLine> typedLines; // while a command works the user may type ahead
    std::optional<InputAnswer> prepared;
    QString lastCommand;
    QString next; // runs when the cancelled one has ended
    std::optional<InputAnswer> preparedForNext;
    QPoint pointer;
    bool hasWaited = false;     // the click that is being worked off, for its question
    bool pressAnswered = false; // the last one of the left button, to a question
    QTimer redrawing;           // once, however often it was asked for
};
