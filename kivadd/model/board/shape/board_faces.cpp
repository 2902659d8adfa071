#include "kivadd/model/board/board.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/picking/picking.h"
#include "platform/editor/commands.h"
#include "platform/editor/prompts.h"

namespace {

constexpr int kShown = 3; // colour of a face or edge that the user is asked about

// "Y" keeps what is shown, any other answer goes on to the next. False on cancel.
bool askToKeep(const QString& prompt, bool& keep) {
    bool differs = true;
    if (!PromptKeyword("Y N", prompt, 'N', 'Y', differs))
        return false;
    keep = !differs;
    return true;
}

} // namespace

bool Board::GetFaceNoCords(int face, AcGePoint3d& origin, AcGePoint3d& xPoint, AcGePoint3d& yPoint,
                           AcGePoint3d& outPoint) const {
    AcGeVector3d ex, ey, ez;
    GetVector3d(ex, ey, ez);
    const AcGeVector3d length = ex * L, width = ey * W, thickness = ez * H;
    struct Frame {
        AcGeVector3d origin, x, y, out;
    };
    const Frame frames[] = {
        {{}, length, thickness, -width},           {length, width, thickness, length},
        {width, length, thickness, width},         {{}, width, thickness, -length},
        {thickness, length, width, thickness},     {{}, length, width, -thickness},
        {length / 2, width, thickness, length},    {width / 2, length, thickness, -width},
        {thickness / 2, length, width, thickness},
    };
    if (face < 1 || face > int(std::size(frames)))
        return false;
    const Frame& frame = frames[face - 1];
    origin = p0 + frame.origin;
    xPoint = origin + frame.x;
    yPoint = origin + frame.y;
    outPoint = origin + frame.out;
    return true;
}

bool Board::GetFaceNo_Dim(int face, double& x, double& y) const {
    if (face < 1 || face > 6)
        return false;
    x = face == 2 || face == 4 ? W : L;
    y = face >= 5 ? W : H;
    return true;
}

bool Board::GetHoleFaceNo(const AcGePoint3d& from, const AcGePoint3d& to, int& face) const {
    AcGeVector3d ex, ey, ez;
    GetVector3d(ex, ey, ez);
    const AcGeVector3d inwards[] = {ey, -ex, -ey, ex, -ez, ez};
    for (int i = 0; i < 6; i++) {
        if ((to - from).isCodirectionalTo(inwards[i])) {
            face = i + 1;
            return true;
        }
    }
    return false;
}

bool Board::GetFaceNo(int& face, int mode) {
    auto show = [&](bool on) {
        GrdrawFaceOrEdge(face, {}, {}, on ? kShown : 0);
        if (mode != 0 || !on)
            GrdrawSixFaceCords(face, on ? 3 : 0, on ? 2 : 0);
    };
    for (face = 1;; face = face % 6 + 1) {
        show(true);
        bool keep = false;
        const bool answered = askToKeep("\n當前面<Y>/下一個面<N>:", keep);
        if (keep)
            return true;
        show(false);
        if (!answered)
            return false;
    }
}

// Top face, bottom face, then the edge faces of the outline.
bool Board::GetRandomEdgeFace(bool erase, AcGePoint3d& origin, AcGePoint3d& xPoint, AcGePoint3d& yPoint,
                              AcGePoint3d& outPoint) {
    std::vector<AcGePoint3d> corners;
    GetRealRandomContourVertex(corners);
    AcGeVector3d ex, ey, ez;
    GetVector3d(ex, ey, ez);
    const int choices = corners.empty() ? 2 : int(corners.size()) + 1;
    for (int choice = 1;; choice = choice % choices + 1) {
        int face = 0;
        if (choice == 1) {
            face = 5;
            origin = p0 + ez * H;
            xPoint = origin + (p1 - p0);
            yPoint = origin + (p2 - p0);
        } else if (choice == 2) {
            face = 6;
            origin = p0 + ex * L;
            xPoint = origin + (p0 - p1);
            yPoint = origin + (p2 - p0);
        } else {
            origin = corners[choice - 3];
            xPoint = corners[choice - 2];
            yPoint = origin + ez * H;
        }
        GrdrawFaceOrEdge(face, origin, xPoint, kShown);
        bool keep = false;
        const bool answered = askToKeep("\n當前邊面<Y>/下一邊面<N>:", keep);
        if (!keep || erase)
            GrdrawFaceOrEdge(face, origin, xPoint, 0);
        if (!answered)
            return false;
        if (keep) {
            outPoint = origin + (xPoint - origin).crossProduct(yPoint - origin);
            return true;
        }
    }
}

bool Board::GetRandomBdEdge(AcGePoint3d& start, AcGePoint3d& end) {
    std::vector<AcGePoint3d> corners;
    GetRealRandomContourVertex(corners);
    constexpr size_t kFewestEdges = 3;
    if (corners.size() <= kFewestEdges)
        return false;
    for (size_t edge = 1;; edge = edge % (corners.size() - 1) + 1) {
        start = corners[edge - 1];
        end = corners[edge];
        GrdrawFaceOrEdge(0, start, end, kShown);
        bool keep = false;
        const bool answered = askToKeep("\n當前邊<Y>/下一條邊<N>:", keep);
        GrdrawFaceOrEdge(0, start, end, 0);
        if (keep || !answered)
            return keep;
    }
}

void Board::SetEdgeFaceUcs() {
    kiv_SETWCS();
    AcGePoint3d origin, xPoint, yPoint, outPoint, viewport;
    if (!GetRandomEdgeFace(false, origin, xPoint, yPoint, outPoint) ||
        acedGetPoint("\n點取板面視窗：", viewport) != RTNORM) {
        kiv_SETPUCS();
        return;
    }
    kiv_SETWCS();
    kiv_Ucs3Point(origin, xPoint, yPoint);
    acedCommand("PLAN", {QString()});
    commandWithoutSnap("ZOOM", {AcGePoint3d(), AcGePoint3d{L, W, 0}});
    acedCommand("ZOOM", {"0.9x"});
}
