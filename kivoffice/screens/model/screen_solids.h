#pragma once

#include "kivoffice/screens/model/plan_geometry.h"
#include "kivoffice/screens/model/screen_sizes.h"
#include "platform/drawing/entity.h"

#include <array>

class FoldScreenBase;

// Makes what is seen of a screen, piece by piece. Panels are faces; rails, frames and covers are sections
// swept along a path. A screen that isn't 3D gets only its marks in plan, and a piece for which there is no
// room is left out.
class KIVOFFICE_API ScreenSolids {
public:
    ScreenSolids(const FoldScreenBase& screen, EntityList& made) : screen(screen), made(made) {}

    // A segment of a run along its centre line, without the cover. `height` is that of the whole screen
    // there, which a column takes from its neighbour.
    void regularSegment(const PlanPoints& points, const ScrSegment& segment, double height);
    // False when it got no more than its mark.
    bool frameSegment(const PlanPoints& points, const ScrSegment& segment, double height);
    // What closes a corner of a run, up to the cover of a screen of that height.
    void corner(const PlanPoints& outerArc, double height);
    // The cover of a run, along its underside. The path may begin and end with an upright leg.
    void MakeOutCoverLoft(const std::vector<AcGePoint3d>& path);

    // A segment of the frame series under a cover of its own.
    void singleUnit(const PlanPoints& points, const ScrSegment& segment);

private:
    // X runs from the outside in, Y from face 1 to face 2.
    using Section = std::vector<AcGePoint2d>;
    static constexpr double kFrameLip = 2; // a glass frame reaches so far into its opening
    enum class Rail { Top, Face1, Face2 };
    struct Face {
        bool first; // face 1
        PlanPoints outline, glassOutline;
    };
    struct Pane {
        double z, height;
        bool ofFirst = true;    // a layer of face 1
        bool isCovered = false; // the other face has a panel in front of it
    };

    std::vector<Face> facesBeside(const PlanPoints& points) const;
    void filling(const Face& face, double height);
    void panels(const Face& face, const ScrSide& layers, double gap, double height);
    std::vector<Pane> panesOf(const ScrSide& side1, const ScrSide& side2, double gap) const;
    void glass(const Face& face, const std::vector<Pane>& panes);
    void connector(const PlanPoints& outline, double height);
    void rails(const PlanPoints& points, const ScrSide& layers, Rail kind);
    void rail(const PlanPoints& points, double z, Rail kind, double depth);
    void glassFrames(const PlanPoints& outline, const std::vector<Pane>& panes);
    void cover(const std::vector<AcGePoint3d>& path, double share);

    // Heights count from the top of the feet; the path of a sweep is in the world.
    void MakePlaneMark(const PlanPoints& points);
    void markInPlan(const PlanPoints& points, int colour);
    void MakeSingleFaceExtrusion(bool first, const PlanPoints& points, double z, double height, int colour,
                                 const QString& layer);
    void MakeSingleGlassSide(const Face& face, const Pane& pane);
    void MakeSingleWoodSide(const Face& face, double z, double height, int colour, const QString& layer);
    void MakeLoftObj(const std::vector<AcGePoint3d>& path, Section section, double depth, double width,
                     const QString& layer, int colour);

    Section GetOutCoverSectPtr(double depth, double width) const;
    static Section GetSectPtr(Rail kind, double depth, double width);
    Section GetGlassFrmSectPtr(const Pane& pane) const;
    std::array<Section, 2> GetConnectorSectPtrs(double depth,
                                                double width) const; // the connector and its strip

    double floor() const;                   // the top of the feet
    double underCover(double height) const; // above that, in a screen of this height
    void add(std::unique_ptr<AcDbEntity> entity, const QString& layer, int colour);

    const FoldScreenBase& screen;
    EntityList& made;
};
