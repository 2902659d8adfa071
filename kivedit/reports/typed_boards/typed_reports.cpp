/*
 * Draws typed boards into the drawing just long enough to read them, then turns the result into a
 * table or file. Each report passes a reader to readAsDrawn, which draws, reads and withdraws the
 * boards in one call. Output and the finishing steps come after that call, and where the reader
 * reports success or failure, they run only on success.
 */
#include "kivedit/reports/typed_boards/typed_reports.h"

#include "kivadd/model/board/general_board.h"
#include "kivedit/processes/process_sheet.h"
#include "kivedit/reports/feeding/feeding_detail.h"
#include "kivedit/reports/prices/price_list.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

// The ids of the new boards, each as often as it is wanted.
static AcDbObjectIdArray drawTypedBoards(const TypedBoards& boards) {
    AcDbObjectIdArray ids;
    for (const VirtualBd& typed : metered("正在生成板件，請稍候", boards)) {
        GeneralBoard board;
        board.SetDimension(typed.length, typed.width, typed.thickness);
        board.setDesign(typed);
        // A board that can't be built adds no id. Otherwise a quantity of 3 puts one id in the
        // list three times: drawn once, counted three times.
        if (board.Rebuild())
            ids.insert(ids.end(), typed.quantity, board.id);
    }
    return ids;
}

// Afterwards nothing is left of them, not their blocks, layers and groups either.
template <class Reader> static auto readAsDrawn(const TypedBoards& boards, Reader read) {
    // It must live until the reader has returned, so a reader may hand back results but nothing
    // that still needs the boards.
    const DrawingAttempt neverKept;
    return read(drawTypedBoards(boards));
}

void reportDetailTable(const TypedBoards& boards, int batch, const DetailOutput& output) {
    DetailLists lists;
    readAsDrawn(boards, [&](const AcDbObjectIdArray& ids) {
        GatherDetailItems(ids, batch, lists, {.fittings = false, .custom = false});
    });
    OutputDetailTable(std::move(lists), output);
}

void reportFeedingDetail(const TypedBoards& boards, int batch) {
    if (readAsDrawn(boards, [&](const AcDbObjectIdArray& ids) { return WriteMatListFile(ids, batch); }))
        kFeedingDetail.finish();
}

void reportPrices(const TypedBoards& boards, int batch) {
    if (readAsDrawn(boards,
                    [&](const AcDbObjectIdArray& ids) { return WritePriceListFile(ids, {}, {}, batch); }))
        FinishPriceList();
}

void reportProcesses(const TypedBoards& boards) {
    if (readAsDrawn(boards, WriteProcedureFile))
        kProcessSheet.finish();
}
