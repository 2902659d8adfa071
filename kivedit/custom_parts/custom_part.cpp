/*
 * Attaches part data to an entity that the user has drawn and keeps it in the entity's extended
 * data. One exchange routine serves reading and writing, so its order of items is the stored
 * format. A second list records the scale, by which reading corrects volume and area. The command
 * edits a part that is already known or starts a new one on the picked entity; both go through the
 * same sequence of measuring, dialog, taking over and rebuilding.
 */
#include "kivedit/custom_parts/custom_part.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/texts.h"
#include "kivedit/custom_parts/custom_part_dialogs.h"
#include "kivedit/custom_parts/volume_and_area.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "platform/one_line.h"

namespace {

// Volume and area are stored as lengths, so an entity of twice the size has twice the volume in its list. A
// length of 1 in a list beside it tells by how much the entity has grown since both were written.
const QString kYardstick = "KIV_CUSTOM_SCALE";

double growthOf(const AcDbEntity& entity) {
    if (!entity.hasXData(kYardstick))
        return 1;
    XDataReader list(entity.xData(kYardstick));
    // Steps over the application name that OtherLists() puts first.
    list.skip();
    const double length = list.real(XCode::Distance);
    return list.ok() ? length : 1;
}

} // namespace

KIV_CustomObj::KIV_CustomObj() {
    name = "用戶自定義物體";
    kindText = "家具零件";
}

bool KIV_CustomObj::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    if (!FurniturePart::FromObjectId(entity, list))
        return false;
    tidyNames();
    const double growth = growthOf(*AcDbObjectPointer<AcDbEntity>(entity));
    const bool done = readItems(list, *this);
    specification = onOneLine(specification).trimmed();
    // Scaling has already multiplied both figures once, as it does lengths. At twice the size the
    // volume is read doubled and needs another factor of 4 to make 8; the area needs another 2 to
    // make 4.
    volume *= growth * growth;
    area *= growth;
    return done;
}

void KIV_CustomObj::exchange(ItemExchange& items) {
    constexpr int kVersion = 1;
    items.passing(QString("KIV_CustomObj"));
    items.passing(kVersion);
    items(specification, autoVolumeArea, volume, area, autoPrice);
    // Stored as a plain number, because a length would grow with the entity when that is scaled.
    items.as(XCode::Real, price);
    items(category);
    items.resize(materials);
    for (tagBoardMat& material : materials) {
        // Writing stores the line made here from the material. Reading replaces that line with the
        // stored one, which is then parsed back into the material.
        QString line;
        kiv_BdMat_Str2Struct(line, material, false);
        items(line);
        if (items.reader) {
            kiv_BdMat_StrVerProcess(line);
            kiv_BdMat_Str2Struct(line, material, true);
        }
    }
}

ResbufList KIV_CustomObj::PrepareXData() const { return storeItems(FurniturePart::PrepareXData(), *this); }

std::vector<ResbufList> KIV_CustomObj::OtherLists() const {
    return {{{XCode::Application, kYardstick}, {XCode::Distance, 1.0}}};
}

bool KIV_CustomObj::Rebuild() {
    // AutoCAD accepts extended data only under a registered application name, so registering comes
    // before writing.
    return id.database() && id.database()->registerApplication(kYardstick) && WriteLists();
}

void KIV_CustomObj::UpdateVolumeArea() {
    const std::optional<VolumeArea> measured = ComputeEntityVolumeArea(id);
    // Set even when the figures are given by hand, since the dialog uses it to decide whether
    // automatic measuring can be offered.
    computable = measured.has_value();
    if (!autoVolumeArea)
        return;
    if (measured) {
        volume = measured->volume;
        area = measured->area;
        return;
    }
    messageBox("此物體系統無法自動計算體積與表面積，需要人工給定!");
    // The previous volume and area stay as they are, and the warning doesn't come again at the
    // next measuring.
    autoVolumeArea = false;
}

void KIV_CustomObj::EditProperties() {
    UpdateVolumeArea();
    CCustomObjDataDlg dialog;
    dialog.name = name;
    dialog.partNo = partNo;
    // Copies just the CustomPartData half. The dialog works on that copy, so Cancel discards what
    // was entered there.
    dialog.data = *this;
    if (dialog.exec() != Dialog::OK)
        return;
    SetName(dialog.name, false);
    SetPartNo(dialog.partNo, false);
    static_cast<CustomPartData&>(*this) = dialog.data;
    // Automatic measuring may have been switched on in the dialog, which leaves its figures out of
    // date.
    if (autoVolumeArea)
        UpdateVolumeArea();
    Rebuild();
}

std::vector<AttributeRow> KIV_CustomObj::attributeRows() {
    std::vector<AttributeRow> rows = FurniturePart::attributeRows();
    rowNamed(rows, kPartNoRow).copy = [this](KIV_CustomObj& to) { to.SetPartNo(partNo, false); };
    const QString measure = autoVolumeArea ? "DDD" : "EDD";
    rows.insert(rows.end(), {{"規格尺寸", specification, "EED"},
                             {"自動計算體積面積", autoVolumeArea ? "是" : "否", "EDD"},
                             {"體積", kiv_FtoS(volume, 3) + "  立方米", measure},
                             {"表面積", kiv_FtoS(area, 2) + " 平方米", measure},
                             colourRow(),
                             layerRow(),
                             {"材料", "", "EED"}});
    return rows;
}

void cmd_CtmPropAssign() {
    AcDbObjectId entity;
    if (acedEntSel("\n選擇物體:", entity) != RTNORM)
        return;
    if (const std::unique_ptr<KIV_CustomObj> known = openAs<KIV_CustomObj>(entity))
        return known->EditProperties();
    // By its data, so that a part of a module that isn't loaded is not written over either.
    if (QString className; kiv_GetPartClassName(entity, className) && !isExactly<KIV_CustomObj>(entity)) {
        acedAlert("不允許選擇板件,五金件等家具零件!");
        return;
    }
    // Begins with the defaults of the constructor; the data is written to the entity by Rebuild(),
    // after OK.
    KIV_CustomObj part;
    part.SetId(entity);
    part.EditProperties();
}
