#include "kivoffice/screens/units/column_heights.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivoffice/screens/columns/column_file.h"
#include "kivoffice/screens/columns/column_placing.h"
#include "platform/drawing/database.h"

#include <limits>

namespace {

constexpr double kTouching = 1, kOneStorey = 1000; // the next may have the same screens at the same place

bool isAt(const AcGePoint3d& a, const AcGePoint3d& b) {
    return kiv_Point3dTo2d(a).distanceTo(kiv_Point3dTo2d(b)) < kTouching && std::abs(a.z - b.z) < kOneStorey;
}

AcDbObjectIdArray entitiesAt(const AcGePoint3d& place) {
    constexpr double kAnyHeight = std::numeric_limits<double>::max();
    AcDbExtents around;
    around.addPoint({place.x - kTouching, place.y - kTouching, -kAnyHeight});
    around.addPoint({place.x + kTouching, place.y + kTouching, kAnyHeight});
    return AcDbDatabase::working().entitiesNear(around);
}

std::array<AcGePoint3d, 2> endsOf(const FsUnitDesignBase& screen) {
    const SegUnit unit = screen.GetSegUnitData();
    return {startOf(unit).end, finishOf(unit).end};
}

// Above the foot of a column. None when something else than a single screen begins there.
std::optional<double> screenHeightAt(const AcGePoint3d& socket) {
    for (AcDbObjectId id : entitiesAt(socket)) {
        const auto screen = openAs<FsUnitDesignBase>(id);
        if (screen &&
            std::ranges::any_of(endsOf(*screen), [&](const auto& end) { return isAt(end, socket); }))
            return screen->GetSegUnitData().startPt.z + screen->GetHeightAt(socket) - socket.z;
    }
    return {};
}

// None when the column joins something else than single screens, or its style has no such column any more.
std::optional<double> heightByRule(const FsColoum& column) {
    std::vector<double> heights;
    for (const ColumnSocket& socket : column.sockets) {
        if (const std::optional<double> height = screenHeightAt(socket.point))
            heights.push_back(*height);
    }
    StandingColumn rule;
    QString drawing;
    if (heights.size() < column.sockets.size() ||
        !kiv_GetColoumDwgNameAndDeltaH(column.style, column.type, drawing, rule.heightRef, rule.deltaH))
        return {};
    if (heights.size() == 1) // a trim at a free end
        rule.heightRef = heightReference(0);
    return rule.heightBeside(heights);
}

bool standsByRule(const FsColoum& column) {
    constexpr double kSameHeight = 0.1;
    const std::optional<double> height = heightByRule(column);
    return height && std::abs(*height - column.height) < kSameHeight;
}

} // namespace

AcDbObjectIdArray columnsByRule(AcDbObjectId screen) {
    AcDbObjectIdArray columns;
    const auto drawn = openAs<FsUnitDesignBase>(screen);
    if (!drawn)
        return columns;
    for (const AcGePoint3d& end : endsOf(*drawn)) {
        std::ranges::copy_if(entitiesAt(end), std::back_inserter(columns), [&](AcDbObjectId id) {
            const auto column = openAs<FsColoum>(id);
            return column &&
                   std::ranges::any_of(column->sockets,
                                       [&](const ColumnSocket& socket) { return isAt(socket.point, end); }) &&
                   standsByRule(*column);
        });
    }
    return columns;
}

void fitToScreens(const AcDbObjectIdArray& columns) {
    for (AcDbObjectId id : columns) {
        const auto column = openAs<FsColoum>(id);
        if (const std::optional<double> height = heightByRule(*column)) {
            column->ChangeHeight(*height);
            column->SetColoumXdata();
        }
    }
}
