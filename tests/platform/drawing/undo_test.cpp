// What undo brings back: each kind of change, in steps as commands make them.

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "tests/support/describe.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>
#include <random>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Makes a line parallel to the y axis, 100 long, that the tests recognise later by the x of its
// start. The caller owns it until append takes it over.
std::unique_ptr<AcDbEntity> lineAt(double x) {
    return std::make_unique<AcDbLine>(AcGePoint3d{x, 0, 0}, AcGePoint3d{x, 100, 0});
}

// Expects the id of a line: the pointer is used without a check.
double startOf(AcDbObjectId id) { return AcDbObjectPointer<AcDbLine>(id)->startPoint.x; }

// Everything that a user could tell apart, also by way of what the drawing keeps to find things quickly.
std::string stateOf(const AcDbDatabase& drawing) {
    // Text rather than a list of fields, so that two states compare with == and a failure prints
    // both of them.
    std::string text;
    for (const std::string& line : describe(drawing))
        text += line + '\n';
    // Membership is asked from the entity's side, through groupsOf, so a lookup that undo left out
    // of step with the groups shows up as a difference.
    for (AcDbObjectId id : drawing.entities()) {
        for (AcDbObjectId group : drawing.groupsOf(id))
            text += id.handle().toStdString() + " in " + group.handle().toStdString() + '\n';
    }
    for (AcDbObjectId id : drawing.entitiesWithXData("BOARD"))
        text += "board " + id.handle().toStdString() + '\n';
    // A box from the origin to (20, 20, 20). The fixture's lines at x = 1 and x = 2 run through
    // it, while a line at 30 lies outside, so a move that isn't followed by the spatial lookup can
    // be noticed.
    AcDbExtents place;
    place.addPoint({});
    place.addPoint({20, 20, 20});
    for (AcDbObjectId id : drawing.entitiesNear(place))
        text += "near " + id.handle().toStdString() + '\n';
    return text + "last " + drawing.lastEntity().handle().toStdString();
}

// GoogleTest builds this anew for each test. Everything after registerApplication is made in a
// single step, so one undo too many in a test empties the drawing, which some tests use as their
// check.
struct Undo : testing::Test {
    AcDbDatabase drawing;
    AcDbObjectId first, second, group, block, reference;

    Undo() {
        drawing.registerApplication("BOARD");
        drawing.beginUndoStep();
        drawing.addLayer("Hidden", true);
        first = drawing.append(lineAt(1));
        second = drawing.append(lineAt(2));
        block = drawing.addBlock("*U");
        // The block gets a copy of the first line, while the original stays in the drawing itself.
        drawing.deepClone({first}, block);
        reference = drawing.append(std::make_unique<AcDbBlockReference>(block));
        group = drawing.addGroup("", "a board with its fittings");
        // Stays open until the constructor returns, thus past endUndoStep; what is changed through
        // it still has to belong to the step.
        AcDbObjectPointer<AcDbGroup> members(group, AcDb::kForWrite);
        members->append(first);
        members->append(reference);
        // In DXF extended data 1001 carries the name of a registered application, which is why
        // BOARD is registered before. The entry after it is the data proper; without one the name
        // stands alone, as in the "data removed" case below.
        AcDbObjectPointer<AcDbEntity>(first, AcDb::kForWrite)->setXData({{1001, "BOARD"}, {1070, 1}});
        drawing.endUndoStep();
    }
};

