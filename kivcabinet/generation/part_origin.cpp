#include "kivcabinet/generation/part_origin.h"

#include "kivcabinet/model/project_runs.h"
#include "platform/drawing/database.h"
#include "platform/drawing/part_hooks.h"

namespace {

const QString kAccessory = "KIV_KITCHEN_ACCESSORY";
constexpr int kVersion = 1;

// Points follow their part, so these four tell how it has been moved, turned and mirrored.
constexpr AcGePoint3d kAxes[] = {{0, 0, 0}, {1000, 0, 0}, {0, 1000, 0}, {0, 0, 1000}};

AcDbDatabase& drawing() { return AcDbDatabase::working(); }

// A text, so that a copy keeps that of its original.
QString nameOf(AcDbObjectId part) { return '#' + part.handle(); }

// The parts there of the kitchen on which it was put.
AcDbObjectIdArray partsUnder(const AcDbEntity& accessory) {
    AcDbExtents box;
    if (!accessory.hasXData(kAccessory) || !accessory.getGeomExtents(box))
        return {};
    XDataReader list(accessory.xData(kAccessory));
    list.skip(2); // application and version
    const QString run = list.text();
    AcDbObjectIdArray parts = drawing().entitiesNear(box);
    std::erase_if(parts, [&](AcDbObjectId part) {
        const std::optional<PartOrigin> origin = originOf(part);
        return !origin || origin->run != run;
    });
    return parts;
}

} // namespace

PartsOfRun::PartsOfRun(const KitchenCabinet& run, int cell)
    : run(identityOf(run)), cell(cell), before(drawing().lastEntity()) {}

PartsOfRun::~PartsOfRun() {
    drawing().registerApplication(kKitchenMark);
    int number = 0;
    for (AcDbObjectId id : drawing().entitiesAfter(before)) {
        const AcDbObjectPointer<AcDbEntity> part(id, AcDb::kForWrite);
        ResbufList list{{XCode::Application, kKitchenMark},
                        {XCode::Short, kVersion},
                        {XCode::Text, run},
                        {XCode::Short, cell},
                        {XCode::Long, number++}};
        for (const AcGePoint3d& point : kAxes)
            list.emplace_back(XCode::WorldPoint, point);
        list.emplace_back(XCode::Text, nameOf(id));
        part->setXData(list);
    }
}

std::optional<PartOrigin> originOf(AcDbObjectId part) {
    const AcDbObjectPointer<AcDbEntity> entity(part);
    if (!entity)
        return {};
    XDataReader list(entity->xData(kKitchenMark));
    list.skip(2); // application and version
    PartOrigin origin{list.text(), list.integer(), list.integer(XCode::Long)};
    const AcGePoint3d at = list.point(), x = list.point(), y = list.point(), z = list.point();
    if (!list.ok())
        return {};
    const double length = kAxes[1].x;
    origin.way.setCoordSystem(at, (x - at) / length, (y - at) / length, (z - at) / length);
    origin.isOriginal = list.text() == nameOf(part);
    return origin;
}

AcDbObjectIdArray partsWithOrigin() { return drawing().entitiesWithXData(kKitchenMark); }

void takeOverOrigin(AcDbObjectId part, AcDbObjectId former) {
    const std::optional<PartOrigin> origin = originOf(former);
    const AcDbObjectPointer<AcDbEntity> entity(part, AcDb::kForWrite);
    if (!origin || !entity) // a part that couldn't be made
        return;
    ResbufList list = AcDbObjectPointer<AcDbEntity>(former)->xData(kKitchenMark);
    if (origin->isOriginal)
        list.back().value = nameOf(part);
    entity->setXData(list);
}

AcGePoint3d middleOf(AcDbObjectId part) {
    AcDbExtents box;
    AcDbObjectPointer<AcDbEntity>(part)->getGeomExtents(box);
    return box.minPoint + (box.maxPoint - box.minPoint) / 2;
}

void putOnKitchen(AcDbObjectId accessory, AcDbObjectId board) {
    const std::optional<PartOrigin> origin = originOf(board);
    const AcDbObjectPointer<AcDbEntity> entity(accessory, AcDb::kForWrite);
    if (!origin || !entity)
        return;
    drawing().registerApplication(kAccessory);
    entity->setXData(
        {{XCode::Application, kAccessory}, {XCode::Short, kVersion}, {XCode::Text, origin->run}});
}

QString runUnder(const AcDbEntity& accessory) {
    const AcDbObjectIdArray parts = partsUnder(accessory);
    return parts.empty() ? QString() : originOf(parts.front())->run;
}

bool carryAccessories(const AcDbObjectIdArray& parts) {
    return std::ranges::any_of(drawing().entitiesWithXData(kAccessory), [&](AcDbObjectId accessory) {
        const AcDbObjectIdArray under = partsUnder(*AcDbObjectPointer<AcDbEntity>(accessory));
        return std::ranges::find_first_of(under, parts) != under.end();
    });
}
