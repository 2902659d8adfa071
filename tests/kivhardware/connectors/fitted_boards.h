#pragma once

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/connectors/bias_connector.h"
#include "kivhardware/connectors/dowel.h"
#include "partvault/catalogue/catalogue.h"
#include "tests/support/entity_sizes.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using Texts = std::vector<std::string>;

// Its bolt runs 8 below the cam's face, so in a board of 18 the two faces can be told apart.
inline const tagHwLabel kEccentric = {"偏心件", "PX-16", "15x12.5"};
inline const tagHwLabel kDowel = {"圓榫", "YS-0830", "8x30"};

inline QString coordinates(const auto& p) {
    const auto number = [](double value) { return kiv_FtoS(std::round(value * 100) / 100 + 0.0, 2); };
    return number(p.x) + ',' + number(p.y) + ',' + number(p.z);
}

// Kind, mouth, direction, diameter and depth.
inline Texts described(const Holes& holes, const AcGeMatrix3d& moved = {}) {
    Texts texts;
    for (const tagHole& hole : holes) {
        texts.push_back(QString("%1 at %2 to %3 %4x%5")
                            .arg(hole.kind)
                            .arg(coordinates(moved * hole.centre),
                                 coordinates(moved * (hole.axisPoint - hole.centre).normal()))
                            .arg(hole.radius * 2)
                            .arg(hole.depth)
                            .toStdString());
    }
    return texts;
}

inline Holes holesIn(AcDbObjectId id) {
    const auto board = openAs<Board>(id);
    return board && board->GetHoles() ? board->holes : Holes();
}

inline std::string cornersOf(AcDbObjectId id) {
    const AcDbExtents box = extentsOf(id);
    return (coordinates(box.minPoint) + ' ' + coordinates(box.maxPoint)).toStdString();
}

inline void buildBoard(Board& board, double L, double W, const AcGePoint3d& p0, const AcGeVector3d& x,
                       const AcGeVector3d& y) {
    board.SetId({});
    board.SetValue(L, W, 18, p0, p0 + x * 100, p0 + y * 100, p0 + x.crossProduct(y) * 100);
    ASSERT_TRUE(board.Rebuild());
}

// A shelf ($1) that ends with its face 2, at x = 600, against a side ($2).
class FittedBoards : public Installed {
protected:
    FittedBoards() { startAgain(); }

    void startAgain() {
        run("NEW");
        buildBoard(shelf, 600, 400, {}, {1, 0, 0}, {0, 1, 0});
        buildBoard(side, 400, 800, {600, 0, -100}, {0, 1, 0}, {0, 0, 1});
    }

    AcDbObjectId addEccentric(double position, bool realModel = false) {
        BiasConnector fitting;
        fitting.realModel = realModel;
        withAnswers("", [&] {
            EXPECT_TRUE(fitting.PrePareHWData(kEccentric, {shelf.id, side.id}, &shelf, 2, true, position));
            EXPECT_TRUE(fitting.Place());
        });
        return fitting.id;
    }

    AcDbObjectId addDowel(double position) {
        Dowel fitting;
        withAnswers("", [&] {
            EXPECT_TRUE(fitting.PrePareHWData(kDowel, {shelf.id, side.id}, &shelf, 2, true, position, 7));
            EXPECT_TRUE(fitting.Place());
        });
        return fitting.id;
    }

    static std::string printed(const QString& script) { return run(script).toStdString(); }
    static void changeCatalogue(const QString& sql) { ASSERT_TRUE(hwDatabase().execute(sql)); }

    GeneralBoard shelf, side;
};
