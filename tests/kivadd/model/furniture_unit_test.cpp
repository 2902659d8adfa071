#include "kivadd/model/furniture_unit.h"

#include "tests/kivadd/model/model_drawing.h"

namespace {

// Reads itself from the first member of its group, as drawers do.
class Drawer : public FurnitureUnit {
public:
    KIV_CLASS(Drawer, FurnitureUnit)

    void PrepareObject() override {}
    bool FromObjectId(AcDbObjectId entity) override {
        id = entity;
        const AcDbObjectPointer<AcDbGroup> group(entity);
        const AcDbObjectIdArray members = group ? group->entities() : AcDbObjectIdArray();
        keyEntity = members.empty() ? AcDbObjectId() : members.front();
        return !members.empty();
    }
    ResbufList PrepareXData() const override {
        ResbufList list = FurnitureUnit::PrepareXData();
        list.emplace_back(XCode::Distance, shift);
        return list;
    }
};

TEST_F(ModelDrawing, AUnitRemembersHowFarItIsOpen) {
    const AcDbObjectId front = addLine(), group = drawing().addGroup({});
    AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->append(front);
    Drawer drawer;
    drawer.SetId(group);
    EXPECT_TRUE(drawer.SetShift(350));
    EXPECT_EQ(listOf(front, "KIV_FURPART").back(), resbuf(1042, 350.0));

    const AcDbObjectPointer<AcDbEntity> entity(front);
    EXPECT_TRUE(drawer.highlight());
    EXPECT_TRUE(entity->isHighlighted());
    EXPECT_TRUE(drawer.unhighlight());
    EXPECT_FALSE(entity->isHighlighted());

    drawing().erase(front);
    EXPECT_FALSE(drawer.SetShift(0));
    drawer.SetId(addLine());
    EXPECT_FALSE(drawer.highlight());
}

} // namespace
