// The workshop's reports, workbook included: 10,000 different boards against 2,500.
//     bench/reports_bench

#include "bench/report_floor.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/system_parameters.h"
#include "kivedit/reports/bill/detail_rows.h"
#include "platform/editor/paths.h"

static double feedingPartDrawings(int count) {
    for (AcDbObjectId id : drawDifferentBoards(count))
        addPartDrawing({.name = id.handle()}, id);
    return costOf([] { run("MatList\n[253] 2d OK\n[248] 全選 OK\n1"); });
}

// Among the boards of the last drawing that was made.
static Costs gatheringAgainstOpening() {
    const AcDbObjectIdArray boards = AcDbDatabase::working().entities();
    const auto gather = [&] {
        DetailLists lists;
        GatherDetailItems(boards, 1, lists);
        MergeDetailItems(lists);
    };
    const auto open = [&] {
        std::unique_ptr<FurniturePart> part;
        for (AcDbObjectId id : boards)
            KIV_OpenPart(part, id);
    };
    return {costOf(gather), costOf(open)};
}

void addTargets() {
    qputenv("TMPDIR", installRoot().toUtf8()); // the workbooks go with it
    systemParameters().BdNameSort = 1;
    addReportGrowth({
        {"DetailTable as a workbook", "DetailTable\n[392] 1036=on OK\nall\n[617] OK\n<esc>"},
        {"DetailTable drawn, and undone", "DetailTable\n[392] 1036=off OK\nall\n[617] OK\n0,0\nU"},
        {"MatList", "MatList\nall\n1"},
        {"BdProcedure", "BdProcedure\nall\n[724] 方案=標准方案 OK"},
        {"BdProcedure by an own scheme", "BdProcedure\nall\n[724] 方案=板式家具 OK"},
        {"CL_MatList", "CL_MatList\nall\n[240] OK"},
        {"PriceList", "PriceList\nall\n1\n[621] 1089=on OK\n[617] OK"},
    });
    addTarget("the bill gathered and merged, against opening each part", 3, gatheringAgainstOpening);
    addTarget("MatListOfPartDrawings", 5, [] {
        return Costs{feedingPartDrawings(10000), feedingPartDrawings(2500)};
    });
}
