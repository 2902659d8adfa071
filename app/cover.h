#pragma once

#include "app/looks.h"

// The surfaces near one line of sight. They tell which places there are seen, and which lie behind something.
class Cover {
public:
    // Only what comes this near to the line through the point counts.
    Cover(const AcGePoint3d& point, const AcGeVector3d& right, const AcGeVector3d& up, double reach);
    void add(const Look& look);
    bool hides(const AcGePoint3d& place) const;

private:
    struct Triangle {
        AcGePoint3d corner;
        AcGeVector3d a, b; // to the other two
        AcGeVector3d normal;
        double left, right, below, above;
    };
    bool covers(const AcGePoint3d& place) const;

    AcGeMatrix3d view; // to where Z comes towards the user
    double reach;
    std::vector<Triangle> triangles;
};
