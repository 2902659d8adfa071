#pragma once

// For benchmarks of what is built into a carcass.

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/part_factory.h"
#include "tests/kivedit/carcass.h"

constexpr int kRepeats = 50;

// A new drawing with closets in rows; gives the last.
inline Closet drawClosets(int count, double height = 748) {
    QString script = "NEW\n";
    for (int i = 0; i < count; ++i)
        script += closetScript(636, 500, height, {i % 32 * 700.0, i / 32 * 1000.0, 0});
    run(script);
    return Closet::last();
}

// The yardstick: boards like these, made straight from their numbers, kRepeats times.
inline double plainCopies(const AcDbObjectIdArray& ids) {
    std::vector<std::unique_ptr<Board>> boards;
    for (AcDbObjectId id : ids)
        boards.push_back(openAs<Board>(id));
    return costOf(
        [&] {
            for (int i = 0; i < kRepeats; ++i) {
                AcDbDatabase::working().beginUndoStep();
                for (const auto& b : boards)
                    kiv_MakeBoard(b->name, b->L, b->W, b->H, b->p0, b->p1, b->p2, b->p3, 1);
                AcDbDatabase::working().endUndoStep();
            }
        },
        7);
}
