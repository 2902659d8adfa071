#pragma once

// The items of the catalogue: one record type for each kind of hardware, which `kind` names. Sizes are in mm
// and named as in the drill diagrams: d is a hole's diameter, h its depth, of and L distances. kinds.cpp
// tells which column each member comes from.

#include "kivadd/shell/hw_label.h"

struct HwCommonData {
    QString name, code, specification; // 名稱, 代號, 規格
    double price = 0;
    int source = 0;
    QString maker, description;
    QString model;  // the item's own drawing, else its kind's
    QString BomDwg; // for bills of materials; only an item with a drawing of its own has one

    tagHwLabel label() const { return {name, code, specification}; }
};

// A part that an item is taken apart into, or one that goes with it. It has no drawings.
struct AsseHwData1 : HwCommonData {
    int quantity = 0;
};

struct EccentricSizes : HwCommonData {
    double d1{}, h1{}, d2{}, h2{}, d3{}, h3{}, of{};
};

struct ScrewSizes : HwCommonData {
    double d1{}, h1{}, d2{};
};

struct BiasConnectorData : EccentricSizes {
    static constexpr auto kind = "BiasConnector";
};

struct FourInOneData : EccentricSizes {
    static constexpr auto kind = "FourInOne";
};

struct BiasAng1Data : EccentricSizes {
    static constexpr auto kind = "BiasAng1";
};

struct BiasAng2Data : HwCommonData {
    static constexpr auto kind = "BiasAng2";
    double d1{}, h1{}, of{}, d2{}, h2{};
};

struct BiasLine2Data : HwCommonData {
    static constexpr auto kind = "BiasLine2";
    double d1{}, h1{}, d2{}, h2{}, of{};
};

struct BiasPzData : HwCommonData {
    static constexpr auto kind = "BiasPz";
    double d1{}, h1{}, of1{}, d2{}, h2{}, of{};
};

struct Degree90Data : HwCommonData {
    static constexpr auto kind = "Degree90";
    QString pinCount;
    double d1{}, h1{}, d2{}, h2{}, L1{}, L2{}, pinDistance{};
};

struct EasyAsmData : HwCommonData {
    static constexpr auto kind = "EasyAsm";
    double d1{}, h1{}, d2{}, h2{}, OF1{}, OF2{};
};

struct ScrewData : ScrewSizes {
    static constexpr auto kind = "Screw";
};

struct CapScrewData : ScrewSizes {
    static constexpr auto kind = "CapScrew";
};

struct WoodScrewData : ScrewSizes {
    static constexpr auto kind = "WoodScrew";
};

struct NailData : ScrewSizes {
    static constexpr auto kind = "Nail";
};

struct CylinderScrewData : HwCommonData {
    static constexpr auto kind = "CylinderScrew";
    double d1{}, h1{}, d2{}, h2{}, d3{}, OF{}, L{};
};

struct ConnectScrewData : HwCommonData {
    static constexpr auto kind = "ConnectScrew";
    double d1{};
};

struct EasyScrewData : HwCommonData {
    static constexpr auto kind = "EasyScrew";
    double d1{}, h1{}, d2{}, h2{}, L1{}, L2{};
};

struct DowelData : HwCommonData {
    static constexpr auto kind = "Dowel";
    double d1{}, h1{}, d2{}, h2{};
};

struct ShelfDowelData : HwCommonData {
    static constexpr auto kind = "ShelfDowel";
    double d1{}, h1{}, of1{};
    bool drillsShelf{};
    int shelfHoleDirection{};
    double d2{}, h2{}, of2{};
};

struct HingeData : HwCommonData {
    static constexpr auto kind = "Hinge";
    double d1{}, h1{}, L2{}, L1{}, d2{}, h2{}, C{};
    int holes12{};
    double d3{}, h3{}, l3{}, of{};
    bool cupsOnBothSides{}, squareOpening{};
    int L{}, W{}, openingAngle{};
};

struct MthingeData : HwCommonData {
    static constexpr auto kind = "MtHinge";
    double d1{}, h1{};
};

struct CStabiloHingeData : HwCommonData {
    static constexpr auto kind = "CStabiloHinge";
    double L1{}, W1{}, H1{}, L2{}, H2{};
};

struct CEverFixData : HwCommonData {
    static constexpr auto kind = "CEverFix";
    double D1{}, H1{}, D2{}, H2{};
};

struct DoorSlideData : HwCommonData {
    static constexpr auto kind = "DoorSlide";
    double grooveWidth{}, grooveDepth{};
};

struct DoorSlideWheelData : HwCommonData {
    static constexpr auto kind = "DoorSlideWheel";
    double d1{}, h1{}, of{};
};

struct DrawerSlideData : HwCommonData {
    static constexpr auto kind = "DrawerSlide";
    double d1{}, h1{};
    int holeCount{};
    double L1{}, L2{}, L3{}, L4{}, L5{}, slideLength{};
    int lengthUnit{}, mounting{};
    double L{};
    bool groovesDrawerSide{};
    double grooveWidth{}, grooveDepth{};
    int drawerSideHoleCount{};
    bool through{};
    double D2{}, H2{}, L21{}, L22{}, L23{}, L24{}, L25{};
};

