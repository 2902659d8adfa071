#include "app/window_input.h"

#include "app/command_line.h"
#include "app/object_snap.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/point_text.h"
#include "platform/editor/selection.h"
#include "platform/editor/variables.h"

#include <QEventLoop>
#include <QMessageBox>
#include <QProgressBar>
#include <QPushButton>
#include <QRegularExpression>
#include <QScopedValueRollback>

#include <unordered_set>

namespace {

const QString kCommandPrompt = "命令:";
constexpr int kPickReach = 8; // how near a pick must come
constexpr double kSameLevel = 1e-6;
constexpr int kSketchSteps = 48; // of an arc
constexpr int kMarkerSize = 6;   // half the width of a snap marker
constexpr unsigned kRubberColour = 0xd8dde6, kSnapColour = 0x2ff06a;
constexpr unsigned kInsideColour = 0x6fa8ff, kTouchingColour = 0x7fd06f; // of selection windows

// A free place isn't known better than to a pixel, so it gets a round number: 490 and not 490.497865.
AcGePoint3d rounded(const AcGePoint3d& point, double pixel) {
    const double step = std::pow(10, std::floor(std::log10(pixel)));
    const auto round = [&](double value) { return std::round(value / step) * step; };
    return {round(point.x), round(point.y), round(point.z)};
}

bool keepsAxis(const InputRequest& request) {
    return request.base && !request.corner && AcDbDatabase::working().orthomode();
}

void addChain(std::vector<Mark>& marks, const std::vector<AcGePoint3d>& points, unsigned colour) {
    for (size_t i = 1; i < points.size(); ++i)
        marks.push_back({points[i - 1], points[i], colour});
}

} // namespace

WindowInput::WindowInput(DrawingView& view, CommandLine& line, QProgressBar& progress)
    : view(view), line(line), progress(progress) {
    redrawing.setSingleShot(true);
    redrawing.callOnTimeout([this] { showMarks(); });
    view.listener = this;
    line.onLine = [this](const QString& text, int key) {
        typedLines.push_back({text, key});
        readTyped();
    };
    line.onRightClick = [this](QPoint onScreen) {
        if (const QPoint at = this->view.mapFromGlobal(onScreen); this->view.rect().contains(at))
            rightClicked(at);
    };
    setInputSource(this);
    waitForCommand();
}

WindowInput::~WindowInput() {
    view.listener = &noListener;
    setInputSource(nullptr);
}

// Commands.

static bool runsBesideOthers(const QString& command) {
    return std::ranges::any_of(registeredCommands(), [&](const Command& known) {
        return known.menu.besideOthers && known.name == command;
    });
}

void WindowInput::start(const QString& command, std::optional<InputAnswer> first) {
    const bool isBesideOthers = runsBesideOthers(command);
    if (!isBesideOthers)
        line.dropTyped();
    if (!isCommandActive())
        return run(command, std::move(first));
    if (isBesideOthers)
        return void(runCommand(command));
    next = command;
    preparedForNext = std::move(first);
    leaveCommand();
    answer({});
}

void WindowInput::run(const QString& command, std::optional<InputAnswer> first) {
    line.print(kCommandPrompt + ' ' + command);
    line.remember(command);
    firstCorner.reset();
    prepared = std::move(first);
    line.ask({}, false, false);
    if (runCommand(command))
        lastCommand = command;
    else
        print(QString("沒有命令「%1」。").arg(command.trimmed()));
    settle();
}

void WindowInput::settle() {
    if (isCommandActive())
        return;
    prepared.reset();
    waitForCommand();
    runPostedCommands();
    if (!next.isEmpty())
        run(std::exchange(next, {}), std::exchange(preparedForNext, {}));
    else
        onIdle();
    readTyped();
}

void WindowInput::waitForCommand() {
    line.ask(kCommandPrompt, true, false);
    view.showAxes(ucsMatrix());
}

void WindowInput::readTyped() {
    const bool isWanted = waiting ? !waiting->answer : !isCommandActive();
    if (typedLines.empty() || !isWanted)
        return;
    const auto [text, endedBy] = typedLines.front();
    typedLines.pop_front();
    if (!waiting) {
        const QString command = text.isEmpty() ? lastCommand : text;
        if (endedBy == CommandLine::Escape) {
            firstCorner.reset();
            leaveSelected({});
        } else if (!command.isEmpty()) {
            run(command, {});
        }
        return;
    }
    InputAnswer typed;
    if (endedBy == CommandLine::Escape) {
        typed.kind = InputAnswer::Escape;
    } else if (!text.isEmpty()) {
        typed.kind = InputAnswer::Text;
        typed.text = text;
        if (waiting->request.kind == InputRequest::Point)
            addWay(typed);
    } else if (endedBy == CommandLine::Space && waiting->request.kind == InputRequest::Track) {
        typed.kind = InputAnswer::Key;
        typed.key = kSpaceKey;
    } else {
        typed.kind = InputAnswer::Enter;
    }
    line.echo(endedBy == CommandLine::Escape ? "*取消*" : text);
    answer(typed);
}

