#include "kivcabinet/pillar/pillar_cut.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/own_group.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivcabinet/pillar/notch.h"
#include "kivedit/shell/normal_interference.h"
#include "kivedit/tools/reshape/board_pieces.h"
#include "kivhardware/model/hardware_update.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/crossing_selection.h"
#include "platform/editor/output.h"

#include <numeric>

namespace {

bool runsAlong(const AcGeVector3d& a, const AcGeVector3d& b) { return a.isParallelTo(b, {1e-6, 1e-6}); }

// Boards are measured from the notch's front left corner, so that it doesn't matter where the kitchen stands.
class NotchCutter {
public:
    explicit NotchCutter(const std::vector<AcGePoint2d>& outline)
        : outline(outline), size{outline[0].distanceTo(outline[1]), outline[0].distanceTo(outline[3])},
          toWorld(kiv_GetUcsMatrix(kiv_Point2dTo3d(outline[0]), kiv_Point2dTo3d(outline[1]),
                                   kiv_Point2dTo3d(outline[3]))) {}

    void CutBoardAtPillar(Board& board) const {
        if (runsAlong(board.length(), AcGeVector3d::kZAxis))
            cutUpright(board, board.width(), &BoardFrame::W);
        else if (runsAlong(board.width(), AcGeVector3d::kZAxis))
            cutUpright(board, board.length(), &BoardFrame::L);
        else if (runsAlong(board.thickness(), AcGeVector3d::kZAxis) && !trimFlat(board))
            cutCave(board.id);
    }

private:
    AcGePoint2d inNotch(const AcGePoint3d& point) const { return kiv_Point3dTo2d(toWorld.inverse() * point); }
    AcGePoint3d inWorld(const AcGePoint2d& point, double z) const {
        return toWorld * kiv_Point2dTo3d(point) + AcGeVector3d::kZAxis * z;
    }

    void cutUpright(Board& board, const AcGeVector3d& level, double BoardFrame::*extent) const {
        const BoardFrame frame = board;
        const Stretch edge{inNotch(frame.p0), inNotch(frame.p0 + level * frame.*extent)};
        const AcGeVector2d thickness = inNotch(frame.p0 + frame.thickness() * frame.H) - edge.from;
        std::vector<BoardFrame> pieces;
        for (const Stretch& part : ClipSegmentByRegion(edge, size, thickness)) {
            if (part == edge)
                return;
            pieces.push_back(frame.movedBy(inWorld(part.from, frame.p0.z) - frame.p0));
            pieces.back().*extent = part.from.distanceTo(part.to);
        }
        replaceByPieces(board, pieces);
    }

    // Worktops are drawn, also those without a slanted end.
    static bool isRectangle(Board& board) {
        constexpr double kSquareMetre = 1e6, kRounding = 1; // square millimetre
        if (board.style != Kiv::Board_Style::Random)
            return board.IsRectangleStyle();
        double area = 0, circumference = 0;
        return board.GetAreaCircum(area, circumference) &&
               std::abs(area * kSquareMetre - board.L * board.W) < kRounding;
    }

    // False when it needs a cave.
    bool trimFlat(Board& board) const {
        const BoardFrame frame = board;
        if (!runsAlong(frame.length(), toWorld.axis(0)) && !runsAlong(frame.width(), toWorld.axis(0)))
            return false;
        const AcGePoint2d a = inNotch(frame.p0), b = inNotch(frame.farCorner());
        const Stretch extent{{std::min(a.x, b.x), std::min(a.y, b.y)},
                             {std::max(a.x, b.x), std::max(a.y, b.y)}};
        const auto rest = clipRectangle(extent, size);
        if (rest == std::vector{extent})
            return true;
        if (!rest)
            return false;
        if (!rest->empty() && !isRectangle(board)) // other sizes would distort an outline
            return breakDrawn(board.id, extent, *rest);
        const AcGeVector3d up = toWorld.axis(2);
        const double z = withThicknessAlong(up, frame).p0.z;
        std::vector<BoardFrame> pieces;
        for (const auto& [from, to] : *rest) {
            const BoardFrame piece = BoardFrame::at(inWorld(from, z), toWorld.axis(0), toWorld.axis(1), up,
                                                    to.x - from.x, to.y - from.y, frame.H);
            // Seen as the board, so that its edges keep their numbers.
            pieces.push_back(*fitBoard(piece, frame.thickness(), frame.length()));
        }
        replaceByPieces(board, pieces);
        return true;
    }

