#include "kivadd/model/board/board.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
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
    return asPoints(BoardFrame::face(face), origin, xPoint, yPoint, outPoint);
}

bool Board::GetFaceNo_Dim(int face, double& x, double& y) const {
    if (face < 1 || face > 6)
        return false;
    x = face == 2 || face == 4 ? W : L;
    y = face >= 5 ? W : H;
    return true;
}

bool Board::GetHoleFaceNo(const AcGePoint3d& from, const AcGePoint3d& to, int& face) const {
    const AcGeVector3d ex = length(), ey = width(), ez = thickness();
    const AcGeVector3d inwards[] = {ey, -ex, -ey, ex, -ez, ez};
    for (int i = 0; i < 6; i++) {
        if ((to - from).isCodirectionalTo(inwards[i], kAligned)) {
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
std::optional<FaceFrame> Board::pickOutlineFace(bool eraseMark) {
    std::vector<AcGePoint3d> corners;
    GetRealRandomContourVertex(corners);
    const AcGeVector3d up = thickness() * H;
    const int choices = corners.empty() ? 2 : int(corners.size()) + 1;
    for (int choice = 1;; choice = choice % choices + 1) {
        int face = 0;
        FaceFrame frame;
        if (choice == 1) {
            face = 5;
            frame = {p0 + up, p1 - p0, p2 - p0};
        } else if (choice == 2) {
            face = 6;
            frame = {p0 + length() * L, p0 - p1, p2 - p0};
        } else {
            frame = {corners[choice - 3], corners[choice - 2] - corners[choice - 3], up};
        }
        frame.out = frame.x.crossProduct(frame.y);
        const auto mark = [&](int colour) {
            GrdrawFaceOrEdge(face, frame.origin, frame.origin + frame.x, colour);
        };
        mark(kShown);
        bool keep = false;
        const bool answered = askToKeep("\n當前邊面<Y>/下一邊面<N>:", keep);
        if (!keep || eraseMark)
            mark(0);
        if (!answered)
            return {};
        if (keep)
            return frame;
    }
}

bool Board::GetRandomEdgeFace(bool erase, AcGePoint3d& origin, AcGePoint3d& xPoint, AcGePoint3d& yPoint,
                              AcGePoint3d& outPoint) {
    return asPoints(pickOutlineFace(erase), origin, xPoint, yPoint, outPoint);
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
    AcGePoint3d viewport;
    const auto face = pickOutlineFace(false);
    if (!face || acedGetPoint("\n點取板面視窗：", viewport) != RTNORM) {
        kiv_SETPUCS();
        return;
    }
    kiv_SETWCS();
    kiv_Ucs3Point(face->origin, face->origin + face->x, face->origin + face->y);
    acedCommand("PLAN", {QString()});
    acedCommand("ZOOM", {AcGePoint3d(), AcGePoint3d{L, W, 0}});
    acedCommand("ZOOM", {"0.9x"});
}
