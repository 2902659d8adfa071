#include "kivhardware/model/line_places.h"

#include <gmock/gmock.h>

namespace {

using testing::DoubleNear;
using testing::Pointwise;

TEST(PlacesOn, OtherLengthsFollowFromHowTheFittingsWerePlaced) {
    const struct {
        const char* name;
        double length;
        std::vector<double> placed;
        double now;
        std::vector<double> expected;
    } cases[] = {
        {"the outer ones keep to their ends", 716, {100, 616}, 1000, {100, 900}},
        {"also when the middle is nearer", 356, {100, 256}, 716, {100, 616}},
        {"the middle stays in the middle", 716, {100, 616, 358}, 1000, {100, 900, 500}},
        {"the others keep their part of the way", 700, {100, 250, 400, 600}, 1200, {100, 400, 700, 1100}},
        {"but not one beside an outer one", 716, {100, 170, 616}, 2000, {100, 170, 1900}},
        {"one beside an edge", 300, {40}, 100, {40}},
        {"one in the middle", 300, {150}, 100, {50}},
        {"as a round number", 597, {298}, 797, {398}},
        {"both beside the same end", 540, {37, 100}, 600, {37, 100}},
        {"without room, as far from their end", 716, {100, 616}, 180, {100, 616}},
    };
    for (const auto& [name, length, placed, now, expected] : cases) {
        SCOPED_TRACE(name);
        std::vector<LineMember> line;
        for (const double place : placed)
            line.push_back({place, length, false, {}});
        EXPECT_THAT(placesOn(now, line, 40), Pointwise(DoubleNear(1e-6), expected));
    }
}

} // namespace
