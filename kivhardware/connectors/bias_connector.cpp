/*
 * Joins two boards with a cam housing in the first and a bolt hole in the second. PrePareHWData
 * sets the frame, in which fix[2] points through the first board's thickness and fix[3] into the
 * second board. Drill, the simple picture and the model's position are derived from that frame and
 * the catalogue record. PrepareObject draws cylinders only when no real model is wanted; otherwise
 * GetDwgBlockCords sets the model's place and ModelFile chooses its drawing.
 */
#include "kivhardware/connectors/bias_connector.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/system_parameters.h"
#include "kivhardware/connectors/dowel.h"
#include "kivhardware/model/item_choice.h"
#include "partvault/manager/hand_off.h"
#include "platform/editor/paths.h"
#include "platform/editor/warnings.h"

BiasConnector::BiasConnector() {
    name = "偏心件";
    forms = Forms::Both;
    // The setting is read when the object is made; a later change of it doesn't reach this object
    // by itself.
    realModel = !systemParameters().m_bHwSimple;
}

bool BiasConnector::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first,
                                  int face, bool side, double position) {
    SetJoint(label, ids, *first, side);
    return CaculateCords(*first, face, position);
}

// Unlike the overload that takes a face, this one doesn't report whether the frame could be found.
bool BiasConnector::PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first,
                                  const AcGePoint3d& p1, const AcGePoint3d& p2, bool side, double position) {
    SetJoint(label, ids, *first, side);
    CaculateCords(*first, p1, p2, position);
    return true;
}

std::vector<Holes> BiasConnector::Drill() const {
    EccentricSizes sizes = record;
    if (middle) { // the housing has to reach the bolt
        // Works on a copy, so the record keeps its catalogue sizes. With T 18, of 8 and h1 12, the
        // bolt moves to 9 and the housing deepens to 13. The depth must be changed first, as the
        // next line overwrites the offset it needs.
        sizes.h1 += T / 2 - sizes.of;
        sizes.of = T / 2;
    }
    const AcGeVector3d up = Towards(fix[2]), intoSecond = Towards(fix[3]);
    const AcGePoint3d joint = BelowFace(up, sizes.of);
    return {camHoles(sizes, joint, -intoSecond, OutOfFace(up)), {boltHole(sizes, joint, intoSecond)}};
}

void BiasConnector::PrepareObject() {
    if (realModel || holesByBoard.empty())
        return;
    // Relies on the housing being the first hole of the first board. Its negative length below
    // draws it from the face into the board.
    const tagHole& housing = holesByBoard.front().front();
    AddCylinder(housing.centre, OutOfFace(Towards(fix[2])), housing.radius, -housing.depth);
    AddCylinder(housing.axisPoint, Towards(fix[3]), record.d2 / 2, record.h2 + record.h3);
}

// The model's origin is the middle of the cam's top; the bolt points along Y, and Z out of the board.
void BiasConnector::GetDwgBlockCords() {
    const AcGeVector3d up = Towards(fix[2]), intoSecond = Towards(fix[3]);
    const AcGePoint3d origin = BelowFace(up, 0) - intoSecond * record.h2;
    // Three points fix the model: its origin, one along X and one along Y. X is taken as Y cross
    // Z, which makes the system right-handed and turns the model's Z out of the face; the 100 only
    // sets the points apart.
    tool = {origin, origin + intoSecond.crossProduct(OutOfFace(up)) * 100, origin + intoSecond * 100};
    dwgName = ModelFile();
}

// Returns the name as recorded, not the path that was found. The search for a model to take apart
// can change the fitting: if that drawing is missing, takenApart is cleared and the search goes on
// with the assembled model.
QString BiasConnector::ModelFile() {
    const QString usual = "Hw$$_Bias01.dwg";
    if (record.model.isEmpty())
        return takenApart ? "HwBOM$$_Bias01.dwg" : usual;

    const QString missing = "找不到 " + name + " " + partNo + " " + styleNo;
    QString path;
    if (takenApart) {
        if (acedFindFile(record.BomDwg, path))
            return record.BomDwg;
        warnOnce(missing + " 所使用的拆裝模型文件,無法將其拆開!\n可能是還沒有制作此五金件的拆裝模型");
        takenApart = false;
    }
    if (acedFindFile(record.model, path))
        return record.model;
    // The setting silences only the message; the usual model is taken either way.
    if (hwlib_alertWhenCannotFindDwg()) {
        warnOnce(missing + " 所使用的模型文件 " + record.model +
                 ",\n此五金件將采用默認模型,請修改五金件庫!\n如果不想見到此提示框,可以在五金件庫中設置.");
    }
    return usual;
}

void BiasConnector::OwnItems(ItemExchange& items) { items(middle, side, T); }

std::vector<AttributeRow> BiasConnector::attributeRows() {
    std::vector<AttributeRow> rows = HardWare::attributeRows();
    rows.push_back(flagRow<BiasConnector>(
        "偏心輪位于",
        [](BiasConnector& fitting) -> Flag {
            return {fitting.side, fitting.LeadsToFace6(fitting.Towards(fitting.fix[2]))};
        },
        "正面", "反面"));
    rows.push_back(flagRow<BiasConnector>("位于板厚中間",
                                          [](BiasConnector& fitting) -> Flag { return {fitting.middle}; }));
    return rows;
}

// Gives the catalogue's offset of the first item with this label, and leaves the argument alone if
// there is none. A connector with middle set is drilled at T / 2 instead.
bool kiv_GetBiasOffset(const tagHwLabel& label, double& offset) {
    std::vector<BiasConnectorData> items;
    ReadHwLibData(items);
    const auto found = std::ranges::find_if(
        items, [&](const HwCommonData& item) { return sameHwLabel(item.label(), label); });
    if (found != items.end())
        offset = found->of;
    return found != items.end();
}

bool kiv_IsBiasDowel(AcDbObjectId entity) {
    // Exactly these two classes count; a class derived from either does not.
    return kiv_IsKivClassPart(entity, BiasConnector::GetThisClass(), Kiv::ClsDerived::Exactly) ||
           kiv_IsKivClassPart(entity, Dowel::GetThisClass(), Kiv::ClsDerived::Exactly);
}