// Where the pointer is, for a distance that goes towards it. An end or middle that it is near turns no way
// that keeps to an axis.
void WindowInput::addWay(InputAnswer& typed) {
    const InputRequest& request = waiting->request;
    const AcGePoint3d place = pointAt(pointer);
    typed.point = keepsAxis(request) ? alongAxis(place, *request.base) : place;
    typed.hasPoint = true;
}

// Questions.

InputAnswer WindowInput::ask(const InputRequest& request) {
    if (prepared)
        return *std::exchange(prepared, {});
    AcDbDatabase::working().reportChanges();
    view.showAxes(ucsMatrix());
    if (request.prompt.isEmpty())
        line.askInLastLine();
    else
        line.ask(request.prompt, false, request.kind == InputRequest::Text);
    QEventLoop loop;
    Waiting question{request, loop};
    Waiting* const outer = std::exchange(waiting, &question);
    firstCorner.reset(); // of a selection between commands
    if (request.dragged)
        view.drag(request.dragged->lines());
    showMarks();
    readTyped();
    if (!question.answer)
        loop.exec();
    waiting = outer;
    firstCorner.reset();
    view.drag({});
    if (request.kind != InputRequest::Track)
        line.ask({}, false, false);
    view.lightUpNothing();
    const bool isAskedAgain = question.answer && question.answer->moveOnly;
    if (!isAskedAgain)
        showMarks();
    QTimer::singleShot(0, &view, [this] { settle(); }); // in case this was the command's last question
    return question.answer.value_or(InputAnswer());
}

void WindowInput::answer(InputAnswer given) {
    if (!waiting || waiting->answer)
        return;
    waiting->answer = std::move(given);
    waiting->loop.quit();
}

// Half an answer that was typed before it gives way. What was typed while the click had to wait is for the
// next question.
void WindowInput::answerByClick(InputAnswer given) {
    if (!hasWaited)
        line.dropTyped();
    answer(std::move(given));
}

// The pointer.

