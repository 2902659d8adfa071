#pragma once

#include "kivparam/units/param_board.h"
#include "kivparam/units/unit_records.h"

// What the library keeps of a unit.
struct UnitDesign {
    QString type; // with the name, the key in the library
    QString name;
    QString picture; // a file, as the user named it
    ParamList parameters;
    std::vector<Param_Board> boards; // in the order of building
    QString length;                  // expressions of the overall size
    QString width;
    QString height;
    int reserved = 0;

    bool grouping = false; // the parts become one furniture unit, and only then does it move
    Kiv::MobileStyle motion = Kiv::MobileStyle::Fixed;
    PointExpression axis1; // in the unit's coordinate system
    PointExpression axis2;

    std::vector<ParamUnitHwFix> hardwareSchemes;
    std::vector<tagAsseByDim> assemblyCases;
};

// A piece of furniture whose boards follow named parameters, and the place where it is to be built:
//
//     Param_Unit unit;
//     if (library.GetParamUnitByTypeName("Cabinet", name, unit)) {
//         setParam(unit.parameters, "W", 800);
//         unit.PlaceAt(corner, AcGeVector3d::kXAxis, AcGeVector3d::kYAxis);
//         unit.Rebuild();
//     }
//
// Copying and assigning take the design and never the place.
class KIVPARAM_API Param_Unit : public UnitDesign {
public:
    Param_Unit() = default;
    Param_Unit(const Param_Unit& other) : UnitDesign(other) {}
    Param_Unit(Param_Unit&& other) noexcept : UnitDesign(std::move(other)) {}
    Param_Unit& operator=(const Param_Unit& other);
    void SetValue(const Param_Unit& other) { *this = other; }

    void PlaceAt(const AcGePoint3d& point, const AcGeVector3d& xDirection, const AcGeVector3d& yDirection);
    // Makes new boards and fittings, and leaves out what can't be built; always true.
    bool Rebuild();
    bool Rebuild(AcDbObjectIdArray& builtBoards);

    void GetAsseArray(std::vector<tagParamUnitAsse>& records) const; // for the present parameters

    // Boards by their serials, where the first of two counts.
    void GetMaxSerial(int& serial) const; // that of the last board
    // What the board at place `count` can be based on: 0 and the serials before it.
    void GetSerialNoArray(int count, std::vector<int>& serials) const;
    static bool GetBoardNameBySerial(const Param_Unit& unit, int serial, QString& name, QString& code);
    static bool GetBoardOrientBySerial(const std::vector<Param_Board>& boards, int serial, int& orientation);

    // The assembly records on an entity; a rebuild leaves them on its first board.
    static void RecordParamUnitAsse(AcDbObjectId entity, const std::vector<tagParamUnitAsse>& records);
    static void ReadParamUnitAsse(AcDbObjectId entity, std::vector<tagParamUnitAsse>& records);

    void Serialize(Archive& archive); // reads every version, writes the newest

    // For other modules; nothing here calls this.
    bool GetDimension(double& length, double& width, double& height) const;

    // World coordinates
    AcGePoint3d origin;
    AcGePoint3d xPoint;
    AcGePoint3d yPoint;
};

namespace KivParamUnit {

// For whom a unit is chosen from the library. A drawer needs the parameters L and H, a cabinet L, W and H.
enum class CallType : int { Command = 0, Drawer = 1, Cabinet = 2 };

} // namespace KivParamUnit
