#pragma once

#include "kivoffice/screens/statistics/connections.h"
#include "platform/drawing/ids.h"

// For other modules; nothing here calls these.

// Several screens as one network in plan: its units meet at nodes.
//
//     FoldScreenArrayBase network;
//     network.screenIds = picked;
//     network.GetAllData();
//     if (!network.UnitOverLay()) {
//         network.StatisticOfConnectStyle();
//         network.UnionConnectStyle();
//     }
class KIVOFFICE_API FoldScreenArrayBase {
public:
    virtual ~FoldScreenArrayBase() = default;

    void GetAllData();
    bool UnitOverLay() const; // shows the user the first two units that lie on each other
    void StatisticOfConnect();
    void StatisticOfConnectStyle();
    void UnionConnectStyle(); // after StatisticOfConnectStyle

    // Asks for a free end and walks from there once around all that hangs together, with the screens on its
    // left. Appends each unit that it passes, with face 1 towards the walker: the order of an unfolded
    // elevation. After StatisticOfConnectStyle.
    bool ElvaExpand(bool drawArrow, std::vector<ScrSegment>& segments, std::vector<int>& unitIndices,
                    std::vector<bool>& forward) const;

    AcDbObjectIdArray screenIds;
    double tol = 1; // ends that are nearer to each other meet

    // One of each for every unit that has panels
    std::vector<ScrSegment> allSegments;
    std::vector<SegUnit> allUnits;
    std::vector<double> unitHeights;
    AcDbObjectIdArray unitOwners;

    // One of each for every node
    std::vector<AcGePoint2d> nodes;
    std::vector<tagFS_ConStyleData> connStats, styleStats;

    std::vector<tagFS_ConStyleData> styleUnion; // equal connections, counted

private:
    bool samePlace(const AcGePoint3d& end, const AcGePoint2d& place) const;
    std::vector<JointArm> armsAt(const AcGePoint2d& node) const;
    size_t nearestNode(const AcGePoint2d& point) const;
};
