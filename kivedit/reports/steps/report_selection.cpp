#include "kivedit/reports/steps/report_selection.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivadd/shell/system_parameters.h"
#include "kivedit/custom_parts/custom_part.h"
#include "kivedit/part_drawings/plandraw_board.h"
#include "kivedit/reports/steps/board_rows.h"
#include "kivedit/shell/editing_api.h"
#include "kivedit/tools/view/hiding.h"
#include "kivhardware/drilling/free_hole.h"
#include "kivhardware/model/drawing_fittings.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/drawing/parts_in_blocks.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <numeric>

namespace {

constexpr const char* kPickBoards = "\n請選擇板：";

struct CSelectModeDlg : RememberingDialog {
    int m_2d = 0;

    CSelectModeDlg(const QString& solidCaption, const QString& flatCaption)
        : RememberingDialog(253, "請選擇") {
        row(radio(1003, solidCaption, m_2d).name("3d"));
        row(radio(1004, flatCaption, m_2d).name("2d"));
        buttons(ok("確認"), cancel("取消"));
    }
    Remembered remembered() override { return {"CSelectModeDlg", {{"m_2d", m_2d}}}; }
};

struct ListedOutline {
    AcDbObjectId id;
    QStringList cells;
};

class CSelectBoardDlg : public Dialog {
public:
    explicit CSelectBoardDlg(std::vector<ListedOutline> listed)
        : Dialog(248, "選擇板件"), boards(std::move(listed)) {
        row(report(kList, {{"零件名稱", 140, Column::Centre},
                           {"零件代號", 100, Column::Centre},
                           {"規格", 150, Column::Centre},
                           {"材料", 70, Column::Centre}})
                .multi()
                .lines(14)
                .name("boards"));
        buttons(button(1001, "全選", [this] { selectAll(); }), ok("確認"), cancel("取消"));
    }

    void onInit() override {
        for (const ListedOutline& board : boards)
            addRow(kList, board.cells);
    }

    void onOk() override {
        for (int selected : selectedRows(kList))
            chosen.push_back(boards[selected].id);
        endDialog(OK);
    }

    AcDbObjectIdArray chosen;

private:
    static constexpr int kList = 1042;

    void selectAll() {
        std::vector<int> all(boards.size());
        std::iota(all.begin(), all.end(), 0);
        selectRows(kList, all);
    }

    std::vector<ListedOutline> boards;
};

AcDbObjectIdArray allPartDrawings() {
    AcDbObjectIdArray ids;
    kiv_Edit_ssgetPart(ids, KivEdit::ssgetType::PlandrawBoard, true, {});
    return ids;
}

std::vector<ListedOutline> listOutlines(const AcDbObjectIdArray& ids) {
    std::vector<ListedOutline> listed;
    for (AcDbObjectId id : metered("正在讀取板件信息，請稍候", ids)) {
        const auto board = openAs<FurnitureBoard>(id);
        if (board && AcDbObjectPointer<AcDbPolyline>(id, AcDb::kForRead))
            listed.push_back({id,
                              {board->GetName(), board->GetPartNo(), board->GetSpecs(),
                               baseMaterialOf(*board) ? "" : "未指定"}});
    }
    return listed;
}

bool isListedBoard(AcDbObjectId id) {
    return kiv_IsKivClassPart(id, FurnitureBoard::GetThisClass(), Kiv::ClsDerived::KindOf) &&
           kiv_IsKivClassPart(id, PlandrawBoard::GetThisClass(), Kiv::ClsDerived::KindOf) ==
               kiv_IsProcess2dBoard();
}

// In a bill or price list, which has fittings and custom parts, too
bool isListedPart(AcDbObjectId id) {
    if (kiv_IsProcess2dBoard() || isListedBoard(id))
        return isListedBoard(id);
    const auto isOf = [id](const RuntimeClass& kind) {
        return kiv_IsKivClassPart(id, kind, Kiv::ClsDerived::KindOf);
    };
    return isOf(KIV_CustomObj::GetThisClass()) ||
           (isOf(HardWare::GetThisClass()) && !isOf(HoleHardWare::GetThisClass()));
}

} // namespace