AcGePoint3d WindowInput::pointAt(QPoint at, std::vector<Mark>* marks) {
    const InputRequest& request = waiting->request;
    const AcGePoint3d base = request.base ? *request.base : AcGePoint3d();
    SnapPoint snap;
    if (snapAt(view, at, snap, [&](const AcGePoint3d& place) { return isGroundFromAbove(place, base.z); })) {
        if (marks) {
            const QPointF center = view.toScreen(snap.point);
            const QPointF corners[] = {{-1, 1}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
            std::vector<AcGePoint3d> shape;
            for (QPointF corner : corners) {
                if (snap.kind == SnapPoint::Middle && corner.y() < 0)
                    corner.setX(0); // a triangle
                shape.push_back(view.fromScreen(center + corner * kMarkerSize));
            }
            addChain(*marks, shape, kSnapColour);
        }
        AcGePoint3d point = worldToUcs(snap.point);
        if (request.isLevel)
            point.z = base.z;
        return point;
    }
    AcGePoint3d point = freePlace(at, base);
    if (request.isLevel)
        point.z = base.z; // also where the view is from the side
    return keepsAxis(request) ? alongAxis(point, base) : point;
}

// For what stands on the ground, the line of a wall counts also where furniture covers it.
bool WindowInput::isGroundFromAbove(const AcGePoint3d& place, double level) const {
    constexpr double kHigh = 1000;
    AcGePoint3d above = worldToUcs(place);
    if (!waiting->request.isLevel || std::abs(above.z - level) > kSameLevel)
        return false;
    above.z += kHigh;
    return (view.toScreen(ucsToWorld(above)) - view.toScreen(place)).manhattanLength() < 1;
}

// A free place is level with the point that it belongs to, also in a view from the side: a shelf that is
// moved neither falls to the floor nor comes out of its cabinet.
AcGePoint3d WindowInput::freePlace(QPoint at, const AcGePoint3d& base) const {
    AcGeMatrix3d plane = ucsMatrix();
    plane.setCoordSystem(ucsToWorld(base), plane.axis(0), plane.axis(1), plane.axis(2));
    const AcGePoint3d exact = worldToUcs(view.pointOnPlane(at, plane));
    AcGePoint3d point = rounded(exact, view.pixelSize());
    for (double AcGePoint3d::*part : {&AcGePoint3d::x, &AcGePoint3d::y, &AcGePoint3d::z}) {
        if (std::abs(exact.*part - base.*part) < kSameLevel)
            point.*part = base.*part;
    }
    return point;
}

InputAnswer WindowInput::trackingAnswer(QPoint at, bool moveOnly) {
    InputAnswer moved{.kind = InputAnswer::Point, .hasPoint = true, .moveOnly = moveOnly};
    if (waiting->request.isPlace) {
        moved.point = pointAt(at);
        return moved;
    }
    moved.point = freePlace(at, {});
    if (const std::optional<DrawingView::PlaceOnEntity> hit = view.entityAt(at)) {
        moved.entities = {hit->entity};
        moved.onEntity = worldToUcs(hit->point);
    }
    return moved;
}

std::optional<InputAnswer> WindowInput::pickAt(QPoint at) {
    const std::optional<DrawingView::PlaceOnEntity> hit = view.entityAt(at);
    if (!hit)
        return {};
    return InputAnswer{.kind = InputAnswer::Entities,
                       .point = worldToUcs(hit->point),
                       .entities = {hit->entity},
                       .hasPoint = true};
}

void WindowInput::answerEntity(QPoint at) {
    const std::optional<InputAnswer> picked = pickAt(at);
    line.echo(picked ? "" : "沒有點到物體。");
    if (picked)
        answerByClick(*picked);
    else
        line.ask(waiting->request.prompt, false, false);
}

bool WindowInput::isSelecting() const {
    return waiting ? waiting->request.kind == InputRequest::Selection : !isCommandActive();
}

void WindowInput::select(const AcDbObjectIdArray& entities, bool takeOut) {
    firstCorner.reset();
    if (waiting)
        answerByClick({.kind = InputAnswer::Entities, .entities = entities, .takesOut = takeOut});
    else
        changeSelection(entities, takeOut);
}

void WindowInput::moved(QPoint at) {
    pointer = at;
    if (waiting && waiting->request.kind == InputRequest::Track) { // which is asked again at once
        answer(trackingAnswer(at, true));
        return;
    }
    dragWindow(at);
    const bool isPick = isSelecting() || (waiting && waiting->request.kind == InputRequest::Entity);
    if (isPick && !firstCorner)
        view.lightUp(at);
    showMarks();
}

// Several clicks may come in one turn of the event loop. Those behind the one that was the answer are for the
// next question.
bool WindowInput::isEarly(std::function<void()> click) {
    const bool isAnswered = waiting && waiting->answer;
    if (isAnswered)
        QMetaObject::invokeMethod(
            &view,
            [=, this] {
                const QScopedValueRollback late(hasWaited, true);
                click();
            },
            Qt::QueuedConnection);
    return isAnswered;
}

void WindowInput::pressed(QPoint at) {
    if (isEarly([=, this] { pressed(at); })) {
        if (waiting->answer->moveOnly && !hasWaited) // the same question is asked again for this click
            line.dropTyped();
        return;
    }
    pointer = at;
    pressAnswered = waiting;
    heldFrom = at;
    if (isSelecting() && !firstCorner)
        firstCorner = view.fromScreen(at);
    if (!waiting)
        return;
    switch (waiting->request.kind) {
    case InputRequest::Point:
        answerByClick({.kind = InputAnswer::Point, .point = pointAt(at), .hasPoint = true});
        line.echo(pointText(waiting->answer->point));
        break;
    case InputRequest::Entity:
        answerEntity(at);
        break;
    case InputRequest::Track:
        answerByClick(trackingAnswer(at, false));
        break;
    default:
        break;
    }
}

// The lists keep to the order in which boards come.
static AcDbObjectIdArray inDrawingOrder(const AcDbObjectIdArray& found) {
    const std::unordered_set<AcDbObjectId> wanted(found.begin(), found.end());
    AcDbObjectIdArray ordered = AcDbDatabase::working().entities();
    std::erase_if(ordered, [&](AcDbObjectId id) { return !wanted.contains(id); });
    return ordered;
}

// A selection window is dragged, or its corners are clicked one after the other. From left to right it takes
// what lies inside, from right to left also what it touches.
void WindowInput::released(QPoint at, bool withShift) {
    if (isEarly([=, this] { released(at, withShift); }))
        return;
    dragWindow(at);
    const QPoint clicked = std::exchange(heldFrom, {}).value_or(at); // a hand isn't quite still
    if (!isSelecting() || !firstCorner)
        return;
    const QPoint from = view.toScreen(*firstCorner).toPoint(), way = at - from;
    if (way.manhattanLength() > kDragStart)
        select(inDrawingOrder(view.entitiesIn(QRect(from, at).normalized(), way.x() < 0)), withShift);
    else if (const std::optional<DrawingView::PlaceOnEntity> hit = view.entityAt(clicked))
        select({hit->entity}, withShift);
}

// A window that is dragged starts there, also when a click beside all boards has left a corner elsewhere.
void WindowInput::dragWindow(QPoint at) {
    if (firstCorner && heldFrom && (at - *heldFrom).manhattanLength() > kDragStart)
        firstCorner = view.fromScreen(*std::exchange(heldFrom, {}));
}

// While a command asks, a double click is one click: the second half doesn't answer the next question too.
void WindowInput::doubleClicked(QPoint at) {
    if (pressAnswered)
        return;
    if (const std::optional<InputAnswer> picked = pickAt(at))
        start("ATTEDIT", picked);
}

// As Enter, also for what has been typed and for the last command.
void WindowInput::rightClicked(QPoint at) {
    if (isEarly([=, this] { rightClicked(at); }))
        return;
    if (!waiting || waiting->request.kind != InputRequest::Track || !line.isEmpty()) {
        line.end(CommandLine::Enter);
        return;
    }
    InputAnswer clicked = trackingAnswer(at, false);
    clicked.kind = InputAnswer::RightButton;
    answer(clicked);
}

void WindowInput::showMarks() {
    std::vector<Mark> marks;
    view.showVectors(temporaryVectors());
    const bool isPlace = waiting && waiting->request.isPlace;
    const AcGePoint3d place = isPlace ? pointAt(pointer, &marks) : freePlace(pointer, {});
    onPointer(place, isPlace ? waiting->request.base : nullptr);
    if (isPlace)
        showPoint(place, marks);
    else if (firstCorner)
        addSelectionWindow(marks);
    view.showMarks(std::move(marks));
    view.showSelected(selectedEntities());
}

// What the command would do if the pointer's place were its answer.
void WindowInput::showPoint(const AcGePoint3d& to, std::vector<Mark>& marks) {
    const InputRequest& request = waiting->request;
    if (request.dragged)
        view.dragTo(request.dragged->matrix(to));
    if (request.sketch) {
        if (const std::unique_ptr<AcDbCurve> curve = (*request.sketch)(to))
            addChain(marks, curve->points(kSketchSteps), kRubberColour);
    }
    if (!request.base)
        return;
    const AcGePoint3d& from = *request.base;
    std::vector<AcGePoint3d> line = {from, to};
    if (request.corner)
        line = {from, {to.x, from.y, from.z}, {to.x, to.y, from.z}, {from.x, to.y, from.z}, from};
    for (AcGePoint3d& point : line)
        point = ucsToWorld(point);
    addChain(marks, line, kRubberColour);
}

void WindowInput::addSelectionWindow(std::vector<Mark>& marks) const {
    const QPointF a = view.toScreen(*firstCorner), b = pointer;
    std::vector<AcGePoint3d> window;
    for (QPointF corner : {a, QPointF(b.x(), a.y()), b, QPointF(a.x(), b.y()), a})
        window.push_back(view.fromScreen(corner));
    addChain(marks, window, b.x() < a.x() ? kTouchingColour : kInsideColour);
}

// What commands show.

void WindowInput::print(const QString& text) { line.print(text); }
void WindowInput::reject(const QString& reason) { line.reject(reason); }

void WindowInput::showProgress(const QString& label, int percent) {
    constexpr int kDone = 100;
    progress.setVisible(percent < kDone);
    progress.setFormat(label + " %p%");
    progress.setValue(percent);
    progress.repaint(); // nothing else is drawn while a command works
}

void WindowInput::redraw() { redrawing.start(0); }

void WindowInput::changeView(const ViewChange& change) {
    AcDbDatabase::working().reportChanges();
    view.showVectors(temporaryVectors());
    view.change(change);
}

// "GRoom.ID=~" greys an entry, "GRoom.ID=" makes it available again.
void WindowInput::changeMenu(const QString& request) {
    static const QRegularExpression pattern("^G[^.]*\\.([^=]+)=(.*)$");
    const QRegularExpressionMatch match = pattern.match(request);
    if (match.hasMatch())
        onMenuChange(match.captured(1), !match.captured(2).contains('~'));
}

double WindowInput::aperture() const { return kPickReach * view.pixelSize(); }

bool WindowInput::mayLoseChanges() {
    QMessageBox box(QMessageBox::Question, "尚未保存",
                    QString("要保存對「%1」的修改嗎?").arg(acedGetVar("DWGNAME").toString()),
                    QMessageBox::NoButton, view.window());
    QPushButton* save = box.addButton("保存(&S)", QMessageBox::AcceptRole);
    QPushButton* discard = box.addButton("不保存(&N)", QMessageBox::DestructiveRole);
    box.setEscapeButton(box.addButton("取消", QMessageBox::RejectRole));
    box.setDefaultButton(save);
    box.exec();
    if (box.clickedButton() == discard)
        return true;
    return box.clickedButton() == save && runCommand("SAVE") && !AcDbDatabase::working().isModified();
}
