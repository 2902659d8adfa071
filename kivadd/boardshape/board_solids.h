#pragma once

// The two ways in which a board's solids come about: an outline is raised to the thickness, or a section is
// swept along a path. Null when it can't be done.

#include "platform/solids/solids.h"

inline constexpr char kCoreLayer[] = "基板";

std::unique_ptr<AcDb3dSolid> RaiseCore(const AcDbCurve& outline, double height);

// The section stands at `start`, its x axis along `x` (for a band: into the board) and its y axis along +z.
std::unique_ptr<AcDb3dSolid> SweepSection(const AcDbPolyline& section, const AcGePoint3d& start,
                                          const AcGeVector3d& x, const AcDbCurve& path);

// Layer and colour of an edge band with this profile.
void DressBand(AcDbEntity& band, int kind);

// The edge band along a path that runs counter-clockwise. Null without a profile or a section.
std::unique_ptr<AcDb3dSolid> BandAlong(const AcDbPolyline& path, int kind, const AcDbPolyline* section);