struct HideDrSlideData : HwCommonData {
    static constexpr auto kind = "HideDrSlide";
    double slideLength{};
    int lengthUnit{}, holeCount{};
    double d1{}, h1{}, L1{}, L2{}, L3{}, L4{}, L5{}, OF1{}, d2{}, h2{}, C{};
    int holes12{};
    double d3{}, h3{}, L{}, of{};
};

struct LockData : HwCommonData {
    static constexpr auto kind = "Lock";
    double holeDiameter{};
};

struct OutLetData : HwCommonData {
    static constexpr auto kind = "Outlet";
    double holeDiameter{};
    int outerShape{};
};

struct ClothesRodHolderData : HwCommonData {
    static constexpr auto kind = "ClothesRodHolder";
    bool drilled{};
    double holeDiameter{}, holeDepth{}, holeDistance{};
};

struct FURHandleData : HwCommonData {
    static constexpr auto kind = "FURHandle";
    double holeDiameter{}, holeDistance{};
    int holeCount{};
    bool through{};
    double holeDepth{};
    QString colour;
};

struct WheelData : HwCommonData {
    static constexpr auto kind = "Wheel";
    QString holeCount;
    double holeDiameter{}, holeDepth{}, L1{}, L2{};
};

struct UnderlayData : HwCommonData {
    static constexpr auto kind = "UnderLay";
    bool drilled{};
    double d1{}, h1{};
};

struct LampData : HwCommonData {
    static constexpr auto kind = "Lamp";
    bool drilled{}, through{};
    double holeDiameter{}, holeDepth{};
};

struct ClothesRodData : HwCommonData {
    static constexpr auto kind = "ClothesRod";
};

struct AsseHwData : HwCommonData {
    static constexpr auto kind = "AsseHw";
};

struct CCabinFlapData : HwCommonData {
    static constexpr auto kind = "CCabinFlap";
    double holeDiameter{}, holeDepth{}, holeDistance{}, L1{}, L2{}, backHoleHeight{}, backHoleWidth{};
    int hand{};
};

struct CCabSuspBracketData : HwCommonData {
    static constexpr auto kind = "CCabSuspBracket";
    double D{}, H{};
};

struct CDustProofData : HwCommonData {
    static constexpr auto kind = "CDustProof";
    double grooveDepth{}, grooveWidth{};
};

struct CCamFittingData : HwCommonData {
    static constexpr auto kind = "CCamFitting";
    double D1{}, H1{}, D2{}, D3{}, H3{}, L1{}, L2{}, L3{};
    bool hole4Through{};
    double D4{}, H4{}, OF{};
};

struct CRowLockHardwareData : HwCommonData {
    static constexpr auto kind = "CRowLockHardware";
    double lockDiameter{};
    int catchHoleCount{};
    double D2{}, H2{}, L2{}, grooveWidth{}, grooveDepth{};
};

struct CTableBdLinkData : HwCommonData {
    static constexpr auto kind = "CTableBdLink";
    double D{}, L1{}, H{}, D2{}, W{};
};

struct CBackConnectorData : HwCommonData {
    static constexpr auto kind = "CBackConnector";
    bool hole1Through{};
    double D1{}, H1{}, L1{}, D2{}, H2{}, L2{};
    int hole3Count{};
    double D3{}, H3{}, Dist{}, L3{};
};

struct CMarionetteHardwareData : HwCommonData {
    static constexpr auto kind = "CMarionetteHardware";
    bool through{};
    int holeCount{};
    double holeDiameter{}, holeDepth{}, L1{}, L2{};
};

struct CFeetHardwareData : HwCommonData {
    static constexpr auto kind = "CFeetHardware";
    int holeCount{};
    double holeDiameter{}, holeDepth{}, L1{}, L2{}, L3{}, L4{};
};

struct CCabinetFootJointData : HwCommonData {
    static constexpr auto kind = "CCabinetFootJoint";
    double D{}, H{}, L{};
};

struct CTVSwivelJointData : HwCommonData {
    static constexpr auto kind = "CTVSwivelJoint";
    double D{}, H{}, Lx{}, X{}, Y{};
    int holeCountA{};
    double L1{}, L2{}, L3{}, D1{}, H1{}, Ly{}, X1{}, Y1{};
    int holeCountB{};
    double L4{}, L5{}, L6{};
};

struct CKBSlideJointData : HwCommonData {
    static constexpr auto kind = "CKBSlideJoint";
    int mounting{};
    double slideLength{}, D1{}, H1{}, X1{}, Y1{};
    int holeCountA{};
    double L1{}, L2{}, L3{}, D2{}, H2{}, X2{}, Y2{};
    int holeCountB{};
    double L4{}, L5{}, L6{};
};
