#pragma once

#include "kivadd/export.h"
#include "platform/drawing/xdata.h"

class Archive;
class ItemExchange;

// How an edge band is held by the board: glued flat, milled, or in a groove whose sizes it gives. Data for
// the plan drawings and the workshop; the band's section doesn't depend on it.
class KIVADD_API CEdge_Connect {
public:
    enum Type : int { kGlued = 0, kMilled = 1, kInlaidStrip = 2, kInlaidEdge = 3, kTenon = 4 };

    bool HasGroove() const { return type == kInlaidStrip || type == kInlaidEdge || type == kTenon; }

    ResbufList PreparexData() const;
    bool ReadxData(XDataReader& p);
    void Serialize(Archive& ar);
    void exchange(ItemExchange& items); // which these three call

    // Only values that mean something for the type count.
    bool operator==(const CEdge_Connect& other) const;

    int type = kGlued;
    double W = 0;  // groove width
    double H = 0;  // groove depth
    double H1 = 0; // second groove depth, of an inlaid strip only
    double L = 0;  // distance of the groove from the board's face
    double depthAllowance = 0;
    double widthAllowance = 0;
};
