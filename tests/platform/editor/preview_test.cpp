/*
 * Plays a person at the window and records which lines hang on the pointer at each question. The
 * fixture's command asks for a point and an angle under a Preview that runs the same building code
 * as the command does at its end, so the lines shown can be compared with the line that is really
 * drawn. The tests also hold the preview to leaving no trace of its trial runs in the drawing, the
 * undo steps or the messages.
 */
#include "platform/editor/preview.h"

#include "platform/dialogs/driver.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"
#include "platform/editor/warnings.h"
#include "tests/platform/editor/editor_test.h"

namespace {

// A person who moves the pointer to each place in turn and clicks there; an exhausted one presses Escape.
struct PointingPerson : InputSource, DialogDriver {
    // Registers itself for both questions and messages, so it has to outlive the commands it
    // answers, and a second person may only come after this one is gone.
    explicit PointingPerson(std::vector<AcGePoint3d> places) : places(std::move(places)) {
        setInputSource(this);
        setDialogDriver(this);
    }
    ~PointingPerson() override {
        setInputSource(nullptr);
        setDialogDriver(nullptr);
    }

    InputAnswer ask(const InputRequest& request) override {
        if (seen.size() == places.size())
            return {};
        // The number of questions seen so far is also the index of the next place, so it is read
        // before this question is added to seen.
        const AcGePoint3d pointer = places[seen.size()];
        // Dragged lines come as they were built; the matrix for the pointer's place carries them
        // to where they would be seen. A question that drags nothing is recorded as an empty list,
        // which keeps seen in step with the places.
        LineEnds lines = request.dragged ? request.dragged->lines() : LineEnds();
        for (AcGePoint3d& end : lines)
            end = request.dragged->matrix(pointer) * end;
        seen.push_back(lines);
        return {.kind = InputAnswer::Point, .point = pointer, .hasPoint = true};
    }
    LineEnds linesOf(const AcDbObjectIdArray& entities) override {
        LineEnds ends;
        for (AcDbObjectId id : entities) {
            if (const AcDbObjectPointer<AcDbLine> line(id); line)
                ends.insert(ends.end(), {line->startPoint, line->endPoint});
        }
        return ends;
    }
    void print(const QString& text) override { heard += text; }
    void tell(const QString& text) override { heard += text; }
    std::optional<QString> nextAnswer() override { return {}; }
    void fail(const QString&) override {}
    void workFailed() override { heard += "failed"; }
    bool isScript() const override { return false; }

