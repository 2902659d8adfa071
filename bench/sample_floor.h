#pragma once

// The installed program with a floor of boards, for benchmarks of whole commands.

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "platform/drawing/database.h"
#include "platform/editor/input.h"
#include "platform/editor/installation.h"
#include "platform/editor/modules.h"
#include "tests/support/built_files.h"

#include <QTemporaryDir>
#include <QTextStream>

#include <stdexcept>

inline void run(QString script, const std::function<bool()>& start = {}) {
    QString printed;
    QTextStream in(&script), out(&printed);
    if (runScript(in, out, false, start) != 0)
        throw std::runtime_error(printed.toStdString());
}

struct Installation {
    Installation() {
        prepareRoot(root.path(), dataFolder(), moduleFolder());
        run({}, [] { return acedArxLoad("kivadd.arx"); });
    }
    ~Installation() { unloadModules(); }

    QTemporaryDir root;
};

enum class Edges { Plain, Banded };

// A new working drawing with boards in rows, each with a block of its own.
inline AcDbObjectIdArray drawFloor(int count, Edges edges = Edges::Plain) {
    run("NEW");
    const int inRow = int(std::sqrt(count));
    AcDbDatabase& drawing = AcDbDatabase::working();
    drawing.beginUndoStep();
    for (int i = 0; i < count; ++i) {
        GeneralBoard board;
        const AcGePoint3d at{i % inRow * 700.0, i / inRow * 500.0, 0};
        board.SetValue(600, 400, 18, at, at + AcGeVector3d::kXAxis, at + AcGeVector3d::kYAxis,
                       at + AcGeVector3d::kZAxis);
        for (int side = 0; edges == Edges::Banded && side < 4; ++side) {
            tagOneSegEdgeData band;
            band.kind = kSealStrip;
            band.styles.style6.width = 2;
            band.from = side;
            band.to = (side + 1) % 4;
            board.sealEdge.segments.resize(side);
            board.sealEdge.segments.push_back(band);
        }
        board.Rebuild();
    }
    drawing.endUndoStep();
    return drawing.entities();
}

inline void rebuildAll(const AcDbObjectIdArray& parts) {
    AcDbDatabase::working().beginUndoStep();
    for (AcDbObjectId part : parts)
        openAs<FurniturePart>(part)->Rebuild();
    AcDbDatabase::working().endUndoStep();
}
