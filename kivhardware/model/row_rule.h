#pragma once

#include "kivhardware/export.h"

#include <QString>

#include <optional>

// How the place of a fitting in its row follows from the length of the joint. The fitting keeps it, so in a
// cabinet that gets another size the row becomes the one that it would have got there.
struct KIVHARDWARE_API RowRule {
    // A place in one of the usual layouts is worked out anew for each length: Automatic stands for the first
    // LayoutStyle, the next numbers for the others. Any other place takes its part of what a longer joint
    // gives. Older drawings don't tell.
    enum Kind : int { Untold, Measured, Automatic };

    int kind = Untold;
    int count = 0;    // of the layout; otherwise of the equal parts that the line is divided into
    int number = 0;   // in the layout, from 0; otherwise the parts before the fitting
    double start = 0; // what comes on top of that
    // How much shorter than the joint the line is on which the row was laid out. A copied row may have come
    // from a longer one. It leaves that line for its own where too little wood would be left at an end.
    double rest = 0;

    RowRule() = default;
    RowRule(int kind, int count, int number, double start = 0, double rest = 0)
        : kind(kind), count(count), number(number), start(start), rest(rest) {}
    explicit RowRule(const QString& text); // as a fitting stores it
    QString text() const;
    static RowRule measured(double distance) { return {Measured, 0, 0, distance}; }

    // From the end that the row was measured from. Nothing when the rule isn't told, or the row has no room.
    std::optional<double> place(double length) const;
    // For a joint of this length that stands on the same line as one of another length, and has the fitting
    // at this place.
    RowRule movedTo(double place, double length, double lengthBefore) const;

private:
    std::optional<double> placeOnLine(double line) const;
};
