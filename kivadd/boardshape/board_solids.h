#pragma once

// What boards are made of: cores, whose outline is raised to the thickness, bands, whose section is swept
// along a path, and glass. What can't be made is null.

#include "platform/solids/solids.h"

inline constexpr char kCoreLayer[] = "基板";
inline constexpr char kPaneLayer[] = "玻璃";
inline constexpr char kPaneLineLayer[] = "玻璃示意線";

std::unique_ptr<AcDb3dSolid> RaiseCore(const AcDbCurve& outline, double height);

// The section stands at `start`, its x axis along `x` (for a band: into the board) and its y axis along +z.
std::unique_ptr<AcDb3dSolid> SweepSection(const AcDbPolyline& section, const AcGePoint3d& start,
                                          const AcGeVector3d& x, const AcDbCurve& path);

// Layer and colour of an edge band with this profile.
void DressBand(AcDbEntity& band, int kind);

// The edge band along a path that runs counter-clockwise. Null without a profile or a section.
std::unique_ptr<AcDb3dSolid> BandAlong(const AcDbPolyline& path, int kind, const AcDbPolyline* section);

// Takes the space of a tool out of every solid of a board. False when the board has none.
bool CutOut(EntityList& board, const AcDb3dSolid& tool);

void DressGlass(AcDbEntity& entity, const char* layer);