    // Where the notch goes through the whole depth. Else it has to be a cave.
    bool breakDrawn(AcDbObjectId board, const Stretch& extent, const std::vector<Stretch>& rest) const {
        const Stretch& part = rest.front();
        if (part.from.y != extent.from.y || part.to.y != extent.to.y)
            return false;
        const bool leavesTwo = rest.size() > 1;
        // At an end of the board the cut leaves a piece within the notch.
        const double width = leavesTwo ? size.x : size.x / 2;
        const double place = leavesTwo || part.from.x <= extent.from.x ? width / 2 : size.x - width / 2;
        const std::vector<AcGePoint2d> line = {kiv_Point3dTo2d(inWorld({place, extent.from.y - 1}, 0)),
                                               kiv_Point3dTo2d(inWorld({place, extent.to.y + 1}, 0))};
        if (!BreakBoardByLine(board, *kiv_MakeAcDbPolyline(line, false), width))
            return false;
        if (leavesTwo)
            return true;
        for (AcDbObjectId id : {board, AcDbDatabase::working().entities().back()}) {
            const auto piece = openAs<Board>(id);
            const double middle = inNotch(piece->middle()).x;
            if (middle > 0 && middle < size.x)
                replaceByPieces(*piece, {});
        }
        return true;
    }

    void cutCave(AcDbObjectId board) const {
        AcDbObjectId line;
        if (kiv_addToModelSpace(line, kiv_MakeAcDbPolyline(outline, true), true))
            kiv_MakeCaveOnBoard(board, {line});
        kiv_DeleteObj(line);
    }

    // None, one or two. The second begins as a copy, and so has the board's layer, colour and holes. Of a
    // door the piece at its hinges stays the board that the fittings name.
    static void replaceByPieces(Board& board, std::vector<BoardFrame> pieces) {
        std::vector<double> bands;
        board.CaculateSealWidth(bands);
        constexpr double kRounding = 0.01;
        const double narrowest =
            std::min({board.L, board.W, std::reduce(bands.begin(), bands.end(), kRounding)});
        std::erase_if(pieces, [narrowest](const BoardFrame& piece) { // its edge bands would leave nothing
            return std::min(piece.L, piece.W) < narrowest;
        });
        if (pieces.empty()) {
            board.DeleteHardWares();
            return kiv_DeleteObj(board.id);
        }
        const auto rebuildAs = [](Board& piece, const BoardFrame& frame) {
            if (piece.style == Kiv::Board_Style::Random) // drawn, and yet a rectangle
                piece.style = Kiv::Board_Style::Rectangle;
            piece.setFrame(frame);
            return piece.Rebuild();
        };
        const auto fromAxis = [&](const BoardFrame& piece) { return piece.middle().distanceTo(board.axis1); };
        if (board.mobileStyle == Kiv::MobileStyle::Turns)
            std::ranges::sort(pieces, {}, fromAxis);
        DrawingAttempt attempt;
        if (pieces.size() > 1) {
            const auto second = openAs<Board>(cloneBoard(board.id));
            if (!second || !rebuildAs(*second, pieces.back()))
                return;
            kiv_AddToObjectGroup(second->id, board.id, false);
            SetNormalInterfere(second->id, board.normalInterfereBds);
        }
        if (!rebuildAs(board, pieces.front()))
            return;
        if (board.mobileStyle != Kiv::MobileStyle::Fixed) // its handle and hinges go with its ends
            HardwareUpdate().run(board.GetHardWare());
        attempt.keep();
    }

    std::vector<AcGePoint2d> outline;
    AcGePoint2d size;
    AcGeMatrix3d toWorld;
};

} // namespace

template <class Condition> static void cutBoards(const std::vector<AcGePoint2d>& notch, Condition givesWay) {
    if (std::abs((notch[1] - notch[0]).crossProduct(notch[3] - notch[0])) < 1)
        return; // the worktop stands on its edge
    const NotchCutter cutter(notch);
    const AcDbObjectIdArray entities = selectCrossing(notch);
    for (AcDbObjectId entity : metered("正在切除與柱相交的部分...", entities)) {
        if (const auto board = openAs<Board>(entity); board && givesWay(*board))
            cutter.CutBoardAtPillar(*board);
    }
}

void cutBoardsAtPillar(const std::vector<AcGePoint2d>& notch) {
    cutBoards(notch, [](const Board&) { return true; });
}

void cutStandingBoards(const std::vector<AcGePoint2d>& notch, double height) {
    cutBoards(notch, [height](const Board& board) {
        return !runsAlong(board.thickness(), AcGeVector3d::kZAxis) &&
               std::abs(std::min(board.p0.z, board.farCorner().z) - height) < 1;
    });
}

bool reachIntoPillar(const AcDbObjectIdArray& parts) {
    return std::ranges::any_of(AcDbDatabase::working().entitiesWithXData(kPillar), [&](AcDbObjectId pillar) {
        const AcDbObjectPointer<AcDb3dSolid> solid(pillar);
        return solid && std::ranges::any_of(parts, [&](AcDbObjectId part) {
                   const auto board = openAs<Board>(part);
                   return board && PlainBoard(*board).isCutBy(*solid);
               });
    });
}
