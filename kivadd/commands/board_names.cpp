#include "kivadd/commands/board_names.h"

#include "kivadd/material/material_remarks.h"
#include "kivadd/material/vertex_ranges.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/board/workpiece.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/marks.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <QTableWidget>

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

namespace {

enum ListId {
    kList = 1042,
    kMerge = 1005,
    kPick = 1001,
    kLightUp = 1002,
    kName = 1003,
    kCode = 1004,
    kMaterial = 1236,
    kExplain = 1199,
};

QString cell(const BdNameCodetag& row, int column) {
    return column == 0 ? row.name : column == 1 ? row.code : column == 2 ? row.specs : kiv_FtoS(row.count, 0);
}

QStringList cells(const BdNameCodetag& row) {
    return {cell(row, 0), cell(row, 1), cell(row, 2), cell(row, 3)};
}

// What boards have in common that the reports count as one part. Empty when they count each by itself.
QString mergeKey(const BdNameCodetag& row) {
    const tagParamSet& parameters = systemParameters();
    QStringList key;
    if (parameters.BdNameUnion)
        key << row.name;
    if (parameters.BdCodeUnion)
        key << row.code;
    if (parameters.BdSpecsUnion)
        key << row.specs;
    return key.join(QString()).isEmpty() ? QString() : (key << row.piece).join('\n');
}

std::vector<BdNameCodetag> mergedRows(const std::vector<BdNameCodetag>& boards) {
    std::vector<BdNameCodetag> merged;
    std::unordered_map<QString, size_t> places;
    for (const BdNameCodetag& board : boards) {
        const QString key = mergeKey(board);
        const auto [place, isNew] = places.try_emplace(key, merged.size());
        if (isNew || key.isEmpty())
            merged.push_back(board);
        else
            ++merged[place->second].count;
    }
    return merged;
}

// A board that takes part in names, codes and materials; null for those of flat part drawings.
std::unique_ptr<FurnitureBoard> openBoard(AcDbObjectId id) {
    auto board = openAs<FurnitureBoard>(id);
    return board && !board->Is2dBoard() ? std::move(board) : nullptr;
}

bool askName(QString& name) {
    CPartNameDlg dialog;
    dialog.name = name;
    const bool changed = dialog.exec() == Dialog::OK;
    name = dialog.name;
    return changed;
}

bool askCode(QString& code) { return kiv_ShowEditDlg("零件代號", "代號:", code); }

} // namespace

CBdNameCodeDlg::CBdNameCodeDlg() : Dialog(1591, "板件名稱代號管理") {
    const auto whenSelected = [this](auto work) {
        return [this, work] {
            if (!selectedRows(kList).empty())
                work();
        };
    };
    row(report(kList, {{"名稱", 100, Column::Centre},
                       {"代號", 90, Column::Centre},
                       {"規格", 116, Column::Centre},
                       {"數量", 38, Column::Centre}})
            .multi()
            .lines(16)
            .onChange([this] { keepOneMergedRow(); })
            .onDoubleClick([this] { changeClickedText(); })
            .onHeaderClick([this](int clicked) { sortBy(clicked); }),
        column(check(kMerge, "合并狀態(&U)", merging).onChange([this] {
            updateData();
            fill();
        }),
               button(kPick, "選板顯示(&S)", [this] { endDialog(PickBoards); }),
               button(kLightUp, "亮顯(&L) >>", whenSelected([this] {
                          markSelected();
                          endDialog(Highlight);
                      })),
               button(kName, "名稱修改(&N)",
                      whenSelected([this] { changeText(&BdNameCodetag::name, askName); })),
               button(kCode, "代號修改(&C)",
                      whenSelected([this] { changeText(&BdNameCodetag::code, askCode); })),
               button(kMaterial, "材料(&A)", whenSelected([this] { assignMaterial(); })),
               button(kExplain, "說明(&M) ...", [] {
                   messageBox("請配合[其他]菜單中[系統參數設置]的[板件統計報表]頁參數設置進行管理",
                              Buttons::Ok, Icon::Information, "說明");
               })));
    buttons(ok(), cancel(), help("CBdNameCodeDlg"));
}

