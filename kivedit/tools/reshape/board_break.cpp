// BoardBreak: boards are split where a board, a curved board or a polyline runs through them.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivedit/tools/reshape/board_pieces.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "platform/geometry/curves.h"

namespace {

// The middle of the strip that is cut out. A board takes the first line that splits it.
using CutLines = std::vector<AcDbPolyline>;

// In its middle plane, for the boards that stand square to its width and to its length.
CutLines linesThrough(const Board& divider) {
    constexpr double kBefore = -10000, kBehind = 20000;
    CutLines lines;
    for (const AcGePoint3d& along : {divider.p1, divider.p2}) {
        lines.push_back(AcDbPolyline({{{divider.H / 2, kBefore}}, {{divider.H / 2, kBehind}}}));
        lines.back().transformBy(kiv_GetUcsMatrix(divider.p0, divider.p3, along));
    }
    return lines;
}

CutLines linesThrough(const CurveBoard& divider) {
    AcGePoint3d p0, p1, p2, p3;
    OutlineShape shape;
    AcDbPolyline line;
    const bool usable = divider.baseLine && CurveBoard::GetFixCords(*divider.baseLine, p0, p1, p2, p3) &&
                        divider.baseLine->toOutline(shape) && !shape.closed && line.setCurve({shape}) &&
                        line.transformBy(kiv_GetTransformMatrix(p0, p1, p2, p3, divider.p0, divider.p1,
                                                                divider.p2, divider.p3));
    return usable ? CutLines{line} : CutLines{};
}

struct CutStrip {
    CutLines lines;
    double width = 0;
};

bool askOrZero(const QString& prompt, double& value) {
    value = 0;
    return acedGetReal(prompt, value) != RTCAN;
}

template <class Divider> CutStrip askStripAround(Divider& divider) {
    double clearance;
    if (!askOrZero("\n兩邊各留間隙<0>:", clearance))
        return {};
    return {linesThrough(divider), divider.H + 2 * clearance};
}

// Without lines when the entity divides nothing or the user cancels.
CutStrip askStrip(AcDbObjectId divider) {
    if (const auto board = openAs<Board>(divider))
        return askStripAround(*board);
    if (const auto board = openAs<CurveBoard>(divider))
        return askStripAround(*board);
    if (!AcDbObjectPointer<AcDbCurve>(divider))
        return {};
    const AcDbObjectPointer<AcDbPolyline> line(divider);
    if (!line || line->curve().isClosed()) {
        acedAlert("划分線必須是不封閉的復合線!");
        return {};
    }
    CutStrip strip{CutLines(1)};
    strip.lines[0].setCurve(line->curve());
    return askOrZero("\n分割寬度<0>:", strip.width) ? strip : CutStrip{};
}

} // namespace

void cmd_BoardBreak() {
    const CCadCommandStart command;
    AcDbObjectIdArray boards;
    if (!kiv_ssgetPart(boards, Kiv::ssgetType::Board, false, "\n選擇要斷開或划分的板:"))
        return;
    AcDbObjectId divider;
    AcGePoint3d at;
    if (!kiv_SelectObject("\n選擇分界板或划分線：", divider, at))
        return;
    const HighlightedEntities lit({divider});
    const CutStrip strip = askStrip(divider);
    size_t whole = 0;
    for (AcDbObjectId board : metered("正在斷開板件，請稍候", boards)) {
        whole += std::ranges::none_of(strip.lines, [&](const AcDbPolyline& line) {
            return BreakBoardByLine(board, line, strip.width);
        });
    }
    if (whole > 0 && !strip.lines.empty())
        hint(QString("分界板或划分線沒有穿過 %1 塊板，這些板沒有打斷。").arg(whole));
}
