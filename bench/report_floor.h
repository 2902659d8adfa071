#pragma once

// The workshop's reports over many boards, no two of them alike.

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "tests/kivedit/part_drawings.h"

// A new working drawing. All boards are banded, and every fourth is veneered.
inline AcDbObjectIdArray drawDifferentBoards(int count) {
    run("NEW");
    AcDbDatabase& drawing = AcDbDatabase::working();
    drawing.beginUndoStep();
    for (int i = 0; i < count; ++i) {
        SampleBoard board{.name = QString("板%1").arg(i * 7919 % count),
                          .code = QString("A%1").arg(i * 104729 % count),
                          .L = 300.0 + i % 100,
                          .W = 200.0 + i / 100,
                          .bands = {tape(0, 2)},
                          .at = {i % 100 * 500.0, i / 100 * 400.0, 0}};
        if (i % 4 == 0)
            board.layers = {veneer(), chipboard(), veneer()};
        addSolidBoard(board);
    }
    drawing.endUndoStep();
    return drawing.entities();
}

struct Report {
    const char* name;
    QString script; // left to itself, the question for the path is cancelled: a temporary workbook is written
};

// 10,000 boards against 2,500. The two drawings are made once for all reports.
inline void addReportGrowth(const std::vector<Report>& reports) {
    const auto costsAmong = [&](int boards) {
        drawDifferentBoards(boards);
        std::vector<double> costs;
        for (const Report& report : reports)
            costs.push_back(costOf([&] { run(report.script); }));
        return costs;
    };
    const std::vector<double> few = costsAmong(2500), many = costsAmong(10000);
    for (size_t i = 0; i < reports.size(); ++i)
        addTarget(reports[i].name, 6, [costs = Costs{many[i], few[i]}] { return costs; });
}
