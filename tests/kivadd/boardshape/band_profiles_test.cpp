// Every outline with every band profile: the volumes of core and band against those worked out from the path
// between them.

#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "platform/solids/solids.h"
#include "tests/kivadd/shell/drawing.h"
#include "tests/support/measures.h"

#include <numbers>

using enum Kiv::Board_Style;

namespace {

// The section of a band: its area, and how far its centre lies outside the path.
struct Section {
    double area = 0, out = 0;

    explicit Section(const AcDbPolyline& line) {
        const std::vector<AcGePoint3d> points = line.points(400);
        double moment = 0;
        for (size_t i = 1; i < points.size(); i++) {
            const AcGePoint3d &p = points[i - 1], &q = points[i];
            const double cross = p.x * q.y - q.x * p.y;
            area += cross / 2;
            moment += cross * (p.x + q.x) / 6;
        }
        out = -moment / area;
        area = std::abs(area);
    }
};

struct BandProfiles : Drawing {
    GeneralBoard board;

    // Core, then bands.
    std::array<double, 2> volumes() {
        std::array<double, 2> sums{};
        for (AcDbObjectId id : kiv_RetrieveBlock(board.id)) {
            if (AcDbObjectPointer<AcDb3dSolid> solid(id); solid)
                sums[solid->layer() != kCoreLayer] += solid->volume();
        }
        return sums;
    }
    static AcDbObjectId draw(std::vector<AcDbPolyline::Vertex> vertices) {
        return AcDbDatabase::working().append(std::make_unique<AcDbPolyline>(std::move(vertices), true));
    }
};

} // namespace

// A path between core and band that lies `t` within an outline encloses area - length t + turn t^2 / 2, and
// is turn t shorter than the outline. The turn counts an arc by its angle and a mitred corner by 2 tan(angle
// / 2).
TEST_F(BandProfiles, OfEveryOutline) {
    const AcDbObjectId profile = draw({{{2000, 0}}, {{2005, 0}}, {{2005, 9}, 1}, {{2000, 9}}});
    const AcDbObjectId angle =
        draw({{{0, 0}}, {{600, 0}}, {{600, 200}}, {{300, 200}}, {{300, 400}}, {{0, 400}}});
    struct Case {
        const char* what;
        Kiv::Board_Style style;
        double area, length, turn;
    };
    constexpr double kRound = 2 * kPi, kSquare = 8;
    const Case cases[] = {
        {"rectangle", Rectangle, 240000, 2000, kSquare},
        {"circle", Circle, 90000 * kPi, 600 * kPi, kRound},
        {"rounded", FilletRect, 240000 - 40000 + 10000 * kPi, 1200 + 200 * kPi, kRound},
        {"drawn", Random, 180000, 2000, kSquare},
        {"door", Handle, 240000, 2000, kSquare},
        {"glass door", HwithGlass, 240000, 2000, kSquare},
    };
    for (const Case& c : cases) {
        for (int kind = kSealOneRound; kind <= kSealCustom; kind++) {
            for (bool direction : {false, true}) {
                SCOPED_TRACE(std::string(c.what) + " " + std::to_string(kind) + (direction ? " turned" : ""));
                tagOneSegEdgeData segment;
                segment.kind = kind;
                segment.styles.style7.SetOldEdgeId(profile, false);
                segment.Profile()->SetDir(direction);
                tagBoardStyleData values;
                values.filletRect.SetValue(100, 100, 100, 100);
                values.random.SetValue(angle, false);
                values.handle.h = values.handle.k = values.hwithGlass.h = values.hwithGlass.k = 0;
                board.SetId({});
                board.SetValue(600, 400, kThick, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
                board.SetBdStyle(c.style, values);
                board.sealEdge.segments = {segment};
                ASSERT_TRUE(board.Rebuild());
                double t = 0;
                segment.Profile()->GetSealWidth(kThick, t);
                const Section section(*segment.Profile()->GetEdgeLinePtr(kThick, 1));
                const auto [core, band] = volumes();
                const double glass = c.style == HwithGlass ? 480 * 280 : 0;
                EXPECT_NEAR(core, (c.area - glass - c.length * t + c.turn * t * t / 2) * kThick, 2);
                EXPECT_NEAR(band, section.area * (c.length + c.turn * (section.out - t)), 5);
            }
        }
    }
}

// Core and bands together are the board, however small the roundings are in which the bands begin, end or
// turn.
TEST_F(BandProfiles, OfEveryRounding) {
    for (double radius : {3, 9, 20}) {
        for (auto [from, to] : {std::pair(4, 7), std::pair(5, 7), std::pair(4, 6), std::pair(5, 4)}) {
            SCOPED_TRACE(std::to_string(radius) + " " + std::to_string(from) + "-" + std::to_string(to));
            tagBoardStyleData values;
            values.filletRect.SetValue(50, 50, 50, radius);
            tagOneSegEdgeData segment;
            segment.from = from;
            segment.to = to;
            segment.kind = kSealStrip;
            segment.styles.style6.width = 9;
            board.SetId({});
            board.SetValue(600, 400, kThick, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
            board.SetBdStyle(FilletRect, values);
            board.sealEdge.segments = {segment};
            ASSERT_TRUE(board.Rebuild());
            const auto [core, band] = volumes();
            EXPECT_GT(band, 340 * 9 * kThick);
            EXPECT_NEAR(core + band, (240000 - (1 - kPi / 4) * (3 * 2500 + radius * radius)) * kThick, 0.1);
        }
    }
}
