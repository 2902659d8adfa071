#include "kivoffice/quotation/statistics_pass.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/products/product_dialog.h"
#include "kivoffice/quotation/area_items_dialog.h"
#include "kivoffice/quotation/output_dialog.h"
#include "kivoffice/quotation/statistics_file.h"
#include "kivoffice/screens/columns/column.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "kivoffice/screens/statistics/screen_quotation.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/drawing/parts_in_blocks.h"
#include "platform/editor/answers.h"
#include "platform/editor/input.h"
#include "platform/editor/selection.h"

// One pass takes the products of one area, from the drawing or by hand, into the statistics file.

namespace {

enum class Gathering { ByHand, FromDrawing };

// Since the program's start. The drawing has no name as long as it isn't saved.
struct {
    QString file, drawing;
} lastWritten;

bool isOfThisDrawing(const QString& file) {
    return file == lastWritten.file &&
           (lastWritten.drawing.isEmpty() || lastWritten.drawing == AcDbDatabase::working().fileName());
}

// Asks for the file, the floor and the area.
class CQuotationDlg : public Dialog {
public:
    QString m_sFilename, m_sFloor, area;

    explicit CQuotationDlg(Gathering mode)
        : Dialog(388, mode == Gathering::ByHand ? "家具手工報價" : "家具統計"),
          isLastFile(mode == Gathering::ByHand) {
        row(label("數據文件:"), edit(File, m_sFilename).readOnly().width(320),
            button(Browse, "瀏覽(&B)...", [this] { browse(); }));
        row(label("樓層:"), choice(Floor, m_sFloor).editable().sorted().onChange([this] { listAreas(); }));
        row(label("區域:"), choice(Area, area).editable().sorted());
        buttons(ok(mode == Gathering::ByHand ? "開始報價" : "開始統計"), cancel(), help("CQuotationDlg"));
        remembered().read();
    }

    void onInit() override {
        listFloors();
        focus(m_sFloor.isEmpty() ? Floor : Area);
    }

    void onOk() override {
        updateData();
        for (const auto& [id, value] : {std::pair{File, &m_sFilename}, {Floor, &m_sFloor}, {Area, &area}}) {
            kiv_StrTrimSpace(*value);
            if (value->isEmpty())
                return focus(id);
        }
        if (!freeOfSeparator(*this, {Floor, Area}))
            return;
        if (!mayBeAddedTo())
            return focus(Browse);
        remembered().write();
        endDialog(OK);
    }

private:
    enum Id { Floor = 1001, File = 1033, Browse = 1297, Area = 1313 };

    Remembered remembered() {
        return {"CQuotationDlg", {{"m_sFilename", m_sFilename}, {"m_sFloor", m_sFloor}}};
    }

    void browse() {
        if (!chooseOldOrNewFile(m_sFilename, kStatisticsFilter, "txt"))
            return;
        isLastFile = false;
        setText(File, m_sFilename);
        listFloors();
    }

    // The file of the last quotation is proposed, which may be another customer's.
    bool mayBeAddedTo() const {
        const bool isKnown = !isLastFile || floors.empty() || isOfThisDrawing(m_sFilename);
        // A script's answer is for the question that follows about the area.
        return isKnown || (hasArea() && !isAnsweredByHand()) ||
               askBeforeLoss(m_sFilename + "\n這份報價裡已有別的圖形或以前統計的區域。\n\n"
                                           "要加到裡面嗎？選「否」，就可以用「瀏覽」換一個文件。");
    }

    bool hasArea() const {
        return std::ranges::any_of(floors, [this](const tagQuoFlrArea& each) {
            return sameText(each.floor, m_sFloor) && each.areas.contains(area, Qt::CaseInsensitive);
        });
    }

    void offer(Id box, const QStringList& entries) {
        const QString typed = text(box);
        setRows(box, entries);
        setText(box, typed);
    }

    void listFloors() {
        floors = ReadQuotationStatistics(m_sFilename).floors;
        QStringList names;
        for (const tagQuoFlrArea& each : floors)
            names << each.floor;
        if (!names.isEmpty())
            offer(Floor, names);
        listAreas();
    }

    void listAreas() {
        for (const tagQuoFlrArea& each : floors) {
            if (sameText(each.floor, text(Floor)))
                offer(Area, each.areas);
        }
    }

    bool isLastFile; // and not one that the user has chosen now
    std::vector<tagQuoFlrArea> floors;
};

struct CQuoMidDlg : Dialog {
    enum { NextArea = 200, Output = 202 };

