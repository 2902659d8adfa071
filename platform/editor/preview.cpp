/*
 * Has something built once for show, keeps only its lines and hangs them at the pointer while a
 * prompt runs. The constructor collects the lines; the ask methods wrap their prompt in a Dragging
 * object that moves or turns them.
 */
#include "platform/editor/preview.h"

#include "platform/drawing/database.h"
#include "platform/editor/answers.h"
#include "platform/editor/ucs.h"

namespace {

AcGeMatrix3d fromOriginTo(const AcGePoint3d& point) {
    // The lines are made at the origin of the current system, so only the difference counts: with
    // that origin at (5,0,0) and unturned axes, the point (2,0,0) gives a shift of (2,0,0).
    return AcGeMatrix3d::translation(ucsToWorld(point) - ucsToWorld({}));
}

} // namespace

Preview::Preview(const std::function<void()>& make) {
    if (!isAnsweredByHand())
        return;
    AcDbDatabase& drawing = AcDbDatabase::working();
    drawing.reportChanges(); // what is made now is gone before the next report
    // Lasts to the end of the constructor, so the new entities are still there when linesOf()
    // reads them.
    const DrawingAttempt shownOnly;
    const AcDbObjectId newest = drawing.lastEntity();
    workUnheard(make);
    lines = inputSource().linesOf(drawing.entitiesAfter(newest));
}

Dragged Preview::standingAt(const AcGePoint3d& point) const {
    // The function refers to this Preview, which must therefore outlive the Dragged.
    return {[this] { return lines; }, [=](const AcGePoint3d&) { return fromOriginTo(point); }};
}

Dragged Preview::turningAt(const AcGePoint3d& point) const {
    return {[this] { return lines; },
            [=](const AcGePoint3d& pointer) {
                // Works from right to left: first the shift to the point, then the turn around it.
                return AcGeMatrix3d::rotation(acutAngle(point, pointer), ucsNormal(), ucsToWorld(point)) *
                       fromOriginTo(point);
            }};
}

PromptResult Preview::askPoint(const QString& prompt, AcGePoint3d& point) const {
    const Dragging dragging({[this] { return lines; }, fromOriginTo});
    return acedGetPoint(prompt, point);
}

PromptResult Preview::askAngle(const QString& prompt, double& radians, const AcGePoint3d& at) const {
    const Dragging turning(turningAt(at));
    return acedGetAngle(prompt, radians, &at);
}

PromptResult Preview::askDirection(const QString& prompt, AcGePoint3d& towards, const AcGePoint3d& at) const {
    const Dragging turning(turningAt(at));
    return acedGetPoint(prompt, towards, &at);
}
