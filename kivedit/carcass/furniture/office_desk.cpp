#include "kivadd/shell/drawing/command_bracket.h"
#include "kivedit/carcass/backs/back_board.h"
#include "kivedit/carcass/furniture/desk_wizard.h"
#include "kivedit/carcass/furniture/whole_piece.h"
#include "kivedit/carcass/panels/side_boards.h"
#include "kivedit/carcass/panels/tops_and_floors.h"

namespace {

// A top on two sides with a back between them and, if wanted, a lower return whose inner end lies under the
// top. The base point is on the floor, below the top's front left corner.
class OffDesk1 : public WholePiece {
public:
    KIV_CLASS(OffDesk1, FurniturePart)

    bool GetDataFromDlg();
    bool Rebuild() override;

private:
    struct Table {
        Table();

        CT_TopBoard top;
        BackBoard back;
        LeftSideBoard left;
        RightSideBoard right;
    };

    bool returnIsLeft() const { return d.AlignLeft == 1; }
    void layOut() override;
    void layOutDesk();
    void layOutReturn();

    tagDeskData d;
    Table desk, attached; // the return has one side only
};

// The edge at which one sits has a duck-bill band.
OffDesk1::Table::Table() {
    tagOneSegEdgeData& edge = top.sealEdge.segments.front();
    edge.kind = kSealDuckBill;
    edge.styles.style4.SetValue(40, 11, 10, 24, true, false, false, 0);
}

bool OffDesk1::GetDataFromDlg() { return askForDesk(d) && layOutWhereAsked(); }

void OffDesk1::layOut() {
    layOutDesk();
    layOutReturn();
}

void OffDesk1::layOutDesk() {
    const double underTop = d.Height1 - d.gbThickness, depth = d.Depth1 - d.zgbFrontExt - d.zgbBackExt;
    const double left = d.zgbLeftExt + d.pbThickness, right = d.Width1 - d.zgbRightExt - d.pbThickness;
    place(desk.top, {0, 0, underTop}, kRight, kBack, d.Width1, d.Depth1, d.gbThickness);
    place(desk.left, {d.zgbLeftExt, d.zgbFrontExt, 0}, kBack, kUp, depth, underTop, d.pbThickness);
    place(desk.right, {right, d.zgbFrontExt, 0}, kBack, kUp, depth, underTop, d.pbThickness);
    place(desk.back, {left, d.Depth1 - d.zgbBackExt - d.zbbIndent, underTop - d.zbbHeight}, kRight, kUp,
          right - left, d.zbbHeight, d.bbThickness);
}

// Its rear edge lies against the inner face of the desk's side; its front looks towards the middle.
void OffDesk1::layOutReturn() {
    const double underTop = d.Height2 - d.gbThickness, underBack = underTop - d.fbbHeight;
    const double depth = d.Depth2 - d.fgbFrontExt - d.fgbBackExt, toBack = d.fgbBackExt + d.fbbIndent;
    const double end = d.Depth1 - d.TotalDepth, outside = end + d.fgbSideExt,
                 inside = outside + d.pbThickness;
    if (returnIsLeft()) {
        const double rear = d.zgbLeftExt + d.pbThickness, front = rear + d.Depth2;
        place(attached.top, {front, end, underTop}, kBack, -kRight, d.Width2, d.Depth2, d.gbThickness);
        place(attached.left, {front - d.fgbFrontExt, outside, 0}, -kRight, kUp, depth, underTop,
              d.pbThickness);
        place(attached.back, {rear + toBack, inside, underBack}, kBack, kUp, d.fbbWidth, d.fbbHeight,
              d.bbThickness);
    } else {
        const double rear = d.Width1 - d.zgbRightExt - d.pbThickness, front = rear - d.Depth2;
        place(attached.top, {front, end + d.Width2, underTop}, -kBack, kRight, d.Width2, d.Depth2,
              d.gbThickness);
        place(attached.right, {front + d.fgbFrontExt, inside, 0}, kRight, kUp, depth, underTop,
              d.pbThickness);
        place(attached.back, {rear - toBack, inside + d.fbbWidth, underBack}, -kBack, kUp, d.fbbWidth,
              d.fbbHeight, d.bbThickness);
    }
}

bool OffDesk1::Rebuild() {
    rebuildAll({&desk.top, &desk.back, &desk.left, &desk.right});
    if (d.Style)
        rebuildAll({&attached.top, &attached.back,
                    returnIsLeft() ? static_cast<Board*>(&attached.left) : &attached.right});
    return true;
}

} // namespace

void cmd_OffDesk1() {
    const CCadCommandStart command;
    if (OffDesk1 desk; desk.GetDataFromDlg())
        desk.Rebuild();
}
