#include "kivadd/material/material_remarks.h"

#include "kivadd/material/vertex_ranges.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/warnings.h"

#include <algorithm>
#include <cmath>

// Veneers may count or not, a pane sits in its door, and timber is planed.
void tellMisfit(const QString& board, const std::vector<tagBoardMat>& layers, double thickness) {
    constexpr double kThickestVeneer = 1, kNominal = 1.05; // boards of 25 are sold with 24
    double core = 0, all = 0;
    for (const tagBoardMat& layer : layers) {
        const double own = layer.thicknessValue();
        if (sameText(layer.m_type, "木方"))
            return;
        all += own;
        core += layer.IsBoardMat() && own > kThickestVeneer ? own : 0;
    }
    const auto fits = [&](double sum) { return std::abs(sum - thickness) < kNominal; };
    if (core > 0 && !fits(core) && !fits(all))
        tellOnce(
            QString("\n%1: 材料加起來厚 %2，板厚 %3。").arg(board, kiv_FtoS(all, 1), kiv_FtoS(thickness, 1)));
}

static bool haveSameMaterials(const BoardMakeup& a, const BoardMakeup& b) {
    const auto bandOn = [](const BoardMakeup& board, int edge) {
        const auto on = std::ranges::find_if(
            board.edgeMats, [edge](const tagEdgeMat& band) { return coversEdge(band, edge); });
        return on == board.edgeMats.end() ? std::nullopt
                                          : std::optional(std::pair(*on, on->thicknessOfBand()));
    };
    int last = 0; // behind the last vertex that a band names all edges are alike
    for (const BoardMakeup* board : {&a, &b})
        for (const tagEdgeMat& band : board->edgeMats)
            last = std::max({last, band.from, band.to});
    for (int edge = 0; edge <= last; ++edge) {
        if (bandOn(a, edge) != bandOn(b, edge))
            return false;
    }
    return a.boardMats == b.boardMats;
}

bool hadOtherMaterials(const BoardMakeup& board, const BoardMakeup& others, const BoardMakeup& now) {
    return board.hasMaterials() && !haveSameMaterials(board, others) && !haveSameMaterials(board, now);
}
