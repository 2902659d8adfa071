#include "kivedit/tools/motion/random_unit.h"

#include "kivadd/model/motion.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/picking/picking.h"
#include "kivedit/shell/units.h"
#include "platform/drawing/blocks.h"
#include "platform/editor/prompts.h"

using enum Kiv::MobileStyle;

void Random_Unit::SetMotion(Kiv::MobileStyle style, const AcGePoint3d& from, const AcGePoint3d& to) {
    mobileStyle = style;
    axis1 = from;
    axis2 = to;
    reference = from + (to - from).perpVector().normal() * 100;
    shift = 0;
}

void Random_Unit::open() {
    if (const double more = letUserOpen(keyEntity, {mobileStyle, axis1, axis2}, reference); more != 0)
        SetShift(shift + more);
}

// The shift is stored as a length, which grows with the key entity. An angle mustn't, and that of a mirror
// image runs the other way round.
double Random_Unit::storedPerShift() const {
    const AcDbObjectPointer<AcDbBlockReference> key(keyEntity);
    return mobileStyle == Turns && key ? std::cbrt(key->blockTransform().det()) : 1;
}

bool Random_Unit::FromObjectId(AcDbObjectId group) {
    XDataReader list;
    return ReadGroup(group, list, members) && readItems(list, *this);
}

void Random_Unit::exchange(ItemExchange& items) {
    constexpr int kLayout = 1;
    items.passing(QString("Random_Unit"));
    items.passing(kLayout);
    items(mobileStyle, axis1, axis2, reference);
    if (mobileStyle != Turns && mobileStyle != Slides)
        mobileStyle = Fixed;
    const double stored = items.passing(shift * storedPerShift());
    if (items.reader)
        shift = stored / storedPerShift();
}

ResbufList Random_Unit::PrepareXData() const { return storeItems(FurnitureUnit::PrepareXData(), *this); }

bool Random_Unit::Rebuild() {
    if (!BuildKeyEntity())
        return false;
    AcDbObjectIdArray all{keyEntity};
    all.insert(all.end(), members.begin(), members.end());
    id = kiv_MakeKivGroup(all, "自定義家具部件編組", false);
    return !id.isNull();
}

void MakeMobileUnit(const AcDbObjectIdArray& members, const AcGePoint3d& from, const AcGePoint3d& to,
                    Kiv::MobileStyle style) {
    Random_Unit unit;
    unit.members = members;
    unit.SetMotion(style, from, to);
    unit.Rebuild();
}

bool FindRandomUnitGroup(AcDbObjectId entity, AcDbObjectId& group) {
    group = unitHolding(entity, "Random_Unit");
    return !group.isNull();
}

void cmd_MakeRandom_Unit() {
    AcDbObjectIdArray members;
    Kiv::MobileStyle style;
    AcGePoint3d from, to;
    if (kiv_ssgetPart(members, Kiv::ssgetType::Any, false, "\n選擇構成部件的物體:") &&
        askForMotion(style, from, to))
        MakeMobileUnit(members, from, to, style);
}

void cmd_SetUnitMobile() {
    AcDbObjectId picked, group;
    AcGePoint3d from, to;
    Kiv::MobileStyle style;
    Random_Unit unit;
    const auto isUnit = [&](AcDbObjectId entity) { return FindRandomUnitGroup(entity, group); };
    if (!pickFit("\n選擇自定義部件:", picked, isUnit, "所選的物體不是自定義部件") ||
        !askForMotion(style, from, to) || !unit.FromObjectId(group))
        return;
    unit.SetMotion(style, from, to);
    if (const AcDbObjectPointer<AcDbEntity> key{unit.keyEntity, AcDb::kForWrite})
        key->setXData(unit.PartList());
}
