#pragma once

#include "kivoffice/screens/columns/column.h"
#include "kivoffice/screens/model/plan_geometry.h"

#include <optional>

// Takes columns from their drawings and stands them at the ends of screens. A column that can't be had is
// reported, and nothing of its drawing stays behind. Points are in world coordinates.

struct WantedColumn {
    QString style;
    FsClmType type;
    bool mirror = false;
    size_t sockets = 1;        // one with fewer is refused
    bool warnUndefined = true; // else a style that has no such column isn't reported
};

// A column that stands in its place, still as high as it was drawn.
struct StandingColumn {
    std::unique_ptr<FsColoum> part;
    QString heightRef;
    double deltaH = 0;

    // What its style wants beside these screens.
    double heightBeside(std::vector<double> screenHeights) const;
    void fitTo(std::vector<double> screenHeights) const {
        part->ModifyColoum(heightBeside(std::move(screenHeights)));
    }
};

// With its first socket on the screen's end.
std::optional<StandingColumn> standColumnAt(const ScreenEnd& screen, const WantedColumn& wanted);

// A column between two screens, of which h1 is the higher and h2 the lower. `next` is where the second
// begins.
KIVOFFICE_API bool PlaceColoumAtEnd(const AcGePoint3d& inward, const AcGePoint3d& end, const QString& style,
                                    FsClmType type, bool mirror, double h1, double h2, AcGePoint3d& next,
                                    bool warnUndefined);

// For other modules; nothing here calls these.

// The column as it was drawn, or mirrored at the X axis, with its height rule. Without `warnUndefined` a
// style that has no such column isn't reported.
KIVOFFICE_API bool kiv_InsertColoumAndGetData(const QString& style, FsClmType type, bool mirror,
                                              QString& heightRef, double& deltaH, AcDbObjectId& column,
                                              bool warnUndefined);
// As PlaceColoumAtEnd, for programs that see to the column's height themselves.
KIVOFFICE_API bool kiv_FsFix_AutoL(const AcGePoint3d& inward, const AcGePoint3d& end, const QString& style,
                                   FsClmType type, bool mirror, double h1, double h2, AcGePoint3d& next,
                                   AcDbObjectId& column);