// Runs every change against the same starting state: each round ends with an undo, so the next one
// begins where the fixture left the drawing. A new kind of change needs only a new entry in the
// table.
TEST_F(Undo, TakesBackEveryKindOfChange) {
    struct Case {
        const char* what;
        std::function<void()> change;
    };
    const Case cases[] = {
        {"append", [&] { drawing.append(lineAt(7)); }},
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
             // The application's name with nothing after it takes its data away, so the entity has
             // to leave the lookup by application too, and come back to it on undo.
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
        {"group looked at for writing and erased",
         [&] {
             // Opened for writing but never changed, and still open when the group is erased.
             // Closing it afterwards, at the end of the lambda, must neither revive the group nor
             // spoil what undo recorded.
             AcDbObjectPointer<AcDbGroup> unchanged(group, AcDb::kForWrite);
             drawing.erase(group);
         }},
        {"layer", [&] { drawing.addLayer("Board"); }},
        {"layer thawed",
         [&] {
             // The layer was added as "Hidden"; finding it as "hidden" relies on names being
             // compared without regard to case, as does "HIDDEN" below.
             AcDbObjectPointer<AcDbLayerTableRecord>(drawing.findLayer("hidden"), AcDb::kForWrite)->frozen =
                 false;
         }},
        {"current layer", [&] { drawing.setCurrentLayer("HIDDEN"); }},
        {"block pointed elsewhere and purged",
         [&] {
             // The temporary pointer closes at the end of this statement, so the purge sees the
             // new block in use and the old one without a reference. Undo then has to restore both
             // the purged block and the reference to it.
             AcDbObjectPointer<AcDbBlockReference>(reference, AcDb::kForWrite)->block =
                 drawing.addBlock("*U");
             EXPECT_EQ(drawing.purgeBlocks(true), 1);
         }},
        {"entity of a block", [&] { AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(lineAt(9)); }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Both states are kept because undo is checked against the one and redo against the other.
        std::string before = stateOf(drawing);
        drawing.beginUndoStep();
        c.change();
        drawing.endUndoStep();
        std::string after = stateOf(drawing);
        // Guards the test itself: if stateOf couldn't see a change, the comparisons after undo and
        // redo would hold without proving anything.
        EXPECT_NE(before, after);
        ASSERT_TRUE(drawing.undo());
        EXPECT_EQ(stateOf(drawing), before);
        ASSERT_TRUE(drawing.redo());
        EXPECT_EQ(stateOf(drawing), after);
        // A second undo shows that redo recorded enough to be taken back again, and restores the
        // start for the next case.
        ASSERT_TRUE(drawing.undo());
        EXPECT_EQ(stateOf(drawing), before);
    }
}

// Only the outermost begin and end make a step. Groups and steps within it, and ends without a
// begin, must leave a single undo that takes back all three changes.
TEST_F(Undo, ACommandIsOneStepWhateverItNests) {
    std::string before = stateOf(drawing);
    drawing.endUndoGroup(); // harmless without a begin
    drawing.beginUndoStep();
    drawing.append(lineAt(3));
    drawing.beginUndoGroup();
    drawing.beginUndoStep();
    AcDbObjectPointer<AcDbEntity>(first, AcDb::kForWrite)->setColorIndex(1);
    drawing.endUndoStep();
    drawing.endUndoGroup();
    // One end more than there were groups. It must not close the step around it, or the erase that
    // follows would become a step of its own and one undo wouldn't reach the state before.
    drawing.endUndoGroup();
    drawing.erase(second);
    drawing.endUndoStep();
    drawing.endUndoStep();
    EXPECT_TRUE(drawing.undo());
    EXPECT_EQ(stateOf(drawing), before);
}

// While a command is open, undo works on its closed groups; once it has ended, undo takes the
// command as a whole.
TEST_F(Undo, InsideACommandTakesBackTheLastClosedGroup) {
    std::string before = stateOf(drawing);
    drawing.beginUndoStep();
    for (double x : {10, 20, 30}) {
        drawing.beginUndoGroup();
        drawing.append(lineAt(x));
        // Each group both adds a line and moves the start of an older one, so taking back a group
        // has to restore an entity that earlier groups changed too.
        AcDbObjectPointer<AcDbLine>(first, AcDb::kForWrite)->startPoint.x = x;
        drawing.endUndoGroup();
    }
    drawing.beginUndoGroup(); // an empty group doesn't count
    drawing.endUndoGroup();
    // "U", sent as a command of its own.
    drawing.beginUndoStep();
    // Takes back the group of 30 only. The groups of 10 and 20 remain, so the last line and the
    // start of the first one both stand at 20.
    EXPECT_TRUE(drawing.undo());
    drawing.endUndoStep();
    EXPECT_EQ(startOf(drawing.lastEntity()), 20);
    EXPECT_EQ(startOf(first), 20);
    drawing.append(lineAt(40));
    drawing.endUndoStep();
    EXPECT_EQ(startOf(drawing.lastEntity()), 40);
    // Now the command is closed, and one undo removes what was left of it: the lines at 10, 20 and
    // 40 and the changes to the first line.
    EXPECT_TRUE(drawing.undo());
    EXPECT_EQ(stateOf(drawing), before);
}

// Whether a step counts is judged by its net result: something added and erased again, or a value
// set and put back, leaves nothing to undo.
TEST_F(Undo, StepsWithoutALastingChangeDontCount) {
    std::string before = stateOf(drawing);
    drawing.beginUndoStep();
    drawing.erase(drawing.append(lineAt(5))); // a helper for a measurement
    AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->selectable = false;
    // This inner step ends while the group is switched off. Judging the result here instead of at
    // the outer end would count a change that doesn't last.
    drawing.beginUndoStep();
    drawing.endUndoStep();
    AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->selectable = true;
    drawing.endUndoStep();
    EXPECT_EQ(stateOf(drawing), before);
    EXPECT_TRUE(drawing.undo()); // so this is the step that made everything
    EXPECT_THAT(drawing.entities(), IsEmpty());
    // The fixture's step was the only one, so undo reports that nothing is left.
    EXPECT_FALSE(drawing.undo());
    EXPECT_TRUE(drawing.redo());
    EXPECT_EQ(stateOf(drawing), before);
}

// A DrawingAttempt takes back what was done during its lifetime unless keep() is called before it
// is destroyed. It acts on the working drawing, which is why this test installs a new one instead
// of using the fixture.
TEST(Attempt, LeavesNoTraceWhenItFails) {
    AcDbDatabase::replaceWorking(std::make_unique<AcDbDatabase>());
    AcDbDatabase& drawing = AcDbDatabase::working();
    AcDbObjectId kept, lost;
    drawing.beginUndoStep();
    kept = drawing.append(lineAt(1));
    // The first pass is kept and leaves a second line; the other is given up. As lost is
    // overwritten in each pass, it ends up naming the line of the failed one, and two entities
    // remain.
    for (bool succeeds : {true, false}) {
        DrawingAttempt outer;
        lost = drawing.append(lineAt(2));
        {
            DrawingAttempt inner;
            AcDbObjectPointer<AcDbLine>(kept, AcDb::kForWrite)->startPoint.x = 5;
            // Keeping an inner attempt only hands its changes to the outer one, which still
            // decides about them.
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
    // The attempt outside of a command must not have left a step of its own, or this undo wouldn't
    // get to the one that made the lines.
    EXPECT_TRUE(drawing.undo());
    EXPECT_THAT(drawing.entities(), IsEmpty());
}

TEST(Attempt, ThatFailsLeavesNothingToSave) {
    const QTemporaryDir folder;
    AcDbDatabase& drawing = AcDbDatabase::working();
    // A lambda without a result, because ASSERT_TRUE returns from the function it stands in and so
    // needs one that returns void.
    const auto save = [&] { ASSERT_TRUE(drawing.save(folder.filePath("a.dxf"))); };
    // The inner braces matter: the attempt has to be destroyed, and its line taken back, before
    // the mark is read.
    const auto modifiedAfterAttempt = [&](bool savedHalfway) {
        {
            const DrawingAttempt attempt;
            drawing.append(lineAt(1));
            if (savedHalfway)
                save();
        }
        return drawing.isModified();
    };
    // The working drawing may come from an earlier test, so a save sets a known starting point.
    save();
    EXPECT_FALSE(modifiedAfterAttempt(false));

    drawing.beginUndoStep();
    drawing.append(lineAt(2));
    // The line at 2 isn't saved yet; giving up the attempt must not clear the mark that this line
    // set.
    EXPECT_TRUE(modifiedAfterAttempt(false));
    save();
    EXPECT_FALSE(modifiedAfterAttempt(false));
    EXPECT_TRUE(modifiedAfterAttempt(true)); // the file holds a line that the drawing doesn't
    // A further failed attempt changes nothing about the file, which still holds the extra line
    // from the save halfway.
    EXPECT_TRUE(modifiedAfterAttempt(false));
    save();
    drawing.endUndoStep();

    EXPECT_TRUE(drawing.undo());
    // The undo took back the line at 2, which the file holds. The drawing is now behind its file
    // and stays marked as modified.
    EXPECT_TRUE(modifiedAfterAttempt(false));
}

// The mark that asks to save on closing follows undo and redo, and helpers that a command erases don't set
// it.
TEST(SavedMark, StandsWhereTheDrawingIsAsInItsFile) {
    const QTemporaryDir folder;
    AcDbDatabase& drawing = AcDbDatabase::working();
    const auto command = [&](auto body) {
        drawing.beginUndoStep();
        body();
        drawing.endUndoStep();
        return drawing.isModified();
    };
    const auto save = [&] { ASSERT_TRUE(drawing.save(folder.filePath("a.dxf"))); };
    const auto add = [&] { drawing.append(lineAt(1)); };
    const auto drawHelper = [&] { drawing.erase(drawing.append(lineAt(9))); };
    EXPECT_TRUE(command(add));
    save();
    EXPECT_FALSE(command(drawHelper));
    EXPECT_TRUE(command(add));
    drawing.undo();
    EXPECT_FALSE(drawing.isModified());
    // A command without a lasting change isn't a step, so it also leaves redo available, as the
    // next line needs.
    EXPECT_FALSE(command(drawHelper));
    drawing.redo();
    EXPECT_TRUE(drawing.isModified());
    drawing.undo();
    // Goes back past the save: the file has a line that the drawing no longer has.
    drawing.undo();
    EXPECT_TRUE(drawing.isModified());
    EXPECT_TRUE(command(add)); // as many steps as then, but others
    // Saving in the middle of a command is judged by what follows: a helper that is erased again
    // leaves the drawing equal to its file.
    EXPECT_FALSE(command([&] { add(), save(), drawHelper(); }));
    EXPECT_FALSE(command([&] { drawHelper(), save(), drawHelper(); }));
    EXPECT_TRUE(command([&] { add(), save(), add(); }));
    // Takes back both lines of the command, although the file was written after the first. No end
    // of a step matches that file, so the mark stays.
    drawing.undo();
    EXPECT_TRUE(drawing.isModified());
    // Here the save comes before the command's first change, so the undo below leads exactly to
    // what was saved.
    EXPECT_TRUE(command([&] { save(), add(); }));
    drawing.undo();
    EXPECT_FALSE(drawing.isModified());
}

TEST_F(Undo, ANewChangeEndsRedo) {
    // Made outside of any step, a change still counts as one by itself and can be undone.
    drawing.erase(first);
    EXPECT_TRUE(drawing.undo());
    drawing.erase(second);
    EXPECT_FALSE(drawing.redo());
    EXPECT_THAT(drawing.entities(), ElementsAre(first, reference));
}

TEST_F(Undo, APartBuiltAnewSeveralTimesKeepsItsLastBlock) {
    std::string before = stateOf(drawing);
    drawing.beginUndoStep();
    // Held open throughout the loop and past the end of the step, so purgeBlocks has to go by the
    // block the open reference names at that moment.
    AcDbObjectPointer<AcDbBlockReference> open(reference, AcDb::kForWrite);
    // Each round makes two blocks and purges two: the one never shown, and the one shown until
    // then. Of seven blocks, counting the fixture's, only the last remains, with its line at 2.
    for (int i = 0; i < 3; ++i) {
        AcDbObjectId next = drawing.addBlock("*U");
        AcDbObjectPointer<AcDbBlockTableRecord>(next)->append(lineAt(i));
        EXPECT_EQ(drawing.purgeBlocks(true), 1); // the new one: nobody shows it yet
        next = drawing.addBlock("*U");
        AcDbObjectPointer<AcDbBlockTableRecord>(next)->append(lineAt(i));
        open->block = next;
        EXPECT_EQ(drawing.purgeBlocks(true), 1); // the former one
        EXPECT_EQ(drawing.purgeBlocks(true), 0);
    }
    drawing.endUndoStep();
    std::string after = stateOf(drawing);
    EXPECT_TRUE(drawing.undo());
    EXPECT_EQ(stateOf(drawing), before);
    // Nothing to purge means that undo left none of the step's blocks behind.
    EXPECT_EQ(drawing.purgeBlocks(true), 0);
    EXPECT_TRUE(drawing.redo());
    EXPECT_EQ(stateOf(drawing), after);
    EXPECT_EQ(drawing.purgeBlocks(true), 0);
}

TEST_F(Undo, TellsTheWindowWhatChanged) {
    AcDbObjectIdArray heard;
    // Called before there is a listener, so that the fixture's changes don't turn up in the first
    // report.
    drawing.reportChanges();
    drawing.onChanged = [&](const AcDbObjectIdArray& changed) { heard = changed; };
    drawing.beginUndoStep();
    drawing.erase(first);
    // Highlighting goes through a pointer that isn't opened for writing, and counts as no change:
    // it is neither reported nor taken back by undo.
    AcDbObjectPointer<AcDbEntity>(second)->highlight();
    drawing.endUndoStep();
    EXPECT_THAT(heard, ElementsAre(first));
    EXPECT_THAT(drawing.highlightedEntities(), ElementsAre(second));
    heard.clear();
    drawing.undo();
    EXPECT_THAT(heard, ElementsAre(first));
    EXPECT_TRUE(AcDbObjectPointer<AcDbEntity>(second)->isHighlighted());

    AcDbObjectPointer<AcDbEntity>(second)->unhighlight();
    // The list still holds the first line from the undo, so finding it empty proves that the
    // callback ran.
    drawing.reportChanges();
    EXPECT_THAT(heard, IsEmpty()); // it was called, and no entity has to be drawn anew
}

// Counts only entities of exactly this class in the drawing itself: neither a text inside a block
// nor an attribute definition may pass for one.
TEST_F(Undo, KnowsWhetherAnyEntityOfAKindIsLeft) {
    const auto holdsText = [&] { return drawing.holdsAny(AcDbText::GetThisClass()); };
    AcDbObjectPointer<AcDbBlockTableRecord>(drawing.addBlock("label"))->append(std::make_unique<AcDbText>());
    drawing.append(std::make_unique<AcDbAttributeDefinition>());
    EXPECT_FALSE(holdsText());
    const AcDbObjectId text = drawing.append(std::make_unique<AcDbText>());
    drawing.beginUndoStep();
    // Changed and then erased in the same step, so undo has to bring back an entity it recorded
    // more than once and count it again.
    AcDbObjectPointer<AcDbText>(text, AcDb::kForWrite)->height = 10;
    drawing.erase(text);
    drawing.endUndoStep();
    EXPECT_FALSE(holdsText());
    drawing.undo();
    EXPECT_TRUE(holdsText());
}

// A designer's day in short: commands of every kind, some nested, some given up halfway, with undo and redo
// between them.
struct Session {
    // Bound once, when the session is built, so a test has to replace the working drawing before
    // that.
    AcDbDatabase& drawing = AcDbDatabase::working();
    std::mt19937 random;
    QTemporaryDir folder;
    std::string saved;

    explicit Session(unsigned seed) : random(seed) { drawing.registerApplication("BOARD"); }

    // Gives 0 to limit - 1; limit must be positive. The remainder is taken by hand because the
    // standard fixes the numbers of mt19937 but not those of its distributions, so a seed replays
    // the same session with any library.
    int below(int limit) { return int(random() % unsigned(limit)); }
    // An empty list gives a null id, which the callers pass on, so the session also tries
    // operations on nothing.
    AcDbObjectId oneOf(const AcDbObjectIdArray& ids) {
        return ids.empty() ? AcDbObjectId() : ids[below(int(ids.size()))];
    }
    AcDbObjectId entity() { return oneOf(drawing.entities()); }

    void save() {
        EXPECT_TRUE(drawing.save(folder.filePath("a.dxf")));
        EXPECT_FALSE(drawing.isModified());
        saved = stateOf(drawing);
    }
    // Both picks may be the same entity, and either may itself be a block reference, so blocks
    // come to nest in the course of a session.
    AcDbObjectId boardBlock() {
        AcDbObjectId block = drawing.addBlock("*U");
        AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(lineAt(below(60)));
        drawing.deepClone({entity(), entity()}, block);
        return block;
    }
    void rebuild(AcDbObjectId board) {
        AcDbObjectId block = boardBlock();
        // The pointer is empty if the entity picked isn't a block reference. The new block then
        // stays unused until a purge.
        if (AcDbObjectPointer<AcDbBlockReference> reference(board, AcDb::kForWrite); reference)
            reference->block = block;
        if (below(3) == 0)
            drawing.purgeBlocks(true);
    }
    void changeGroup() {
        AcDbObjectPointer<AcDbGroup> group(oneOf(drawing.groups()), AcDb::kForWrite);
        if (!group)
            return;
        switch (below(5)) {
        case 0:
            group->clear();
            break;
        case 1:
            group->remove(entity());
            break;
        case 2:
            group->selectable = !group->selectable;
            break;
        case 3:
            group->setXData({{1001, "BOARD"}, {1070, below(3)}});
            break;
        default:
            group->append(entity());
        }
    }
    void changeEntity() {
        AcDbObjectPointer<AcDbEntity> changed(entity(), AcDb::kForWrite);
        if (!changed)
            return;
        switch (below(4)) {
        case 0:
            changed->transformBy(AcGeMatrix3d::translation({below(30) - 15.0, 5, 0}));
            break;
        case 1:
            // In DXF 1011 is a position and 1042 a distance, kinds of data that move and scale
            // with their entity.
            changed->setXData({{1001, "BOARD"}, {1011, AcGePoint3d{1, 2, 3}}, {1042, 5.0}});
            break;
        case 2:
            changed->setXData({{1001, "BOARD"}});
            break;
        default:
            changed->setLayer(drawing.layerNames().at(below(int(drawing.layerNames().size()))));
        }
    }
    void changeLayer() {
        AcDbObjectId layer = drawing.addLayer(QString("layer %1").arg(below(6)));
        AcDbObjectPointer<AcDbLayerTableRecord>(layer, AcDb::kForWrite)->frozen = below(2);
        drawing.setCurrentLayer(AcDbObjectPointer<AcDbLayerTableRecord>(layer)->name);
    }
    void change(int depth = 0) {
        // From the third level on only cases 0 to 9 are drawn: these don't nest, which bounds the
        // recursion, and they don't save.
        switch (below(depth < 3 ? 14 : 10)) {
        case 13:
            if (below(4) == 0)
                save();
            break;
        case 0:
            drawing.append(lineAt(below(60)));
            break;
        case 1:
            drawing.append(std::make_unique<AcDbBlockReference>(boardBlock()));
            break;
        case 2:
            drawing.erase(entity());
            break;
        case 3:
            rebuild(entity());
            break;
        case 4:
            AcDbObjectPointer<AcDbGroup>(drawing.addGroup(""), AcDb::kForWrite)->append(entity());
            break;
        case 5:
            drawing.erase(oneOf(drawing.groups()));
            break;
        case 6:
            changeLayer();
            break;
        case 7:
            drawing.cloneWithMatrix(entity(), AcGeMatrix3d::scaling(2));
            break;
        case 8:
            changeGroup();
            break;
        case 9:
            changeEntity();
            break;
        case 10: {
            drawing.beginUndoGroup();
            changes(depth + 1);
            drawing.endUndoGroup();
            break;
        }
        case 11: {
            drawing.beginUndoStep();
            // One time in three the nested command is an undo, as a user would send it. Its result
            // is ignored, since there may be nothing to take back.
            below(3) == 0 ? void(drawing.undo()) : changes(depth + 1);
            drawing.endUndoStep();
            break;
        }
        default: {
            std::string before = stateOf(drawing);
            {
                // Never kept, so the end of the inner block takes back all that was done,
                // including nested commands and changes that were saved meanwhile.
                DrawingAttempt attempt;
                changes(depth + 1);
            }
            EXPECT_EQ(stateOf(drawing), before);
        }
        }
    }
    void changes(int depth = 0) {
        // Counts down to 0 inclusive, thus one to six changes.
        for (int i = below(6); i >= 0; --i)
            change(depth);
    }
};

// Keeps the state after each command, with states[now] as the present one, and compares the
// drawing with this list on every undo and redo.
TEST(LongSession, EveryStateComesBack) {
    for (unsigned seed = 1; seed <= 5 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        std::unique_ptr<AcDbDatabase> former = AcDbDatabase::replaceWorking(nullptr);
        Session session(seed);
        AcDbDatabase& drawing = session.drawing;
        std::vector<std::string> states{stateOf(drawing)};
        size_t now = 0;
        session.save();
        const auto checkMark = [&] {
            // Checked in one direction only: an unmarked drawing must equal its file, but a marked
            // one may happen to equal it as well.
            EXPECT_TRUE(drawing.isModified() || stateOf(drawing) == session.saved);
        };
        for (int i = 0; i < 100 && !testing::Test::HasFailure(); ++i) {
            SCOPED_TRACE(i);
            // Zero, in two of three rounds and when below(8) gives it, means a new command;
            // otherwise up to seven undos and then up to seven redos.
            if (int back = session.below(3) ? 0 : session.below(8)) {
                for (; back > 0 && now > 0; --back) {
                    ASSERT_TRUE(drawing.undo());
                    ASSERT_EQ(stateOf(drawing), states[--now]);
                    checkMark();
                }
                for (int again = session.below(8); again > 0 && now + 1 < states.size(); --again) {
                    ASSERT_TRUE(drawing.redo());
                    ASSERT_EQ(stateOf(drawing), states[++now]);
                    checkMark();
                }
                continue;
            }
            drawing.beginUndoStep();
            session.changes();
            drawing.append(lineAt(i)); // so that it counts as a step
            drawing.endUndoStep();
            // Drops the states that could have been redone. With now = 2 of 6 states, now becomes
            // 3, states 0 to 2 stay and the new one is added as number 3.
            states.resize(++now);
            states.push_back(stateOf(drawing));
            checkMark();
            if (session.below(5) == 0)
                session.save();
        }
        AcDbDatabase::replaceWorking(std::move(former));
    }
}

// Counts its living instances, including copies made for the undo record. copy() is overridden so
// that those are counted points too.
struct CountedPoint : AcDbPoint {
    static inline int living = 0;
    CountedPoint() { ++living; }
    CountedPoint(const CountedPoint& other) : AcDbPoint(other) { ++living; }
    ~CountedPoint() override { --living; }
    std::unique_ptr<AcDbObject> copy() const override { return std::make_unique<CountedPoint>(*this); }
};

TEST_F(Undo, ALongDayDoesntFillTheMemory) {
    constexpr int rebuilds = 30000;
    for (int i = 0; i < rebuilds; ++i) {
        drawing.beginUndoStep();
        AcDbObjectId next = drawing.addBlock("*U");
        AcDbObjectPointer<AcDbBlockTableRecord>(next)->append(std::make_unique<CountedPoint>());
        AcDbObjectPointer<AcDbBlockReference>(reference, AcDb::kForWrite)->block = next;
        drawing.purgeBlocks(true);
        drawing.endUndoStep();
    }
    // Every rebuild makes a point, and a purged block has to be kept for as long as undo can reach
    // it. Fewer than 27000 left alive shows that the oldest steps are let go.
    EXPECT_LT(CountedPoint::living, rebuilds * 9 / 10);
    std::string last = stateOf(drawing);
    int steps = 0;
    while (drawing.undo())
        ++steps;
    EXPECT_GT(steps, 10000);
    // At the oldest step still held, the reference must show a complete block: discarding older
    // steps may not take along what this state needs.
    EXPECT_EQ(AcDbObjectPointer<AcDbBlockTableRecord>(AcDbObjectPointer<AcDbBlockReference>(reference)->block)
                  ->entities()
                  .size(),
              1u);
    while (drawing.redo())
        --steps;
    EXPECT_EQ(steps, 0);
    EXPECT_EQ(stateOf(drawing), last);
}

} // namespace
