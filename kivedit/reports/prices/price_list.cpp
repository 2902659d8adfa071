#include "kivedit/reports/prices/price_list.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/texts.h"
#include "kivedit/custom_parts/custom_part.h"
#include "kivedit/purchased_parts/attached_parts.h"
#include "kivedit/reports/bill/detail_rows.h"
#include "kivedit/reports/prices/paint_glue_assignment.h"
#include "kivedit/reports/prices/price_lines.h"
#include "kivedit/reports/steps/board_rows.h"
#include "kivedit/reports/steps/form_titles.h"
#include "kivedit/reports/steps/report_selection.h"
#include "kivedit/shell/editing_api.h"
#include "kivhardware/model/hardware.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

const HandOff kPriceList{{"pmq.xls", "C:\\Price.lst", priceWorkbook}, "原材料統計表"};

namespace {

bool updatePrices = false; // stays for a list without boards, which doesn't ask
QStringList updatedPrices; // the materials of the present list that cost something else because of it
bool pricesInInches = false;

void addOnce(QStringList& labels, const tagBdMaterial& material) {
    if (const QString label = kiv_BdMat_Label(material, false); !labels.contains(label, Qt::CaseInsensitive))
        labels += label;
}

// The materials that can have a paint or glue of their own, and what is attached to the boards: equal ones
// may differ in that. False when a board has no base material.
bool readBoards(AcDbObjectIdArray boards, QStringList& faces, QStringList& others, DetailLists& items) {
    boards.erase(std::unique(boards.begin(), boards.end()), boards.end()); // the pieces of a typed board
    for (AcDbObjectId id : metered("正在獲取板的面材信息，請稍候", boards)) {
        const auto board = openListedBoard(id);
        if (!board)
            continue;
        if (!hasBaseMaterial(*board))
            return false;
        for (const tagBoardMat& layer : board->boardMats) {
            if (layer.IsSurfaceMat())
                addOnce(faces, layer);
            else if (sameText(layer.m_type, "木方"))
                addOnce(others, layer);
        }
        board->takeTapeOffGluedEnds();
        for (const tagEdgeMat& band : board->edgeMats)
            addOnce(others, band);
        addAttachedParts(*board, items);
    }
    return true;
}

// The drawing holds the prices of its materials, but not which paint and glue they get.
QStringList tellOfStrangers(const QStringList& labels) {
    const MaterialFiles files;
    QStringList strangers = labels;
    for (const tagBdMaterial& material : files.library())
        strangers.removeAll(kiv_BdMat_Label(material, false));
    if (!strangers.isEmpty())
        tell("原材料庫中沒有: " + strangers.join(", ") +
             "\n它們的價格取自圖形; 油漆和膠水按本機的給定統計, 結果可能與別的電腦不同.");
    return strangers;
}

// False when a board has no base material, or the user cancels.
bool priceBoards(const AcDbObjectIdArray& boards, int batch, PriceLines& list, DetailLists& items) {
    QStringList faces, others;
    if (!readBoards(boards, faces, others, items))
        return false;
    list.strangers = tellOfStrangers(faces + others);
    CMatAssignPaintGlueDlg options(faces, others);
    if (options.exec() != Dialog::OK)
        return false;
    updatePrices = options.m_bUpdatePrice;
    pricesInInches = options.inch;

    QStringList paints;
    std::vector<tagDifBoard> rows; // which of them are equal depends on the prices that count
    UnionDifBoards(boards, rows, false, chargedPrice);
    forEachBoardRow(rows, "正在統計板的材料，請稍候", [&](FurnitureBoard& board, int, int count) {
        tagBoardMatPriceList prices;
        board.GetInfoForMaterialPriceList(options.assignments, options.m_AssignStyle, prices);
        list.WritePriceListPartRows(prices, qint64(batch) * count);
        for (size_t row = 0; row < prices.names.size(); ++row)
            if (prices.types[row] == "油漆" && !paints.contains(prices.names[row]))
                paints += prices.names[row];
    });
    if (const QStringList targets = options.targetsFromBefore(paints); !targets.isEmpty())
        tell("算上了以前給定的油漆: " + paints.join(", ") + "。這次不塗，就在「油漆給定」裡選「" +
             targets.join("」、「") + "」，刪除它們，再統計一次。");
    return true;
}

// Those that are made like boards get their rows; the others are given back, to be listed as items.
AcDbObjectIdArray priceCustomParts(const AcDbObjectIdArray& customParts, qint64 batch, PriceLines& list) {
    AcDbObjectIdArray made, bought;
    for (const KIV_CustomObj& part : opened<KIV_CustomObj>(customParts))
        (part.category == CustomPartData::BoardLike ? made : bought).push_back(part.id);
    std::vector<tagDifBoard> rows;
    UnionDifCustomObjs(made, rows);
    for (const tagDifBoard& row : rows) {
        tagBoardMatPriceList prices;
        openAs<KIV_CustomObj>(row.id)->GetInfoForMaterialPriceList(prices);
        list.WritePriceListPartRows(prices, batch * row.count);
    }
    return bought;
}

QStringList noteOn(const QStringList& materials, const QString& text) {
    constexpr int kNamed = 5;
    if (materials.isEmpty())
        return {};
    QString names = materials.first(std::min<qsizetype>(materials.size(), kNamed)).join(", ");
    if (materials.size() > kNamed)
        names += QString(" 等 %1 種材料").arg(materials.size());
    return {names + ": " + text};
}

// A list without boards doesn't ask which prices count.
QStringList notesOnPrices(const PriceLines& list, bool wasAsked) {
    QStringList notes = noteOn(
        list.otherPrices, "價格或折算系數和原材料庫現在的不一樣，按以前記下的算。要按庫裡的，統計板件時勾上"
                          "「按材料庫中最新價格統計」。");
    if (!updatePrices) // else each has been named
        notes += noteOn(list.notInLibrary, "原材料庫裡已經沒有，按以前記下的價格算。");
    if (!wasAsked)
        notes += noteOn(updatedPrices, "按原材料庫現在的價格算，因為上次統計板件時勾上了"
                                       "「按材料庫中最新價格統計」。");
    return notes;
}

struct PartsByKind {
    AcDbObjectIdArray boards, fittings, customParts;
};

PartsByKind sortByKind(const AcDbObjectIdArray& parts) {
    PartsByKind kinds;
    for (AcDbObjectId id : metered("正在將物體分類，請稍候", parts)) {
        std::unique_ptr<FurniturePart> part;
        if (!KIV_OpenPart(part, id))
            continue;
        if (part->kivIsKindOf(HardWare::GetThisClass()))
            kinds.fittings.push_back(id);
        else if (part->kivIsKindOf(FurnitureBoard::GetThisClass()))
            kinds.boards.push_back(id);
        else if (part->kivIsKindOf(KIV_CustomObj::GetThisClass()))
            kinds.customParts.push_back(id);
    }
    return kinds;
}

} // namespace