void CBdNameCodeDlg::onInit() {
    sort();
    const int former = mergedRow;
    fill();
    if (merging && former >= 0) {
        mergedRow = former;
        selectRows(kList, {former});
    } else if (!merging && marked.empty()) {
        setIndex(kList, 0);
    }
}

bool CBdNameCodeDlg::hasUnsaved() const {
    return std::ranges::any_of(boards, [](const BdNameCodetag& board) {
        return board.name != board.nameAtStart || board.code != board.codeAtStart;
    });
}

std::vector<size_t> CBdNameCodeDlg::selectedBoards() const {
    const std::vector<int> rows = selectedRows(kList);
    if (!merging || rows.empty())
        return {rows.begin(), rows.end()};
    const BdNameCodetag& row = merged[rows.front()]; // no other one is selected
    const QString key = mergeKey(row);
    std::vector<size_t> selected;
    for (size_t i = 0; i < boards.size(); ++i) {
        if (boards[i].id == row.id || (!key.isEmpty() && mergeKey(boards[i]) == key))
            selected.push_back(i);
    }
    return selected;
}

void CBdNameCodeDlg::markSelected() {
    marked.clear();
    for (size_t i : selectedBoards())
        marked.push_back(boards[i].id);
}

void CBdNameCodeDlg::sort() {
    std::ranges::stable_sort(boards, [this](const BdNameCodetag& a, const BdNameCodetag& b) {
        const QString textA = cell(a, sortColumn), textB = cell(b, sortColumn);
        return ascending ? textA < textB : textB < textA;
    });
}

void CBdNameCodeDlg::fill() {
    merged = merging ? mergedRows(boards) : std::vector<BdNameCodetag>();
    mergedRow = -1;
    clearRows(kList);
    const std::unordered_set<AcDbObjectId> wanted(marked.begin(), marked.end());
    std::vector<int> selected;
    for (const BdNameCodetag& board : shown()) {
        const int row = addRow(kList, cells(board));
        if (!merging && wanted.contains(board.id))
            selected.push_back(row);
    }
    selectRows(kList, selected);
    for (int id : {kPick, kName, kCode})
        enable(id, !merging);
}

// The first click on a column sorts it the other way round.
void CBdNameCodeDlg::sortBy(int clicked) {
    markSelected();
    sortColumn = clicked;
    ascending = !ascending;
    sort();
    fill();
}

void CBdNameCodeDlg::keepOneMergedRow() {
    if (!merging)
        return;
    const std::vector<int> selected = selectedRows(kList);
    const auto other = std::ranges::find_if(selected, [this](int row) { return row != mergedRow; });
    if (other != selected.end())
        mergedRow = *other;
    if (mergedRow >= 0)
        selectRows(kList, {mergedRow});
}

void CBdNameCodeDlg::changeClickedText() {
    if (merging)
        return;
    const bool isCode = static_cast<QTableWidget*>(widget(kList))->currentColumn() == 1;
    isCode ? changeText(&BdNameCodetag::code, askCode) : changeText(&BdNameCodetag::name, askName);
}

void CBdNameCodeDlg::changeText(QString BdNameCodetag::*text, bool (*ask)(QString& text)) {
    const std::vector<size_t> selected = selectedBoards();
    QString value = boards[selected.front()].*text;
    if (!ask(value))
        return;
    markSelected();
    for (size_t i : selected)
        boards[i].*text = value;
    sort();
    fill();
}

// The first one. When it has neither tape nor a front, and so can't tell others where theirs is, it is the
// first of the same sheets that has one.
AcDbObjectId CBdNameCodeDlg::boardToShow(const std::vector<size_t>& selected) const {
    const AcDbObjectId first = boards[selected.front()].id;
    const auto model = openBoard(first);
    if (!model || !model->edgeMats.empty() || model->frontEdge != FurnitureBoard::kNoFront)
        return first;
    const auto shown = std::ranges::find_if(selected, [&](size_t i) {
        const auto board = openBoard(boards[i].id);
        return board && board->frontEdge > 0 && board->boardMats == model->boardMats;
    });
    return shown == selected.end() ? first : boards[*shown].id;
}

