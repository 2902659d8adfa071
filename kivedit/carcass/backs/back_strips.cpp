/*
 * Lays strips into a picked opening and, if wanted, panels between them. The layout dialog gives
 * the strips in order of position and the clear compartments between them. Building walks through
 * the compartments, so that each strip bounds the panel before it and the one after it. A strip
 * has to be built before its panels, whose grooves need its id.
 */
#include "kivedit/carcass/backs/back_strips.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivedit/carcass/backs/back_board.h"
#include "kivedit/carcass/backs/strip_layout_dialog.h"
#include "platform/drawing/curve_entities.h"

namespace {

AcGePoint3d cornerOf(const BackOpening& opening, const QRectF& box, double setIn) {
    // The box is measured from the rear corner, x across and y upwards: x = 200 with a set-in of 5
    // lies 200 to the right and 5 to the front.
    return opening.rearCorner() + opening.across() * box.x() + opening.up() * box.y() -
           opening.back() * setIn;
}

AcDbObjectId buildStrip(const BackOpening& opening, const tagBackBeltData& data) {
    BackBelt strip;
    strip.setFrame(backFrame(opening, cornerOf(opening, data.box(), data.setIn), data.L, data.W, data.H));
    strip.Rebuild();
    return strip.id;
}

// All panels lie in one plane, that of the middle of the first strip.
void buildPanel(const BackOpening& opening, const CBackBeltLayDlg& layout, const QRectF& clear,
                const Boundaries& around) {
    constexpr double kNarrowest = 0.2 + 1e-6; // rounding must not decide
    // A strip that lies against a board or another strip leaves a compartment of no width, which
    // gets no panel.
    if (clear.width() <= kNarrowest || clear.height() <= kNarrowest)
        return;
    const Insertion& insertion = layout.panels;
    const tagBackBeltData& first = layout.strips.front();
    // A strip 10 thick without set-in and a panel of 3 put the panel's rear face (10 - 3) / 2 =
    // 3.5 before the strip's. The first strip exists, since without strips there are no
    // compartments.
    const AcGePoint3d corner = cornerOf(opening, clear, first.setIn + (first.H - insertion.m_H) / 2);

    BackBoard panel;
    panel.setFrame(backFrame(opening, insertion.outerCorner(opening, corner),
                             clear.width() + insertion.m_left_depth + insertion.m_right_depth,
                             clear.height() + insertion.m_up_depth + insertion.m_down_depth, insertion.m_H));
    if (panel.Rebuild())
        insertion.letInto(around, panel);
}

void buildLayout(const BackOpening& opening, const CBackBeltLayDlg& layout) {
    // Only the two boundaries in the direction of the layout change; the other two stay the picked
    // boards.
    const auto before = layout.isVertical() ? &Boundaries::left : &Boundaries::lower;
    const auto after = layout.isVertical() ? &Boundaries::right : &Boundaries::upper;
    const std::vector<QRectF> compartments = layout.compartments();
    Boundaries around = opening.boards;
    for (size_t i = 0; i < compartments.size(); ++i) {
        // There is one compartment more than there are strips, and the last ends at the picked
        // board.
        around.*after =
            i < layout.strips.size() ? buildStrip(opening, layout.strips[i]) : opening.boards.*after;
        if (layout.withPanels)
            buildPanel(opening, layout, compartments[i], around);
        around.*before = around.*after;
    }
}

} // namespace

BackBelt::BackBelt() {
    name = layer = "背板加強條";
    colour = 2;
}

EntityList BackBelt::MakeBoardMark() {
    const AcGeVector3d ex = length(), ey = width(), ez = thickness();
    const AcGePoint3d middle = p0 + (ex * L + ey * W + ez * H) / 2;
    // The line follows the longer side: a strip of 60 x 700 gets one that runs 350 up and 350 down
    // from its middle.
    const AcGeVector3d half = (W < L ? ex * L : ey * W) / 2;
    EntityList marks;
    marks.push_back(std::make_unique<AcDbLine>(middle - half, middle + half));
    kiv_SetObjLayer(marks.back().get(), "BoardMark", false);
    // Index 0 is ByBlock, so the line takes the colour of the block it is in.
    marks.back()->setColorIndex(0);
    return marks;
}

void cmd_backbelt() {
    const CCadCommandStart command;
    ReferenceBoards picked;
    const std::optional<BackOpening> opening = pickBackOpening(picked);
    if (!opening)
        return;
    CBackBeltLayDlg layout;
    layout.m_InnerWidth = opening->clearWidth();
    layout.m_InnerHeight = opening->clearHeight();
    if (layout.exec() == Dialog::OK)
        buildLayout(*opening, layout);
}
