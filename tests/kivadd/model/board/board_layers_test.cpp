#include "kivadd/boardshape/board_styles.h"
#include "kivadd/model/furniture_part.h"
#include "kivadd/shell/blocks/part_blocks.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <gmock/gmock.h>

namespace {

// "layer/colour" of every entity
QStringList looks(const EntityList& entities) {
    QStringList all;
    for (const auto& entity : entities)
        all << entity->layer() + "/" + QString::number(entity->colorIndex());
    return all;
}

} // namespace

TEST(BoardLayers, CoreBandsAndGlassAreToldApart) {
    AcDbPolyline section({{{0, 0}}, {{0, 18}}, {{-2, 18}}, {{-2, 0}}}, true);
    BdSty_Circle round;
    round.SetBoardDim(600, 18);
    EXPECT_EQ(looks(round.MakeBoard(6, 2, &section)), QStringList({"基板/0", "封邊線條/1"}));
    EXPECT_EQ(looks(round.MakeBoard(1, 2, &section)), QStringList({"基板/0", "封邊木方/0"}));
    const QString frame = "玻璃示意線/7";
    EXPECT_EQ(looks(BdSty_HwithGlass().MakeDoor(1, 400, 700, 18, {})),
              QStringList({"基板/0", "玻璃/7", frame, frame, frame, frame}));
}

TEST(BoardLayers, TextsOfAPartStandOnTheirOwnLayer) {
    EntityList entities;
    entities.push_back(std::make_unique<AcDbLine>());
    AcDbObjectId id;
    ASSERT_TRUE(InsertBlockToModelSpace(entities, {}, {tagattdefdata{"NAME"}}, id));
    AcDbObjectPointer<AcDbBlockReference> reference(id);
    ASSERT_EQ(reference->attributes.size(), 1u);
    EXPECT_EQ(reference->attributes[0].layer(), "2d");
    EXPECT_EQ(reference->attributes[0].colorIndex(), 3);
}
