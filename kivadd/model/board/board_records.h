#pragma once

#include "kivadd/export.h"
#include "platform/geometry/points.h"

#include <QString>

#include <array>
#include <memory>

class AcDbPolyline;

// The plain records that boards exchange with fittings and reports.

// A hole that a fitting makes in a board, in world coordinates. The fittings fill it; boards show it, list it
// and hand it to plan drawings.
struct KIVADD_API tagHole {
    enum Kind : int {
        RoundThrough = 0,
        RoundBlind = 1,
        CamHousing = 2, // round and blind too
        RectBlind = 3,
        RectThrough = 4,
    };

    bool IsRound() const { return kind >= RoundThrough && kind <= CamHousing; }

    int kind = RoundThrough; // other values are skipped by every reader
    AcGePoint3d centre;      // of the mouth on the board's surface; for a rectangle its first corner
    AcGePoint3d axisPoint;   // inside the board: drilling goes from the centre towards it
    AcGePoint3d corner2;     // the other corners of a rectangle, in order
    AcGePoint3d corner3;
    AcGePoint3d corner4;
    double radius = 0;
    double depth = 0; // along the drilling direction

    // Carried along by every copy; nothing gives them a meaning.
    QString text;
    int spare = 0;
    std::array<double, 3> spareReals{};
    std::array<int, 3> spareNumbers{2, 1, 5};
};

// For plan drawings: a section of the edge band on each of the faces 1 to 4, then a second one of each. Null
// where a face has no band.
using BandSections = std::array<std::unique_ptr<AcDbPolyline>, 8>;

// The figure on a board that shows which way the grain runs, in the plane of the board.
struct KIVADD_API tagTextureMark {
    double x = 0; // its centre
    double y = 0;
    double angle = 0; // of the grain against the length, in radians
    double size = 200;
    bool arrow = true; // an arrow; otherwise the figure of "tmark.dwg"
};

// One piece of board to be sawn, for the cutting layout.
struct KIVADD_API BoardBaseMatData {
    enum Grain : int { NoGrain = 0, AlongFirstSize = 1, AlongSecondSize = 2 };

    QString name = "name";
    QString code = "code";
    double size1 = 0;
    double size2 = 0;
    int count = 0;
    int spare = 0;
    int grain = NoGrain;
    QString material; // the label of the material
    int spare2 = 0;
};

// One row of a bill of materials.
struct KIVADD_API tagDetailItem {
    QString code;
    QString name;
    QString specs;
    QString unit; // "付" or "對" for fittings that come in pairs, otherwise empty
    int count = 0;
    QString material; // base material of a board row
    double price = 0;
    QString className; // of the fitting that gave the row
};
