#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/drawing/groups.h"
#include "tests/kivadd/model/bodies.h"
#include "tests/platform/geometry/near.h"
#include "tests/support/test_root.h"

namespace {

// A flap of two boards, 400 wide and 700 high, and a side that belongs to the same piece of furniture.
struct RandomUnit : Installed {
    const AcDbObjectId lower = board({1000, 0, 0}), upper = board({1000, 0, 350}), side = board({0, 0, 0});

    static AcDbObjectId board(const AcGePoint3d& at) {
        return kiv_MakeBoard("板", 400, 350, 18, at, at + AcGeVector3d(1, 0, 0), at + AcGeVector3d(0, 0, 1),
                             at + AcGeVector3d(0, -1, 0), 7);
    }

    void makeUnit(const QString& motion) {
        run("MakeRandom_Unit\n$1 $2\n" + motion);
        kiv_MakeKivGroup(AcDbDatabase::working().entities(), "柜", false);
    }

    static AcGePoint3d lowCorner(AcDbObjectId id) { return Body(id).extents.minPoint; }

    void expectShut() {
        EXPECT_THAT(lowCorner(lower), Near(AcGePoint3d(1000, -18, 0)));
        EXPECT_THAT(lowCorner(upper), Near(AcGePoint3d(1000, -18, 350)));
        EXPECT_THAT(lowCorner(side), Near(AcGePoint3d(0, -18, 0)));
    }
};

const QString kHinge = "R\n1000,0,0\n1000,0,700";

TEST_F(RandomUnit, TurnsAboutAnAxisGivenInTheUsersSystemAndIsShutAgain) {
    run("UCS\n3\n1000,0,0\n1000,1,0\n1000,0,1");
    makeUnit("R\n0,0,0\n0,700,0");
    run("OpenDrawer\n$1\n-60\n$2\n-30\n<enter>");
    EXPECT_THAT(lowCorner(upper), Near(AcGePoint3d(982, -400, 350)));
    EXPECT_THAT(lowCorner(side), Near(AcGePoint3d(0, -18, 0)));

    run("CloseDrawer\n$1\n$1\n<enter>");
    expectShut();
    EXPECT_TRUE(AcDbDatabase::working().highlightedEntities().empty());
}

TEST_F(RandomUnit, SlidesOnlyAlongItsAxis) {
    makeUnit("S\n1000,0,0\n1000,-100,0");
    run("OpenDrawer\n$1\n50,0\n$1\n<esc>\n<enter>");
    expectShut();
    for (const char* ways :
         {"OpenDrawer\n$1\n0,250\n$1\n0,-50\n<enter>", "OpenDrawer\n$1\n250\n$1\n-50\n<enter>"}) {
        run(ways);
        EXPECT_THAT(lowCorner(upper), Near(AcGePoint3d(1000, -218, 350)));
        run("ResotreAll");
        expectShut();
    }
}

TEST_F(RandomUnit, AMirrorImageOfAnOpenOneShutsToTheMirroredPlace) {
    makeUnit(kHinge);
    run("OpenDrawer\n$1\n-70\n<enter>\nMIRROR\nall\n0,0\n0,1\nN");
    const AcDbObjectId image = AcDbDatabase::working().entities()[4];
    run("OpenDrawer\n$5\n10\n<enter>\nResotreAll");
    expectShut();
    EXPECT_THAT(lowCorner(image), Near(AcGePoint3d(-1400, -18, 0)));
}

TEST_F(RandomUnit, ScalingAnOpenOneLengthensItsWayButKeepsItsAngle) {
    makeUnit(kHinge);
    for (const char* opening : {"OpenDrawer\n$1\n-60\n<enter>\n",
                                "SetUnitMobile\n$1\nS\n0,0\n0,-1\nOpenDrawer\n$1\n0,60\n<enter>\n"}) {
        run(QString(opening) + "SCALE\nall\n0,0\n2\nResotreAll");
        EXPECT_THAT(lowCorner(upper), Near(AcGePoint3d(2000, -36, 700)));
        run(QString(opening) + "SCALE\nall\n0,0\n0.5\nResotreAll");
        expectShut();
    }
}

TEST_F(RandomUnit, MovesAsOneWhileGroupSelectionIsOff) {
    makeUnit(kHinge);
    const QString off = "SETVAR\npickstyle\n0\n";
    run(off + "OpenDrawer\n$1\n-90\n<enter>");
    EXPECT_THAT(lowCorner(upper), Near(AcGePoint3d(982, -400, 350)));
    run(off + "ResotreAll");
    expectShut();
}

TEST_F(RandomUnit, OneInsideAnotherKeepsItsOwnMotion) {
    run("MakeRandom_Unit\n$2\n" + kHinge);
    makeUnit("S\n1000,0,0\n1000,-100,0");
    run("OpenDrawer\n$1\n0,200\n$2\n-90\n<enter>");
    EXPECT_THAT(lowCorner(lower), Near(AcGePoint3d(1000, -218, 0)));
    EXPECT_THAT(lowCorner(upper), Near(AcGePoint3d(982, -600, 350)));
    run("ResotreAll");
    expectShut();
}

TEST_F(RandomUnit, ANewMotionCountsFromWhereItStands) {
    makeUnit(kHinge);
    run("OpenDrawer\n$1\n-90\n<enter>");
    EXPECT_TRUE(run("SetUnitMobile\n$1\nS\n0,0,0\n0,0,0").contains("兩點不能相同!"));
    run("SetUnitMobile\n$3\nSetUnitMobile\n$1\nS\n0,0,0\n0,0,1\nOpenDrawer\n$2\n0,100\n<enter>");
    EXPECT_THAT(lowCorner(lower), Near(AcGePoint3d(982, -400, 100)));
    run("ResotreAll");
    EXPECT_THAT(lowCorner(lower), Near(AcGePoint3d(982, -400, 0)));
}

} // namespace
