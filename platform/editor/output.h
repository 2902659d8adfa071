#pragma once

#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <QString>

#include <memory>
#include <ranges>

// On the command line. Each message begins with a line break of its own.
void acutPrintf(const QString& text); // in passing: a script may silence it
void tell(const QString& text);       // a result, or what the user has to know
// Something that was asked for couldn't be made. A script ends with status 1, and whoever sent the running
// command hears of it.
void reportFault(const QString& text);
void acedAlert(const QString& text); // the same in a box
// Why nothing comes of what a person has picked, on a line of its own. Scripts hear nothing.
void hint(const QString& reason);

// The meter in the status bar, for long work.
class ProgressMeter {
public:
    ProgressMeter(const QString& label, int steps);
    ~ProgressMeter(); // gives the status bar back
    ProgressMeter(const ProgressMeter&) = delete;
    void step();

private:
    QString label;
    int steps, done = 0;
};
// The items of a loop; the meter goes on with each:
//     for (AcDbObjectId board : metered("正在編號，請稍候", boards))
template <class Items> auto metered(const QString& label, Items& items) {
    const auto meter = std::make_shared<ProgressMeter>(label, int(items.size()));
    return std::views::transform(
        items, [meter](auto& item) -> auto& {
            meter->step();
            return item;
        });
}

// Temporary vectors, in the current coordinate system: no part of the drawing, gone with the next redraw.
// Colour 0 erases, -1 inverts, so that drawing twice erases.
void acedGrDraw(const AcGePoint3d& from, const AcGePoint3d& to, int colour, bool highlight = false);
// The same for a line of a figure, a letter or an arrow. When that is large for the view, the window shows it
// smaller, nearer to the place that it belongs to.
struct MarkPlace {
    AcGePoint3d point;
    double size = 0; // of the whole mark; 0: the line is no part of one
    // Of writing, which the window turns about its middle so that it can be read: its directions.
    AcGePoint3d middle;
    AcGeVector3d right, up;
    bool operator==(const MarkPlace&) const = default;
};
void acedGrDraw(const AcGePoint3d& from, const AcGePoint3d& to, int colour, const MarkPlace& place);
struct TemporaryVector {
    AcGePoint3d from, to; // world
    int colour;
    MarkPlace place;             // world
    bool followsPointer = false; // drawn in answer to a move of the pointer
    bool operator==(const TemporaryVector&) const = default;
};
const std::vector<TemporaryVector>& temporaryVectors();
void clearTemporaryVectors(); // what a redraw does

enum RedrawMode { kHighlight = 3, kUnhighlight = 4 };
void acedRedraw(AcDbObjectId entity, RedrawMode mode);
