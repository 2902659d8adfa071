/*
 * Tests how parts are told from plain entities and how groups follow them. addPart writes a line
 * whose extended data carries a class name; the recognition tests then ask for that name, for the
 * class behind it, or for a selection by type. The other tests mostly drive commands through run
 * with scripted answers and look at the groups, the pickstyle variable or the system parameters
 * afterwards. A part factory or a drawer hook acts only from the moment it is handed over, so the
 * order of calls matters in those tests.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/part_class_name.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/system_parameters.h"
#include "tests/kivadd/shell/drawing.h"

#include "kivadd/model/part_selection.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/variables.h"

class PartsAndGroups : public Drawing {
protected:
    // An entity that says it is a part of this class.
    static AcDbObjectId addPart(const QString& className) {
        auto line = std::make_unique<AcDbLine>(AcGePoint3d{0, 0, 0}, AcGePoint3d{100, 0, 0});
        // An empty name leaves the line without any list, which makes it a plain entity and not a
        // part with a blank class. Later tests use this for screws, marks and loose lines.
        if (!className.isEmpty())
            line->setXData({{XCode::Application, "KIV_FURPART"},
                            {XCode::Text, "FurniturePart"},
                            {XCode::Text, "側板"},
                            {XCode::Text, ""},
                            {XCode::Text, className},
                            {XCode::Handle, ""}});
        return AcDbDatabase::working().append(std::move(line));
    }
};

TEST_F(PartsAndGroups, PartsAreOfTheClassThatTheirEntityNames) {
    // The two flags differ where a class is derived from Board: GENERALBOARD counts as a board,
    // but not when the class must match exactly.
    const struct {
        QString stored;
        bool board, exactlyBoard;
    } cases[] = {{"BOARD", true, true},
                 {"GENERALBOARD", true, false},
                 {"00ad7aad7cad73ad7cad6fad80ad75ad7fad72ad80ad6fad7d9abc56781234", true,
                  false}, // the same, scrambled
                 {"CURVEBOARD", false, false},
                 {"NOSUCHPART", false, false},
                 {"00", false, false},
                 {"0012", false, false},
                 {"", false, false}};
    for (const auto& [stored, board, exactlyBoard] : cases) {
        const AcDbObjectId id = addPart(stored);
        EXPECT_EQ(kiv_IsBoard(id), board) << stored.toStdString();
        EXPECT_EQ(kiv_IsKivClassPart(id, Board::GetThisClass(), Kiv::ClsDerived::Exactly), exactlyBoard)
            << stored.toStdString();
    }
    // Filled beforehand, so that the last check shows that a failed call leaves the caller's text
    // alone, both for an entity without a list and for a null id.
    QString className = "as it was";
    EXPECT_FALSE(kiv_GetPartClassName(addPart(""), className));
    EXPECT_FALSE(kiv_GetPartClassName({}, className));
    EXPECT_EQ(className, "as it was");
}

TEST_F(PartsAndGroups, OtherModulesMakeTheirOwnParts) {
    struct Door : GeneralBoard {
        KIV_CLASS(Door, GeneralBoard)
    };
    // The name is stored before any factory knows it, so the part is no board yet.
    const AcDbObjectId id = addPart("DOOR");
    EXPECT_FALSE(kiv_IsBoard(id));
    // A factory answers nullptr for whatever is not its own. Once it is registered the same,
    // unchanged entity is a board, because Door derives from GeneralBoard; WINDOW is still
    // unknown.
    kiv_RegPartPtrFunction([](AcDbObjectId entity) -> std::unique_ptr<FurniturePart> {
        QString name;
        return kiv_GetPartClassName(entity, name) && name == "DOOR" ? std::make_unique<Door>() : nullptr;
    });
    EXPECT_TRUE(kiv_IsBoard(id));
    EXPECT_FALSE(kiv_IsBoard(addPart("WINDOW")));
}

TEST_F(PartsAndGroups, HooksAnswerOnceAModuleHasGivenThem) {
    AcDbObjectId drawer;
    AcGeVector3d direction;
    // Without a hook the answer is false.
    EXPECT_FALSE(kiv_IsDrawer({}, true, drawer, direction));
    kiv_cbrIsDrawer([](AcDbObjectId entity, bool, AcDbObjectId& drawer, AcGeVector3d&) {
        drawer = entity;
        return true;
    });
    const AcDbObjectId id = addPart("");
    EXPECT_TRUE(kiv_IsDrawer(id, true, drawer, direction));
    EXPECT_EQ(drawer, id);
    // Takes the lambda out again, so that it does not go on answering in tests that run later.
    kiv_cbrIsDrawer(nullptr);
}

TEST_F(PartsAndGroups, SelectionsKeepPartsOfTheWantedType) {
    // Six entities, of which the first is a plain line. Type Any therefore finds 6 and Part 5: an
    // unknown class name still makes a part, though it matches none of the board types.
    for (const char* className : {"", "BOARD", "GENERALBOARD", "CURVEBOARD", "KIVPRIMITIVE", "NOSUCHPART"})
        addPart(className);
    const std::pair<Kiv::ssgetType, size_t> cases[] = {
        {Kiv::ssgetType::Any, 6},        {Kiv::ssgetType::Part, 5},
        {Kiv::ssgetType::Board, 2},      {Kiv::ssgetType::FurnitureBoard, 3},
        {Kiv::ssgetType::CurveBoard, 1}, {Kiv::ssgetType::BoardOrCurveBoard, 3},
        {Kiv::ssgetType::Primitive, 1},  {Kiv::ssgetType::FrameBoard, 0},
    };
    for (const auto& [type, count] : cases) {
        // Starts with a null id in the array. If the call appended instead of replacing, each size
        // would be one too high, and the count of 0 for FrameBoard would show it as well.
        AcDbObjectIdArray ids = {AcDbObjectId()};
        EXPECT_EQ(kiv_ssgetPart(ids, type, true, {}), count > 0);
        EXPECT_EQ(ids.size(), count) << int(type);
    }
}

TEST_F(PartsAndGroups, TextsSwitchDynamicSelectionOff) {
    systemParameters().Dynamic_Select = true;
    run("LINE\n0,0\n10,0\n<enter>");
    const AcDbObjectId line = AcDbDatabase::working().lastEntity();
    {
        // The line is highlighted while the object lives and must be plain again once the scope
        // has ended. Dynamic_Select stays on here, since the drawing holds no text yet.
        const CCadCommandStart command;
        AcDbObjectPointer<AcDbEntity>(line)->highlight();
    }
    EXPECT_FALSE(AcDbObjectPointer<AcDbEntity>(line)->isHighlighted());
    EXPECT_TRUE(systemParameters().Dynamic_Select);
    run("TEXT\n0,0,0\n10\n0\nabc\n");
    { const CCadCommandStart command; }
    EXPECT_FALSE(systemParameters().Dynamic_Select);
}

TEST_F(PartsAndGroups, GroupsAreDissolvedAsTheirKindAllows) {
    const auto plain = [](const AcDbObjectIdArray& ids) { return kiv_MakeAGroup(ids); };
    const auto furniture = [](const AcDbObjectIdArray& ids) {
        return kiv_MakeKivGroup(ids, "家具編組", true);
    };
    const auto drawer = [](const AcDbObjectIdArray& ids) { return kiv_MakeKivGroup(ids, "抽屜", false); };
    // Made like the plain group and given only a description; that text alone is enough to have it
    // dissolved.
    const auto described = [](const AcDbObjectIdArray& ids) {
        const AcDbObjectId group = kiv_MakeAGroup(ids);
        AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->description = "自定義家具部件編組";
        return group;
    };
    // The answer goes to the question that only the drawer groups raise, so the other kinds leave
    // it empty.
    const struct {
        const char* what;
        AcDbObjectId (*make)(const AcDbObjectIdArray&);
        const char* answer;
        bool dissolved;
    } cases[] = {{"plain", plain, "", false},
                 {"furniture", furniture, "", true},
                 {"described", described, "", true},
                 {"drawer, no", drawer, "[message] no\n", false},
                 {"drawer, yes", drawer, "[message] yes\n", true}};
    for (const auto& [what, make, answer, dissolved] : cases) {
        for (const char* command : {"DeGroupOne", "DeGroup"}) {
            const AcDbObjectIdArray ids = {addPart(""), addPart("")};
            // The first part is in two groups: one of its own and the one under test. Picking that
            // part may dissolve only the shared group, so own has to survive with either command.
            const AcDbObjectId own = kiv_MakeAGroup({ids[0]}), group = make(ids);
            run(QString("%1\n$#%2\n%3").arg(command, ids[0].handle(), answer));
            EXPECT_EQ(group.isErased(), dissolved) << what << ", " << command;
            EXPECT_FALSE(own.isErased()) << what << ", " << command;
        }
    }
}

TEST_F(PartsAndGroups, WhatMakesAGroupSwitchesGroupSelectionOn) {
    const QString board = "GeneralBd\n[162] 1011=600 1003=400 1004=18 OK\n0,0,0";
    const struct {
        QString commands;
        bool makesGroup;
    } cases[] = {{board, true},
                 {"makegroup\n$1", true},
                 {"makegroup\n<esc>", false},
                 {"COPY\n$1\n0,0\n0,900", false},
                 {"BoardNameCode\n$1\n[1591] OK", false}};
    for (const auto& [commands, makesGroup] : cases) {
        // Pairs of pickstyle before and after a command that makes a group: 0 and 2 both become 1,
        // while 1 and 3, which already select groups, stay. Commands that make none, a cancelled
        // makegroup among them, must leave the value as it was.
        for (const auto& [before, after] : {std::pair{0, 1}, {1, 1}, {2, 1}, {3, 3}}) {
            acedSetVar("pickstyle", before);
            run(commands);
            EXPECT_EQ(acedGetVar("pickstyle"), makesGroup ? after : before) << commands.toStdString();
        }
    }
}

TEST_F(PartsAndGroups, NewEntitiesJoinTheGroupsOfAnother) {
    const AcDbObjectId board = addPart("BOARD"), screw = addPart(""), mark = addPart("");
    const AcDbObjectId own = kiv_MakeAGroup({board}), unit = kiv_MakeAGroup({board});
    // With true the screw joins both groups of the board; with false the mark joins only unit, the
    // one made last. The null id after them must not disturb either result.
    kiv_AddToObjectGroup(screw, board, true);
    kiv_AddToObjectGroup(mark, board, false);
    kiv_AddToObjectGroup({}, board, true);
    AcDbObjectIdArray groups;
    kiv_GetOneObject_AllGroups(screw, groups);
    EXPECT_EQ(groups, (AcDbObjectIdArray{own, unit}));
    kiv_GetOneObject_AllGroups(mark, groups);
    EXPECT_EQ(groups, AcDbObjectIdArray{unit});
    QString className;
    // The name comes from the board, although the group by now also holds two lines without a
    // class.
    EXPECT_TRUE(kiv_GetGroupUnitClassName(unit, className));
    EXPECT_EQ(className, "BOARD");
    EXPECT_TRUE(kiv_MakeAGroup({}).isNull());
}

TEST_F(PartsAndGroups, UpdateGivesLoneBoardsAGroupAndRemovesEmptyOnes) {
    const AcDbObjectId board = addPart("BOARD"), line = addPart("");
    // Erasing its only member leaves this group empty, which is what the update should clear away.
    const AcDbObjectId gone = addPart(""), group = kiv_MakeAGroup({gone});
    AcDbDatabase::working().erase(gone);
    run("UpdateBd\n");
    EXPECT_TRUE(group.isErased());
    AcDbObjectIdArray groups;
    kiv_GetAllGroups(groups);
    // One group is left: the new one around the board that had none. The plain line gets no group.
    ASSERT_EQ(groups.size(), 1);
    EXPECT_TRUE(AcDbObjectPointer<AcDbGroup>(groups[0])->has(board));
    EXPECT_FALSE(AcDbObjectPointer<AcDbGroup>(groups[0])->has(line));
    // A single undo takes back the whole update, so the removed group is there again.
    run("U\n");
    EXPECT_FALSE(group.isErased());
}
