#pragma once

#include "kivcabinet/export.h"
#include "kivparam/units/parameters.h"
#include "platform/geometry/points.h"

#include <array>
#include <vector>

// A kitchen is a number of runs that carry the same project name. A run follows the wall in segments, with
// the cabinets on the right of the walking direction, and each segment holds cells side by side:
//
//     outline[0] ---- segment 0 ---- outline[1]        the wall
//        | cell | cell | cell |          |
//                              corner 0  segment 1
//                                        |
//                                    outline[2]
//
// These records are plain values. The drawing holds what was generated from them, never they themselves.

// A product of the accessory library. All of it is text, sizes and price too.
struct tagTav_ProductInfo {
    enum Field {
        Category,
        Code,
        Model,
        Name,
        Width,
        Depth,
        Height,
        Specification,
        Colour,
        Material,
        Unit,
        UnitPrice,
        Note,
        FieldCount
    };
    std::array<QString, FieldCount> texts;

    bool operator==(const tagTav_ProductInfo&) const = default;
};

struct tagCabAsseData : tagTav_ProductInfo {
    int quantity = 0;

    bool operator==(const tagCabAsseData&) const = default;
};

inline const QString kNoModel = "型號?";

struct CabinetCell {
    enum TopStyle : int { OpenTop = 0, ClosedTop = 1 }; // as ground and wall cells are built
    enum Kind : int {
        Empty = -1,
        Boards = 0,
        Standard = 2,
        Parametric = 3
    }; // any other is built from boards
    enum DoorStyle : int { NoDoor = 0, OneDoor = 1, TwoDoors = 2 };
    enum DoorSide : int { HingedLeft = 0, HingedRight = 1 };

    int topStyle = OpenTop;
    int kind = Standard;
    int reserved = 0;
    double width = 800, depth = 570, height = 670;
    double elevation = 0; // of its bottom; set when it is generated
    int segment = -1;
    // Its front left, front right and back left corner.
    AcGePoint3d origin, widthPoint{1, 0, 0}, depthPoint{0, 1, 0};
    // How much of its front a crossing run covers: at the left end when positive, else at the right one.
    double shift = 0;

    QString model = kNoModel;
    QString productCode;
    double priceFactor = 1;
    std::vector<tagCabAsseData> accessories;

    int doorStyle = NoDoor; // of a cell that is built from boards
    int doorSide = HingedLeft;
    QString drawing;            // of a standard cell
    QString unitName, unitType; // of a parametric cell
    ParamList parameters;

    bool isLibraryUnit() const { return kind == Standard || kind == Parametric; }
    bool operator==(const CabinetCell&) const = default;
};

struct tagKitchenCabinetCorner {
    enum Kind : int { LeftEmpty = 0, EarlierRunsThrough = 1, LaterRunsThrough = 2, Diagonal = 3 };

    int kind = EarlierRunsThrough;
    double width = 0; // of a diagonal cabinet

    bool operator==(const tagKitchenCabinetCorner&) const = default;
};

inline bool isBuilt(const CabinetCell& cell) {
    return cell.kind != CabinetCell::Empty && std::min({cell.width, cell.depth, cell.height}) > 0;
}

// The thicknesses and gaps that a run is built with, in the order in which they are stored.
struct CabBoardDetail {
    double dingban = 30;     // worktop
    double pangban = 18;     // sides and shelf
    double diban = 18;       // bottom
    double menban = 18;      // doors
    double beiban = 3;       // back
    double wangban = 18;     // kick boards and backsplash
    double jiegouban = 18;   // structure boards
    double anzhuangban = 18; // the board that a corner's door hangs on
    double jgbWidth = 80;    // depth of a structure board
    double beibanIn = 5;     // how far the back reaches into its neighbours
    double tjbToG = 5;       // between kick board and floor
    double swbHeight = 40;   // backsplash
    double tjbIndent = 40;   // how far the kick board stands back
    double DoorMargin = 2;
    double SpaceInSegs = 30; // between two segments at a corner
    // Not for building. Earlier releases keep the last one with the run without reading it, so it holds the
    // run's identity.
    std::array<double, 3> reserved{1, 0.5, 5};

    bool operator==(const CabBoardDetail&) const = default;
};

// Where the fronts of a segment's cells stand.
struct CabSegmentData {
    AcGePoint3d frontStart, frontEnd;
    AcGeVector3d toWall;
};

struct KitchenCabinet {
    enum Kind : int { Ground = 0, Wall = 1 };

    QString projectName;
    QString name = "UnNamed";
    int kind = Ground;
    std::vector<AcGePoint3d> outline;             // along the wall, on the floor
    std::vector<double> depths;                   // one for each segment
    std::vector<tagKitchenCabinetCorner> corners; // one between each two
    std::vector<CabinetCell> cells;               // those of one segment stand in this order
    CabBoardDetail details;
    std::vector<CabinetCell> wallCabinets; // above a ground run; see findWallCabinets, not stored

    bool operator==(const KitchenCabinet&) const = default;
};

struct GroundKitchenCabinet : KitchenCabinet {
    double footHeight = 115;
    double topOverhang = 30;  // of the worktop
    double worktopLength = 0; // as it was last generated

    bool operator==(const GroundKitchenCabinet&) const = default;
};

struct WallKitchenCabinet : KitchenCabinet {
    double topElevation = 2200;

    WallKitchenCabinet() { kind = Wall; }
    bool operator==(const WallKitchenCabinet&) const = default;
};

// All projects, and the terms of the last quotation.
struct KitchenCabinetSet {
    enum Pricing : int { ByUnit = 0, ByLength = 1 };

    QString reserved;
    int pricing = ByUnit;
    double worktopPrice = 300, groundPrice = 500, wallPrice = 400; // for a metre
    QString worktopMaterial = "人造石";
    QString worktopSpecification = "1000*600*12";
    std::vector<GroundKitchenCabinet> groundRuns;
    std::vector<WallKitchenCabinet> wallRuns;

    bool operator==(const KitchenCabinetSet&) const = default;
};
