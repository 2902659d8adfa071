#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/generation/boards.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/model/help_button.h"
#include "kivcabinet/pillar/notch.h"
#include "kivcabinet/pillar/pillar_cut.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"
#include "widgets/diagram.h"

namespace {

class CPillarDlg : public RememberingDialog {
public:
    Pillar pillar;
    double pillar_H = 3000;
    bool m_makepillar = true, m_cut = true;

    explicit CPillarDlg(const tagBdSizePoints& worktop) : RememberingDialog(144, "櫥柜柱子參數") {
        const auto position = [this](int id, const QString& text) {
            return radio(id, text, pillar.position).onChange([this] { showPosition(); });
        };
        const QString size = kiv_FtoS(worktop.L, 1) + " x " + kiv_FtoS(worktop.W, 1);
        columns(column(picture(kPicture, 280, 170), columns(label("台面板的 長 x 寬 = "), label(1180, size))),
                column(group("柱位置",
                             row(position(kLeft, "左邊"), position(kMiddle, "中間"), position(1020, "右邊"))),
                       group("切口信息", row(label("L1"), edit(kL1, pillar.L1)),
                             row(label("L2"), edit(kL2, pillar.L2)), row(label("L3"), edit(kL3, pillar.L3))),
                       row(check(1652, "生成柱", m_makepillar), label("柱子高度:"), edit(1017, pillar_H)),
                       check(1035, "與柱相交的部分自動切除", m_cut)));
        buttons(ok(), cancel(), kitchenHelp(*this, "CPillarDlg"));
    }

    void onInit() override {
        RememberingDialog::onInit();
        showPosition();
    }

    void onOk() override {
        if (!updateData())
            return;
        if (pillar.L1 >= 1 && pillar.L2 >= 1) // only whole millimetres count
            RememberingDialog::onOk();
        else
            focus(pillar.L1 < 1 ? kL1 : kL2);
    }

private:
    static constexpr int kLeft = 1019, kMiddle = 1058, kL1 = 1018, kL2 = 1059, kL3 = 1060, kPicture = 1025;

    Remembered remembered() override {
        return {"CPillarDlg",
                {{"m_RadioSelect", pillar.position},
                 {"pillar_H", pillar_H},
                 {"pillar_L1", pillar.L1},
                 {"pillar_L2", pillar.L2},
                 {"pillar_L3", pillar.L3},
                 {"m_makepillar", m_makepillar},
                 {"m_cut", m_cut}}};
    }

    void showPosition() {
        const int picture = isChecked(kLeft) ? 761 : isChecked(kMiddle) ? 760 : 759;
        setPixmap(kPicture, diagram(QString(":/kivcabinet/%1.svg").arg(picture)));
        enable(kL3, isChecked(kMiddle));
    }
};

// Its cabinets may have been made anew. What was turned or saved since is rounded.
bool standsAlready(const AcDb3dSolid& pillar) {
    constexpr AcGeTol kMillimetre{1};
    AcDbExtents box;
    pillar.getGeomExtents(box);
    return std::ranges::any_of(AcDbDatabase::working().entitiesWithXData(kPillar), [&](AcDbObjectId id) {
        const AcDbObjectPointer<AcDb3dSolid> other(id);
        AcDbExtents there;
        return other && other->getGeomExtents(there) && there.minPoint.isEqualTo(box.minPoint, kMillimetre) &&
               there.maxPoint.isEqualTo(box.maxPoint, kMillimetre);
    });
}

void drawPillar(const std::vector<AcGePoint2d>& outline, double height) {
    std::unique_ptr<AcDb3dSolid> solid;
    if (AcDbObjectId id; kiv_MakeExtrude(*kiv_MakeAcDbPolyline(outline, true), height, 0, "0", 0, solid) &&
                         !standsAlready(*solid) && kiv_addToModelSpace(id, std::move(solid), true))
        kiv_SetObjLabelByAppName(id, kPillar);
}

} // namespace

void cmd_CabPillar() {
    const CCadCommandStart command;
    const LitBoard picked("\n選擇台面板: ");
    const auto backsplash = picked ? pickBoard("\n請選擇任意一塊擋水板作為參考: ", {picked->id}) : nullptr;
    if (!backsplash)
        return;
    // The thickness of a mirrored worktop points down, and its length to the left.
    const tagBdSizePoints worktop = withThicknessAlong(AcGeVector3d::kZAxis, *picked);
    CPillarDlg dialog(worktop);
    if (dialog.exec() != Dialog::OK)
        return;

    const auto inPlan = [](const std::vector<AcGePoint3d>& corners) {
        std::vector<AcGePoint2d> points;
        std::ranges::transform(corners, std::back_inserter(points), kiv_Point3dTo2d);
        return points;
    };
    const std::vector<AcGePoint2d> notch = inPlan(GetPillarOutline(worktop, dialog.pillar));
    if (dialog.m_cut) {
        cutBoardsAtPillar(notch);
        // The other backsplashes end at those of the pillar.
        cutStandingBoards(inPlan(linedPillarOutline(worktop, dialog.pillar, backsplash->H)),
                          worktop.farCorner().z);
    }
    if (dialog.m_makepillar)
        drawPillar(notch, dialog.pillar_H);
    for (const BoardFrame& frame :
         MakePillarBoardFrames(worktop, dialog.pillar, backsplash->H, backsplash->W))
        takeOverOrigin(makeKitchenBoard(kBacksplash, frame), backsplash->id); // they belong to its kitchen
}
