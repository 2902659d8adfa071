/*
 * Sets picked lines to dashed at a scale that the user types, or back to continuous at scale 1.
 */
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/field_range.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/plain_number.h"

namespace {

void setLineTypes(const AcDbObjectIdArray& ids, const QString& lineType, double scale) {
    for (AcDbObjectId id : ids)
        kiv_SetLineType(id, scale, lineType);
}

} // namespace

void cmd_SetDshLine() {
    AcDbObjectIdArray ids;
    if (!kiv_ssgetPart(ids, Kiv::ssgetType::Any, false, "\n請選擇要改為虛線的線: "))
        return;
    QString scale = "1";
    // Works on scale itself: read puts in the remembered value before the dialog shows it, and
    // write stores what the user made of it. A cancelled dialog returns before write, so the value
    // from last time stays.
    const Remembered remembered("SetDashedLine", {{"val", scale}});
    remembered.read();
    do { // until it is one that a line can have
        if (!kiv_ShowEditDlg("線形比例", "比例", scale))
            return;
    } while (!fitsNumber("比例", scale) || leadingNumber(plainNumber(scale)) <= 0);
    setLineTypes(ids, "dashed", leadingNumber(plainNumber(scale)));
    remembered.write();
}

void cmd_SetSldLine() {
    AcDbObjectIdArray ids;
    if (kiv_ssgetPart(ids, Kiv::ssgetType::Any, false, "\nSelect Objects:"))
        setLineTypes(ids, "continuous", 1);
}
