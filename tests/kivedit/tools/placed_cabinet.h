#pragma once

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <numbers>

using testing::HasSubstr;
using testing::Not;

// A cabinet 800 wide, 300 deep and 600 high: $1 and $2 are its sides, $3 its bottom, $4 its top. It is a
// grouped copy that stands turned and far from the origin, and the user has a coordinate system of his own.
class PlacedCabinet : public Installed {
protected:
    PlacedCabinet() {
        run("NEW");
        withAnswers("", [] {
            addBoard("左側板", "S1", 300, 600, {0, 0, 0}, kY, kZ, {});
            addBoard("右側板", "S2", 300, 600, {782, 0, 0}, kY, kZ, {});
            addBoard("底板", "", 764, 300, {18, 0, 0}, kX, kY, {});
            addBoard("頂板", "T", 764, 300, {18, 0, 582}, kX, kY, {});
            kiv_MakeKivGroup(drawing().entities(), "柜", false);
        });
        run("COPY\n$1\n0,0\n5000,3000\nERASE\n$1\nROTATE\n$1\n5000,3000\n37\n"
            "UCS\n3\n100,200,300\n@1,2,0\n@0,0,1");
        userSystem = ucsMatrix();
    }

    // Whatever happened, the user can go on as before.
    void expectNothingLeftOver() const {
        EXPECT_TRUE(drawing().highlightedEntities().empty());
        EXPECT_TRUE(temporaryVectors().empty());
        for (const AcGePoint3d& point : {AcGePoint3d{}, {1, 2, 3}})
            EXPECT_EQ(ucsToWorld(point), userSystem * point);
        for (AcDbObjectId group : drawing().groups())
            EXPECT_TRUE(AcDbObjectPointer<AcDbGroup>(group)->selectable);
    }

    static AcGeMatrix3d place() {
        return AcGeMatrix3d::translation({5000, 3000, 0}) *
               AcGeMatrix3d::rotation(37 * std::numbers::pi / 180, kZ);
    }

    // 18 thick; given in the cabinet's own coordinates.
    static AcDbObjectId addBoard(const QString& name, const QString& number, double L, double W,
                                 const AcGePoint3d& p0, const AcGeVector3d& x, const AcGeVector3d& y,
                                 const AcGeMatrix3d& at = place()) {
        const AcDbObjectId id = kiv_MakeBoard(name, L, W, 18, at * p0, at * (p0 + x * 100),
                                              at * (p0 + y * 100), at * (p0 + x.crossProduct(y) * 100), 1);
        openAs<Board>(id)->SetPartNo(number, true);
        return id;
    }

    // Over the whole front, hinged on the left.
    static AcDbObjectId addDoor() {
        const auto at = [](double x, double y, double z) { return place() * AcGePoint3d{x, y, z}; };
        return kiv_MakeRotateBoard("門", 800, 600, 18, at(0, 0, 0), at(100, 0, 0), at(0, 0, 100),
                                   at(0, -100, 0), 0, at(0, -18, 0), at(0, -18, 600), {});
    }

    // With two eccentrics.
    static void join(int lying, int side) {
        run(QString(
                "BiasDowelFix\n$%1\n$%2\n<enter>\n<enter>\n[偏心連接件 + 圓榫 定位] 只布置偏心件 數量=2 OK")
                .arg(lying)
                .arg(side));
    }

    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }
    static AcDbObjectId entity(int place) { return drawing().entities().at(place - 1); }
    static std::string printed(const QString& script) { return run(script).toStdString(); }
    void saveAndOpen() {
        run("SAVEAS\n" + path("cabinet.dxf") + "\nNEW\nOPEN\n" + path("cabinet.dxf"));
        userSystem = ucsMatrix();
    }

    // Something about each board of the drawing, with blanks between.
    static std::string ofBoards(const std::function<QString(Board&)>& describe) {
        QStringList texts;
        for (AcDbObjectId id : drawing().entities()) {
            if (const auto board = openAs<Board>(id); board && !describe(*board).isEmpty())
                texts << describe(*board);
        }
        return texts.join(' ').toStdString();
    }
    static std::string litBoards() {
        return ofBoards([](Board& board) {
            return AcDbObjectPointer<AcDbEntity>(board.id)->isHighlighted() ? board.name : QString();
        });
    }

    static constexpr AcGeVector3d kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};
    AcGeMatrix3d userSystem;
};
