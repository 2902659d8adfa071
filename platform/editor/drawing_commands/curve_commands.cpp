#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/drawing_commands/flat_curves.h"
#include "platform/editor/output.h"
#include "platform/editor/ucs.h"
#include "platform/geometry/plane_segments.h"

#include <optional>

namespace {

void add(std::unique_ptr<AcDbEntity> entity) {
    if (entity)
        AcDbDatabase::working().append(std::move(entity));
    else
        reportFault("\n這些點不能構成曲線。");
}

bool askLength(const QString& prompt, const AcGePoint3d& from, double& length, const QString& keywords = {}) {
    acedInitGet(kNoEmpty | kNoZero | kNoNegative, keywords);
    const PromptResult result = acedGetDist(prompt, length, &from);
    return result == RTNORM || result == RTKWORD;
}

void drawLine() {
    AcGePoint3d first, start;
    if (!askPoint("\n第一點:", first))
        return;
    start = first;
    for (int count = 0;; ++count) {
        AcGePoint3d next = first;
        const bool mayClose = count > 1;
        acedInitGet(0, mayClose ? "Close" : "");
        const PromptResult result =
            acedGetPoint(mayClose ? "\n下一點 [閉合(C)]:" : "\n下一點:", next, &start);
        if (result != RTNORM && result != RTKWORD)
            return;
        add(start == next ? nullptr : std::make_unique<AcDbLine>(ucsToWorld(start), ucsToWorld(next)));
        if (result == RTKWORD)
            return;
        start = next;
    }
}

// Draws straight segments and, between "Arc" and "Line", arcs that go on in the direction of the last
// segment.
void drawPolyline() {
    AcGePoint3d first;
    if (!askPoint("\n起點:", first))
        return;
    std::vector<AcDbPolyline::Vertex> vertices{{{first.x, first.y}}};
    bool isArc = false, isClosed = false;
    double direction = 0;
    AcGePoint3d last = first;
    std::optional<AcGePoint3d> middle; // of an arc through three points
    const auto bulgeTo = [&](const AcGePoint3d& point) {
        if (middle)
            return bulgeThrough({last.x, last.y}, {middle->x, middle->y}, {point.x, point.y});
        return isArc ? bulgeAlong(last, direction, point) : 0;
    };
    const Sketching sketching([&](const AcGePoint3d& pointer) {
        std::vector<AcDbPolyline::Vertex> drawn = vertices;
        drawn.back().bulge = bulgeTo(pointer);
        drawn.push_back({{pointer.x, pointer.y}});
        return makeOutline(drawn, first.z, false);
    });
    while (!isClosed) {
        AcGePoint3d next = first;
        acedInitGet(0, isArc ? "Close Line Second" : "Arc Close");
        const PromptResult result = acedGetPoint(
            isArc ? "\n圓弧端點 [閉合(C)/直線(L)/第二點(S)]:" : "\n下一點 [圓弧(A)/閉合(C)]:", next, &last);
        if (result != RTNORM && result != RTKWORD)
            break;
        const QString keyword = result == RTKWORD ? acedGetInput() : QString();
        if (keyword == QLatin1String("Arc") || keyword == QLatin1String("Line")) {
            isArc = !isArc;
            continue;
        }
        if (keyword == QLatin1String("Second")) {
            AcGePoint3d through;
            if (!askPoint("\n圓弧上的第二點:", through, &last))
                break;
            middle = through;
            if (!askPoint("\n圓弧端點:", next, &last))
                break;
        }
        const double bulge = bulgeTo(next);
        middle.reset();
        isClosed = keyword == QLatin1String("Close");
        vertices.back().bulge = bulge;
        if (!isClosed)
            vertices.push_back({{next.x, next.y}});
        direction = acutAngle(last, next) + 2 * std::atan(bulge);
        last = next;
    }
    const auto isFirst = [&](const AcDbPolyline::Vertex& vertex) {
        return vertex.point == vertices[0].point;
    };
    if (vertices.size() > 1)
        add(std::all_of(vertices.begin(), vertices.end(), isFirst)
                ? nullptr
                : makeOutline(vertices, first.z, isClosed));
}

void drawCircle() {
    AcGePoint3d center;
    double radius = 0;
    if (!askPoint("\n圓心:", center))
        return;
    bool isDiameter = false;
    const Sketching sketching([&](const AcGePoint3d& pointer) {
        return makeCircle(center, pointer.distanceTo(center) / (isDiameter ? 2 : 1));
    });
    if (!askLength("\n半徑 [直徑(D)]:", center, radius, "Diameter"))
        return;
    isDiameter = radius == 0;
    if (isDiameter) {
        if (!askLength("\n直徑:", center, radius))
            return;
        radius /= 2;
    }
    add(makeCircle(center, radius));
}

void drawArc() {
    AcGePoint3d start, middle, end;
    if (!askPoint("\n圓弧起點:", start) || !askPoint("\n圓弧上的第二點:", middle, &start))
        return;
    const auto arcTo = [&](const AcGePoint3d& point) {
        return makeArc(start, point,
                       bulgeThrough({start.x, start.y}, {middle.x, middle.y}, {point.x, point.y}));
    };
    const Sketching sketching(arcTo);
    if (askPoint("\n圓弧端點:", end, &middle))
        add(arcTo(end));
}

void drawEllipse() {
    AcGePoint3d first, last;
    if (!askPoint("\n軸的第一端點:", first) || !askPoint("\n軸的另一端點:", last, &first))
        return;
    const AcGePoint3d center = first + (last - first) / 2;
    const auto ellipse = [&](double other) -> std::unique_ptr<AcDbEllipse> {
        AcGeVector3d axis = ucsMatrix() * (last - center);
        if (axis.isZeroLength() || other == 0)
            return nullptr;
        double ratio = other / axis.length();
        if (ratio > 1) {
            axis = ucsNormal().crossProduct(axis) * ratio;
            ratio = 1 / ratio;
        }
        return std::make_unique<AcDbEllipse>(ucsToWorld(center), ucsNormal(), axis, ratio);
    };
    const Sketching sketching(
        [&](const AcGePoint3d& pointer) { return ellipse(pointer.distanceTo(center)); });
    double other;
    if (!askLength("\n到另一軸的距離:", center, other))
        return;
    if (auto curve = ellipse(other))
        add(std::move(curve));
    else
        reportFault("\n軸沒有長度。");
}

void drawRectangle() {
    AcGePoint3d first, last;
    if (!askPoint("\n第一角點:", first))
        return;
    acedInitGet(kNoEmpty);
    if (acedGetCorner("\n另一角點:", first, last) != RTNORM)
        return;
    if (first.x == last.x || first.y == last.y)
        return add(nullptr);
    add(makeOutline({{{first.x, first.y}}, {{last.x, first.y}}, {{last.x, last.y}}, {{first.x, last.y}}},
                    first.z, true));
}

void drawPoint() {
    AcGePoint3d point;
    if (askPoint("\n點:", point))
        add(std::make_unique<AcDbPoint>(ucsToWorld(point)));
}

void askAndAddText(std::unique_ptr<AcDbText> text) {
    AcGePoint3d start;
    double angle = 0;
    if (!askPoint("\n文字起點:", start))
        return;
    acedInitGet(kNoZero | kNoNegative);
    if (!isGiven(acedGetDist("\n字高 <2.5>:", text->height, &start)) ||
        !isGiven(acedGetAngle("\n旋轉角度 <0>:", angle, &start)) ||
        acedGetString("\n文字:", text->textString) != RTNORM)
        return;
    text->position = text->alignmentPoint = ucsToWorld(start);
    text->normal = ucsNormal();
    text->rotation = angle + ucsAngleInPlane();
    add(std::move(text));
}

void drawText() { askAndAddText(std::make_unique<AcDbText>()); }

// A text of which each reference to this drawing gets a copy of its own.
void drawAttributeDefinition() {
    auto definition = std::make_unique<AcDbAttributeDefinition>();
    acedInitGet(kNoEmpty);
    if (acedGetString("\n屬性標記:", definition->tag, false) == RTNORM)
        askAndAddText(std::move(definition));
}

} // namespace

std::vector<Command> curveCommands() {
    return {{{}, "LINE", drawLine},   {{}, "PLINE", drawPolyline},  {{}, "CIRCLE", drawCircle},
            {{}, "ARC", drawArc},     {{}, "ELLIPSE", drawEllipse}, {{}, "RECTANG", drawRectangle},
            {{}, "POINT", drawPoint}, {{}, "TEXT", drawText},       {{}, "ATTDEF", drawAttributeDefinition}};
}
