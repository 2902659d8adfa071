#pragma once

#include "kivoffice/screens/model/segments.h"

struct tagFS_RegStyleData;
struct tagFS_StyleData;

// The sizes that a style gives to a screen.
struct KIVOFFICE_API ScreenSizes {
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
    int m_stripFlag = 0;  // the regular series has a strip in its connector
    double sideAllow = 0; // a single unit is sold wider than it is built, by so much at each end

    void takeStyle(const tagFS_RegStyleData& style);
    void takeStyle(const tagFS_StyleData& style);
    void fillStyle(tagFS_RegStyleData& style) const;
    void fillStyle(tagFS_StyleData& style) const;

    // From the floor to the top of the cover.
    double getUnitheight(const ScrSegment& segment) const;

    bool operator==(const ScreenSizes&) const = default;
};
