#pragma once

#include "kivoffice/screens/columns/column_placing.h"

// The ends of single-unit screens, as the user picks them, and the columns that close them.

inline constexpr char kNoScreen[] = "所選的物體不是單塊屏風";

struct PickedScreen {
    AcDbObjectId screen;
    AcGePoint3d at; // on the screen
};

// None when the user cancels or misses. What he picks may be anything, unless `faultOf` tells what is wrong
// with it: then a person is asked again.
std::optional<PickedScreen> pickScreenEnd(const QString& prompt,
                                          const std::function<QString(const PickedScreen&)>& faultOf = {});

// Its points lie as high as the screen stands on its feet, and the height counts from there.
struct UnitEnd : ScreenEnd {
    QString style;
    double height = 0;
    double feet = 0;
};

// The end that is nearest to the pick in plan. None for an entity that is no single-unit screen.
std::optional<UnitEnd> GetNearestFs2End(const PickedScreen& picked);

// For other modules; nothing here calls these.

// A column of any type on that end, as high as it was drawn.
KIVOFFICE_API bool kiv_FsFix_Edge(FsClmType type, AcDbObjectId screen, const AcGePoint3d& pick,
                                  AcDbObjectId& column, AcGePoint3d& inward, AcGePoint3d& end);
