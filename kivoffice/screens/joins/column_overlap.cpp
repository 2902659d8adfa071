/*
 * Looks for columns that stand closer together in plan than a least distance. The columns are
 * taken one by one and compared with those already passed, which are kept sorted by x, so that
 * only a narrow strip has to be measured.
 */
#include "kivoffice/screens/joins/column_overlap.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/picking/picking.h"
#include "kivoffice/screens/columns/column.h"
#include "kivoffice/screens/selection/office_parts.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"

#include <map>

bool kiv_FsColoum_OverLay(const AcDbObjectIdArray& parts) {
    constexpr double kLeastDistance = 200, kMarkRadius = 600;
    std::multimap<double, AcGePoint3d> placesByX;
    for (AcDbObjectId id : metered("正在做柱重疊檢查,請稍侯!", parts)) {
        const auto column = openAs<FsColoum>(id);
        // The first socket stands for the column's place, so a column without sockets can't be
        // compared.
        if (!column || column->sockets.empty())
            continue;
        // Without z the distance is measured in plan, and columns at different heights still count
        // as overlapping.
        const AcGePoint3d place{column->sockets.front().point.x, column->sockets.front().point.y};
        const auto isNear = [&](const auto& other) {
            return other.second.distanceTo(place) < kLeastDistance;
        };
        // With x = 1000 only places from x = 800 to 1200 are measured. The strip is just a first
        // sieve: a place inside it may still be far off in y. Exactly 200 apart is no overlap.
        if (std::any_of(placesByX.lower_bound(place.x - kLeastDistance),
                        placesByX.upper_bound(place.x + kLeastDistance), isNear)) {
            kiv_SETWCS();
            messageBox("有轉接柱或收邊重疊!");
            column->highlight();
            kiv_GrdrawCircle(place, kMarkRadius, true);
            return true;
        }
        placesByX.emplace(place.x, place);
    }
    return false;
}

void kiv_FsColoumOverLay() {
    AcDbObjectIdArray columns;
    if (kiv_Office_ssgetPart(columns, KivOffice::ssgetType::FsColoum, true, {}) &&
        !kiv_FsColoum_OverLay(columns))
        messageBox("無轉接柱或收邊重疊!");
}
