#pragma once

#include <QString>

// What a material's type says about it. Types are fixed texts, compared without regard to case.
struct MaterialType {
    enum Unit { kNoUnit, kPerSquareMetre, kPerCubicMetre, kPerMetre, kPaintUnit, kGlueUnit };

    const char* name;
    bool board;
    bool frame;
    bool base;
    Unit unit;
    int icon;
};

// The row of a type; for any other text one without a name in which nothing holds.
const MaterialType& materialType(const QString& name);

// The band of a range without a band, as it stands among the edge materials while they are edited.
inline constexpr const char* kNoEdgeBand = "無封邊";
// The layer that stands for the frame of a hollow-core board.
inline constexpr const char* kFrameLayer = "骨架";
inline constexpr const char* kUnknownType = "Mat_Unknown";
