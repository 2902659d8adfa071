/*
 * Drives the dialogs for edge banding with scripted answers and checks the banding data that comes
 * back. An answer names the dialog in brackets, then sets controls as id=value or picks a row as
 * id:number, and presses buttons by id or name. The first tests edit whole outlines through
 * kiv_GetSealEdgeData, and the later ones edit the profile of a single segment through
 * EditSealProfile. A Script has to be alive before a dialog runs, because it supplies the answers
 * and collects the messages.
 */
#include "kivadd/material/edges/edge_dialogs.h"

#include "tests/platform/dialogs/script.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>

namespace {

using testing::ElementsAre;
using Runs = std::vector<std::array<int, 3>>; // from, to, kind

Runs runs(const SealEdge_Data& data) {
    Runs result;
    for (const tagOneSegEdgeData& s : data.segments)
        result.push_back({s.from, s.to, s.kind});
    return result;
}

// Segments that a new SealEdge_Data already holds are cleared, so the result has exactly the given
// runs.
SealEdge_Data banding(const Runs& runs) {
    SealEdge_Data data;
    data.segments.clear();
    for (auto [from, to, kind] : runs) {
        tagOneSegEdgeData s;
        s.from = from, s.to = to, s.kind = kind;
        data.segments.push_back(s);
    }
    return data;
}

// Edits the banding of a board with the given answers; gives what the user was told.
QStringList edit(SealEdge_Data& data, const QStringList& answers) {
    // A script that could not be followed leaves its reason in failure, so an empty one proves
    // that every control named was there and usable.
    Script script(answers);
    kiv_GetSealEdgeData(data, 600, 400, 18);
    EXPECT_EQ(script.failure, "");
    EXPECT_THAT(script.lines, testing::IsEmpty());
    return script.printed;
}

TEST(SegmentEdgeDialog, DividesTheOutline) {
    SealEdge_Data data;
    edit(data, {"[1589] OK"});
    // Pressing OK without a change must leave the runs of a new SealEdge_Data as they were.
    EXPECT_EQ(runs(data), runs(SealEdge_Data()));

    // The first edge gets a half circle, the rest is removed and replaced by one strip around the corner.
    edit(data, {"[1589] 1001=段1 1005", "[1590] 1010=半圓形 OK", "[1589] 1001=段2 1004 1004 1004 1003",
                "[1590] 1010=封邊線條 1012=2 1013=4 OK", "[1589] 1048=off OK"});
    // The dialog counts vertices from 1 and the data from 0, so the strip typed as 2 to 4 is
    // stored as 1 to 3.
    EXPECT_EQ(runs(data), (Runs{{0, 1, 3}, {1, 3, 6}}));
    EXPECT_FALSE(data.sameSection);

    edit(data, {"[1589] 1001=段1 1011 OK"});
    // A run that ends at the vertex where it starts goes all round the outline.
    EXPECT_EQ(runs(data), (Runs{{0, 0, 3}}));

    // Deleting the only run brings up a question; after that, 1012 brings back the runs of a new
    // SealEdge_Data.
    edit(data, {"[1589] 1001=段1 1004", "[message] yes", "[1589] 1012 OK"});
    EXPECT_EQ(runs(data), runs(SealEdge_Data()));
}

TEST(SegmentEdgeDialog, OnlyAStripLosesTheJointOfTheBandBefore) {
    for (auto [kind, joint] :
         {std::pair{"半圓形", CEdge_Connect::kTenon}, {"封邊線條", CEdge_Connect::kGlued}}) {
        // The data is made anew for each kind, since the first pass changes both the profile and
        // perhaps the joint.
        SealEdge_Data data = banding({{0, 1, kSealOneRound}});
        data.segments[0].joint.type = CEdge_Connect::kTenon;
        edit(data, {"[1589] 1001:1 1005", QString("[1590] 1010=%1 OK").arg(kind), "[1589] OK"});
        EXPECT_EQ(data.segments[0].joint.type, joint) << kind;
    }
}

TEST(SegmentEdgeDialog, RefusesWhatCannotBeBuilt) {
    struct {
        // A run covers the edges from its first vertex up to its second: {0, 2} and {1, 3} share
        // edge 1, while {3, 1} takes edges 3 and 0 and leaves 1 and 2 to {1, 3}. {0, 0} takes the
        // whole outline, so nothing fits beside it. Vertices go from 0 to 3, which puts 4 out of
        // range.
        Runs given;
        const char* message;
    } cases[] = {
        {{{0, 2, 1}, {1, 3, 2}}, "分段有重疊,請修改!"},
        {{{0, 0, 1}, {1, 2, 2}}, "分段有重疊,請修改!"},
        {{{4, 1, 1}}, "分段區域超出范圍, 請修改!"},
        {{{3, 1, 1}, {1, 3, 2}}, nullptr},
        {{{0, 2, 0}, {1, 3, 2}}, nullptr}, // without a band there is nothing to overlap
    };
    for (const auto& c : cases) {
        SealEdge_Data data = banding(c.given);
        const QStringList told = edit(data, {"[1589] OK"});
        // Both messages contain 請修改, so looking for it covers the accepted cases, where neither
        // may appear.
        EXPECT_EQ(told.join("").contains(c.message ? c.message : "請修改"), c.message != nullptr);
    }
    // The run that starts at vertex 5 is dropped and the other one is kept, whereas the {4, 1}
    // above gets as far as the message.
    SealEdge_Data lost = banding({{5, 1, 1}, {0, 1, 2}});
    edit(lost, {"[1589] OK"});
    EXPECT_EQ(runs(lost), (Runs{{0, 1, 2}}));
}

TEST(SegmentEdgeDialog, NeedsAnOutline) {
    Script script({});
    // Made directly, the dialog gets no outline from kiv_GetSealEdgeData, so exec has to end with
    // a message before it asks for anything.
    CSegmentEdgeDlg dialog;
    dialog.data = banding({{0, 1, 2}});
    EXPECT_EQ(dialog.exec(), Dialog::CANCEL);
    EXPECT_THAT(script.printed.join(""),
                testing::Truly([](const QString& s) { return s.contains("沒有足夠的點數據"); }));
}

TEST(ProfileDialogs, KeepWhatIsTyped) {
    struct {
        int kind;
        QStringList answers;
        std::function<bool(const tagSealStyleData&)> holds;
    } cases[] = {
        {1,
         {"[131] 1013=off 1003=12 1002=5 1058=on 1014=on OK"},
         [](auto& s) {
             return s.style1.H == 12 && s.style1.R == 5 && s.style1.groove && s.style1.direction &&
                    !s.style1.centred;
         }},
        {2, {"[133] 1029=0 1032=3 OK"}, [](auto& s) { return s.style2.R1 == 0 && s.style2.R2 == 3; }},
        {3, {"[134] 1016=off 1015=7 OK"}, [](auto& s) { return s.style3.R == 7 && !s.style3.sameHeight; }},
        {4,
         {"[247] 1033=30 1032=4 1035=20 OK"},
         [](auto& s) { return s.style4.R1 == 30 && s.style4.Ang == 20; }},
        {5, {"[485] 1227=60 OK"}, [](auto& s) { return s.style5.Ang == 60; }},
        {7,
         {"[372] 1132=on 1133=25 1003=12 1015=on OK"},
         [](auto& s) {
             return s.style7.sizeMode == SealStyle7::kGivenHeight && s.style7.H == 25 &&
                    s.style7.arcDivisions == 12 && s.style7.leftRight;
         }},
    };
    for (const auto& c : cases) {
        Script script(c.answers);
        SealEdge_Data data;
        // Segments are numbered from 1 here, so 2 edits segments[1].
        EXPECT_TRUE(EditSealProfile(c.kind, 2, data)) << c.kind;
        EXPECT_EQ(script.failure, "");
        EXPECT_TRUE(c.holds(data.segments[1].styles)) << c.kind;
    }
}

// A strip has only a thickness, and is glued on whatever the joint was.
TEST(ProfileDialogs, StripAsksForItsThickness) {
    SealEdge_Data data;
    data.segments[0].joint.type = CEdge_Connect::kTenon;
    // Zero and text are refused and leave the 2 of a new strip; only 3.5 is taken, so the call
    // gives true just for that one.
    for (auto [text, width] : {std::pair{"0", 2.0}, {"thick", 2.0}, {"3.5", 3.5}}) {
        Script script({QString("[180] 1136=%1 OK").arg(text)});
        EXPECT_EQ(EditSealProfile(kSealStrip, 1, data), width != 2) << text;
        EXPECT_EQ(data.segments[0].styles.style6.width, width) << text;
    }
    EXPECT_EQ(data.segments[0].joint.type, CEdge_Connect::kGlued);
}

TEST(ProfileDialogs, StayOpenOnWrongSizes) {
    SealEdge_Data data;
    for (auto [kind, answer] :
         {std::pair{2, "[133] 1029=0 1032=0 OK"}, {7, "[372] 1003=31 OK"}, {1, "[131] 1002=x OK"}}) {
        Script script({answer}); // ends there, so the dialog is cancelled
        EXPECT_FALSE(EditSealProfile(kind, 1, data)) << kind;
        EXPECT_EQ(script.failure, "");
        EXPECT_FALSE(script.printed.isEmpty()) << kind;
    }
    // There is no profile to edit without a band, and segment 5 lies beyond the four of a new
    // SealEdge_Data.
    EXPECT_FALSE(EditSealProfile(kSealNone, 1, data));
    EXPECT_FALSE(EditSealProfile(kSealOneRound, 5, data));
}

TEST(ProfileDialogs, JointChangesOnlyWithTheProfile) {
    SealEdge_Data data;
    // Button 1011 opens the joint dialog from within the profile dialog. Its OK only hands the
    // joint to the profile dialog, whose own OK or Cancel decides whether the segment gets it.
    const QStringList joint{"[131] 1011", "[173] 1006=嵌條 1083=4 1085=2 OK"};
    {
        Script script(joint + QStringList{"[131] Cancel"});
        EXPECT_FALSE(EditSealProfile(1, 1, data));
        EXPECT_EQ(data.segments[0].joint.type, CEdge_Connect::kGlued);
    }
    Script script(joint + QStringList{"[131] OK"});
    EXPECT_TRUE(EditSealProfile(1, 1, data));
    EXPECT_EQ(script.failure, "");
    EXPECT_EQ(data.segments[0].joint.type, CEdge_Connect::kInlaidStrip);
    EXPECT_EQ(data.segments[0].joint.H1, 2);
}

// Only what means something for the joint can be typed.
TEST(ProfileDialogs, JointShowsItsSizes) {
    for (const char* answer : {"[173] 1006=嵌邊 1085=2 OK", "[173] 1006=銑形 1083=2 OK"}) {
        SealEdge_Data data;
        Script script({"[131] 1011", answer});
        EditSealProfile(1, 1, data);
        // Setting a control that is disabled stops the script with this text, which shows that the
        // size is closed for the chosen joint.
        EXPECT_TRUE(script.failure.contains("不能用")) << answer;
    }
}

} // namespace
