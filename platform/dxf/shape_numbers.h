#pragma once

#include <string_view>
#include <vector>

// The tables of curves and surfaces at the beginning of a shape in the modeller's binary form. The modeller
// takes every count and number there as it stands; a forged one would cost it all memory, or hours.
struct ShapeNumbers {
    static constexpr double kFarthest = 1e20; // copies may stand as far away as the user likes

    // Where the parameter of a curve may run, and for how long at most.
    struct Range {
        double from, to, longest;
        bool holds(double first, double last) const {
            return first >= from && last <= to && first <= last && last - first <= longest;
        }
    };
    int locations = 0;
    std::vector<Range> flatCurves, curves;
    int surfaces = 0;

    // Throws a Standard_Failure for what makes no sense.
    explicit ShapeNumbers(std::string_view bytes);
};
