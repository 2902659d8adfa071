#pragma once

#include "kivoffice/screens/model/segments.h"

#include <array>

// What kind of joint the screens make that meet at one point. The workshop orders its columns by these names.

inline const QString kFreeEnd = "邊沿";
inline const QString kInvalidConnection = "無效的連接";

struct tagFS_ConStyleData {
    QString connName = kInvalidConnection;
    int unitNum = 0;
    std::array<double, 4> heights{};
    std::array<int, 4> unitIndex{-1, -1, -1, -1};
    int quantity = 1;
};

// A screen as it leaves a joint.
struct JointArm {
    int unitIndex;
    AcGeVector3d direction; // of its chord, in plan
    double height;
    bool isArc;
};

// By the directions alone. The arms are stored clockwise, those of a T with the stem in the middle.
tagFS_ConStyleData connectionByShape(std::vector<JointArm> arms);

// By directions and heights; the heights are stored from the highest down. Joints of three or four that have
// no name are numbered, and `unnamed` counts them.
tagFS_ConStyleData connectionByHeights(std::vector<JointArm> arms, int& unnamed);

bool sameScreenHeight(double a, double b);

// From the unit's end that is nearer to the node to its other one, in plan.
KIVOFFICE_API AcGeVector3d kiv_GetSegUnitsDir(const AcGePoint2d& node, const SegUnit& unit);
