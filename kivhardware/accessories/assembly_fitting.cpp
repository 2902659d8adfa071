#include "kivhardware/accessories/assembly_fitting.h"

#include "kivadd/shell/blocks/blocks.h"
#include "kivhardware/model/installed_item.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/preview.h"

AsseHw::AsseHw() {
    name = "五金配件";
    forms = Forms::Real;
    realModel = true;
    alsoStore("carried", {XCode::Handle, &carried}, Sight::Seen, Written::IfChanged);
}

bool AsseHw::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const AcGePoint3d& point,
                           double angle) {
    SetItem(label, ids);
    const AcGeVector3d x{std::cos(angle), std::sin(angle), 0}, z = AcGeVector3d::kZAxis;
    SetFrame(point, x, z.crossProduct(x), z);
    return true;
}

void AsseHw::GetDwgBlockCords() {
    // Of a mirrored frame the Y axis gives way, so that the model doesn't stand on its head.
    tool = {fix[0], fix[1], PointAlong(Towards(fix[3]).crossProduct(Towards(fix[1])))};
    QString path;
    if (acedFindFile(record.model, path))
        dwgName = record.model;
    else if (const QString ownModel = styleNo.trimmed() + ".dwg"; acedFindFile(ownModel, path))
        dwgName = ownModel;
}

// An item without a drawing is shown by its components, in a row, as plain blocks. False when none has one.
static bool insertComponents(const tagHwLabel& item, AcGePoint3d point) {
    constexpr double kApart = 200;
    const AcGeVector3d x = AcGeVector3d::kXAxis, y = AcGeVector3d::kYAxis;
    std::vector<AsseHwData1> components, additions;
    ReadHwDivideAsseInfo(AsseHwData::kind, item, components, additions);
    AcDbObjectId last;
    for (const AsseHwData1& component : components) {
        const QString file = component.specification.trimmed() + ".dwg";
        for (int i = 0; i < component.quantity && kiv_InsertBlock(point, point + x, point + y, file, last);
             ++i)
            point += x * kApart;
    }
    return !last.isNull();
}

void cmd_AsseHwFix() {
    placeInstalledItem(AsseHw(), [](const tagHwLabel& item) {
        AcGePoint3d point;
        bool isCounted = false;
        const auto insert = [&] {
            AsseHw fitting;
            fitting.PrePareHWData(item, {}, point, 0);
            isCounted = fitting.Rebuild();
            return isCounted || insertComponents(item, point);
        };
        if (Preview(insert).askPoint("\n插入點:", point) != RTNORM)
            return;
        if (!insert())
            acedAlert("此五金件沒有對應的DWG圖形文件!");
        else if (!isCounted)
            tell("\n圖上只有 " + item.text() + " 的零件，清單不計入它們，列清單時請自己加上");
    });
}