    const std::vector<AcGePoint3d> places;
    std::vector<LineEnds> seen; // at each question
    QString heard;
};

struct PreviewTest : EditorTest {
    // From 10 beside the point that is asked for to 30 beside it, turned about that point.
    void place(bool works = true) {
        AcGePoint3d point;
        double angle = 0;
        // Holds point and angle by reference, so a trial run builds with whatever values they have
        // at that moment.
        const auto make = [&] {
            acutPrintf("made ");
            warnOnce("with care ");
            if (!works)
                return reportFault("\n無法生成");
            // The answers are in the user's coordinate system but entities are stored in the
            // world's, hence ucsToWorld. At point 500,200 and angle 0 the ends are 510,200 and
            // 530,200.
            AcGePoint3d ends[] = {acutPolar(point, angle, 10), acutPolar(point, angle, 30)};
            drawing().append(std::make_unique<AcDbLine>(ucsToWorld(ends[0]), ucsToWorld(ends[1])));
        };
        const Preview shown(make);
        // An Escape at either question skips the real run, so nothing is built then.
        if (shown.askPoint("\nwhere:", point) == RTNORM && shown.askAngle("\nangle:", angle, point) == RTNORM)
            make();
    }
    void command(const std::function<void()>& code) {
        addCommand("test", "TESTCODE", code);
        runCommand("TESTCODE");
        removeGroup("test");
    }
    LineEnds drawn() const {
        const AcDbObjectPointer<AcDbLine> line(drawing().lastEntity());
        return line ? LineEnds{line->startPoint, line->endPoint} : LineEnds();
    }
};

bool areSame(const LineEnds& a, const LineEnds& b) {
    return std::ranges::equal(a, b, [](auto& p, auto& q) { return p.isEqualTo(q, {1e-9, 1e-9}); });
}

TEST_F(PreviewTest, ShowsWhereTheLastAnswerWouldPutIt) {
    const AcGeMatrix3d standing = // leans and lies off the origin
        AcGeMatrix3d().setCoordSystem({100, 20, 3}, {0, 1, 0}, {0, 0, 1}, {1, 0, 0});
    for (const AcGeMatrix3d& system : {AcGeMatrix3d(), standing}) {
        setUcs(system);
        // The second place is straight above the first, which answers the angle with 90 degrees.
        // The pointer is given in the user's system, while the lines recorded are in the world's.
        PointingPerson person({{500, 200, 0}, {500, 900, 0}});
        command([&] { place(); });
        ASSERT_EQ(person.seen.size(), 2u);
        EXPECT_TRUE(
            areSame(person.seen[0], {system * AcGePoint3d{510, 200, 0}, system * AcGePoint3d{530, 200, 0}}));
        EXPECT_EQ(drawn().size(), 2u);
        EXPECT_TRUE(areSame(person.seen[1], drawn()));
        EXPECT_EQ(person.heard, "made with care "); // once
        // One undo takes back the whole command, and a second finds nothing: the trial runs
        // haven't left steps of their own.
        EXPECT_TRUE(drawing().undo());
        EXPECT_TRUE(drawing().entities().empty());
        EXPECT_FALSE(drawing().undo());
    }
}

TEST_F(PreviewTest, IsGoneWhenTheNextQuestionAsksForNoPlace) {
    drawing().append(std::make_unique<AcDbLine>(AcGePoint3d(10, 0, 0), AcGePoint3d(30, 0, 0)));
    changeSelection(drawing().entities(), false);
    // The first two places span the y axis, so the line from 10 to 30 is shown from -10 to -30.
    // The third question wants a yes or no, and no image may still hang on the pointer.
    PointingPerson person({{0, 0, 0}, {0, 10, 0}, {0, 20, 0}});
    runCommand("MIRROR");
    ASSERT_EQ(person.seen.size(), 3u);
    EXPECT_TRUE(areSame(person.seen[1], {{-10, 0, 0}, {-30, 0, 0}}));
    EXPECT_TRUE(person.seen[2].empty()) << "whether the original is to be deleted";
}

TEST_F(PreviewTest, LeavesNothingBehind) {
    {
        // One place only, so the question for the angle is cancelled. The trial run has spoken by
        // then, but its words must not reach the person.
        PointingPerson person({{5, 5, 0}});
        command([&] { place(); });
        EXPECT_EQ(person.seen.size(), 1u);
        EXPECT_EQ(person.heard, "");
    }
    {
        PointingPerson person({{5, 5, 0}, {9, 5, 0}});
        // The building fails in the trial as well as in the real run, yet each message is heard
        // once, from the real one.
        command([&] { place(false); });
        EXPECT_EQ(person.heard, "made with care \n無法生成failed"); // as without a preview
    }
    EXPECT_TRUE(drawing().entities().empty());
    EXPECT_FALSE(drawing().isModified());
    EXPECT_FALSE(drawing().undo());
}

TEST_F(PreviewTest, AScriptBuildsOnce) {
    int built = 0;
    AcGePoint3d point;
    // A script has no pointer to follow, so a trial run would only cost time.
    runInCommand([&] { Preview([&] { ++built; }).askPoint("\nwhere:", point); }, "3,4");
    EXPECT_EQ(built, 0);
    EXPECT_EQ(point, (AcGePoint3d{3, 4, 0}));
}

} // namespace
