#pragma once

// What boards are made of: cores, whose outline is raised to the thickness or whose section is swept across
// the board, edge bands, which are swept along its edges, and glass. What can't be made is null.

#include "platform/drawing/curve_entities.h"
#include "platform/solids/solids.h"

inline constexpr char kCoreLayer[] = "基板";
inline constexpr char kPaneLayer[] = "玻璃";

// What a style mills out of a core, from the front face down.
struct MilledArea {
    AcDbPolyline outline;
    double depth = 0;
    bool hasPane = false;
};

// The same solid as the core of a board.
std::unique_ptr<AcDb3dSolid> AsCore(const AcDb3dSolid& solid);
bool IsCore(const std::unique_ptr<AcDbEntity>& entity);

std::unique_ptr<AcDb3dSolid> RaiseCore(const AcDbCurve& outline, double height);

// A section stands at the start of its path, its x axis along `x` and its y axis along +z.
std::unique_ptr<AcDb3dSolid> SweepCore(const AcDbPolyline& section, const AcGePoint3d& start,
                                       const AcGeVector3d& x, const AcDbCurve& path);

// `kind` is the band's profile. Null without a profile or a section.
std::unique_ptr<AcDb3dSolid> SweepBand(int kind, const AcDbPolyline* section, const AcGePoint3d& start,
                                       const AcGeVector3d& intoBoard, const AcDbCurve& path);
// The same along a path that runs counter-clockwise.
std::unique_ptr<AcDb3dSolid> BandAlong(const AcDbCurve& path, int kind, const AcDbPolyline* section);

// Gives a pane (on kPaneLayer) or its outline (on kGlassMarkLayer) its look.
void DressGlass(AcDbEntity& entity, const char* layer);

// Takes the space of a tool out of every solid of a board. False when the board has none.
bool CutOut(EntityList& board, const AcDb3dSolid& tool);

// Works out what has been cut from the solids of a board. Bands may vanish; when the core does, or a cut in
// it fails, nothing is left of the board.
void SettleCuts(EntityList& board);

// Whether all solids of a board are proper bodies. That takes its time.
bool HasSoundSolids(const EntityList& board);

AcDb3dSolid* AsSolid(const std::unique_ptr<AcDbEntity>& entity); // null for other entities
