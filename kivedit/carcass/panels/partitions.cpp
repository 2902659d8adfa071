/*
 * Places a shelf or divider along its thickness and builds it, with a twin if a symmetry plane was
 * set. The placing methods only move the frame; BuildWithTwin does the building afterwards and
 * reuses the same object for the twin.
 */
#include "kivedit/carcass/panels/partitions.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/message_windows.h"
#include "kivadd/shell/picking/dragging.h"
#include "kivadd/shell/texts.h"
#include "kivedit/carcass/steps/mirrored_copy.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

// The same frame, where the mirror image of its box stands
static BoardFrame movedToMirrorImage(const BoardFrame& frame, const AcGePlane& plane) {
    // Moves the frame by twice the way to the plane and leaves its axes alone: a middle at 100 and
    // a plane at 400 give 700.
    const AcGePoint3d middle = frame.middle();
    return frame.movedBy((plane.orthoProject(middle) - middle) * 2);
}

void PartitionBoard::BuildWithTwin() {
    const CCadCommandStart command;
    // A board that is its own mirror image gets no twin, which would fill the same place.
    if (!GetDataFromDlg() || !Rebuild() || !symmetry || isOwnMirrorImage(*this, *symmetry))
        return;
    // The frame isn't reversed for the twin, so the edge bands have to be.
    MirrorSealEdgeStyle();
    setFrame(movedToMirrorImage(*this, *symmetry));
    // Without an id the next Rebuild makes a new board and leaves the first one standing.
    SetId({});
    Rebuild();
}

static LinePairs edgesInUcs(const BoardFrame& frame) {
    return BuildBoxVectors(worldToUcs(frame.p0), worldToUcs(frame.farCorner()));
}

bool PartitionBoard::DragLocate(const QString& prompt, const AcGeVector3d& alongFront,
                                std::optional<double> range) {
    const BoardFrame start = *this;
    // The x axis runs along the thickness from p0, so the pointer's x is the distance moved.
    const TemporaryUcs ucs(p0, p0 + thickness() * 100, p0 + alongFront * 100);
    const DragDisplay display;
    acutPrintf(prompt);
    const auto follow = [&](const AcGePoint3d& pointer) {
        // With a range of 300, -20 becomes 0 and 350 becomes 300.
        const double way = range ? std::max(0.0, std::min(pointer.x, *range)) : pointer.x;
        const BoardFrame frame = start.movedBy(start.thickness() * way);
        setFrame(frame);
        showDraggedValue(fixedText(way, 1));
        LinePairs lines = edgesInUcs(frame);
        if (symmetry)
            std::ranges::copy(edgesInUcs(movedToMirrorImage(frame, *symmetry)), std::back_inserter(lines));
        return lines;
    };
    return dragLines(follow, kInvertedLines, [](double number) { return AcGePoint3d{number, 0, 0}; });
}

bool PartitionBoard::LocateFrom(const BoardFrame& base, const QString& prompt) {
    double distance = 0;
    if (acedGetDist(prompt, distance) != RTNORM)
        return false;
    StandOff(base, distance);
    return true;
}

void PartitionBoard::StandOff(const BoardFrame& base, double distance) {
    // Moves by the difference only: standing at 232 with 100 wanted, it goes back 132.
    setFrame(movedBy(thickness() * (distance - base.farFace().signedDistanceTo(p0))));
}

void PartitionBoard::SetSymmetry(const BoardFrame& left, const BoardFrame& right) {
    // The plane lies midway between the inner faces: 18 and 818 give 418.
    symmetry = AcGePlane{kiv_MidPoint(left.farFace().point, right.p0), left.thickness()};
}
