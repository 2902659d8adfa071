// The commands that put a row of angled eccentric connectors along the joint of two boards.

#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivhardware/connectors/angled_connectors.h"
#include "kivhardware/model/installed_item.h"
#include "kivhardware/placement/angled_layout_dialog.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

namespace {

enum class AngledJointForm { Mitre, Edge };

struct AngledJoint {
    Board& first;
    Board& second;
    JointLine line;
    bool side = true;
    int face2 = 0;                      // at a mitre
    int direction1 = 0, direction2 = 0; // along an edge
};

// Whether joining a board in a mitre left it as it was: then it is mitred.
bool stayed(const Board& joined, int face, const BoardFrame& before, const SealEdge_Data& bands) {
    constexpr double kSame = 0.1;
    const int end = bands.GetIndexInEdgeArray(face - 1);
    return end >= 0 && bands.segments[end].kind == kSealTriangle && before.p0.distanceTo(joined.p0) < kSame &&
           before.farCorner().distanceTo(joined.farCorner()) < kSame;
}

bool chooseMitre(AngledJoint& joint) {
    auto& [first, second, line, side, face2, direction1, direction2] = joint;
    const BoardFrame frame1 = first, frame2 = second;
    const SealEdge_Data bands1 = first.sealEdge, bands2 = second.sealEdge;
    AcGePoint3d corner;
    int face1 = 0;
    if (!kiv_Process2BdInter(first, second, face1, face2, corner)) {
        hint("兩板無法角接!");
        return false;
    }
    if (!stayed(first, face1, frame1, bands1) || !stayed(second, face2, frame2, bands2)) {
        acedAlert("兩板沒有斜接，請先用 BdInter (兩板對角相接) 連接兩板!");
        return false;
    }
    line = askJointOnFace(first, face1);
    return true;
}

bool askBoltDirection(Board& board, const QString& prompt, int& direction) {
    board.GrDraw_Cords(true, false, true);
    acedInitGet(kNoEmpty, "1 2 3 4");
    QString answer;
    const bool answered = acedGetKword(prompt, answer) == RTNORM;
    board.GrDraw_Cords(true, false, false);
    direction = answer.toInt();
    return answered;
}

bool chooseEdgeAndBolt(AngledJoint& joint) {
    const std::optional<JointLine> line = askJointOnEdge(joint.first);
    if (!line)
        return false;
    joint.line = *line;
    return askBoltDirection(
               joint.first,
               "\n偏心件的連接杆在板1中的開孔方向 - X向<1>/反X向<2>/Y向<3>/反Y向<4>:", joint.direction1) &&
           askBoltDirection(
               joint.second,
               "\n偏心件的連接杆在板2中的開孔方向 - X向<1>/反X向<2>/Y向<3>/反Y向<4>:", joint.direction2);
}

template <class Connector>
bool placeAngled(const tagHwLabel& item, const AngledJoint& at, double distance, const RowRule& rule) {
    const AcDbObjectIdArray ids = {at.first.id, at.second.id};
    const double position = at.line.position(distance);
    Connector connector;
    connector.measuredFromEnd = at.line.fromEnd;
    const bool prepared = at.line.face
                              ? connector.PrePareHWData(item, ids, &at.first, &at.second, at.line.face,
                                                        at.face2, at.side, position)
                              : connector.PrePareHWData(item, ids, &at.first, &at.second, at.side, at.line.p1,
                                                        at.line.p2, position, at.direction1, at.direction2);
    connector.FollowRule(rule, at.first, at.line.length);
    return prepared && connector.Place();
}

void fitAngledJoint(const tagHwLabel& item, AngledJointForm form, bool doubleEnded) {
    const LitBoard first(doubleEnded ? "\n請選擇板1:" : "\n請選擇板1(偏心輪位于此板):");
    if (!first)
        return;
    const LitBoard second("\n請選擇板2:", {first->id});
    if (!second || second->id == first->id)
        return;
    AngledJoint joint{*first, *second};
    if (!(form == AngledJointForm::Mitre ? chooseMitre(joint) : chooseEdgeAndBolt(joint)))
        return;
    kiv_SelectBdPosFace("\n空格鍵選擇偏心輪所在面，回車確定", &*first, joint.side);

    CBiasAngDlg dialog(joint.line, doubleEnded);
    if (dialog.exec() != Dialog::OK)
        return;
    for (int number = 0; double distance : dialog.distances())
        (doubleEnded ? placeAngled<BiasAng2> : placeAngled<BiasAng1>)(item, joint, distance,
                                                                      dialog.rule(number++));
}

void PlaceAngleBias(AngledJointForm form, bool doubleEnded) {
    const auto fit = [&](const tagHwLabel& item) { fitAngledJoint(item, form, doubleEnded); };
    doubleEnded ? placeInstalledItem(BiasAng2(), fit) : placeInstalledItem(BiasAng1(), fit);
}

} // namespace

void cmd_BAFix1() { PlaceAngleBias(AngledJointForm::Mitre, false); }
void cmd_BAFix1_edge() { PlaceAngleBias(AngledJointForm::Edge, false); }
void cmd_BAFix2() { PlaceAngleBias(AngledJointForm::Mitre, true); }
void cmd_BAFix2_edge() { PlaceAngleBias(AngledJointForm::Edge, true); }
