#include "kivadd/shell/picking/picking.h"

#include "kivadd/shell/blocks/part_class_name.h"
#include "kivadd/shell/message_windows.h"
#include "kivadd/shell/picking/dragging.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/entity.h"
#include "platform/editor/answers.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <numbers>

namespace {

// One axis of a drag. A box that is pulled forwards starts at 0 and ends at the pointer; pulled backwards it
// keeps its far face and grows by the way.
void resize(double& corner, double& extent, double firstExtent) {
    if (corner > 0) {
        extent = corner;
        corner = 0;
    } else {
        extent = firstExtent - corner;
    }
}

} // namespace

bool kiv_Grdraw(AcGePoint3d& point, BoxDrag box) {
    const double firstX = box.sizeX, firstY = box.sizeY;
    AcGePoint3d pointer;
    const auto follow = [&](const AcGePoint3d& cursor) {
        AcGePoint3d corner = point = pointer = cursor;
        QString text;
        // Along one axis the other coordinate is 0.
        const auto along = [&](double AcGePoint3d::*axis, double AcGePoint3d::*other, double& size,
                               double first) {
            corner.*other = 0;
            if (box.range) {
                point.*other = 0;
                corner.*axis = point.*axis =
                                   std::min(std::max(cursor.*axis, box.range->first), box.range->second);
            }
            if (box.resizes)
                resize(corner.*axis, size, first);
            text = fixedText(box.resizes ? size : corner.*axis, 1);
        };
        if (box.way == BoxDrag::AlongY) {
            along(&AcGePoint3d::y, &AcGePoint3d::x, box.sizeY, firstY);
        } else if (box.way == BoxDrag::AlongX) {
            along(&AcGePoint3d::x, &AcGePoint3d::y, box.sizeX, firstX);
        } else {
            if (box.resizes) {
                resize(corner.x, box.sizeX, firstX);
                resize(corner.y, box.sizeY, firstY);
            }
            text = box.resizes ? fixedText(box.sizeY, 1) + " x " + fixedText(box.sizeX, 1)
                               : fixedText(corner.x, 1) + " x " + fixedText(corner.y, 1);
        }
        showDraggedValue(text);
        return BuildBoxVectors({corner.x, corner.y, 0},
                               {corner.x + box.sizeX, corner.y + box.sizeY, box.sizeZ});
    };
    if (box.way == BoxDrag::Freely)
        return dragLines(follow);
    // A typed way goes towards the pointer.
    return dragLines(follow, kInvertedLines, [&](double number) {
        const auto axis = box.way == BoxDrag::AlongX ? &AcGePoint3d::x : &AcGePoint3d::y;
        AcGePoint3d typed;
        const bool isBackwards = box.opensBackwards || (!box.resizes && pointer.*axis < 0);
        typed.*axis = isBackwards && number > 0 ? -number : number;
        return typed;
    });
}

void kiv_GR_Draw(LineChain mode, const std::vector<AcGePoint3d>& points, int colour) {
    drawMark({}, mode, points, colour);
}

void drawMark(const MarkPlace& place, LineChain mode, const std::vector<AcGePoint3d>& points, int colour) {
    const size_t step = mode == LineChain::Pairs ? 2 : 1;
    for (size_t i = 0; i + 1 < points.size(); i += step)
        acedGrDraw(points[i], points[i + 1], colour, place);
}

void drawWriting(MarkPlace place, const std::vector<AcGePoint3d>& strokes, const AcGeVector3d& right,
                 const AcGeVector3d& up, int colour) {
    AcDbExtents extents;
    for (const AcGePoint3d& point : strokes)
        extents.addPoint(point);
    place.middle = extents.minPoint + (extents.maxPoint - extents.minPoint) / 2;
    place.right = right.normal();
    place.up = up.normal();
    drawMark(place, LineChain::Pairs, strokes, colour);
}

void kiv_GrdrawCircle(const AcGePoint3d& centre, double radius, bool show) {
    constexpr int kSides = 12;
    std::vector<AcGePoint3d> points;
    for (int i = 0; i <= kSides; ++i) {
        const double angle = i % kSides * 2 * std::numbers::pi / kSides;
        points.push_back(centre + AcGeVector3d{std::cos(angle), std::sin(angle), 0} * radius);
    }
    drawMark({centre, 2 * radius}, LineChain::Joined, points, show ? 2 : 0);
}

namespace {

// What a single pick at the cursor would take, as a whole: the outermost reference around it. The point is on
// the entity, not behind it on the plane where the cursor moves.
AcDbObjectId entityAt(const AcGePoint3d& cursor, AcGePoint3d& point) {
    AcGePoint3d onEntity;
    AcDbObjectId entity;
    AcDbObjectIdArray references;
    if (!acedOsnap(cursor, "nea", onEntity) || acedNEntSelP({}, entity, references, &onEntity) != RTNORM)
        return {};
    point = onEntity;
    return references.empty() ? entity : references.back();
}

bool selectLitUp(const QString& prompt, AcDbObjectId& entity, AcGePoint3d& point) {
    acutPrintf("\n" + prompt);
    entity = {};
    GrEvent event;
    while (acedGrRead(event) && event.type != GrEvent::RightButton) {
        if (event.type != GrEvent::Move && event.type != GrEvent::Pick)
            continue;
        const AcDbObjectId found = entityAt(event.point, point);
        if (!found.isNull() && found != entity) {
            if (!entity.isNull())
                acedRedraw(entity, kUnhighlight);
            acedRedraw(found, kHighlight);
            entity = found;
        }
        if (event.type == GrEvent::Pick && !entity.isNull())
            return true;
    }
    if (!entity.isNull())
        acedRedraw(entity, kUnhighlight);
    entity = {};
    return false;
}

} // namespace

bool kiv_SelectObject(const QString& prompt, AcDbObjectId& entity, AcGePoint3d& point) {
    return systemParameters().Dynamic_Select ? selectLitUp(prompt, entity, point)
                                             : acedEntSel(prompt, entity, &point) == RTNORM;
}

bool kiv_SelectUntilGot(const QString& prompt, AcDbObjectId& entity, AcGePoint3d& point) {
    PromptResult result;
    do {
        result = acedEntSel(prompt, entity, &point);
    } while (result == RTERROR);
    return result == RTNORM;
}

bool askUntilFit(const std::function<bool()>& ask, const std::function<QString()>& faultOf) {
    while (ask()) {
        const QString fault = faultOf();
        if (fault.isEmpty() || !isAnsweredByHand())
            return true;
        hint(fault);
    }
    return false;
}

bool pickFit(const QString& prompt, AcDbObjectId& entity, const std::function<bool(AcDbObjectId)>& isFit,
             const QString& otherwise) {
    bool fits = false;
    const auto faultOf = [&] { return (fits = isFit(entity)) ? QString() : otherwise; };
    return askUntilFit([&] { return acedEntSel(prompt, entity) == RTNORM; }, faultOf) && fits;
}

bool KIV_SelectObject_To_GetType(const QString& prompt, AcDbObjectId& entity, QString& className) {
    AcGePoint3d point;
    return kiv_SelectObject(prompt, entity, point) && kiv_GetPartClassName(entity, className);
}

bool PromptKeyword(const QString& keywords, const QString& prompt, QChar proposed, QChar key, bool& differs) {
    acedInitGet(0, keywords);
    QString answer(proposed);
    const PromptResult result = acedGetString(prompt, answer, false);
    if (result == RTCAN)
        return false;
    if (result == RTKWORD)
        answer = acedGetInput();
    differs = result == RTNONE || answer.isEmpty() || answer[0].toUpper() != key.toUpper();
    return true;
}
