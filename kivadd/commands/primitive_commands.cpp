/*
 * Makes solid primitives in the drawing and moves them into boards, where they are united with the
 * body or subtracted from it, and out again. The commands for sphere, box and cylinder gather
 * sizes in the user's coordinates and hand the middle to build, while an extrusion takes its place
 * from its base line. Changes to a board go through takeIn and a rebuild inside a DrawingAttempt,
 * which is kept only if the rebuild succeeds.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "platform/solids/solids.h"

#include <algorithm>
#include <numbers>

namespace {

// Takes the middle in UCS coordinates. All four points go through the same matrix, so the
// primitive stands along the axes of the user's UCS, with p1 to p3 each 100 from p0.
void build(KivPrimitive& primitive, const AcGePoint3d& middle) {
    constexpr double kAxis = 100;
    const AcGeMatrix3d toWorld = ucsMatrix();
    primitive.p0 = toWorld * middle;
    primitive.p1 = toWorld * (middle + AcGeVector3d::kXAxis * kAxis);
    primitive.p2 = toWorld * (middle + AcGeVector3d::kYAxis * kAxis);
    primitive.p3 = toWorld * (middle + AcGeVector3d::kZAxis * kAxis);
    primitive.Rebuild();
}

// Null for anything that primitives can't change.
std::unique_ptr<FurnitureBoard> pickBoardWithBody() {
    auto board = pickBoard<FurnitureBoard>("\n請選擇板：");
    return board && board->hasBody() ? std::move(board) : nullptr;
}

// Moves primitives from the drawing into a board.
void takeIn(FurnitureBoard& board, const AcDbObjectIdArray& parts, std::optional<int> operation = {}) {
    for (AcDbObjectId part : parts) {
        KivPrimitive primitive;
        // What can't be read as a primitive stays in the drawing.
        if (!primitive.FromObjectId(part))
            continue;
        // Without a given operation each primitive keeps its own. cmd_BoardPrimitiveExtract relies
        // on this, so that what it puts back is still united or subtracted as before.
        primitive.operation = operation.value_or(primitive.operation);
        board.AppendPrimitive(primitive);
        AcDbDatabase::working().erase(part);
    }
}

// What is added may stand out beyond the size that the lists order.
void tellGrownSize(const FurnitureBoard& board) {
    // The box starts as the listed size and can only grow. On a board of 600 × 400 × 18, a united
    // cylinder that rises 20 above the face makes it 600 × 400 × 38.
    AcDbExtents box;
    box.addPoint({});
    box.addPoint({board.L, board.W, board.H});
    const AcGeMatrix3d toBoard = board.toWorld().inverse();
    for (const KivPrimitive& primitive : board.primitives) {
        // Only united primitives can widen the outline. Each is measured after it has been turned
        // into the board's coordinates, as the extents of a slanting board in the world would say
        // nothing about its L, W and H.
        const auto added = primitive.operation == KivPrimitive::Unite ? primitive.MakePrimitive() : nullptr;
        AcDbExtents own;
        if (added && added->transformBy(toBoard) && added->getGeomExtents(own))
            box.addExt(own);
    }
    const auto text = [](double L, double W, double H) {
        return kiv_FtoS(L, 1) + " × " + kiv_FtoS(W, 1) + " × " + kiv_FtoS(H, 1);
    };
    const AcGeVector3d size = box.maxPoint - box.minPoint;
    const QString now = text(size.x, size.y, size.z), listed = text(board.L, board.W, board.H);
    // Compares the texts that the user would read, so a difference lost in rounding isn't
    // reported.
    if (now != listed)
        tell("合并後的外形為 " + now + "，清單仍按板件尺寸 " + listed + " 計算。");
}

void combine(KivPrimitive::Operation operation, const QString& prompt) {
    const UndoStep step;
    const auto board = pickBoardWithBody();
    if (!board)
        return;
    const HighlightedBoard lit(*board);
    if (AcDbObjectIdArray parts; kiv_ssgetPart(parts, Kiv::ssgetType::Primitive, false, prompt)) {
        // Must begin before takeIn, which erases the primitives from the drawing; a failed rebuild
        // then brings them back.
        DrawingAttempt attempt;
        takeIn(*board, parts, operation);
        if (!board->Rebuild())
            return;
        attempt.keep();
        if (operation == KivPrimitive::Unite)
            tellGrownSize(*board);
    }
}

} // namespace

void cmd_Primitive_Extrude() {
    const UndoStep step;
    KivPrimitive primitive;
    primitive.kind = KivPrimitive::Extrusion;
    AcDbObjectId line;
    double degrees = 0;
    if (acedEntSel("\n選擇基線:", line) != RTNORM || acedGetDist("\n拉伸高度:", primitive.height) != RTNORM)
        return;
    const PromptResult answer = acedGetReal("\n拉伸角度<0>:", degrees);
    // An empty answer means the 0 shown in the prompt, which degrees already holds. Anything else
    // but a number ends the command.
    if (answer != RTNORM && answer != RTNONE)
        return;
    primitive.taperAngle = degrees * std::numbers::pi / 180;
    primitive.baseLine = curveOf(line);
    if (primitive.Rebuild()) // where its line lies
        kiv_DeleteObj(line);
}

void cmd_Primitive_Sphere() {
    const UndoStep step;
    KivPrimitive primitive;
    primitive.kind = KivPrimitive::Sphere;
    AcGePoint3d centre;
    if (acedGetPoint("\n球心位置:", centre) == RTNORM &&
        acedGetDist("\n球的半徑:", primitive.radius, &centre) == RTNORM)
        build(primitive, centre);
}

void cmd_Primitive_Box() {
    const UndoStep step;
    KivPrimitive primitive;
    primitive.kind = KivPrimitive::Box;
    AcGePoint3d corner, opposite;
    if (acedGetPoint("\n角點:", corner) != RTNORM ||
        acedGetCorner("\n另一角點:", corner, opposite) != RTNORM ||
        acedGetDist("\n高度:", primitive.height) != RTNORM)
        return;
    // The differences are signed, and the middle needs them so: from corner 100 to opposite 40
    // gives -60, and 100 - 30 = 70 lies halfway between.
    primitive.boxLength = opposite.x - corner.x;
    primitive.boxWidth = opposite.y - corner.y;
    build(primitive, corner + AcGeVector3d{primitive.boxLength, primitive.boxWidth, primitive.height} / 2);
}

void cmd_Primitive_Cylinder() {
    const UndoStep step;
    KivPrimitive primitive;
    primitive.kind = KivPrimitive::Cylinder;
    // The user gives the centre of the foot, but build wants the middle, so half the height is
    // added: a cylinder 200 high on z = 0 has its middle at z = 100.
    AcGePoint3d centre;
    if (acedGetPoint("\n圓心位置:", centre) == RTNORM &&
        acedGetDist("\n半徑:", primitive.radius, &centre) == RTNORM &&
        acedGetDist("\n高度:", primitive.height) == RTNORM)
        build(primitive, centre + AcGeVector3d::kZAxis * (primitive.height / 2));
}

void cmd_BoardBoolUnite() { combine(KivPrimitive::Unite, "\n選擇要與板件合并的基本體素:"); }
void cmd_BoardBoolSubtract() { combine(KivPrimitive::Subtract, "\n選擇要與板件相減的基本體素:"); }

// All primitives come out of the board for the user to choose from; those that he leaves go back.
void cmd_BoardPrimitiveExtract() {
    const UndoStep step;
    const auto board = pickBoardWithBody();
    if (!board)
        return;
    DrawingAttempt attempt;
    AcDbObjectIdArray parts = board->ExtractPrimitive(), chosen;
    if (parts.empty())
        return acutPrintf("\n這塊板沒有基本體素");
    if (!kiv_ssgetPart(chosen, Kiv::ssgetType::Primitive, false, "\n請選擇要提取的基本體素:"))
        return;
    // From here on parts holds those that go back into the board; the chosen ones stay in the
    // drawing.
    std::erase_if(parts, [&](AcDbObjectId part) { return std::ranges::find(chosen, part) != chosen.end(); });
    // takeIn appends, so the board's list has to be empty before it, or a primitive still in the
    // list would be there twice.
    board->ClearPrimitive();
    takeIn(*board, parts);
    if (board->Rebuild())
        attempt.keep();
}
