#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/output.h"
#include "platform/editor/ucs.h"
#include "platform/editor/variables.h"
#include "platform/text_encoding.h"

#include <unordered_map>

namespace {

// Gives those that stay as they are.
AcDbObjectIdArray transformAll(const AcDbObjectIdArray& entities, const AcGeMatrix3d& matrix) {
    AcDbObjectIdArray refused;
    for (AcDbObjectId id : entities) {
        AcDbObjectPointer<AcDbEntity> entity(id, AcDb::kForWrite);
        if (entity && !entity->transformBy(matrix))
            refused.push_back(id);
    }
    if (!refused.empty()) {
        tell(QString("\n有 %1 個物體不能這樣變換。").arg(refused.size()));
        failCommand();
    }
    return refused;
}

// Where a whole group was copied, its copies are a group too. A plain group holds what travels with its first
// entity, whose copy keeps as much of that as was copied. The order stays: a drawer is older than its
// cabinet.
void copyGroups(const AcDbObjectIdArray& originals, const AcDbObjectIdArray& copies) {
    if (originals.size() != copies.size())
        return;
    const bool groupsCount = acedGetVar("pickstyle").toInt() & 1;
    std::unordered_map<AcDbObjectId, AcDbObjectId> copyOf;
    for (size_t i = 0; i < originals.size(); ++i)
        copyOf[originals[i]] = copies[i];
    for (AcDbObjectId id : groupsHolding(originals)) {
        AcDbObjectPointer<AcDbGroup> group(id);
        AcDbObjectIdArray members = group ? group->entities() : AcDbObjectIdArray();
        const bool travels = group->isPlain() && copyOf.contains(members.front());
        const size_t left = std::erase_if(members, [&](AcDbObjectId m) { return !copyOf.contains(m); });
        if (!travels && (left > 0 || !groupsCount || !group->selectable))
            continue;
        AcDbObjectPointer<AcDbGroup> copy(drawing().addGroup({}, group->description), AcDb::kForWrite);
        for (AcDbObjectId member : members)
            copy->append(copyOf[member]);
        for (const auto& [application, list] : group->allXData())
            copy->setXData(*list);
    }
}

void copyAll(const AcDbObjectIdArray& entities, const AcGeMatrix3d& matrix) {
    const AcDbObjectIdArray copies = drawing().deepClone(entities, drawing().modelSpace());
    copyGroups(entities, copies);
    for (AcDbObjectId id : transformAll(copies, matrix))
        drawing().erase(id); // it would lie unnoticed on its original
}

void eraseEntities() {
    AcDbObjectIdArray entities;
    askEntities(entities);
    for (AcDbObjectId id : entities)
        drawing().erase(id);
}

Dragged withPointer(const AcDbObjectIdArray& entities,
                    std::function<AcGeMatrix3d(const AcGePoint3d& pointer)> matrix) {
    return {[&entities] { return inputSource().linesOf(entities); }, std::move(matrix)};
}

// From one point to another, for MOVE and COPY.
bool askWay(const AcDbObjectIdArray& entities, AcGeMatrix3d& matrix) {
    AcGePoint3d from, to;
    if (entities.empty() || !askPoint("\n基點:", from))
        return false;
    const auto wayTo = [&](const AcGePoint3d& point) {
        return AcGeMatrix3d::translation(ucsToWorld(point) - ucsToWorld(from));
    };
    const Dragging dragging(withPointer(entities, wayTo));
    if (!askPoint("\n目標點:", to, &from))
        return false;
    matrix = wayTo(to);
    return true;
}

void moveEntities() {
    AcDbObjectIdArray entities;
    AcGeMatrix3d way;
    if (askEntities(entities) && askWay(entities, way))
        transformAll(entities, way);
}

void copyEntities() {
    AcDbObjectIdArray entities;
    AcGeMatrix3d way;
    if (askEntities(entities) && askWay(entities, way))
        copyAll(entities, way);
}

void rotateEntities() {
    AcDbObjectIdArray entities;
    AcGePoint3d base;
    double angle;
    if (!askEntities(entities) || !askPoint("\n基點:", base))
        return;
    const auto turn = [&](double radians) {
        return AcGeMatrix3d::rotation(radians, ucsNormal(), ucsToWorld(base));
    };
    const Dragging dragging(
        withPointer(entities, [&](const AcGePoint3d& to) { return turn(acutAngle(base, to)); }));
    acedInitGet(kNoEmpty);
    if (acedGetAngle("\n旋轉角度:", angle, &base) == RTNORM)
        transformAll(entities, turn(angle));
}

void scaleEntities() {
    AcDbObjectIdArray entities;
    AcGePoint3d base;
    double factor;
    if (!askEntities(entities) || !askPoint("\n基點:", base))
        return;
    const auto growth = [&](double by) { return AcGeMatrix3d::scaling(by, ucsToWorld(base)); };
    const Dragging dragging(
        withPointer(entities, [&](const AcGePoint3d& to) { return growth(to.distanceTo(base)); }));
    acedInitGet(kNoEmpty | kNoZero | kNoNegative);
    if (acedGetDist("\n比例:", factor, &base) == RTNORM)
        transformAll(entities, growth(factor));
}

void mirrorEntities() {
    AcDbObjectIdArray entities;
    AcGePoint3d first, last;
    if (!askEntities(entities) || !askPoint("\n鏡像線第一點:", first))
        return;
    // Square to the plane of the current system; flat while the line has no length.
    const auto mirrorAt = [&](const AcGePoint3d& point) {
        const AcGeVector3d normal = (ucsToWorld(point) - ucsToWorld(first)).crossProduct(ucsNormal());
        return normal.isZeroLength() ? AcGeMatrix3d::scaling(0)
                                     : AcGeMatrix3d::mirroring(ucsToWorld(first), normal);
    };
    const Dragging dragging(withPointer(entities, mirrorAt));
    bool eraseSource;
    if (!askPoint("\n鏡像線第二點:", last, &first) ||
        !askYesNo("\n刪除原物體? [是(Y)/否(N)] <N>:", false, eraseSource))
        return;
    const AcGeMatrix3d mirror = mirrorAt(last);
    if (mirror.det() == 0)
        reportFault("\n鏡像線沒有長度。");
    else if (eraseSource)
        transformAll(entities, mirror);
    else
        copyAll(entities, mirror);
}

bool readColour(const QString& text, int& colour) {
    bool isNumber;
    colour = text.toInt(&isNumber);
    if (sameText(text, "BYBLOCK"))
        colour = AcDb::kByBlock;
    else if (sameText(text, "BYLAYER"))
        colour = AcDb::kByLayer;
    else
        return isNumber && colour >= AcDb::kByBlock && colour <= AcDb::kByLayer;
    return true;
}

bool changeProperty(AcDbEntity& entity, const QString& property, const QString& value) {
    int colour;
    double scale;
    bool isNumber;
    if (property == "Color") {
        if (!readColour(value, colour))
            return false;
        entity.setColorIndex(colour);
        return true;
    }
    if (property == "LAyer")
        return entity.setLayer(layerName(value));
    if (property == "LType")
        return entity.setLinetype(value);
    scale = value.toDouble(&isNumber);
    if (!isNumber || !(scale > 0))
        return false;
    entity.setLinetypeScale(scale);
    return true;
}

void changeProperties() {
    AcDbObjectIdArray entities;
    if (!askEntities(entities))
        return;
    for (;;) {
        QString property, value;
        acedInitGet(0, "Color LAyer LType ltScale");
        if (acedGetKword("\n要修改的性質 [顏色(C)/圖層(LA)/線型(LT)/線型比例(S)]:", property) != RTNORM ||
            acedGetString("\n新值:", value) != RTNORM)
            return;
        for (AcDbObjectId id : entities) {
            AcDbObjectPointer<AcDbEntity> entity(id, AcDb::kForWrite);
            if (entity && !changeProperty(*entity, property, value)) {
                reportFault("\n沒有這個值:" + value);
                break;
            }
        }
    }
}

} // namespace

std::vector<Command> changeCommands() {
    return {{{}, "ERASE", eraseEntities},    {{}, "MOVE", moveEntities},     {{}, "COPY", copyEntities},
            {{}, "ROTATE", rotateEntities},  {{}, "MIRROR", mirrorEntities}, {{}, "SCALE", scaleEntities},
            {{}, "CHPROP", changeProperties}};
}
