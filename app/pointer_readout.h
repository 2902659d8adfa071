#pragma once

#include "platform/geometry/points.h"

#include <QWidget>

#include <array>

// Where a click would be, for the status bar: in the current coordinate system, and from the point before as
// a distance and an angle in its plane.
class PointerReadout : public QWidget {
public:
    PointerReadout();
    void showPlace(const AcGePoint3d& place, const AcGePoint3d* from);

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent*) override;

private:
    std::array<QString, 5> fields;
    std::array<int, 5> widths; // that only grow: nothing jumps while the pointer moves
};
