/*
 * Feeds typed answers to the prompt functions and checks the result code, the value and whether
 * anything was refused. runInCommand runs a piece of code as a command with the answers given, and
 * returns 0 unless an answer was refused. Among the answers, $1 names the first entity, @ after it
 * the place where it is picked, and ~ a mere move of the pointer. Two tests leave the script: one
 * types at a terminal and one is an input source with a pointer of its own.
 */
#include "platform/editor/prompts.h"

#include "platform/editor/selection.h"
#include "platform/editor/variables.h"
#include "tests/platform/editor/editor_test.h"

namespace {

using PromptsTest = EditorTest;

TEST_F(PromptsTest, TellValueKeywordEnterMissAndCancelApart) {
    // Leaves one line to pick: $1 names it, 5,0 lies on it and 500,500 hits nothing. A word comes
    // back as a keyword though no acedInitGet announced any, and running out of answers counts as
    // a cancel.
    run("LINE\n0,0\n10,0\n<enter>");
    const struct {
        const char* answer;
        PromptResult result;
    } cases[] = {
        {"$1", RTNORM},       {"5,0", RTNORM},  {"d", RTKWORD}, {"<enter>", RTNONE},
        {"500,500", RTERROR}, {"<esc>", RTCAN}, {"", RTCAN},
    };
    for (const auto& c : cases) {
        AcDbObjectId entity;
        PromptResult result = RTNORM;
        EXPECT_EQ(runInCommand([&] { result = acedEntSel("pick", entity); }, c.answer), 0);
        EXPECT_EQ(result, c.result) << c.answer;
        // The id stays null unless something was picked, so a caller can't take an entity from a
        // failed prompt.
        EXPECT_EQ(entity, result == RTNORM ? drawing().lastEntity() : AcDbObjectId()) << c.answer;
        EXPECT_TRUE(result != RTKWORD || acedGetInput() == "d");
    }
}

TEST_F(PromptsTest, KeywordsMayBeShortened) {
    // The capitals of a keyword are the least that must be typed: y is enough for Yes, but LAyer
    // needs la, so l is refused. Longer input has to agree with the word to its end, as yesno
    // doesn't. The caller gets the full spelling whatever was typed.
    const struct {
        const char *typed, *keyword;
    } cases[] = {{"y", "Yes"},   {"YE", "Yes"}, {"la", "LAyer"},   {"lay", "LAyer"},
                 {"l", nullptr}, {"2", "2"},    {"yesno", nullptr}};
    for (const auto& c : cases) {
        QString keyword;
        PromptResult result = RTNORM;
        const int status = runInCommand(
            [&] {
                acedInitGet(kNoEmpty, "Yes LAyer 2");
                result = acedGetKword("choose", keyword);
            },
            c.typed);
        EXPECT_EQ(keyword, c.keyword) << c.typed;
        EXPECT_EQ(status, c.keyword ? 0 : 1) << c.typed;
    }
}

TEST_F(PromptsTest, NumbersAreCheckedAgainstTheRules) {
    // No flag is needed to refuse a unit behind the number, a nan or a number as large as 1e99. An
    // empty answer passes unless kNoEmpty forbids it, and kNoNegative lets zero through. Two
    // points also make a distance.
    const struct {
        int flags;
        const char* answer;
        bool fits;
    } cases[] = {
        {0, "-2.5", true},        {kNoNegative, "-2.5", false}, {kNoZero, "0", false},
        {kNoNegative, "0", true}, {0, "12mm", false},           {0, "nan", false},
        {0, "1e99", false},       {kNoEmpty, "<enter>", false}, {0, "<enter>", true},
        {0, "0,0\n3,4", true},
    };
    for (const auto& c : cases) {
        double distance = 1;
        const int status = runInCommand(
            [&] {
                acedInitGet(c.flags);
                acedGetDist("distance", distance);
            },
            c.answer);
        EXPECT_EQ(status == 0, c.fits) << c.answer;
    }
    // The points are 3 and 4 apart along the axes, which gives 5.
    double distance = 0;
    runInCommand([&] { acedGetDist("distance", distance); }, "0,0\n3,4");
    EXPECT_EQ(distance, 5);
}

TEST_F(PromptsTest, TheWideSignsOfChineseKeyboardsAreTaken) {
    // The wide comma, at sign, digits and minus are read like the narrow ones, and the Chinese
    // full stop as a decimal point. The second corner lies 600 to the right of the first and 18.5
    // below: 700 and 181.5.
    ASSERT_EQ(run("RECTANG\n100，200\n＠６００，－１８。５"), 0) << printed.toStdString();
    EXPECT_TRUE(extentsOf(drawing().lastEntity()).minPoint.isEqualTo({100, 181.5, 0}));
    EXPECT_TRUE(extentsOf(drawing().lastEntity()).maxPoint.isEqualTo({700, 200, 0}));
}

TEST_F(PromptsTest, SomebodyAtATerminalCorrectsAnswersAndPressesEnter) {
    // The word zero is refused and the question asked again, so the status stays 0, where a script
    // would end with 1. The empty line ends LINE, which leaves a line and a point.
    QString typed = "LINE\nzero\n0,0\n10,0\n\nPOINT\n1,1";
    QTextStream keys(&typed), out(&printed);
    EXPECT_EQ(runScript(keys, out, true), 0);
    EXPECT_EQ(drawing().entities().size(), 2u);
}

// What the pointer shows while somebody picks: a move to the place, then the pick there.
TEST_F(PromptsTest, TrackingTellsMovesPicksAndKeys) {
    std::vector<std::pair<int, double>> events;
    runInCommand(
        [&] {
            GrEvent event;
            // Moves and picks carry a place, keys a character code, so one number is kept of
            // either. The pick at 2,0 arrives as a move (5) and then the pick (3); space and Enter
            // come as keys 32 and 13. The loop ends when the answers run out.
            while (acedGrRead(event))
                events.push_back({event.type, event.type == GrEvent::Key ? event.key : event.point.x});
        },
        "~1,0\n2,0\n<space>\n<enter>\ny");
    using testing::Pair;
    EXPECT_THAT(events, testing::ElementsAre(Pair(5, 1), Pair(5, 2), Pair(3, 2), Pair(2, 32), Pair(2, 13),
                                             Pair(2, 'y')));
}

// Two boards share an edge: naming one while the pointer is tracked finds that one.
TEST_F(PromptsTest, ATrackedEntityIsFoundUnderThePointer) {
    // Both lines cover the same ground, so the place alone can't tell them apart. The entity named
    // in the answer has to be remembered from acedGrRead through acedOsnap to acedNEntSelP.
    run("LINE\n0,0\n10,0\n<enter>\nLINE\n0,0\n10,0\n<enter>");
    for (int i : {0, 1}) {
        AcDbObjectId found;
        runInCommand(
            [&] {
                GrEvent event;
                AcDbObjectIdArray references;
                AcGePoint3d snapped;
                ASSERT_TRUE(acedGrRead(event) && acedOsnap(event.point, "nea", snapped));
                EXPECT_EQ(acedNEntSelP("", found, references, &snapped), RTNORM);
            },
            QString("$%1 @5,1").arg(i + 1));
        EXPECT_EQ(found.handle(), drawing().entities()[i].handle()) << i;
    }
}

TEST_F(PromptsTest, SnapsToNearestMiddleAndEnd) {
    // The place asked about is half a unit above the lower edge. That edge has its middle at 50,0,
    // and its nearer end is 0,0, at 30 against 70. From 30,20 the nearest edge is 20 away, too far
    // to snap to.
    run("RECTANG\n0,0\n100,50");
    const struct {
        const char* mode;
        AcGePoint3d snapped;
    } cases[] = {{"nea", {30, 0}}, {"mid", {50, 0}}, {"end", {0, 0}}};
    for (const auto& c : cases) {
        AcGePoint3d snapped;
        EXPECT_TRUE(acedOsnap({30, 0.5}, c.mode, snapped));
        EXPECT_EQ(snapped, c.snapped) << c.mode;
    }
    AcGePoint3d snapped;
    EXPECT_FALSE(acedOsnap({30, 20}, "nea", snapped));
}

// In the window a solid is picked in the middle of a face, far from its edges.
TEST_F(PromptsTest, AfterAPickTheSnapStaysWithinThePickedEntity) {
    // The short line begins exactly where the rectangle is picked and would win if the whole
    // drawing were searched. The snap has to go to the rectangle's lower edge instead, though that
    // is 20 away.
    run("RECTANG\n0,0\n100,50\nLINE\n30,20\n30,25\n<enter>");
    AcGePoint3d picked, snapped;
    runInCommand(
        [&] {
            AcDbObjectId entity;
            EXPECT_TRUE(acedEntSel("", entity, &picked) == RTNORM && acedOsnap(picked, "nea", snapped));
        },
        "$1 @30,20");
    EXPECT_EQ(snapped, (AcGePoint3d{30, 0}));
}

TEST_F(PromptsTest, ASlantingFaceIsFoundOnItselfAndNotInItsBox) {
    // The face stands upright on the diagonal where x equals y, and its box is a hundred wide and
    // deep. The place 90,10,20 is inside the box but some 57 from the face, so it finds nothing.
    // At 70.5,69.5 the foot is 70,70. For mid and end the nearest edge and corner count: from
    // 20,20,45 that is the top edge, 5 above, with its middle at 50,50,50.
    auto face = std::make_unique<AcDbFace>();
    std::ranges::copy(std::vector<AcGePoint3d>{{0, 0, 0}, {100, 100, 0}, {100, 100, 50}, {0, 0, 50}},
                      face->vertices);
    drawing().append(std::move(face));
    const struct {
        AcGePoint3d at;
        const char* mode;
        std::optional<AcGePoint3d> snapped;
    } cases[] = {{{90, 10, 20}, "nea", {}},
                 {{70.5, 69.5, 10}, "nea", {{70, 70, 10}}},
                 {{20, 20, 40}, "nea", {{20, 20, 40}}},
                 {{20, 20, 50.5}, "nea", {{20, 20, 50}}},
                 {{20, 20, 45}, "mid", {{50, 50, 50}}},
                 {{80, 80, 5}, "end", {{100, 100, 0}}}};
    for (const auto& c : cases) {
        AcGePoint3d snapped;
        EXPECT_EQ(acedOsnap(c.at, c.mode, snapped) ? std::optional(snapped) : std::nullopt, c.snapped);
    }
}

TEST_F(PromptsTest, APlainNumberGoesTowardsThePointer) {
    struct : InputSource {
        // Hands its answer out once and cancels after that, so a refused answer ends the prompt
        // instead of being given again without end.
        InputAnswer ask(const InputRequest&) override { return std::exchange(next, {}); }
        void reject(const QString& reason) override { said = reason; }
        InputAnswer next;
        QString said;
    } person;
    const AcGePoint3d base{100, 100, 0};
    // The number is a length along the line from the base to the pointer. With the pointer below
    // the base, -12.5 goes up, to 112.5. The pointer at 130,140 is 30 and 40 from the base, so a
    // length of 50 ends right on it. With @ the pointer doesn't matter.
    const struct {
        const char* typed;
        const AcGePoint3d* base;
        std::optional<AcGePoint3d> pointer, found;
    } cases[] = {
        {"50", &base, {{900, 100, 0}}, {{150, 100, 0}}},
        {"50", &base, {{100, 100, 7}}, {{100, 100, 50}}},
        {"-12.5", &base, {{100, 3, 0}}, {{100, 112.5, 0}}},
        {"\uff15\uff10", &base, {{130, 140, 0}}, {{130, 140, 0}}},
        {"@50,0", &base, {{100, 3, 0}}, {{150, 100, 0}}},
        {"50", &base, {{100, 100, 0}}, {}}, // which way?
        {"50", &base, {}, {}},              // a script has no pointer
        {"50", nullptr, {{900, 100, 0}}, {}},
    };
    for (const auto& c : cases) {
        AcGePoint3d point;
        PromptResult result = RTNONE;
        person.said.clear();
        person.next = {.kind = InputAnswer::Text, .text = c.typed, .hasPoint = c.pointer.has_value()};
        person.next.point = c.pointer.value_or(AcGePoint3d());
        setInputSource(&person);
        addCommand("test", "TESTCODE", [&] { result = acedGetPoint("", point, c.base); });
        runCommand("TESTCODE");
        removeGroup("test");
        setInputSource(nullptr);
        EXPECT_EQ(result == RTNORM ? std::optional(point) : std::nullopt, c.found) << c.typed;
        // A reason is given exactly when no point was found, so a refusal is never silent.
        EXPECT_EQ(person.said.isEmpty(), c.found.has_value()) << c.typed;
    }
}

TEST_F(PromptsTest, WithoutABaseTheAtSignCountsFromThePointBefore) {
    // The new origin is 100,0, and both axis points count from it: 100,1 and 99,0. X then runs
    // along the world's Y and Y against its X. From 99,0 the point @5,0 lands on 99,5, and @0,5,1
    // goes on to 94,5,1. Had the point at 70,70 counted, the last one would lie elsewhere.
    run("POINT\n10,20\nUCS\n3\n100,0\n@0,1\n@-1,0\nPOINT\n@5,0");
    acedCommand("POINT", {AcGePoint3d{70, 70, 0}}); // isn't the user's
    EXPECT_EQ(run("POINT\n@0,5,1"), 0);
    // The turned system's X axis is the world's Y axis.
    EXPECT_TRUE(extentsOf(drawing().lastEntity()).minPoint.isEqualTo({94, 5, 1}, {1e-9, 1e-9}))
        << extentsOf(drawing().lastEntity()).minPoint.x;
}

TEST_F(PromptsTest, SelectionsAreFilteredAndWidenedByGroups) {
    run("LINE\n0,0\n10,0\n<enter>\nCIRCLE\n0,0\n5\nTEXT\n0,0\n\n<enter>\n<enter>\nA\nPOINT\n1,1");
    const AcDbObjectIdArray all = drawing().entities();
    ASSERT_EQ(all.size(), 4u);
    AcDbObjectPointer<AcDbGroup> group(drawing().addGroup({}), AcDb::kForWrite);
    // The line and the text form the group, while the circle and the point stay outside. Picking
    // the text brings the line along right behind it, before the circle that is picked next.
    group->append(all[0]);
    group->append(all[2]);

    const auto select = [&](const SelectionFilter& filter, const QString& answers) {
        AcDbObjectIdArray chosen;
        runInCommand([&] { acedSSGet("add", "remove", filter, chosen); }, answers);
        return chosen;
    };
    EXPECT_EQ(select({}, "$3 $2"), (AcDbObjectIdArray{all[2], all[0], all[1]}));
    // The result follows the order of the drawing, not that of the types in the filter, and the
    // text's group doesn't carry the line past the filter.
    EXPECT_EQ(select({.types = {"TEXT", "CIRCLE"}}, "all"), (AcDbObjectIdArray{all[1], all[2]}));
    // Either the group's own flag or pickstyle 0 stops the widening. Each is set back before the
    // next check, so that they are tested one at a time.
    group->selectable = false;
    EXPECT_EQ(select({}, "$3 $2"), (AcDbObjectIdArray{all[2], all[1]}));
    group->selectable = true;
    acedSetVar("pickstyle", 0);
    EXPECT_EQ(select({}, "$3"), (AcDbObjectIdArray{all[2]}));
    acedSetVar("pickstyle", 1);

    drawing().registerApplication("MARK");
    AcDbObjectPointer<AcDbEntity>(all[3], AcDb::kForWrite)
        ->setXData({{XCode::Application, "MARK"}, {XCode::Short, 1}});
    // Names of applications match in any case. With typeOrApplication one of the two conditions is
    // enough; the line has no mark and the point isn't a LINE, yet both are chosen.
    EXPECT_EQ(selectAll({.applications = {"mark"}}), (AcDbObjectIdArray{all[3]}));
    EXPECT_EQ(selectAll({.types = {"LINE"}, .applications = {"MARK"}, .typeOrApplication = true}),
              (AcDbObjectIdArray{all[0], all[3]}));
}

} // namespace
