/*
 * Carries messages, faults and progress to the input source that is set, and keeps the list of
 * temporary vectors. Faults show their text first, then mark the work as failed and fail the
 * command. Vectors are stored in world coordinates, and a change to them asks the source for a
 * redraw.
 */
#include "platform/editor/output.h"

#include "platform/dialogs/messages.h"
#include "platform/drawing/entity.h"
#include "platform/editor/answers.h"

#include <cstdio>

namespace {

std::vector<TemporaryVector> vectors;

constexpr int kErase = 0, kInvert = -1;

// The direction doesn't count: a line drawn back from its end to its start is the same one.
bool isSameLine(const TemporaryVector& a, const TemporaryVector& b) {
    constexpr AcGeTol tolerance{1e-6, 1e-6};
    return (a.from.isEqualTo(b.from, tolerance) && a.to.isEqualTo(b.to, tolerance)) ||
           (a.from.isEqualTo(b.to, tolerance) && a.to.isEqualTo(b.from, tolerance));
}

} // namespace

void InputSource::print(const QString& text) { std::fprintf(stderr, "%s\n", qUtf8Printable(text.trimmed())); }

void acutPrintf(const QString& text) { inputSource().print(text); }

void tell(const QString& text) { inputSource().tell(text); }

void hint(const QString& reason) {
    if (isAnsweredByHand())
        acutPrintf('\n' + reason);
}

static void leaveUndone() {
    inputSource().workFailed();
    failCommand();
}

void reportFault(const QString& text) {
    tell(text);
    leaveUndone();
}

void acedAlert(const QString& text) {
    messageBox(text);
    leaveUndone();
}

QString withoutBreaks(QString text) {
    // Only line breaks go at the front, but all white space at the back: "\n  Radius: " becomes "
    // Radius:".
    while (text.startsWith('\n') || text.startsWith('\r'))
        text.remove(0, 1);
    while (!text.isEmpty() && text.back().isSpace())
        text.chop(1);
    return text;
}

// At least one step, as step() divides by the number.
ProgressMeter::ProgressMeter(const QString& label, int steps) : label(label), steps(std::max(steps, 1)) {
    inputSource().showProgress(label, 0);
}

ProgressMeter::~ProgressMeter() { inputSource().showProgress({}, 100); }

// Reports only when the whole percentage changes: of 300 steps, the first two are silent and the
// third shows 1. Steps beyond the number stay at 100.
void ProgressMeter::step() {
    const int before = 100LL * done / steps;
    done = std::min(done + 1, steps);
    const int percent = 100LL * done / steps;
    if (percent != before)
        inputSource().showProgress(label, percent);
}

void acedGrDraw(const AcGePoint3d& from, const AcGePoint3d& to, int colour, bool) {
    acedGrDraw(from, to, colour, MarkPlace());
}

void acedGrDraw(const AcGePoint3d& from, const AcGePoint3d& to, int colour, const MarkPlace& place) {
    // Converted at once, so a later change of the coordinate system doesn't move what is drawn.
    const AcGeMatrix3d& toWorld = ucsMatrix();
    const TemporaryVector vector{toWorld * from,
                                 toWorld * to,
                                 colour,
                                 {toWorld * place.point, place.size, toWorld * place.middle,
                                  toWorld * place.right, toWorld * place.up},
                                 isPointerMoving()};
    // A colour replaces whatever lies on the same line, and 0 just removes it. An inversion takes
    // away only an earlier inversion: after colour 1, then -1 twice, the line in colour 1 is left.
    const size_t erased = std::erase_if(vectors, [&](const TemporaryVector& old) {
        return isSameLine(old, vector) && (colour != kInvert || old.colour == kInvert);
    });
    // An inversion that has erased its like is used up; otherwise it is added on top.
    if (colour != kErase && !(colour == kInvert && erased))
        vectors.push_back(vector);
    inputSource().redraw();
}

// The list itself, not a copy: later drawing or clearing changes what the caller sees.
const std::vector<TemporaryVector>& temporaryVectors() { return vectors; }

void clearTemporaryVectors() {
    vectors.clear();
    inputSource().redraw();
}

void acedRedraw(AcDbObjectId id, RedrawMode mode) {
    AcDbObjectPointer<AcDbEntity> entity(id);
    if (entity)
        mode == kHighlight ? entity->highlight() : entity->unhighlight();
}
