#include "platform/solids/solids.h"

#include "platform/geometry/curves.h"
#include "platform/geometry/plane.h"
#include "platform/solids/measures.h"
#include "platform/solids/plain_sweeps.h"
#include "platform/solids/prisms.h"
#include "platform/solids/shapes.h"
#include "platform/solids/sweeps.h"
#include "platform/solids/upright_sweeps.h"
#include "platform/solids/wires.h"

#include <BRep_Tool.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_BooleanOperation.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepOffsetAPI_ThruSections.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeSphere.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <mutex>

static bool isIdentity(const AcGeMatrix3d& m) { return m == AcGeMatrix3d(); }

// What is to be done to a shape. Cuts and unions in a row cost little more than one when they are done in
// one call, so they wait until the result is read.
struct AcDb3dSolid::Recipe {
    struct Step {
        AcDb::BoolOperType operation;
        std::shared_ptr<Recipe> tool;
        AcGeMatrix3d placement; // of the tool, seen from this recipe
    };

    explicit Recipe(const TopoDS_Shape& start) : shape(start) {}
    explicit Recipe(Prism start) : prism(std::move(start)) {}
    Recipe(Recipe& other) {
        std::lock_guard lock(other.mutex);
        prism = other.prism;
        shape = other.shape;
        steps = other.steps;
    }

    void add(Step step) {
        steps.push_back(std::move(step));
        known.reset();
    }

    const TopoDS_Shape& result() {
        std::lock_guard lock(mutex);
        workOut();
        return madeShape();
    }

    // Nothing where it isn't plain to see.
    std::optional<bool> overlaps(Recipe& other, const AcGeMatrix3d& otherPlacement) {
        const Prism *own = resultAsPrism(), *prism = other.resultAsPrism();
        if (!own)
            return std::nullopt;
        if (const auto known = prism ? own->overlaps(*prism, otherPlacement) : std::nullopt)
            return known;
        Bnd_Box box = other.boxAt(otherPlacement);
        box.Enlarge(kClear);
        if (box.IsVoid() || box.IsOut(own->boxAt({})))
            return false;
        return own->isEnteredBy(other.resultAt(otherPlacement)) ? std::optional(true) : std::nullopt;
    }

    TopoDS_Shape resultAt(const AcGeMatrix3d& placement) {
        const TopoDS_Shape& made = result();
        return made.IsNull() || isIdentity(placement) ? made : placed(made, placement);
    }

    bool extents(const AcGeMatrix3d& placement, AcDbExtents& extents) {
        std::lock_guard lock(mutex);
        if (!known || knownFor != placement) {
            known.emplace();
            knownFor = placement;
            exactExtents(resultAt(placement), *known);
        }
        if (known->empty)
            return false;
        extents.addExt(*known);
        return true;
    }

private:
    const TopoDS_Shape& madeShape() {
        if (prism && shape.IsNull())
            shape = attempt([this] { return prism->shape(); });
        return shape;
    }

    // Null when the result is no prism.
    const Prism* resultAsPrism() {
        std::lock_guard lock(mutex);
        workOut();
        return prism ? &*prism : nullptr;
    }

    Bnd_Box boxAt(const AcGeMatrix3d& placement) {
        if (const Prism* own = resultAsPrism())
            return own->boxAt(placement);
        Bnd_Box box;
        BRepBndLib::Add(resultAt(placement), box, false);
        return box;
    }

    void workOut() {
        try {
            for (auto next = steps.begin(); next != steps.end();) {
                const AcDb::BoolOperType operation = next->operation;
                std::vector<Step> row;
                do
                    row.push_back(std::move(*next++));
                while (operation != AcDb::kBoolIntersect && next != steps.end() &&
                       next->operation == operation);
                if (operation == AcDb::kBoolSubtract) {
                    cutDirectly(row);
                    dropMisses(row);
                }
                if (!row.empty())
                    leaveToModeller(row);
            }
        } catch (const Standard_Failure&) {
            prism.reset();
            shape.Nullify();
        }
        steps.clear();
    }

    // The order of cuts doesn't matter, so those that a prism can take come first. The others remain.
    void cutDirectly(std::vector<Step>& cuts) {
        const auto isTaken = [this](const Step& cut) {
            const Prism* tool = cut.tool->resultAsPrism();
            return tool && prism->subtract(*tool, cut.placement);
        };
        if (prism && std::erase_if(cuts, isTaken) > 0)
            shape.Nullify();
    }

    // Every hole of a board is given to each of its bands too.
    void dropMisses(std::vector<Step>& cuts) {
        if (cuts.empty())
            return;
        const FaceBoxes boxes(madeShape());
        std::erase_if(cuts,
                      [&](const Step& cut) { return boxes.areMissedBy(cut.tool->boxAt(cut.placement)); });
    }

    // Steps of one operation.
    void leaveToModeller(const std::vector<Step>& row) {
        TopTools_ListOfShape tools;
        for (const Step& step : row) {
            const TopoDS_Shape& tool = step.tool->result();
            if (tool.IsNull())
                continue;
            // A tool that is copied to its place is cut faster than one that is only located there.
            tools.Append(isIdentity(step.placement)
                             ? tool
                             : BRepBuilderAPI_Transform(tool, trsf(step.placement), true).Shape());
        }
        shape = combine(row.front().operation, madeShape(), tools);
        prism.reset();
    }

