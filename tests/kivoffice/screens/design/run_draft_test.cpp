#include "kivoffice/screens/design/elevation.h"

#include <gtest/gtest.h>

// Drafts are written as texts: directions stand between bars, "C" is a column, and a screen is its layers
// from the bottom up, with those of the reverse face behind a slash. Screens are 100 higher than their stack
// of layers, which has joints of 10.

namespace {

ScrSide faceOf(const QString& text) {
    ScrSide face;
    for (const QString& height : text.split('+'))
        face.emplace_back(height.toDouble());
    return face;
}

RunDraft draftOf(const QString& text) {
    RunDraft draft;
    draft.sizes.bottomCoverH = 70;
    draft.sizes.outCoverThick = draft.sizes.innerCoverThick = draft.sizes.elevation = draft.sizes.bdDist = 10;
    for (const QString& direction : text.split(" | ")) {
        const QStringList words = direction.split(' ');
        draft.segNumPerDir.push_back(int(words.size()));
        for (const QString& word : words) {
            ScrSegment& segment = draft.segments.emplace_back();
            if (word == "C")
                continue;
            segment.side1 = faceOf(word.section('/', 0, 0));
            segment.side2 = faceOf(word.section('/', -1));
        }
    }
    return draft;
}

QString textOf(const ScrSide& face) {
    QStringList heights;
    for (const ScrLay& layer : face)
        heights << QString::number(layer.height);
    return heights.join('+');
}

std::string textOf(const RunDraft& draft) {
    QStringList directions;
    size_t next = 0;
    for (const int count : draft.segNumPerDir) {
        QStringList words;
        for (int i = 0; i < count; ++i) {
            const ScrSegment& segment = draft.segments.at(next++);
            const QString front = textOf(segment.side1), back = textOf(segment.side2);
            words << (segment.isColumn() ? "C" : front == back ? front : front + '/' + back);
        }
        directions << words.join(' ');
    }
    EXPECT_EQ(next, draft.segments.size()) << "the counts are out of step";
    return directions.join(" | ").toStdString();
}

void setJoint(RunDraft& draft, double joint) {
    ScreenSizes sizes = draft.sizes;
    sizes.bdDist = joint;
    draft.setSizes(sizes);
}

void makeOneSided(RunDraft& draft) {
    ScreenSizes sizes = draft.sizes;
    sizes.doubleSided = 0;
    draft.setSizes(sizes);
}

TEST(RunDraft, EditsKeepTheFacesEquallyHighAndTheCountsInStep) {
    const struct {
        const char* before;
        std::function<void(RunDraft&)> edit;
        const char* after;
    } cases[] = {
        {"900 | 800", [](auto& d) { d.insertScreenAfter(0, 600, 1500); }, "900 1400 | 800"},
        {"900 | 800", [](auto& d) { d.insertColumnAfter(1, 80); }, "900 | 800 C"},
        {"900 C | 800 700", [](auto& d) { d.remove(2); }, "900 C | 700"},
        {"C C 900 | 800 C", [](auto& d) { d.removeEndColumns(); }, "C 900 | 800"},
        {"900 C | C 800", [](auto& d) { EXPECT_FALSE(d.removeEndColumns()); }, "900 C | C 800"},

        {"300+300+300/500+410", [](auto& d) { d.resize(0, 1000, 1200); }, "300+300+480/500+590"},
        {"300+300+300/500+410", [](auto& d) { d.resize(0, 1000, 550); }, "300+140/450"},
        {"300+300+300/920", [](auto& d) { d.resize(0, 1000, 720); }, "300+310/620"}, // no layer of 0
        {"300.1+300.2+9/629.3", [](auto& d) { d.resize(0, 1000, 720.3); }, "300.1+310.2/620.3"},
        {"500+400", [](auto& d) { d.setLayers(0, faceOf("200+100")); }, "200+100/310"},
        {"500+400/910", [](auto& d) { d.takeReverseFace(0); }, "910"},

        {"500+400", [](auto& d) { d.insertLayer(0, 1, ScrLay(200)); }, "500+200+400/500+610"},
        {"500+400", [](auto& d) { d.putLayer(0, 0, ScrLay(50)); }, "50+400/460"},
        {"500", [](auto& d) { d.putLayer(0, 1, ScrLay(200)); }, "500+200/710"},
        {"500", [](auto& d) { d.putLayer(0, 2, ScrLay(200)); }, "500"},
        {"500+400", [](auto& d) { d.removeLayer(0, 0); }, "400"},
        {"500", [](auto& d) { d.removeLayer(0, 0); }, "500"},
        {"100+200+400", [](auto& d) { d.mergeLayer(0, 1, 0); }, "300+400/100+200+390"},
        {"100+200+400", [](auto& d) { d.mergeLayer(0, 1, 2); }, "100+600/100+200+390"},

        {"500+400/910 C", [](auto& d) { d.showFace2(true), d.showFace2(true); }, "910/500+400 C"},
        {"500+400/910", [](auto& d) { setJoint(d, 30); }, "500+400/930"},
        {"500+400/910", [](auto& d) { d.showFace2(true), makeOneSided(d); }, "500+400"},
        {"500", [](auto& d) { makeOneSided(d), d.insertLayer(0, 0, ScrLay(90)); }, "90+500"},
    };
    for (const auto& one : cases) {
        RunDraft draft = draftOf(one.before);
        one.edit(draft);
        EXPECT_EQ(textOf(draft), one.after) << "case " << &one - cases << ", from " << one.before;
    }
}

TEST(RunDraft, EveryDirectionKeepsAScreen) {
    const RunDraft draft = draftOf("900 C | 800 C 700 | 600");
    std::vector<int> kept;
    for (int i = 0; i < 6; ++i)
        if (draft.isOnlyScreenOfDirection(i))
            kept.push_back(i);
    EXPECT_EQ(kept, (std::vector{0, 5}));
}

TEST(RunDraft, ACopyTakesTheShapeButNotThePlace) {
    RunDraft draft = draftOf("900 800");
    draft.segments[0].unit = {{0, 0, 0}, {5, 5, 0}, true, {0, 5, 0}, 1, 750};
    draft.segments[1].unit.startPt = {2000, 0, 0};
    draft.makeLike(1, draft.segments[0]);
    EXPECT_EQ(textOf(draft), "900 900");
    const SegUnit& unit = draft.segments[1].unit;
    EXPECT_TRUE(unit.isArc);
    EXPECT_EQ(unit.radius, 750);
    EXPECT_EQ(unit.startPt.x, 2000);
    EXPECT_EQ(unit.arcDir, 0);
}

TEST(RunDraft, APanelWithAFabricDoesNotBecomeGlass) {
    RunDraft draft = draftOf("500+400");
    ScrSide& face = draft.segments[0].side1;
    face[1].text1 = face[1].fillText1 = "灰布";
    draft.toggleGlass(0, 0);
    draft.toggleGlass(0, 1);
    EXPECT_EQ(face[0].kind, ScrLay::Glass);
    EXPECT_EQ(face[1].kind, ScrLay::Plain);
    draft.emptyLayer(0, 1);
    EXPECT_EQ(face[1].kind, ScrLay::Empty);
    EXPECT_TRUE(face[1].fillText1.isEmpty());
}

TEST(DraftHistory, TakesBackSegmentsWithTheirCountsOnTheFaceThatShows) {
    RunDraft draft = draftOf("500+400/910 | 800");
    DraftHistory history;
    history.note(draft);
    draft.insertColumnAfter(0, 80);
    history.note(draft);
    draft.showFace2(true);
    EXPECT_FALSE(history.note(draft)) << "turning it round is no change";
    draft.segments[2].unit.radius = 600;
    EXPECT_TRUE(history.note(draft));

    history.takeBack(draft);
    EXPECT_EQ(textOf(draft), "910/500+400 C | 800");
    EXPECT_NE(draft.segments[2].unit.radius, 600);
    for (int i = 0; i < 2; ++i) {
        history.takeBack(draft);
        EXPECT_EQ(textOf(draft), "910/500+400 | 800");
    }
}

TEST(DraftHistory, AnEarlierStateIsFittedToThePresentSizes) {
    RunDraft draft = draftOf("500+400/910");
    DraftHistory history;
    history.note(draft);
    draft.removeLayer(0, 1);
    setJoint(draft, 30);
    history.takeBack(draft);
    EXPECT_EQ(textOf(draft), "500+400/930");
}

TEST(DraftHistory, HoldsTwentyStates) {
    RunDraft draft = draftOf("900");
    DraftHistory history;
    for (int width = 1; width <= 21; ++width) {
        draft.segments[0].width = width;
        history.note(draft);
    }
    for (int i = 0; i < 30; ++i)
        history.takeBack(draft);
    EXPECT_EQ(draft.segments[0].width, 2);
}

// 1000 high in a picture that leaves 100 pixels for it: the floor is at y = 136, and a pixel is 10 mm.
TEST(Elevation, FindsWhatIsDrawnUnderThePointer) {
    const RunDraft draft = draftOf("C 400 C 300+590");
    const Elevation elevation(draft, {300, 154});
    const struct {
        QPointF at;
        ElevationPick segment, layer;
    } cases[] = {
        {{14, 130}, {}, {}},        {{20, 90}, {0}, {}}, // a column in front is as high as the screen behind
        {{20, 80}, {}, {}},         {{120, 100}, {1}, {1, 0}},  {{120, 80}, {}, {}},
        {{300, 90}, {2}, {}},       {{300, 80}, {}, {}},        {{320, 131}, {3}, {}}, // the kick board
        {{320, 99.5}, {3}, {3, 0}}, {{320, 98.5}, {3}, {3, 1}}, {{414, 40}, {3}, {3, 1}},
        {{414, 38}, {3}, {}}, // the cover
        {{416, 100}, {}, {}},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(elevation.segmentAt(one.at), one.segment) << one.at.x() << ',' << one.at.y();
        EXPECT_EQ(elevation.layerAt(one.at), one.layer) << one.at.x() << ',' << one.at.y();
    }
    EXPECT_EQ(elevation.lastScrollPosition(), 130);
    EXPECT_EQ(Elevation(draft, {420, 154}).lastScrollPosition(), 0);
}

} // namespace