    CQuoMidDlg() : Dialog(1605, "區域統計完成") {
        buttons(button(1018, "繼續統計下一區域 >>", [this] { endDialog(NextArea); }),
                button(1019, "輸出報價數據  >>", [this] { endDialog(Output); }), ok("退出"));
    }
};

// It lies beside the drawing and has its name, so the drawing must have one.
bool statisticsFileOfDrawing(QString& file) {
    QString name, folder;
    bool saved = false;
    kiv_GetCurrentDwgName(name, folder, saved);
    if (!saved) {
        messageBox("當前圖形還未存盤命名,請存盤! \n\n家具統計數據文件名默認與圖形名一樣,\n"
                   "可以通過<瀏覽...>來更換數據文件的名稱以及位置。");
        QString path;
        if (!kiv_GetDwgFileName("選擇當前圖形存盤的位置", true, path) ||
            !saveDrawing(AcDbDatabase::working(), path))
            return false;
        kiv_GetCurrentDwgName(name, folder, saved);
    }
    file = folder + name + ".txt";
    return true;
}

// Takes an area that was counted before out of the statistics; the user may keep its items. False on cancel.
bool takeEarlierItems(QuotationStatistics& statistics, const QString& floor, const QString& area,
                      std::vector<tagUnionQuoData>& items) {
    if (!statistics.hasArea(floor, area))
        return true;
    const Answer keep = messageBox("文件中已經含有此樓層區域的統計數據,是否保留這些數據?\n\n"
                                   "如果保留這些數據,請選擇[是],\n如果刪除這些數據,請選擇[否]",
                                   Buttons::YesNoCancel, Icon::Question);
    if (keep == Answer::Yes)
        items = statistics.LoadAreaItems(floor, area);
    statistics.RemoveAreaLines(floor, area);
    return keep != Answer::Cancel;
}

// Desk tops, the columns of screens and cabinets made to measure are no products.
bool isUnquotedPart(AcDbObjectId entity) {
    return kiv_IsKivClassPart(entity, FurnitureBoard::GetThisClass(), Kiv::ClsDerived::KindOf) ||
           isExactly<FsColoum>(entity);
}

bool isProduct(AcDbObjectId entity) {
    return kiv_IsLibDwg(entity) ||
           kiv_IsKivClassPart(entity, FoldScreenBase::GetThisClass(), Kiv::ClsDerived::KindOf);
}

bool addCountedItems(const AcDbObjectIdArray& selected, std::vector<tagUnionQuoData>& items) {
    PartsInBlocks furniture([](AcDbObjectId id) { return isProduct(id) || isUnquotedPart(id); });
    tellOfFurnitureInBlocks(furniture.countBlocks(selected));
    std::vector<tagUnionQuoData> counted;
    if (!kiv_GetAllFittingsQuotation1(selected, counted))
        return false;
    items.insert(items.end(), counted.begin(), counted.end());
    return GetFoldScreensQuotation(selected, items);
}

// The file is empty for the first area; the next ones go where the last one went. False leaves it as it was.
bool countOneArea(Gathering mode, QString& file) {
    AcDbObjectIdArray selected;
    CQuotationDlg place(mode);
    if (mode == Gathering::FromDrawing &&
        acedSSGet("\n選擇物體:", "不要選擇的物體:", {.types = {"INSERT"}}, selected) != RTNORM)
        return false;
    if (!file.isEmpty())
        place.m_sFilename = file;
    else if (mode == Gathering::FromDrawing && !statisticsFileOfDrawing(place.m_sFilename))
        return false;
    if (place.exec() != Dialog::OK)
        return false;
    file = place.m_sFilename;

    QuotationStatistics statistics = ReadQuotationStatistics(file); // another window may have written it
    CQuoDataAsseDlg review(place.m_sFloor, place.area, mode == Gathering::FromDrawing);
    review.leftOut = int(std::ranges::count_if(selected, isUnquotedPart));
    if (!takeEarlierItems(statistics, place.m_sFloor, place.area, review.items))
        return false;
    review.earlier = int(review.items.size());
    if (!addCountedItems(selected, review.items))
        return false;
    const HighlightedEntities lit(selected); // the review speaks of them; a question may have put them out
    if (review.exec() != Dialog::OK)
        return false;
    statistics.addItems(place.m_sFloor, place.area, review.items);
    if (!writeStatistics(statistics, statistics.allLines(), file))
        return false;
    lastWritten = {file, AcDbDatabase::working().fileName()};
    offerForOutput(file);
    return true;
}

void GatherQuotationStatistics(Gathering mode) {
    NeedQuoDatabase();
    QString file;
    while (countOneArea(mode, file)) {
        const int next = CQuoMidDlg().exec();
        if (next == CQuoMidDlg::Output)
            outputQuotation(file);
        if (next != CQuoMidDlg::NextArea)
            return;
    }
    messageBox("當前區域統計失敗，請重新統計此區域!");
}

} // namespace

void forgetUnnamedDrawing() {
    if (lastWritten.drawing.isEmpty())
        lastWritten = {};
}

void cmd_CreateQuoReport() { GatherQuotationStatistics(Gathering::FromDrawing); }
void cmd_CreateQuoReport1() { GatherQuotationStatistics(Gathering::ByHand); }

// Offered to other modules, though it does nothing.
KIVOFFICE_API bool kiv_CreateQuoReport() { return true; }
