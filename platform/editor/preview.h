#pragma once

#include "platform/editor/input.h"

// What a command makes at the point that it asks for. It hangs at the pointer meanwhile, and turns with it
// while an angle is asked for:
//
//     const Preview closet([&] { build({}); });
//     if (closet.askPoint("\n基點:", point) == RTNORM)
//         build(point);
//
// `make` makes it at the origin of the current coordinate system. Of that nothing stays, nobody hears of it,
// and without a person at the pointer it isn't called.
class Preview {
public:
    explicit Preview(const std::function<void()>& make);
    PromptResult askPoint(const QString& prompt, AcGePoint3d& point) const;
    PromptResult askAngle(const QString& prompt, double& radians, const AcGePoint3d& at) const;
    PromptResult askDirection(const QString& prompt, AcGePoint3d& towards, const AcGePoint3d& at) const;

    Dragged standingAt(const AcGePoint3d& point) const; // while something else is asked

private:
    Dragged turningAt(const AcGePoint3d& point) const;

    LineEnds lines;
};
