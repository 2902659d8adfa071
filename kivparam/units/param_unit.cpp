#include "kivparam/units/param_unit.h"

#include "kivadd/model/own_group.h"
#include "platform/drawing/database.h"

#include <algorithm>

namespace {

constexpr int kAssemblyListVersion = 1;

const Param_Board* boardWithSerial(const std::vector<Param_Board>& boards, int serial) {
    const auto found = std::ranges::find(boards, serial, &Param_Board::serial);
    return found == boards.end() ? nullptr : &*found;
}

} // namespace

Param_Unit& Param_Unit::operator=(const Param_Unit& other) {
    UnitDesign::operator=(other);
    return *this;
}

void Param_Unit::PlaceAt(const AcGePoint3d& point, const AcGeVector3d& xDirection,
                         const AcGeVector3d& yDirection) {
    constexpr double kAway = 100;
    origin = point;
    xPoint = origin + xDirection.normal() * kAway;
    yPoint = origin + yDirection.normal() * kAway;
}

bool Param_Unit::GetDimension(double& L, double& W, double& H) const {
    const auto size = valueOf(parameters, PointExpression{length, width, height});
    if (size)
        L = size->x, W = size->y, H = size->z;
    return size.has_value();
}

void Param_Unit::GetAsseArray(std::vector<tagParamUnitAsse>& records) const {
    records.clear();
    if (const tagAsseByDim* match = firstMatch(assemblyCases, parameters))
        records = match->records;
}

void Param_Unit::GetMaxSerial(int& serial) const { serial = boards.empty() ? 0 : boards.back().serial; }

void Param_Unit::GetSerialNoArray(int count, std::vector<int>& serials) const {
    serials = {0};
    if (count > std::ssize(boards))
        return;
    for (int i = 0; i < count; ++i) {
        if (std::ranges::count(serials, boards[i].serial) == 0)
            serials.push_back(boards[i].serial);
    }
}

bool Param_Unit::GetBoardNameBySerial(const Param_Unit& unit, int serial, QString& name, QString& code) {
    if (serial == 0) {
        name = "部件", code.clear();
        return true;
    }
    const Param_Board* board = boardWithSerial(unit.boards, serial);
    if (board)
        name = board->name, code = board->partNo;
    return board != nullptr;
}

bool Param_Unit::GetBoardOrientBySerial(const std::vector<Param_Board>& boards, int serial,
                                        int& orientation) {
    const Param_Board* board = boardWithSerial(boards, serial);
    if (board)
        orientation = board->orientation;
    return board != nullptr;
}

void Param_Unit::RecordParamUnitAsse(AcDbObjectId entity, const std::vector<tagParamUnitAsse>& records) {
    ResbufList list = {{XCode::Application, kUnitAssemblyData},
                       {XCode::Short, kAssemblyListVersion},
                       {XCode::Short, int(records.size())}};
    for (const tagParamUnitAsse& record : records) {
        list.insert(list.end(), {{XCode::Text, record.text1},
                                 {XCode::Text, record.text2},
                                 {XCode::Text, record.text3},
                                 {XCode::Real, record.real},
                                 {XCode::Short, qint16(record.number1)},
                                 {XCode::Text, record.text4},
                                 {XCode::Text, record.text5},
                                 {XCode::Short, qint16(record.number2)}});
    }
    AcDbDatabase::working().registerApplication(kUnitAssemblyData);
    if (const AcDbObjectPointer<AcDbObject> object(entity, AcDb::kForWrite); object)
        object->setXData(list);
}

void Param_Unit::ReadParamUnitAsse(AcDbObjectId entity, std::vector<tagParamUnitAsse>& records) {
    records.clear();
    const AcDbObjectPointer<AcDbObject> object(entity);
    if (!object)
        return;
    XDataReader list(object->xData(kUnitAssemblyData));
    list.skip(2); // the name and the version
    for (int left = list.count(); left > 0; --left) {
        records.push_back({list.text(), list.text(), list.text(), list.real(), list.integer(), list.text(),
                           list.text(), list.integer()});
    }
    if (!list.ok())
        records.clear();
}
