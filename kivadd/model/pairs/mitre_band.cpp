#include "kivadd/model/pairs/mitre_band.h"

#include "kivadd/material/vertex_ranges.h"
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
    const std::optional<tagOneSegEdgeData> former = takeEdgeOut(data.segments, from, to);
    if (!former && !slanted)
        return;
    if (!slanted && former->kind != kSealNone && former->kind != kSealTriangle) // a mere slant has no tape
        takeEdgeOut(board.edgeMats, from, to);
    tagOneSegEdgeData band = former.value_or(tagOneSegEdgeData());
    band.from = from;
    band.to = to;
    band.kind = slanted ? kSealTriangle : kSealNone;
    if (slanted)
        band.styles.style5.SetValue(bevelOf(angle), board.H, true, true, angle < 0, 0);
    data.segments.push_back(band);
    board.SetSealEdgeInfo(data, false);
}