bool WritePriceListFile(const AcDbObjectIdArray& boards, const AcDbObjectIdArray& fittings,
                        const AcDbObjectIdArray& customParts, int batch) {
    if (boards.empty() && fittings.empty() && customParts.empty())
        return false;
    // The titles come first: the user isn't asked anything for a file that can't be written.
    const QStringList titles{GetFormTitleLine(Form::Price)};
    if (!kPriceList.write(titles))
        return false;

    const MaterialFiles readOnce;
    PriceLines list;
    DetailLists items{.showPrices = true};
    pricesInInches = false;
    updatedPrices.clear();
    if (!boards.empty() && !priceBoards(boards, batch, list, items))
        return false;
    GatherDetailItems(priceCustomParts(customParts, batch, list), batch, items);
    GatherDetailItems(fittings, batch, items);
    QStringList notes = notesOnPrices(list, !boards.empty());
    if (!items.priceNotes.isEmpty())
        notes += "請注意五金件的價格:\n" + items.priceNotes.join('\n');
    if (!notes.isEmpty())
        messageBox(notes.join('\n'));
    EditAttachedParts(items.fittings, items.purchased, AttachedParts::Add);
    FileCustomItems(items);
    MergeDetailItems(items);

    list.addItems("五金配件", items.fittings);
    list.addItems("外購件", items.purchased);
    list.addSection("低值");
    list.addSection("包裝");
    return kPriceList.write(titles + list.lines);
}

void FinishPriceList() {
    HandOff handOff = kPriceList;
    if (pricesInInches)
        handOff.templateName = "pmq_inch.xls";
    handOff.finish();
}

void LookUpMatlibPrice(const QString& name, const QString& code, const QString& type,
                       const QString& thickness, double& factor, double& price) {
    if (!updatePrices)
        return;
    const MaterialFiles files;
    if (const tagBdMaterial* newest = files.inLibrary({{}, name, code, type, thickness})) {
        if (newest->factor * newest->price != factor * price)
            addOnce(updatedPrices, *newest);
        factor = newest->factor;
        price = newest->price;
    } else {
        files.complainOnce(
            QString("在原材料庫中找不到材料[%1 %2 %3],\n無法獲取最新的價格信息!").arg(name, code, thickness));
    }
}

void cmd_PriceList() {
    CSelectMode mode;
    if (!mode.askForFurniture())
        return;
    const LeftOutBlocks leftOut(AcDbDatabase::working(), LeftOutBlocks::AllParts);
    const UndoStep step;
    AcDbObjectIdArray parts;
    if (!selectFurnitureByMode(parts))
        return;
    const std::optional<int> batch = askBatch();
    if (!batch)
        return;
    const auto [boards, fittings, customParts] = sortByKind(parts);
    if (WritePriceListFile(boards, fittings, customParts, *batch))
        FinishPriceList();
}
