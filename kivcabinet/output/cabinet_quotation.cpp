// The file holds the titles, then sections. A section is a line "count,name" and its rows:
//
//     model,code,name,size,quantity,unit,unit price

#include "kivcabinet/output/cabinet_quotation.h"

#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/generation/drawn_parts.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/generation/run_layout.h"
#include "kivcabinet/model/run_geometry.h"
#include "kivcabinet/output/price_dialog.h"
#include "kivedit/reports/steps/form_titles.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/products/placed_products.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/blocks.h"
#include "platform/editor/crossing_selection.h"
#include "platform/editor/output.h"
#include "platform/leading_number.h"

#include <functional>
#include <set>
#include <utility>

namespace {

constexpr double kMetre = 1000;

struct QuotationRow {
    QString model, code, name, size, quantity, unit, price;

    QString line() const { return commaLine({model, code, name, size, quantity, unit, price}); }
};

bool isQuotedAlike(const tagCabAsseData& a, const tagCabAsseData& b) {
    using enum tagTav_ProductInfo::Field;
    return a.quantity == b.quantity &&
           std::ranges::all_of(
               std::array{Code, Model, Name, Width, Depth, Height, Specification, Colour, UnitPrice},
               [&](int field) { return sameText(a.texts[field], b.texts[field]); });
}

bool isSameItem(const CabinetCell& a, const CabinetCell& b) {
    const auto same = [&](double CabinetCell::*value) { return std::abs(a.*value - b.*value) < 1e-10; };
    return sameText(a.model, b.model) && sameText(a.productCode, b.productCode) &&
           same(&CabinetCell::priceFactor) && same(&CabinetCell::width) && same(&CabinetCell::depth) &&
           same(&CabinetCell::height) &&
           std::ranges::is_permutation(a.accessories, b.accessories, isQuotedAlike);
}

struct CountedCell {
    const CabinetCell* cell;
    int count;
};

std::vector<CountedCell> distinctCells(const std::vector<CabinetCell>& cells) {
    std::vector<CountedCell> distinct;
    for (const CabinetCell& cell : cells) {
        if (cell.kind == CabinetCell::Empty)
            continue;
        const auto known = std::ranges::find_if(
            distinct, [&](const CountedCell& other) { return isSameItem(*other.cell, cell); });
        if (known == distinct.end())
            distinct.push_back({&cell, 1});
        else
            known->count++;
    }
    return distinct;
}

// A cell without a product is counted, but gets no row.
QStringList sectionByUnit(const QString& section, const std::vector<CabinetCell>& cells) {
    const std::vector<CountedCell> distinct = distinctCells(cells);
    if (distinct.empty())
        return {};
    QStringList lines{QString::number(distinct.size()) + ',' + section}, otherWidths;
    for (const auto& [cell, count] : distinct) {
        QuotationData product;
        if (!kiv_ReadCabDataFromDB(cell->productCode, cell->model, product))
            continue;
        const double soldWidth = leadingNumber(product.standard);
        if (cell->priceFactor == 1 && soldWidth > 0 && std::abs(soldWidth - cell->width) >= 1)
            otherWidths << cell->model + " 寬 " + kiv_FtoS(cell->width, 1);
        const QString size =
            kiv_FtoS(cell->height, 1) + '*' + kiv_FtoS(cell->width, 1) + '*' + kiv_FtoS(cell->depth, 1);
        lines << QuotationRow{cell->model,
                              product.cpbm,
                              product.name,
                              size,
                              QString::number(count),
                              "台",
                              fixedText(product.unitprice * cell->priceFactor, 2)}
                     .line();
    }
    if (!otherWidths.isEmpty())
        tell("寬度和型號的規格不同, 仍按型號的單價計算: " + otherWidths.join(", ") +
             ". 要改單價, 請填柜單元的價格系數.");
    return lines;
}

QuotationRow soldByMetre(QuotationRow row, double metres, double price) {
    row.quantity = fixedText(metres, 3);
    row.unit = "米";
    row.price = fixedText(price, 2);
    return row;
}

// Empty cells count too.
QStringList sectionByLength(const QString& section, const std::vector<CabinetCell>& cells, double price) {
    double metres = 0;
    for (const CabinetCell& cell : cells)
        metres += cell.width / kMetre;
    if (metres <= 0.001)
        return {};
    return {"1, " + section, soldByMetre({}, metres, price).line()};
}

QStringList cabinetRows(const KitchenCabinetSet& set, const RunPlaces& runs) {
    const auto section = [&](int kind, const QString& name, double priceOfMetre) {
        std::vector<CabinetCell> cells;
        for (RunPlace place : runs)
            if (place.kind == kind)
                std::ranges::copy(runAt(set, place).cells, std::back_inserter(cells));
        return set.pricing == KitchenCabinetSet::ByUnit ? sectionByUnit(name, cells)
                                                        : sectionByLength(name, cells, priceOfMetre);
    };
    return section(KitchenCabinet::Ground, "地柜", set.groundPrice) +
           section(KitchenCabinet::Wall, "吊柜", set.wallPrice);
}

// Where two kitchens overlap, a sink belongs to the one on whose worktop it was put.
bool isOnAnotherKitchen(const AcDbEntity& entity, const KitchenCabinetSet& set, const RunPlaces& runs) {
    const QString run = runUnder(entity);
    return !run.isEmpty() &&
           std::ranges::none_of(runs, [&](RunPlace place) { return identityOf(runAt(set, place)) == run; });
}

// A neighbour's sink may reach into the run's plan, or stand where that leaves the wall to others.
bool isOverCabinets(const KitchenCabinet& run, const AcGePoint3d& middle) {
    return run.kind == KitchenCabinet::Ground && std::ranges::any_of(run.cells, [&](const CabinetCell& cell) {
               return (isBuilt(cell) || isUnderWorktop(run, cell)) && isOver(cell, middle);
           });
}

bool isOnStoreyOf(const AcGeMatrix3d& kitchen, const AcDbEntity& entity) {
    AcDbExtents box;
    entity.getGeomExtents(box);
    const double floor = kitchen.origin().z;
    return box.maxPoint.z > floor && box.minPoint.z < floor + kStorey;
}

// Whether a block shows furniture that would count if it were taken apart: `counts` is asked of each piece as
// it would stand then. A cabinet is priced with all that its drawing shows.
bool showsFurniture(AcDbObjectId id, const AcDbEntity& entity,
                    const std::function<bool(const AcDbEntity&)>& counts) {
    if (!entity.isKindOf(AcDbBlockReference::GetThisClass()) || entity.hasXData("KIV_FURPART") ||
        originOf(id))
        return false;
    const auto& reference = static_cast<const AcDbBlockReference&>(entity);
    const AcDbObjectPointer<AcDbBlockTableRecord> block(reference.block);
    return block && std::ranges::any_of(block->entities(), [&](AcDbObjectId shown) {
               const AcDbObjectPointer<AcDbBlockReference> original(shown);
               const auto piece = original ? original->transformedCopy(reference.blockTransform()) : nullptr;
               return piece && (kiv_IsLibDwg(shown) ? counts(*piece) : showsFurniture(shown, *piece, counts));
           });
}

// All that stands within the runs where they are now, each once: a sink lies under the wall run too. Those
// that aren't in the drawing are `missing`, and `blocks` show furniture that stands there.
AcDbObjectIdArray CollectRunEntities(const KitchenCabinetSet& set, const RunPlaces& runs, RunPlaces& missing,
                                     std::set<AcDbObjectId>& blocks) {
    AcDbObjectIdArray entities;
    std::set<AcDbObjectId> known, onOthers;
    for (RunPlace place : runs) {
        const std::optional<AcGeMatrix3d> way = placeInDrawing(set, place);
        if (!way) {
            missing.push_back(place);
            continue;
        }
        std::vector<AcGePoint2d> footprint;
        for (const AcGePoint3d& corner : runFootprint(runAt(set, place)))
            footprint.push_back(kiv_Point3dTo2d(*way * corner));
        const auto belongs = [&](const AcDbEntity& entity) {
            return isOnStoreyOf(*way, entity) && !isOnAnotherKitchen(entity, set, runs);
        };
        const auto wouldCount = [&](const AcDbEntity& piece) {
            return belongs(piece) && isCrossing(footprint, piece);
        };
        for (AcDbObjectId id : selectCrossing(footprint)) {
            const AcDbObjectPointer<AcDbEntity> entity(id);
            if (belongs(*entity)) {
                if (known.insert(id).second)
                    entities.push_back(id);
            } else if (isOnStoreyOf(*way, *entity) && kiv_IsLibDwg(id) &&
                       isOverCabinets(runAt(set, place), way->inverse() * middleOf(id))) {
                onOthers.insert(id);
            }
            if (!kiv_IsLibDwg(id) && showsFurniture(id, *entity, wouldCount))
                blocks.insert(id);
        }
    }
    if (!onOthers.empty())
        tell(QString("有 %1 件配件裝在別的或已刪除的櫥柜上, 沒有計入報價.").arg(onOthers.size()));
    return entities;
}

void tellOfMissing(const KitchenCabinetSet& set, const RunPlaces& missing, bool isAll) {
    QStringList names;
    for (RunPlace place : missing)
        names << runText(place.kind, runAt(set, place).name);
    const QString what =
        isAll ? "項目 \"" + runAt(set, missing.front()).projectName + "\" 的櫥柜" : names.join(", ");
    messageBox((isInBlock(set, missing) ? what + "在圖塊中, 要先用 EXPLODE 分解" : "圖中沒有" + what) +
               (isAll ? ", 報價不含水槽等配件, 但含柜子。" : ", 報價不含那裡的水槽等配件, 但含那裡的柜子。"));
}

QStringList fittingRows(const KitchenCabinetSet& set, const RunPlaces& runs,
                        const std::vector<tagUnionQuoData>& fittings) {
    double worktop = 0;
    for (RunPlace place : runs)
        if (place.kind == KitchenCabinet::Ground)
            worktop += set.groundRuns[place.index].worktopLength;
    QStringList lines{
        QString::number(fittings.size() + 1) + ",配件",
        soldByMetre({.model = "台面", .name = set.worktopMaterial, .size = set.worktopSpecification},
                    worktop / kMetre, set.worktopPrice)
            .line()};
    for (const auto& [product, quantity] : fittings)
        lines << QuotationRow{product.type,
                              product.cpbm,
                              product.name,
                              product.standard,
                              QString::number(quantity),
                              product.unit,
                              kiv_FtoS(product.unitprice, 2)}
                     .line();
    return lines;
}

// A section ends where the next begins: what it counts beyond its rows are cells without a product. The
// titles stand in another order than the fields: 類別, 型號, 編碼, 規格, 功能, 單位, 數量, 單價, 金額.
Workbook cabinetWorkbook(const QStringList& lines) {
    using enum Workbook::Content;
    constexpr int kAmountColumn = 8;
    Workbook book{.title = "廚柜報價單"};
    book.setColumns(lines.value(0).split(','), {Text, Text, Text, Size, Text, Text, Number, Money, Money});
    QString section;
    double total = 0;
    int counted = 0;
    for (const QString& line : lines.mid(1)) {
        const QStringList f = line.split(',');
        if (f.size() == 2) {
            counted += f[0].toInt();
            section = f[1].trimmed();
        }
        if (f.size() < 7)
            continue;
        const QuotationRow row{f[0], f[1], f[2], f[3], f[4], f[5], f[6]};
        const QString amount = kiv_FtoS(row.quantity.toDouble() * row.price.toDouble(), 2);
        total += amount.toDouble(); // of the cents that are shown
        book.rows.push_back({{std::exchange(section, {}), row.model, row.code, row.size, row.name, row.unit,
                              row.quantity, row.price, amount}});
    }
    if (const auto unpriced = counted - std::ssize(book.rows); unpriced > 0)
        book.notes << QString("注意: 有 %1 種柜單元沒有產品資料, 未計入合計.").arg(unpriced);
    book.addSum("合計", kAmountColumn, total);
    return book;
}

} // namespace

const HandOff kCabinetQuotation{{"cabinet.xls", "c:\\cabprice.txt", cabinetWorkbook}, "廚柜報價單"};

void MakeCabinetQuotation(KitchenCabinetSet& set, const RunPlaces& runs) {
    if (runs.empty() || !askForQuotationTerms(set))
        return;
    RunPlaces missing;
    std::set<AcDbObjectId> blocks;
    const AcDbObjectIdArray drawn = CollectRunEntities(set, runs, missing, blocks);
    if (!missing.empty())
        tellOfMissing(set, missing, missing.size() == runs.size());
    tellOfFurnitureInBlocks(blocks.size());
    std::vector<tagUnionQuoData> fittings;
    const bool isComplete = kiv_GetAllFittingsQuotation1(drawn, fittings);
    const ListSubject project(runAt(set, runs.front()).projectName);
    const QStringList titles{kiv_ReadExcelFormTitle(int(Form::CabPrice))};
    if (kCabinetQuotation.write(titles + cabinetRows(set, runs) + fittingRows(set, runs, fittings)) &&
        isComplete)
        kCabinetQuotation.finish();
}