CSelectMode::CSelectMode() { kiv_SetProcess2dBoard(false); }

CSelectMode::~CSelectMode() { kiv_SetProcess2dBoard(false); }

bool CSelectMode::GetSelectMode(int& mode, const QString& solidCaption, const QString& flatCaption) {
    mode = 0;
    if (!systemParameters().AskForSelect2D || allPartDrawings().empty())
        return true;
    CSelectModeDlg dialog(solidCaption.isEmpty() ? "選擇三維板件" : solidCaption,
                          flatCaption.isEmpty() ? "選擇二維零件圖板件" : flatCaption);
    if (dialog.exec() != Dialog::OK)
        return false;
    mode = dialog.m_2d;
    kiv_SetProcess2dBoard(mode == 1);
    return true;
}

bool CSelectMode::askForBoards() {
    int mode;
    return GetSelectMode(mode, {}, {});
}

bool CSelectMode::askForFurniture() {
    int mode;
    return GetSelectMode(mode, "選擇三維家具零件", {});
}

bool kiv_SelectPlandrawBoard(AcDbObjectIdArray& boards) {
    boards.clear();
    std::vector<ListedOutline> listed = listOutlines(allPartDrawings());
    if (listed.empty())
        return false;
    CSelectBoardDlg dialog(std::move(listed));
    dialog.exec();
    boards = dialog.chosen;
    return !boards.empty();
}

bool orSay(bool isFound) {
    if (!isFound && !isCancelled())
        tell("\n沒有選到可統計的零件，沒有生成報表。");
    return isFound;
}

bool selectByMode(AcDbObjectIdArray& parts) {
    return kiv_IsProcess2dBoard() ? kiv_SelectPlandrawBoard(parts)
                                  : kiv_ssgetPart(parts, Kiv::ssgetType::Part, false, "\n請選擇家具或部件:");
}

bool selectFurnitureByMode(AcDbObjectIdArray& parts) {
    if (!kiv_IsProcess2dBoard())
        warnOfHiddenParts();
    return orSay(selectByMode(parts));
}

bool selectBoardsByMode(AcDbObjectIdArray& boards) {
    if (kiv_IsProcess2dBoard())
        return orSay(kiv_SelectPlandrawBoard(boards));
    warnOfHiddenParts();
    return orSay(kiv_Edit_ssgetPart(boards, KivEdit::ssgetType::SolidBoard, false, kPickBoards));
}

bool selectBoardsOfAnyKind(AcDbObjectIdArray& boards) {
    warnOfHiddenParts();
    return orSay(kiv_ssgetPart(boards, Kiv::ssgetType::FurnitureBoard, false, kPickBoards));
}

void LeftOutBlocks::lookFor(const AcDbDatabase& drawing) {
    const AcDbObjectIdArray entities = drawing.entities();
    const int withBoards = PartsInBlocks(isListedBoard).countBlocks(entities);
    const int withAny = listed == Boards ? withBoards : PartsInBlocks(isListedPart).countBlocks(entities);
    blocks += withAny;
    areAllOfBoards = areAllOfBoards && withAny == withBoards;
}

LeftOutBlocks::~LeftOutBlocks() {
    if (blocks > 0)
        tell(QString("\n有 %1 個圖塊中的%2未統計，請用 EXPLODE 分解圖塊後再統計。")
                 .arg(blocks)
                 .arg(areAllOfBoards ? "板件" : "零件"));
}

void warnOfHiddenParts() {
    kiv_AnyBoardHide(true);
    kiv_AnyHardwareHide(true);
}

std::optional<int> askBatch() {
    int batch = 1;
    acedInitGet(kNoZero | kNoNegative);
    const PromptResult answer = acedGetInt("\n批量<1>:", batch);
    if (answer == RTNONE)
        return 1;
    return answer == RTNORM ? std::optional(batch) : std::nullopt;
}
