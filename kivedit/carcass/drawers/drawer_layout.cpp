#include "kivedit/carcass/drawers/drawer_layout.h"

#include <algorithm>

namespace {

// Measures from the lower front corner of the left side's outer face: x across, y back, z up.
class BoxLayout {
public:
    BoxLayout(const BoardFrame& front, double fromLeft, double span, const DrawerData& design)
        : d(design), span(span), across(front.length()), back(-front.thickness()), up(front.width()),
          corner(front.p0 + across * fromLeft + up * d.liftOfSides()) {}

    BoardFrame sideAt(double x) const {
        return BoardFrame::at(at(x, 0, 0), back, up, across, d.m_Left_L, d.m_Left_W, side);
    }

    BoardFrame backBoard() const {
        return d.m_outback ? crossBoard(0, rear + d.m_Back_H, span, d.m_Back_H)
                           : crossBoard(side, rear + d.m_Back_H, innerWidth, d.m_Back_H);
    }

    BoardFrame innerFront() const { return crossBoard(side, fore, innerWidth, fore); }

    BoardFrame floor() const {
        if (d.m_floorsupport)
            return lying(at(0, 0, underFloor), span, d.m_Left_L + (d.m_outback ? d.m_Back_H : 0),
                         d.m_Floor_H);
        const double in = d.floorInGroove();
        return lying(at(side - in, fore - in, underFloor), innerWidth + 2 * in, innerDepth + 2 * in,
                     d.m_Floor_H);
    }

    // Those that run from front to back count from the left side, the others from the back.
    std::vector<BoardFrame> strips() const {
        const double width = d.m_JQT_W, thickness = d.m_JQT_H, z = underFloor - thickness;
        std::vector<BoardFrame> frames;
        for (double far : farEdgesOfStrips(d.m_JQT_Ydir ? innerWidth : innerDepth)) {
            frames.push_back(d.m_JQT_Ydir ? BoardFrame::at(at(side + far, fore, z), back, -across, up,
                                                           innerDepth, width, thickness)
                                          : lying(at(side, rear - far, z), innerWidth, width, thickness));
        }
        return frames;
    }

private:
    AcGePoint3d at(double x, double y, double z) const { return corner + across * x + back * y + up * z; }

    BoardFrame crossBoard(double x, double y, double length, double thickness) const {
        return BoardFrame::at(at(x, y, 0), across, up, -back, length, d.m_Left_W, thickness);
    }

    BoardFrame lying(const AcGePoint3d& origin, double length, double width, double thickness) const {
        return BoardFrame::at(origin, across, back, up, length, width, thickness);
    }

    std::vector<double> farEdgesOfStrips(double room) const {
        const int count = std::clamp(d.m_JQT_num, 0, DrawerData::kMostStrips);
        const double evenPitch = (room + d.m_JQT_W) / (count + 1);
        const double steps[] = {d.m_JQT_D1 + d.m_JQT_W, d.m_JQT_D2, d.m_JQT_D3};
        std::vector<double> edges;
        for (int i = 0; i < count; ++i)
            edges.push_back((i > 0 ? edges.back() : 0) + (d.m_JQT_Jb ? evenPitch : steps[i]));
        return edges;
    }

    const DrawerData& d;
    const double span;
    const AcGeVector3d across, back, up;
    const AcGePoint3d corner;

    const double side = d.m_Left_H;
    const double underFloor = d.underFloor();
    // The room inside of the box
    const double fore = d.m_innerface ? d.m_Front_H : 0;
    const double rear = d.m_Left_L - (d.m_outback ? 0 : d.m_Back_H + d.m_Back_Offset);
    const double innerWidth = span - 2 * side;
    const double innerDepth = rear - fore;
};

} // namespace

DrawerBox layOutBox(const BoardFrame& front, double fromLeft, double span, const DrawerData& design) {
    const BoxLayout layout(front, fromLeft, span, design);
    return {.left = layout.sideAt(0),
            .right = layout.sideAt(span - design.m_Left_H),
            .back = layout.backBoard(),
            .floor = layout.floor(),
            .innerFront = design.m_innerface ? std::optional(layout.innerFront()) : std::nullopt,
            .strips = layout.strips()};
}
