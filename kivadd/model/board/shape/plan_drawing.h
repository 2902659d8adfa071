#pragma once

#include "kivadd/export.h"
#include "kivadd/material/edges/edge_joint.h"
#include "kivadd/material/material_records.h"
#include "kivadd/model/board/board_records.h"
#include "platform/drawing/ids.h"

#include <memory>
#include <optional>

class AcDbPolyline;
class Board;
struct Curve;

// What flat drawings and cutting lists of boards need.

struct KIVADD_API tagDataForPlane {
    bool topSurface = false; // the outer layer on that side is a surface sheet
    bool bottomSurface = false;
    std::vector<tagBdMaterial> layers;
    QString sawSize;        // "鋸邊尺寸: 996x598x18"
    std::vector<int> edges; // the numbers of the banded edges, and the material of each
    std::vector<tagBdMaterial> edgeMaterials;
    bool tmark = false;
    double tmarkX = 0;
    double tmarkY = 0;
    double tmarkAngle = 0; // degrees
};

// Plan mode describes every board as it is before the edge bands: smaller, with its origin moved inwards.
bool IsPlanDrawWithNoSealEdge();

// How wide the bands on a drawn outline are: below, on the right, above and on the left of what they leave.
// Nothing when they leave nothing of it, or don't fit it.
KIVADD_API std::optional<std::array<double, 4>> bandWidthsAround(const Curve& outline,
                                                                 const std::vector<tagEdgeMat>& bands);

// Works out the board's offsets: its outline without edge bands.
KIVADD_API void kiv_pd_SetBdOffsetMode(Board& board);

// For other modules; nothing here calls these.

// Switches plan mode.
KIVADD_API void kiv_pd_SetPlanDrawWithNoSealEdge(bool on);

// Questions to a board that kiv_pd_GetBoardPtr opened
KIVADD_API void kiv_pd_getDim(const Board& board, double& L, double& W, double& H);
KIVADD_API QString kiv_pd_getBoardSpecs(Board& board);
KIVADD_API void kiv_pd_GetCords(const Board& board, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                                AcGePoint3d& p3);
KIVADD_API void kiv_pd_PrepareDataForPlanDraw(Board& board, std::unique_ptr<tagDataForPlane>& data,
                                              std::vector<tagHole>& holes, BandSections& bands,
                                              std::array<double, 4>& widths);
// The outline without edge bands, as a new entity.
KIVADD_API void kiv_pd_GetContourOffsetEx(Board& board, AcDbObjectId& line);
// The bands of a board, equal ones once: for each the vertex where it begins, its section, joint and profile.
KIVADD_API void kiv_pd_GetEdgeInfoForPlanDraw(Board& board, bool& oneLoop, std::vector<int>& from,
                                              std::vector<std::unique_ptr<AcDbPolyline>>& sections,
                                              std::vector<CEdge_Connect>& joints, std::vector<int>& kinds);
