// The workshop's reports, workbook included: 10,000 different boards against 2,500.
//     bench/reports_bench

#include "bench/report_floor.h"
#include "kivadd/shell/system_parameters.h"

#include <QApplication>

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    const Installation installed;
    qputenv("TMPDIR", installed.root.path().toUtf8()); // the workbooks go with it
    systemParameters().BdNameSort = 1;
    addReportGrowth({
        {"MatList", "MatList\nall\n1"},
        {"BdProcedure", "BdProcedure\nall\n[724] 方案=標准方案 OK"},
        {"BdProcedure by an own scheme", "BdProcedure\nall\n[724] 方案=板式家具 OK"},
        {"CL_MatList", "CL_MatList\nall\n[240] OK"},
    });
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
