#pragma once

#include "kivadd/model/furniture_part.h"
#include "kivoffice/screens/model/segments.h"

// The sizes that a style gives to a screen.
struct ScreenSizes {
    QString styleName;
    double H = 60;              // thickness
    int outCoverType = 0;       // 1: a section that the user drew
    double outCoverThick = 0;   // the cover over the top
    double innerCoverThick = 0; // under it: the connector of the regular series, else the top rail
    double glassFrameThick = 50;
    double bottomCoverH = 100; // kick board
    double bdDist = 0;         // between stacked panels
    double glassGroove = 0;
    int glassPerLevel = 1;
    double elevation = 0; // the feet
    int arcNum = 12;      // chords in a quarter circle
    int doubleSided = 1;  // the faces may differ
};

// What all office screens have in common: sizes, segments with their products, and the rows of the attribute
// editor. A run along a centre line and a single unit derive from it.
class KIVOFFICE_API FoldScreenBase : public FurniturePart, public ScreenSizes {
public:
    KIV_CLASS(FoldScreenBase, FurniturePart)

    // Shows the design dialog. True when the screen took its result; it is not rebuilt.
    virtual bool DesignUnitsData() = 0;
    // Where the segments stand, one unit for each.
    virtual void GetSegUnits(std::vector<SegUnit>& units) = 0;

    std::vector<ScrSegment> segments;
    std::vector<int> segNumPerDir; // how many of them stand on each piece of the centre line
    QString designWay;
    bool is3d = false;            // else it is only a mark in plan
    double baseZ = 0;             // of the centre line
    bool productCodeMode = false; // the design dialog only assigns products
};