    static TopoDS_Shape combine(AcDb::BoolOperType operation, const TopoDS_Shape& shape,
                                const TopTools_ListOfShape& tools) {
        if (shape.IsNull() && operation == AcDb::kBoolUnite && !tools.IsEmpty()) {
            TopTools_ListOfShape others = tools;
            others.RemoveFirst();
            return combine(operation, tools.First(), others);
        }
        if (tools.IsEmpty())
            return operation == AcDb::kBoolIntersect ? TopoDS_Shape() : shape;
        if (shape.IsNull())
            return shape;
        // Where an edge of a tool meets the seam of a round surface, the modeller may take corners that lie
        // far apart for one, and loses the faces between them. A little leeway keeps it from that.
        constexpr double kCoarse = 0.1;
        TopoDS_Shape made;
        for (double leeway : {liesAHairBeside(shape, tools) ? kHair : 0, 1e-6, 1e-4}) {
            made = combineOnce(operation, shape, tools, leeway);
            if (made.IsNull() || BRep_Tool::MaxTolerance(made, TopAbs_VERTEX) < kCoarse)
                break;
        }
        return made;
    }

    // Plans have few decimals, so a hole may begin a hair beside the edge of its board. There the modeller
    // cuts nothing, unless it has as much leeway. Where another corner lies little farther off, though, just
    // that leeway keeps it from cutting.
    static constexpr double kHair = 2e-3, kWellOff = 0.05;
    static bool liesAHairBeside(const TopoDS_Shape& shape, const TopTools_ListOfShape& tools) {
        std::vector<gp_Pnt> corners;
        for (const TopoDS_Shape& tool : tools) {
            for (TopExp_Explorer corner(tool, TopAbs_VERTEX); corner.More(); corner.Next())
                corners.push_back(BRep_Tool::Pnt(TopoDS::Vertex(corner.Current())));
        }
        double widest = 0;
        for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) {
            const BRepAdaptor_Surface surface(TopoDS::Face(face.Current()), false);
            if (surface.GetType() != GeomAbs_Plane)
                continue;
            for (const gp_Pnt& corner : corners) {
                if (const double gap = surface.Plane().Distance(corner); gap < kWellOff)
                    widest = std::max(widest, gap);
            }
        }
        return widest > kFlush && widest * std::numbers::sqrt2 < kHair; // a corner may lie beside two edges
    }

    static TopoDS_Shape combineOnce(AcDb::BoolOperType operation, const TopoDS_Shape& shape,
                                    const TopTools_ListOfShape& tools, double leeway) {
        BRepAlgoAPI_BooleanOperation boolean;
        boolean.SetOperation(operation == AcDb::kBoolSubtract ? BOPAlgo_CUT
                             : operation == AcDb::kBoolUnite  ? BOPAlgo_FUSE
                                                              : BOPAlgo_COMMON);
        TopTools_ListOfShape arguments;
        arguments.Append(shape);
        boolean.SetArguments(arguments);
        boolean.SetTools(tools);
        boolean.SetNonDestructive(true); // others may hold them too
        boolean.SetFuzzyValue(leeway);
        boolean.Build();
        if (!boolean.IsDone() || boolean.HasErrors())
            return {};
        if (operation == AcDb::kBoolUnite)
            boolean.SimplifyResult();
        return TopExp_Explorer(boolean.Shape(), TopAbs_SOLID).More() ? boolean.Shape() : TopoDS_Shape();
    }

    // What the steps are done to. As long as it is a prism, its shape is made only when somebody needs it.
    std::optional<Prism> prism;
    TopoDS_Shape shape;
    std::vector<Step> steps;

    std::recursive_mutex mutex;
    std::optional<AcDbExtents> known; // the last extents that somebody asked for, and where
    AcGeMatrix3d knownFor;
};

AcDb3dSolid::AcDb3dSolid() = default;
AcDb3dSolid::AcDb3dSolid(const AcDb3dSolid&) = default;
AcDb3dSolid::~AcDb3dSolid() = default;
std::unique_ptr<AcDbObject> AcDb3dSolid::copy() const { return std::make_unique<AcDb3dSolid>(*this); }

bool AcDb3dSolid::start(const TopoDS_Shape& shape) {
    if (shape.IsNull())
        return false;
    recipe = std::make_shared<Recipe>(shape);
    placement = {};
    return true;
}

bool AcDb3dSolid::start(std::optional<Prism> prism) {
    if (!prism)
        return false;
    recipe = std::make_shared<Recipe>(std::move(*prism));
    placement = {};
    return true;
}

bool AcDb3dSolid::createBox(double x, double y, double z) {
    if (!(x > kShortest && y > kShortest && z > kShortest))
        return false;
    const OutlineShape bottom{
        {{{-x / 2, -y / 2}}, {{x / 2, -y / 2}}, {{x / 2, y / 2}}, {{-x / 2, y / 2}}}, true, -z / 2};
    return start(Prism::over({bottom}, {0, 0, z}));
}

