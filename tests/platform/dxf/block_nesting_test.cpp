#include "platform/drawing/database.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

TEST(BlockNesting, NoSaveReplacesAFileByOneThatWouldBeRefused) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("deep.dxf");
    AcDbDatabase drawing;
    AcDbObjectId outermost = drawing.addBlock("*U");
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