static bool hasBandsButNotInFront(const FurnitureBoard& board) {
    const auto isInFront = [&](const tagEdgeMat& band) { return coversEdge(band, board.frontEdge - 1); };
    return board.frontEdge > 0 && board.IsRectangleStyle() && !board.edgeMats.empty() &&
           std::ranges::none_of(board.edgeMats, isInFront);
}

// What the user says of one board goes to all of them, at once.
void CBdNameCodeDlg::assignMaterial() {
    const std::vector<size_t> selected = selectedBoards();
    const AcDbObjectId shown = boardToShow(selected);
    const auto first = openBoard(shown), former = openBoard(shown);
    if (!first || !first->GetMaterialInfoFromDlg())
        return;
    bool hadOthers = false, missedFront = false;
    for (size_t i : selected) {
        const auto board = openBoard(boards[i].id);
        if (!board)
            continue;
        if (board->id != first->id) {
            const BoardMakeup own = *board;
            board->TakeMaterial(*first);
            hadOthers = hadOthers || hadOtherMaterials(own, board->materialOf(*former), *board);
            missedFront = missedFront ||
                          (first->frontEdge == FurnitureBoard::kNoFront && hasBandsButNotInFront(*board));
            board->RebuildData();
        }
        boards[i].piece = workpieceOf(*board);
    }
    if (merging)
        fillAgain(mergeKey(boards[selected.front()]));
    if (hadOthers)
        messageBox(kOthersReplaced);
    if (missedFront)
        messageBox("「" + first->name + "」沒有前邊，別的板的前邊就沒有封上。請單獨選那些板，再按「材料」。");
}

// The boards of the selected row may have become the same as those of another.
void CBdNameCodeDlg::fillAgain(const QString& selectedKey) {
    fill();
    const auto row = std::ranges::find(merged, selectedKey, mergeKey);
    if (!selectedKey.isEmpty() && row != merged.end()) {
        mergedRow = int(row - merged.begin());
        selectRows(kList, {mergedRow});
    }
}

static std::vector<BdNameCodetag> readBoards(const AcDbObjectIdArray& ids) {
    std::vector<BdNameCodetag> rows;
    for (AcDbObjectId id : metered("正在讀取板件信息，請稍候", ids)) {
        if (const auto board = openBoard(id))
            rows.push_back(
                {id, board->GetName(), board->GetPartNo(), board->GetSpecs(), 1, workpieceOf(*board)});
    }
    return rows;
}

static void writeBoards(const std::vector<BdNameCodetag>& rows) {
    for (const BdNameCodetag& row : metered("正在更新板件信息，請稍候", rows)) {
        const auto board = openBoard(row.id);
        if (!board)
            continue;
        board->SetName(row.name, false);
        board->SetPartNo(row.code, false);
        board->RebuildData();
    }
}

void cmd_BoardNameCode() {
    const CCadCommandStart command;
    const QString prompt = "\n請選擇板：";
    AcDbObjectIdArray ids;
    if (!kiv_ssgetPart(ids, Kiv::ssgetType::FurnitureBoard, false, prompt))
        return;
    CBdNameCodeDlg dialog;
    dialog.boards = readBoards(ids);
    for (;;) {
        switch (dialog.exec()) {
        case CBdNameCodeDlg::PickBoards:
            kiv_ssgetPart(dialog.marked, Kiv::ssgetType::FurnitureBoard, false, prompt);
            break;
        case CBdNameCodeDlg::Highlight: {
            leaveSelected({}); // only what is meant shows
            putOutLights();
            const HighlightedEntities lit(dialog.marked);
            kiv_PressKeyToGoon();
            break;
        }
        case Dialog::OK:
            writeBoards(dialog.boards);
            return;
        default:
            return;
        }
    }
}
