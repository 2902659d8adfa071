// What undo brings back: each kind of change, in steps as commands make them.

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::unique_ptr<AcDbEntity> line(double x) {
    return std::make_unique<AcDbLine>(AcGePoint3d{x, 0, 0}, AcGePoint3d{x, 100, 0});
}

double startOf(AcDbObjectId id) { return AcDbObjectPointer<AcDbLine>(id)->startPoint.x; }

// Everything that a user could tell apart.
std::string stateOf(const AcDbDatabase& drawing) {
    QStringList text{drawing.currentLayer(), drawing.layerNames().join(' ')};
    for (const QString& layer : drawing.layerNames())
        text << (drawing.isLayerFrozen(layer) ? "frozen" : "thawed");
    for (AcDbObjectId block : drawing.blocks()) {
        AcDbObjectPointer<AcDbBlockTableRecord> record(block);
        text << "block" << record->name;
        for (AcDbObjectId id : record->entities()) {
            AcDbObjectPointer<AcDbEntity> entity(id);
            AcDbExtents extents;
            entity->getGeomExtents(extents);
            text << id.handle() << entity->layer() << QString::number(extents.minPoint.x)
                 << QString::number(entity->colorIndex());
            for (const auto& [application, list] : entity->allXData())
                text << application << QString::number(list.size());
            for (AcDbObjectId group : drawing.groupsOf(id))
                text << "in" << group.handle();
        }
    }
    for (AcDbObjectId id : drawing.groups()) {
        AcDbObjectPointer<AcDbGroup> group(id);
        text << group->name << group->description << QString::number(group->selectable);
        for (AcDbObjectId member : group->entities())
            text << member.handle();
        for (const auto& [application, list] : group->allXData())
            text << application << QString::number(list.size());
    }
    for (AcDbObjectId id : drawing.entitiesWithXData("BOARD"))
        text << "board" << id.handle();
    text << "last" << drawing.lastEntity().handle();
    return text.join(' ').toStdString();
}

struct Undo : testing::Test {
    AcDbDatabase drawing;
    AcDbObjectId first, second, group, block, reference;

    Undo() {
        drawing.registerApplication("BOARD");
        drawing.beginUndoStep();
        drawing.addLayer("Hidden", true);
        first = drawing.append(line(1));
        second = drawing.append(line(2));
        block = drawing.addBlock("*U");
        drawing.deepClone({first}, block);
        reference = drawing.append(std::make_unique<AcDbBlockReference>(block));
        group = drawing.addGroup("", "a board with its fittings");
        AcDbObjectPointer<AcDbGroup> members(group, AcDb::kForWrite);
        members->append(first);
        members->append(reference);
        AcDbObjectPointer<AcDbEntity>(first, AcDb::kForWrite)->setXData({{1001, "BOARD"}, {1070, 1}});
        drawing.endUndoStep();
    }
};

