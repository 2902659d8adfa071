#pragma once

// When are two boards the same? When the workshop makes them in the same way:
//
//     if (workpieceOf(one) == workpieceOf(other)) // and they are of one size
//
// Outline, section, holes, grooves, mouldings, layers, bands and grain count, and where on the board they
// are. The holes of fittings don't. Nor does it matter how a board lies or how it was drawn: one that is
// turned, or laid on its other face, is the same, and so is the mirror image of a board whose two halves or
// two faces are alike.

#include "kivadd/boardshape/board_frame.h"
#include "platform/geometry/curves.h"

#include <QString>

#include <array>
#include <map>
#include <vector>

class FurnitureBoard;
struct LineStep;

KIVADD_API QString workpieceOf(FurnitureBoard& board);

int inTenths(double size); // of a millimetre, the same where rounding has left a trace

// What there is to say of a board beside its size: its details, each with the lines that show where it is.
// Points count along the length, the width and the thickness of the board.
class Workpiece {
public:
    explicit Workpiece(const BoardFrame& frame);

    void add(const QString& what); // of the whole board
    // What doesn't run straight bends outwards.
    void add(const QString& what, const AcGePoint3d& from, const AcGePoint3d& to,
             const AcGeVector3d& outwards = {});
    void addLine(const QString& what, const Curve& line);
    // `place` counts the layers from the front. What belongs to one direction within the layer names it.
    void addLayer(const QString& what, int place, int layers, const AcGeVector3d& way = {});
    // The space that a closed line passes on its way
    void addBody(const QString& what, const Curve& line, const AcGeVector3d& way);
    void addCutOut(const QString& what, const Curve& line, const AcGeVector3d& way);

    QString text(); // the same however the board lies

    const BoardFrame frame;
    const AcGeMatrix3d fromWorld;

    AcGePoint3d farCorner() const { return {frame.L, frame.W, frame.H}; }

private:
    void addSteps(const QString& what, const std::vector<LineStep>& steps);

    using Place = std::array<int, 3>;
    using Line = std::array<Place, 3>; // its ends, and to which ends of the board it bends outwards
    struct View;
    std::vector<View> views() const;

    std::map<QString, std::vector<Line>> details;
};
