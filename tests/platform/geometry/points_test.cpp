#include "near.h"

using std::numbers::pi;

TEST(Vectors, MeasureTheAngleAboutAReferenceAllTheWayRound) {
    AcGeVector3d x = AcGeVector3d::kXAxis, up = AcGeVector3d::kZAxis;
    for (double angle : {0.0, 0.3, pi / 2, pi, 4.0, 6.2}) {
        AcGeVector3d turned = AcGeVector3d(x).rotateBy(angle, up);
        EXPECT_NEAR(x.angleTo(turned, up), angle, 1e-12);
        EXPECT_NEAR(x.angleTo(turned, -up), angle == 0 ? 0 : 2 * pi - angle, 1e-12);
        EXPECT_NEAR(x.angleTo(turned), std::min(angle, 2 * pi - angle), 1e-12);
    }
    // Rounding in the sixteenth digit is no full turn.
    EXPECT_LT(x.angleTo({1, -1e-16, 0}, up), 1e-9);
}

TEST(Vectors, CompareDirectionsWithinTheToleranceThatTheCallNames) {
    AcGeVector3d x = AcGeVector3d::kXAxis, slightly{100, 0.5, 0}, none;
    AcGeTol loose{0.01, 0.01};
    EXPECT_FALSE(x.isParallelTo(slightly));
    EXPECT_TRUE(x.isParallelTo(slightly, loose));
    EXPECT_TRUE(x.isParallelTo(-slightly, loose));
    EXPECT_FALSE(x.isCodirectionalTo(-slightly, loose));
    EXPECT_TRUE(slightly.isPerpendicularTo(AcGeVector3d::kYAxis, loose));
    for (const AcGeVector3d& v : {x, none})
        EXPECT_FALSE(none.isParallelTo(v) || none.isCodirectionalTo(v) || none.isPerpendicularTo(v));
    EXPECT_THAT(none.normal(), Near(none));
}

TEST(Vectors, HaveOnePerpendicularForEachDirection) {
    std::vector<AcGeVector3d> vectors{{0, 0, 1}, {0, 0, -5}, {3, 0, 0}, {0, 2, 0}, {1, 1, 1}, {0.001, 0, 1}};
    for (const AcGeVector3d& v : vectors) {
        EXPECT_NEAR(v.perpVector().length(), 1, 1e-12);
        EXPECT_TRUE(v.isPerpendicularTo(v.perpVector()));
        EXPECT_THAT((v * 7).perpVector(), Near(v.perpVector()));
    }
    EXPECT_THAT(AcGeVector3d::kZAxis.perpVector(), Near(AcGeVector3d::kXAxis));
    EXPECT_THAT((-AcGeVector3d::kYAxis).perpVector(), Near(AcGeVector3d::kXAxis));
}

TEST(Points, AreFoundByDirectionAndDistanceInPlan) {
    AcGePoint3d p{10, 20, 5};
    AcGePoint3d q = acutPolar(p, 1.5 * pi, 4);
    EXPECT_THAT(q, Near(AcGePoint3d{10, 16, 5}));
    EXPECT_NEAR(acutAngle(p, q), 1.5 * pi, 1e-12);
    EXPECT_EQ(acutAngle(p, p), 0);
}

TEST(Matrix, UndoesAFrameWhoseAxesAreNeitherSquareNorUnit) {
    AcGeMatrix3d frame;
    frame.setCoordSystem({100, 200, 300}, {1, 0, 0}, {0.6, 0.8, 0}, {0, 0, 2});
    for (const AcGePoint3d& p : {AcGePoint3d{}, {1, 2, 3}, {-500, 40, 8}})
        EXPECT_THAT(frame.inverse() * (frame * p), Near(p));
    EXPECT_THAT(frame * AcGePoint3d(0, 1, 0), Near(AcGePoint3d{100.6, 200.8, 300}));

    AcGeMatrix3d flat;
    flat.setCoordSystem({1, 1, 1}, {1, 0, 0}, {1, 0, 0}, {}); // from points that coincide
    EXPECT_THAT(flat.inverse() * AcGePoint3d(4, 5, 6), Near(AcGePoint3d{4, 5, 6}));
}

TEST(Matrix, CarriesOneFrameOntoAnother) {
    AcGeVector3d x = AcGeVector3d::kXAxis, y = AcGeVector3d::kYAxis, z = AcGeVector3d::kZAxis;
    AcGeMatrix3d m;
    m.setToAlignCoordSys({10, 0, 0}, x, y, z, {0, 0, 50}, y, z, x);
    EXPECT_THAT(m * AcGePoint3d(11, 2, 3), Near(AcGePoint3d{3, 1, 52}));
}

TEST(Matrix, MovesTurnsMirrorsAndScalesAboutAPlace) {
    AcGePoint3d p{3, 1, 7}, center{2, 1, 0};
    struct {
        AcGeMatrix3d matrix;
        AcGePoint3d image;
        double det;
    } cases[] = {
        {AcGeMatrix3d::translation({1, 2, 3}), {4, 3, 10}, 1},
        {AcGeMatrix3d::rotation(pi / 2, AcGeVector3d::kZAxis, center), {2, 2, 7}, 1},
        {AcGeMatrix3d::mirroring(center, {5, 0, 0}), {1, 1, 7}, -1},
        {AcGeMatrix3d::scaling(2, center), {4, 1, 14}, 8},
        {AcGeMatrix3d::scaling(AcGeScale3d{1, 1, -1}, center), {3, 1, -7}, -1},
        {AcGeMatrix3d::translation({1, 0, 0}) * AcGeMatrix3d::scaling(3), {10, 3, 21}, 27},
    };
    for (const auto& c : cases) {
        EXPECT_THAT(c.matrix * p, Near(c.image));
        EXPECT_NEAR(c.matrix.det(), c.det, 1e-9);
    }
}
