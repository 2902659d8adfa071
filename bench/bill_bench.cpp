// The bill of materials: 10,000 different boards against 2,500, and its gathering against opening each part.
//     bench/bill_bench

#include "bench/report_floor.h"
#include "kivadd/model/part_factory.h"
#include "kivedit/reports/bill/detail_rows.h"

#include <QApplication>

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

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    const Installation installed;
    qputenv("TMPDIR", installed.root.path().toUtf8()); // the workbooks go with it
    addReportGrowth({
        {"DetailTable as a workbook", "DetailTable\n[392] 1036=on OK\nall\n[617] OK\n<esc>"},
        {"DetailTable drawn, and undone", "DetailTable\n[392] 1036=off OK\nall\n[617] OK\n0,0\nU"},
    });
    addTarget("gathering and merging", 3, gatheringAgainstOpening);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