TEST_F(Undo, TakesBackEveryKindOfChange) {
    struct Case {
        const char* what;
        std::function<void()> change;
    };
    const Case cases[] = {
        {"append", [&] { drawing.append(line(7)); }},
        {"erase", [&] { drawing.erase(first); }},
        {"move",
         [&] {
             AcDbObjectPointer<AcDbEntity>(first, AcDb::kForWrite)
                 ->transformBy(AcGeMatrix3d::translation({5, 0, 0}));
         }},
        {"colour", [&] { AcDbObjectPointer<AcDbEntity>(second, AcDb::kForWrite)->setColorIndex(3); }},
        {"new data",
         [&] {
             AcDbObjectPointer<AcDbEntity>(second, AcDb::kForWrite)->setXData({{1001, "BOARD"}, {1070, 1}});
         }},
        {"data removed",
         [&] {
             AcDbObjectPointer<AcDbEntity>(first, AcDb::kForWrite)->setXData({{1001, "BOARD"}});
         }},
        {"group member", [&] { AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->append(second); }},
        {"group member removed",
         [&] { AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->remove(first); }},
        {"group's data",
         [&] {
             AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->setXData({{1001, "BOARD"}, {1070, 1}});
         }},
        {"group switched off",
         [&] { AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->selectable = false; }},
        {"group erased", [&] { drawing.erase(group); }},
        {"layer", [&] { drawing.addLayer("Board"); }},
        {"layer thawed",
         [&] {
             AcDbObjectPointer<AcDbLayerTableRecord>(drawing.findLayer("hidden"), AcDb::kForWrite)->frozen =
                 false;
         }},
        {"current layer", [&] { drawing.setCurrentLayer("HIDDEN"); }},
        {"block pointed elsewhere and purged",
         [&] {
             AcDbObjectPointer<AcDbBlockReference>(reference, AcDb::kForWrite)->block =
                 drawing.addBlock("*U");
             EXPECT_EQ(drawing.purgeBlocks(true), 1);
         }},
        {"entity of a block", [&] { AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(line(9)); }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        std::string before = stateOf(drawing);
        drawing.beginUndoStep();
        c.change();
        drawing.endUndoStep();
        std::string after = stateOf(drawing);
        EXPECT_NE(before, after);
        ASSERT_TRUE(drawing.undo());
        EXPECT_EQ(stateOf(drawing), before);
        ASSERT_TRUE(drawing.redo());
        EXPECT_EQ(stateOf(drawing), after);
        ASSERT_TRUE(drawing.undo());
        EXPECT_EQ(stateOf(drawing), before);
    }
}

TEST_F(Undo, ACommandIsOneStepWhateverItNests) {
    std::string before = stateOf(drawing);
    drawing.endUndoGroup();  // harmless without a begin
    drawing.beginUndoStep();
    drawing.append(line(3));
    drawing.beginUndoGroup();
    drawing.beginUndoStep();
    AcDbObjectPointer<AcDbEntity>(first, AcDb::kForWrite)->setColorIndex(1);
    drawing.endUndoStep();
    drawing.endUndoGroup();
    drawing.endUndoGroup();
    drawing.erase(second);
    drawing.endUndoStep();
    drawing.endUndoStep();
    EXPECT_TRUE(drawing.undo());
    EXPECT_EQ(stateOf(drawing), before);
}

TEST_F(Undo, InsideACommandTakesBackTheLastClosedGroup) {
    std::string before = stateOf(drawing);
    drawing.beginUndoStep();
    for (double x : {10, 20, 30}) {
        drawing.beginUndoGroup();
        drawing.append(line(x));
        AcDbObjectPointer<AcDbLine>(first, AcDb::kForWrite)->startPoint.x = x;
        drawing.endUndoGroup();
    }
    drawing.beginUndoGroup();  // an empty group doesn't count
    drawing.endUndoGroup();
    // "U", sent as a command of its own.
    drawing.beginUndoStep();
    EXPECT_TRUE(drawing.undo());
    drawing.endUndoStep();
    EXPECT_EQ(startOf(drawing.lastEntity()), 20);
    EXPECT_EQ(startOf(first), 20);
    drawing.append(line(40));
    drawing.endUndoStep();
    EXPECT_EQ(startOf(drawing.lastEntity()), 40);
    EXPECT_TRUE(drawing.undo());
    EXPECT_EQ(stateOf(drawing), before);
}

TEST_F(Undo, StepsWithoutALastingChangeDontCount) {
    std::string before = stateOf(drawing);
    drawing.beginUndoStep();
    drawing.erase(drawing.append(line(5)));  // a helper for a measurement
    AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->selectable = false;
    drawing.beginUndoStep();
    drawing.endUndoStep();
    AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->selectable = true;
    drawing.endUndoStep();
    EXPECT_EQ(stateOf(drawing), before);
    EXPECT_TRUE(drawing.undo());  // so this is the step that made everything
    EXPECT_THAT(drawing.entities(), IsEmpty());
    EXPECT_FALSE(drawing.undo());
    EXPECT_TRUE(drawing.redo());
    EXPECT_EQ(stateOf(drawing), before);
}

TEST(Attempt, LeavesNoTraceWhenItFails) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    AcDbObjectId kept, lost;
    drawing.beginUndoStep();
    kept = drawing.append(line(1));
    for (bool succeeds : {true, false}) {
        DrawingAttempt outer;
        lost = drawing.append(line(2));
        {
            DrawingAttempt inner;
            AcDbObjectPointer<AcDbLine>(kept, AcDb::kForWrite)->startPoint.x = 5;
            inner.keep();
        }
        if (succeeds)
            outer.keep();
    }
    EXPECT_TRUE(lost.isErased());
    EXPECT_EQ(startOf(kept), 5);
    EXPECT_EQ(drawing.entities().size(), 2u);
    drawing.endUndoStep();
    {
        DrawingAttempt outsideOfACommand;
        drawing.erase(kept);
    }
    EXPECT_FALSE(kept.isErased());
    EXPECT_TRUE(drawing.undo());
    EXPECT_THAT(drawing.entities(), IsEmpty());
}

TEST_F(Undo, ANewChangeEndsRedo) {
    drawing.erase(first);
    EXPECT_TRUE(drawing.undo());
    drawing.erase(second);
    EXPECT_FALSE(drawing.redo());
    EXPECT_THAT(drawing.entities(), ElementsAre(first, reference));
}

TEST_F(Undo, APartBuiltAnewSeveralTimesKeepsItsLastBlock) {
    std::string before = stateOf(drawing);
    drawing.beginUndoStep();
    AcDbObjectPointer<AcDbBlockReference> open(reference, AcDb::kForWrite);
    for (int i = 0; i < 3; ++i) {
        AcDbObjectId next = drawing.addBlock("*U");
        AcDbObjectPointer<AcDbBlockTableRecord>(next)->append(line(i));
        EXPECT_EQ(drawing.purgeBlocks(true), 1);  // the new one: nobody shows it yet
        next = drawing.addBlock("*U");
        AcDbObjectPointer<AcDbBlockTableRecord>(next)->append(line(i));
        open->block = next;
        EXPECT_EQ(drawing.purgeBlocks(true), 1);  // the former one
        EXPECT_EQ(drawing.purgeBlocks(true), 0);
    }
    drawing.endUndoStep();
    std::string after = stateOf(drawing);
    EXPECT_TRUE(drawing.undo());
    EXPECT_EQ(stateOf(drawing), before);
    EXPECT_EQ(drawing.purgeBlocks(true), 0);
    EXPECT_TRUE(drawing.redo());
    EXPECT_EQ(stateOf(drawing), after);
    EXPECT_EQ(drawing.purgeBlocks(true), 0);
}

TEST_F(Undo, TellsTheWindowWhatChanged) {
    AcDbObjectIdArray heard;
    drawing.reportChanges();
    drawing.onChanged = [&](const AcDbObjectIdArray& changed) { heard = changed; };
    drawing.beginUndoStep();
    drawing.erase(first);
    AcDbObjectPointer<AcDbEntity>(second)->highlight();
    drawing.endUndoStep();
    EXPECT_THAT(heard, ElementsAre(first, second));
    heard.clear();
    drawing.undo();
    EXPECT_THAT(heard, ElementsAre(first));
    EXPECT_TRUE(AcDbObjectPointer<AcDbEntity>(second)->isHighlighted());
}

}  // namespace
