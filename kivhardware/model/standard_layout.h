#pragma once

// The usual layouts of one to five fittings. L1 is the distance of the first from the start of the joint,
// L2 the gap next to each outer fitting, L3 the gaps between those:
//
//     2: L1 L2      3: L1 L2 L2      4: L1 L2 L3 L2      5: L1 L2 L3 L3 L2

#include "kivhardware/export.h"
#include "kivhardware/model/joint_layout.h"

constexpr double kDrillPitch = 32; // of the spindles of a boring machine

constexpr double kHalfHole = 4; // the least that a joint needs beside a place

constexpr int kMostCounted = 5;

enum class LayoutStyle { EccentricsAndDowels, Eccentrics, Dowels };

// Distances that the count doesn't use stay as they are.
KIVHARDWARE_API void CalcBiasDowelAutoLayout(double length, int count, double& L1, double& L2, double& L3);

// The L1 that leaves the same distance at the far end.
KIVHARDWARE_API double symmetricStart(double length, int count, double L2, double L3);

// As many of the wished ones as the automatic distances leave room for: at least one.
KIVHARDWARE_API int countWithRoom(LayoutStyle style, double length, int wished);

// What the automatic distances give. Each row knows that.
KIVHARDWARE_API std::vector<LayoutRow> automaticRows(LayoutStyle style, int count, double length,
                                                     double offset);

// No rows for a count that has no layout.
KIVHARDWARE_API std::vector<LayoutRow> standardRows(LayoutStyle style, int count, double length, double L1,
                                                    double L2, double L3, double offset);

struct Station {
    LayoutRow row;
    double measured = 0; // from the start of the joint
};

// On a short joint the increments can bring two fittings into one hole. It takes one, an eccentric if it can.
KIVHARDWARE_API std::vector<Station> stationsOf(const std::vector<LayoutRow>& rows);

KIVHARDWARE_API bool liesWithin(double length, const std::vector<LayoutRow>& rows);
