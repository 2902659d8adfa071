/*
 * Saves drawings whose block references nest too deeply, run in a circle or multiply into too many
 * entities, and expects save to refuse them. Where a good file was written first, it must still be
 * readable after the refusal. The drawings are built from blocks that show each other, and count
 * only once the drawing itself refers to them.
 */
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

TEST(BlockNesting, NoSaveReplacesAFileByOneThatWouldBeRefused) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("deep.dxf");
    AcDbDatabase drawing;
    AcDbObjectId outermost = drawing.addBlock("*U");
    // Each pass puts the outermost block into a new one; the last is then shown in the drawing.
    // After wrap(199) the blocks are 200 deep, which is accepted, and one more is refused.
    const auto wrap = [&](int times) {
        for (int i = 0; i < times; ++i) {
            auto inner = std::make_unique<AcDbBlockReference>(outermost);
            outermost = drawing.addBlock("*U");
            AcDbObjectPointer<AcDbBlockTableRecord>(outermost, AcDb::kForWrite)->append(std::move(inner));
        }
        drawing.append(std::make_unique<AcDbBlockReference>(outermost));
    };
    wrap(199);
    ASSERT_TRUE(drawing.save(path));
    wrap(1);
    QString message;
    EXPECT_FALSE(drawing.save(path, &message));
    EXPECT_TRUE(message.contains("圖塊嵌套過深或過多"));
    EXPECT_TRUE(AcDbDatabase::read(path));
}

// Unless only blocks show it that no file gets.
TEST(BlockNesting, ABlockThatShowsItselfKeepsAnOldFileFromBeingReplaced) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("a.dxf");
    AcDbDatabase drawing;
    const AcDbObjectId inner = drawing.addBlock("*U"), outer = drawing.addBlock("*U");
    // Each block shows the other. The first save succeeds because nothing in the drawing leads
    // into the circle yet.
    for (const auto& [holder, shown] : {std::pair(outer, inner), std::pair(inner, outer)})
        AcDbObjectPointer<AcDbBlockTableRecord>(holder)->append(std::make_unique<AcDbBlockReference>(shown));
    ASSERT_TRUE(drawing.save(path));
    drawing.append(std::make_unique<AcDbBlockReference>(outer));
    QString message;
    EXPECT_FALSE(drawing.save(path, &message));
    EXPECT_TRUE(message.contains("圖塊嵌套過深或過多"));
    EXPECT_FALSE(drawing.saveCopy(path));
    EXPECT_TRUE(drawing.isModified());
    EXPECT_TRUE(AcDbDatabase::read(path));
    // Erasing one of the two blocks breaks the circle.
    drawing.erase(inner);
    EXPECT_TRUE(drawing.save(path)) << "a reference without its block is shown empty";
    EXPECT_TRUE(AcDbDatabase::read(path));
}

TEST(BlockNesting, WhatWasErasedMakesNoRoomForFurtherBlocks) {
    const QTemporaryDir folder;
    AcDbDatabase drawing;
    // Erased entities leave traces in the drawing's bookkeeping; a limit derived from those would
    // grow and let too much through.
    for (int i = 0; i < 2000; ++i)
        drawing.erase(drawing.append(std::make_unique<AcDbPoint>()));
    AcDbObjectId shown = drawing.addBlock("*U");
    AcDbObjectPointer<AcDbBlockTableRecord>(shown)->append(std::make_unique<AcDbPoint>());
    // Every level shows the one before twice, so 2 to the power of 23, or 8388608, points come
    // from only 47 references. At 24 blocks deep it is their number that is refused, not the
    // depth.
    for (int i = 0; i < 23; ++i) { // some eight million points
        const AcDbObjectId pair = drawing.addBlock("*U");
        for (int side = 0; side < 2; ++side)
            AcDbObjectPointer<AcDbBlockTableRecord>(pair)->append(
                std::make_unique<AcDbBlockReference>(shown));
        shown = pair;
    }
    drawing.append(std::make_unique<AcDbBlockReference>(shown));
    EXPECT_FALSE(drawing.save(folder.filePath("pairs.dxf")));
}
