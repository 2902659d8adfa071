#include "kivadd/boardshape/texture_marks.h"

#include "kivadd/commands.h"
#include "kivadd/model/board.h"
#include "kivadd/shell/command_bracket.h"
#include "kivadd/shell/drawing_settings.h"
#include "kivadd/shell/groups.h"
#include "kivadd/shell/layers.h"
#include "kivadd/shell/part_factory.h"
#include "kivadd/shell/picking.h"
#include "kivadd/shell/settings_store.h"
#include "platform/dialogs/dialog.h"
#include "platform/editor/commands.h"
#include "platform/editor/prompts.h"

#include <numbers>

using std::numbers::pi;

namespace {

// Which way the grain of many boards shall run.
struct CTmarkDlg : Dialog {
    enum Direction { AcrossLength, AlongLength, AlongLonger, AlongShorter };
    int direction = AlongLonger;
    int arrow = 1;

    CTmarkDlg() : Dialog(762, "生成默認木紋方向") {
        columns(group("木紋方向", radio(1653, "1 / 3 邊", direction), radio(1006, "2 / 4 邊", direction),
                      radio(1011, "較長向", direction), radio(1003, "較短向", direction)),
                group("木紋形狀", radio(1004, "山紋", arrow), radio(1005, "箭頭", arrow)));
        buttons(ok("確認"), cancel(), help("CTmarkDlg"));
    }
    void onInit() override {
        kiv_R("CTmarkDlg", "m_13", direction);
        kiv_R("CTmarkDlg", "m_bArrow", arrow);
        updateData(false);
    }
    void onOk() override {
        if (!updateData())
            return;
        kiv_W("CTmarkDlg", "m_13", direction);
        kiv_W("CTmarkDlg", "m_bArrow", arrow);
        endDialog(OK);
    }

    bool acrossLength(double L, double W) const {
        return direction == AcrossLength || (direction == AlongLonger && W >= L) ||
               (direction == AlongShorter && W < L);
    }
};

AcDbObjectIdArray pickBoards() {
    kiv_AllGroupSelectable(false);
    AcDbObjectIdArray boards;
    if (!kiv_ssgetPart(boards, Kiv::ssgetType::Board, false, "\n請選擇板："))
        boards.clear();
    kiv_AllGroupSelectable(true);
    return boards;
}

template <class Change> void changeBoards(const AcDbObjectIdArray& boards, Change change) {
    for (AcDbObjectId id : boards) {
        const auto board = openAs<Board>(id);
        if (!board)
            continue;
        change(*board);
        board->Rebuild();
    }
}

} // namespace

bool DragTMark(TMarkDrag mode, int colour, double x, double y, double length, double angle,
               AcGePoint3d& cursor) {
    constexpr int kWhite = 7;
    std::vector<AcGePoint3d> shown;
    auto show = [&](std::vector<AcGePoint3d> outline) {
        kiv_GR_Draw(LineChain::Joined, shown, 0);
        shown = std::move(outline);
        kiv_GR_Draw(LineChain::Joined, shown, colour ? colour : kWhite);
    };
    GrEvent event;
    while (acedGrRead(event)) {
        if (event.type == GrEvent::Pick)
            return true;
        if (event.type != GrEvent::Move)
            continue;
        cursor = event.point;
        if (mode == TMarkDrag::SizeAndAngle) {
            GetTMarkSizeAndAngle(x, y, cursor, length, angle);
        } else {
            x = cursor.x;
            y = cursor.y;
        }
        std::vector<AcGePoint3d> outline;
        for (const AcGePoint2d& p : GetTMarkOutline(x, y, length, angle))
            outline.push_back({p.x, p.y, 0});
        show(std::move(outline));
    }
    show({});
    return false;
}

void GetTMarkSizeAndAngle(double x0, double y0, AcGePoint3d& cursor, double& length, double& angle) {
    cursor.z = 0;
    const AcGeVector2d way{cursor.x - x0, cursor.y - y0};
    length = 2 * way.length();
    angle = way.angle();
    if (!kiv_GetOrthomode())
        return;
    // Halfway between two directions neither is meant.
    const double quarters = angle / (pi / 2), nearest = std::round(quarters);
    const bool between = std::abs(std::abs(quarters - nearest) - 0.5) < 1e-12;
    angle = between ? 0 : std::fmod(nearest, 4) * pi / 2;
}

std::vector<AcGePoint2d> GetTMarkOutline(double x, double y, double length, double angle) {
    const double half = length / 2, barb = length / 5;
    auto turned = [&](double along, double across) {
        return AcGePoint2d{x, y} + AcGeVector2d{along, across}.rotateBy(angle);
    };
    const AcGePoint2d tip = turned(half, 0);
    return {turned(-half, 0), tip, turned(half - barb, barb / 2), tip, turned(half - barb, -barb / 2)};
}

void commands::TMark() {
    CCadCommandStart command;
    const AcDbObjectIdArray boards = pickBoards();
    CTmarkDlg dialog;
    if (boards.empty() || dialog.exec() != Dialog::OK)
        return;
    changeBoards(boards, [&](Board& board) {
        board.SetTMarkState(true);
        tagTextureMark mark;
        board.GetTMarkData(mark);
        mark.angle = dialog.acrossLength(board.L, board.W) ? pi / 2 : 0;
        mark.arrow = dialog.arrow != 0;
        board.SetTMarkData(mark);
    });
}

void commands::DelTMark() {
    CCadCommandStart command;
    changeBoards(pickBoards(), [](Board& board) { board.SetTMarkState(false); });
}

void commands::HideTMark() {
    kiv_UNDO_G();
    kiv_FreezeLayer("TMark", true);
    kiv_UNDO_E();
}

void commands::ViewTMark() {
    kiv_UNDO_G();
    kiv_FreezeLayer("TMark", false);
    acedCommand("REGENALL");
    kiv_UNDO_E();
}
