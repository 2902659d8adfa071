#include "kivedit/carcass/steps/mirrored_copy.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/mill_caves.h"
#include "kivadd/shell/drawing/entity_helpers.h"

BoardFrame movedToMirrorImage(const BoardFrame& frame, const AcGePlane& plane) {
    const AcGePoint3d middle = frame.p0 + (frame.farCorner() - frame.p0) / 2;
    return frame.movedBy((plane.orthoProject(middle) - middle) * 2);
}

void mirrorOutline(Board& board, AcDbObjectId& drawnCopy) {
    using enum Kiv::Board_Style;
    tagBoardStyleData& styles = board.styleData;
    if (board.style == FilletRect) {
        std::swap(styles.filletRect.radius1, styles.filletRect.radius2);
        std::swap(styles.filletRect.radius3, styles.filletRect.radius4);
    } else if (board.style == RandomSect && styles.randomSect.Edge1) {
        styles.randomSect.LeftRight = !styles.randomSect.LeftRight;
    } else if (board.style == Random) {
        AcDbObjectId line;
        board.GetStyleLineId(line);
        if (line.isNull())
            return;
        kiv_TransformById(line, AcGeMatrix3d::mirroring({}, AcGeVector3d::kXAxis));
        styles.random.SetValue(line, false);
        kiv_DeleteObj(drawnCopy);
        drawnCopy = line;
    }
}

static void mirrorPrimitives(Board& board, const AcGeMatrix3d& mirror) {
    board.ExtractPrimBaseLine(); // while the board still knows the block that holds them
    for (KivPrimitive& primitive : board.primitives) {
        primitive.baseLinePosition = KivPrimitive::NotInBlock;
        for (AcGePoint3d* point : {&primitive.p0, &primitive.p1, &primitive.p2, &primitive.p3})
            point->transformBy(mirror);
    }
}

bool buildMirroredCopy(Board& board, const AcGePlane& plane) {
    const AcGeMatrix3d mirror = AcGeMatrix3d::mirroring(plane.point, plane.normal);
    board.transformCaveLine(mirror);
    mirrorMillCaves(board, mirror);
    mirrorPrimitives(board, mirror);
    movedToMirrorImage(BoardFrame::of(board), plane).applyTo(board);
    board.normalInterfereBds.clear();
    board.SetId({});
    return board.Rebuild();
}