bool AcDb3dSolid::createCylinder(double height, double radius) {
    if (!(height > kShortest && radius > kShortest))
        return false;
    return start(Prism::over({ArcShape{{0, 0, -height / 2}, AcGeVector3d::kZAxis, radius}}, {0, 0, height}));
}

bool AcDb3dSolid::createSphere(double radius) {
    return radius > kShortest && start(BRepPrimAPI_MakeSphere(radius).Shape());
}

namespace {

// The closed curve made wider all round, or narrower below 0. Nothing when it closes up or falls apart.
std::optional<Curve> widened(const Curve& curve, double distance) {
    double area = 0, larger = 0;
    curve.area(area);
    constexpr double kTrial = 1e-4;
    const std::vector<Curve> trial = curve.offset(kTrial);
    const bool growsToTheRight = trial.size() == 1 && trial[0].area(larger) && larger > area;
    const std::vector<Curve> moved = curve.offset(growsToTheRight ? distance : -distance);
    return moved.size() == 1 ? std::optional(moved[0]) : std::nullopt;
}

// Null when the sides would meet before the far end.
TopoDS_Shape taperedPrism(const Curve& outline, const gp_Vec& way, double taper) {
    const std::optional<Curve> farEnd = widened(outline, -way.Magnitude() * std::tan(taper));
    if (!farEnd)
        return {};
    gp_Trsf move;
    move.SetTranslation(way);
    BRepOffsetAPI_ThruSections sides(true, true);
    sides.AddWire(wireOf(outline));
    sides.AddWire(TopoDS::Wire(wireOf(*farEnd).Moved(move)));
    sides.Build();
    return sides.IsDone() ? sides.Shape() : TopoDS_Shape();
}

} // namespace

bool AcDb3dSolid::extrude(const AcDbRegion& region, double height, double taper) {
    if (!(std::abs(height) > kShortest))
        return false;
    if (AcGePlane plane; taper == 0 && region.outline && region.outline->isPlanar(&plane) &&
                         start(Prism::over(*region.outline, plane.normal.normal() * height)))
        return true;
    if (region.shape().IsNull())
        return false;
    return start(attempt([&]() -> TopoDS_Shape {
        const TopoDS_Face face = TopoDS::Face(region.shape());
        const gp_Vec way = gp_Vec(BRepAdaptor_Surface(face, false).Plane().Axis().Direction()) * height;
        if (taper == 0)
            return BRepPrimAPI_MakePrism(face, way).Shape();
        return region.outline ? taperedPrism(*region.outline, way, taper) : TopoDS_Shape();
    }));
}

bool AcDb3dSolid::extrudeAlongPath(const AcDbRegion& region, const AcDbCurve& path) {
    const Curve curve = path.curve();
    if (region.shape().IsNull() || curve.length() < kShortest)
        return false;
    if (const auto plain = region.outline ? PlainSweep::of(*region.outline, curve) : std::nullopt) {
        if (start(plain->prism()) || start(attempt([&] { return plain->shape(region.shape()); })))
            return true;
    }
    if (const auto rail = region.outline ? SweepUprightFromItsPlace(*region.outline, curve) : nullptr)
        return start(rail->shape());
    return start(attempt([&] { return sweep(region.shape(), curve); }));
}

bool AcDb3dSolid::booleanOper(AcDb::BoolOperType operation, const AcDb3dSolid& other) {
    if (!recipe || !other.recipe)
        return false;
    const Recipe::Step step{operation, other.recipe, placement.inverse() * other.placement};
    if (recipe.use_count() > 1)
        recipe = std::make_shared<Recipe>(*recipe);
    recipe->add(step);
    return true;
}

bool AcDb3dSolid::overlaps(const AcDb3dSolid& other) const {
    if (!recipe || !other.recipe)
        return false;
    if (const auto known = recipe->overlaps(*other.recipe, placement.inverse() * other.placement))
        return *known;
    AcDb3dSolid common = *this;
    return common.booleanOper(AcDb::kBoolIntersect, other) && !common.isNull();
}

bool AcDb3dSolid::isNull() const { return !recipe || recipe->result().IsNull(); }
double AcDb3dSolid::volume() const { return recipe ? volumeOf(recipe->result()) : 0; }
double AcDb3dSolid::surfaceArea() const { return recipe ? areaOf(recipe->result()) : 0; }

bool AcDb3dSolid::getGeomExtents(AcDbExtents& extents) const {
    return recipe && recipe->extents(placement, extents);
}

TopoDS_Shape AcDb3dSolid::shape() const { return recipe ? recipe->resultAt(placement) : TopoDS_Shape(); }

void AcDb3dSolid::setShape(const TopoDS_Shape& shape) { start(shape); }

bool AcDb3dSolid::transformGeometry(const AcGeMatrix3d& matrix) {
    if (!recipe)
        return true;
    if (isRigid(matrix)) {
        placement = matrix * placement;
        return true;
    }
    return start(attempt([&] { return transformed(shape(), matrix); }));
}
