#include "kivoffice/screens/selection/office_parts.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/model/primitive.h"
#include "tests/support/test_root.h"

namespace {

// The selection goes by the names of classes alone, so any part that bears one will do.
struct FoldScreen : KivPrimitive {
    KIV_CLASS(FoldScreen, KivPrimitive)
};
struct FoldScreen1 : FoldScreen {
    KIV_CLASS(FoldScreen1, FoldScreen)
};
struct FsUnitDesignBase : KivPrimitive {
    KIV_CLASS(FsUnitDesignBase, KivPrimitive)
};
struct FoldScreen2 : FsUnitDesignBase {
    KIV_CLASS(FoldScreen2, FsUnitDesignBase)
};

template <class Part> AcDbObjectId drawPart() {
    Part part;
    part.kind = KivPrimitive::Sphere;
    part.radius = 10;
    part.p0 = {};
    part.p1 = {1, 0, 0};
    part.p2 = {0, 1, 0};
    part.p3 = {0, 0, 1};
    EXPECT_TRUE(part.Rebuild());
    return part.GetId();
}

using OfficeParts = Installed;

TEST_F(OfficeParts, AKindOfScreenStandsForItselfAndTheUnitScreensForAllThatDerive) {
    kiv_RegPartPtrFunction(createPartOf<FoldScreen, FoldScreen1, FoldScreen2>);
    drawPart<KivPrimitive>();
    const AcDbObjectId plain = drawPart<FoldScreen>(), derived = drawPart<FoldScreen1>(),
                       unit = drawPart<FoldScreen2>();
    const AcDbObjectIdArray byKind[] = {{}, {plain}, {derived}, {unit}, {}, {unit}, {}};
    for (int kind = 0; kind < int(std::size(byKind)); ++kind) {
        AcDbObjectIdArray ids = {plain};
        EXPECT_EQ(kiv_Office_ssgetPart(ids, KivOffice::ssgetType(kind), true, {}), !byKind[kind].empty());
        EXPECT_EQ(ids, byKind[kind]) << kind;
    }
}

} // namespace
