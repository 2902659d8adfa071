// Places a row of eccentrics and dowels where one board ends against another.

#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivhardware/connectors/bias_connector.h"
#include "kivhardware/connectors/dowel.h"
#include "kivhardware/model/drawing_fittings.h"
#include "kivhardware/placement/bias_dowel_dialog.h"
#include "kivhardware/placement/joint_picking.h"
#include "kivhardware/schemes/scheme_selection.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <algorithm>
#include <set>

namespace {

enum class JointKind { TwoBoards = 1, OutlineEdge };
enum class LayoutSource { Scheme, Dialog };

struct ButtJoint {
    Board* fixBoard = nullptr; // its narrow face lies against the other part, and it takes the cams
    AcDbObjectIdArray parts;   // that board first
    JointLine line;
    bool againstNarrowFace = false; // then either board could be the fix board
    bool camsOnTop = true;
};

std::optional<ButtJoint> askJointOfBoards(Board& board1, Board& board2) {
    ButtJoint joint;
    int face = 0;
    bool found = false;
    kiv_AdjustAndGetTwoBdsPos(board1.id, board2.id, board1, board2, face, found, joint.parts, joint.fixBoard,
                              joint.againstNarrowFace);
    if (!found) {
        hint(kBoardsApart);
        return {};
    }
    joint.line = askJointOnFace(*joint.fixBoard, face);
    return joint;
}

std::optional<ButtJoint> askJointOfEdge(Board& board, AcDbObjectId other) {
    const std::optional<JointLine> line = askJointOnEdge(board);
    if (!line)
        return {};
    return ButtJoint{&board, {board.id, other}, *line};
}

bool askCamFace(ButtJoint& joint) {
    kiv_SelectBdPosFace("\n空格鍵選擇偏心輪所在面或元榫偏移相對面，回車確定", joint.fixBoard,
                        joint.camsOnTop);
    if (isCancelled())
        return false;
    acutPrintf("\n");
    if (joint.againstNarrowFace)
        acutPrintf("如有必要,可以交換選擇板1,2的先后順序來得到不同的布置! ");
    return true;
}

bool askLayout(const JointLine& line, LayoutSource source, JointLayout& layout) {
    if (source == LayoutSource::Scheme)
        return SelectDisposeScheme(true, line.length, layout);
    CBiasDowelDlg dialog(line.length, line.referenceText());
    if (dialog.exec() != Dialog::OK)
        return false;
    layout = dialog.layout;
    return true;
}

// One boring machine drills the whole row, so dowels lie at the height of the eccentrics' bolts.
void alignDowelsWithBolts(JointLayout& layout) {
    double offset = 0;
    const bool hasEccentric = std::ranges::count(layout.rows, FittingKind::Eccentric, &LayoutRow::kind) > 0;
    if (hasEccentric && kiv_GetBiasOffset(layout.eccentric, offset))
        for (LayoutRow& row : layout.rows)
            row.offset = offset;
}

// A fitting whose item isn't in the catalogue is left out. False for one that misses a board of its joint; an
// edge of the outline may lie against anything, but the board itself may have a hole there.
template <class Fitting>
bool placeOnJoint(const ButtJoint& joint, const tagHwLabel& item, const RowRule& rule, double position,
                  auto... offset) {
    const auto& [board, parts, line, narrow, top] = joint;
    Fitting fitting;
    fitting.measuredFromEnd = line.fromEnd;
    const bool prepared =
        line.face ? fitting.PrePareHWData(item, parts, board, line.face, top, position, offset...)
                  : fitting.PrePareHWData(item, parts, board, line.p1, line.p2, top, position, offset...);
    // A scheme may have put it at the very end.
    const double room = std::min({kHalfHole, position, line.length - position});
    if (prepared)
        fitting.FollowRule(rule, *board, line.length);
    if (!prepared || (line.face && !hasDepthInBoards(fitting)))
        return true;
    const bool hasRoom = line.face ? liesOnItsBoards(fitting, room) && !missesWood(fitting)
                                   : board->openings().empty() || fitting.Reaches(*board);
    if (hasRoom)
        fitting.Place();
    return hasRoom;
}

void placeLayout(const ButtJoint& joint, const JointLayout& layout) {
    std::set<FittingKind> placed;
    std::vector<LayoutRow> missing;
    for (const auto& [row, measured] : stationsOf(layout.rows)) {
        const double position = joint.line.position(measured);
        if (row.kind == FittingKind::Eccentric
                ? placeOnJoint<BiasConnector>(joint, layout.eccentric, row.rule, position)
                : placeOnJoint<Dowel>(joint, layout.dowel, row.rule, position, row.offset))
            placed.insert(row.kind);
        else
            missing.push_back(row);
    }
    // Copies of an automatic row get the others of each kind that stands in it.
    const auto isLost = [&](const LayoutRow& row) {
        return row.rule.kind < RowRule::Automatic || !placed.contains(row.kind);
    };
    reportLeftOut(int(missing.size()), std::ranges::any_of(missing, isLost));
}

void PlaceBiasDowel(JointKind kind, LayoutSource source) {
    const CCadCommandStart command;
    const PlacingReport report;
    const LitBoard board1("\n請選擇板1:");
    AcDbObjectId other;
    const auto ask = [&] { return acedEntSel("\n請選擇與板1相連的板或實木件:", other) == RTNORM; };
    if (!board1 || !askUntilFit(ask, [&] { return other == board1->id ? kPickedBefore : ""; }))
        return;
    const LitBoard board2(kind == JointKind::TwoBoards ? openAs<Board>(other) : nullptr);
    std::optional<ButtJoint> joint;
    if (kind == JointKind::OutlineEdge)
        joint = askJointOfEdge(*board1, other);
    else if (board2)
        joint = askJointOfBoards(*board1, *board2);
    if (!joint || !askCamFace(*joint))
        return;
    JointLayout layout;
    if (!askLayout(joint->line, source, layout))
        return;
    alignDowelsWithBolts(layout);
    placeLayout(*joint, layout);
}

} // namespace

void cmd_BiasDowelFix() { PlaceBiasDowel(JointKind::TwoBoards, LayoutSource::Dialog); }
void cmd_DefBiasDowelFix() { PlaceBiasDowel(JointKind::TwoBoards, LayoutSource::Scheme); }
void cmd_BiasDowelFix_edge() { PlaceBiasDowel(JointKind::OutlineEdge, LayoutSource::Dialog); }
void cmd_DefBDFix_edge() { PlaceBiasDowel(JointKind::OutlineEdge, LayoutSource::Scheme); }
