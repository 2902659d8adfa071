#include "kivadd/model/pairs/mitre_band.h"

#include "kivadd/model/board/board.h"

// The angle at the tip, in degrees.
static double bevelOf(double angle) { return 90 - std::abs(angle) * 180 / std::numbers::pi; }

EndShape endShape(double angle) {
    const double bevel = bevelOf(angle);
    return bevel > 89 ? EndShape::Square : bevel < 1 ? EndShape::TooFlat : EndShape::Mitred;
}

void bandMitre(Board& board, int edge, double angle) {
    constexpr int kCorners = 4;
    const int from = edge - 1, to = edge % kCorners;
    const bool slanted = endShape(angle) == EndShape::Mitred;

    SealEdge_Data data;
    board.GetSealEdgeInfo(data);
    tagOneSegEdgeData band;
    if (const int covering = data.GetIndexInEdgeArray(from); covering >= 0) {
        band = data.segments[covering];
        data.segments.erase(data.segments.begin() + covering);
        for (const auto& [start, end] : {std::pair(band.from, from), std::pair(to, band.to)}) {
            if (start != end) {
                data.segments.push_back(band);
                data.segments.back().from = start;
                data.segments.back().to = end;
            }
        }
    } else if (!slanted) {
        return;
    }
    band.from = from;
    band.to = to;
    band.kind = slanted ? kSealTriangle : kSealNone;
    if (slanted)
        band.styles.style5.SetValue(bevelOf(angle), board.H, true, true, angle < 0, 0);
    data.segments.push_back(band);
    board.SetSealEdgeInfo(data, false);
}
