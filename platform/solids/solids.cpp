#include "platform/solids/solids.h"

#include "platform/geometry/curves.h"
#include "platform/geometry/plane.h"
#include "platform/solids/measures.h"
#include "platform/solids/sweeps.h"
#include "platform/solids/wires.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_GTransform.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepOffsetAPI_ThruSections.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeSphere.hxx>
#include <BRepTools.hxx>
#include <BndLib_Add3dCurve.hxx>
#include <ShapeAnalysis_FreeBounds.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Solid.hxx>

#include <mutex>
#include <optional>

namespace {

constexpr double kShortest = 1e-6;   // a smaller size counts as none
constexpr double kJoinGap = 1e-4;    // ends of separate curves that meet within this are one corner

gp_Pnt pnt(const AcGePoint3d& p) { return {p.x, p.y, p.z}; }
gp_Dir dir(const AcGeVector3d& v) { return {v.x, v.y, v.z}; }

gp_Trsf trsf(const AcGeMatrix3d& m) {
    gp_Trsf t;
    const auto& e = m.entry;
    t.SetValues(e[0][0], e[0][1], e[0][2], e[0][3], e[1][0], e[1][1], e[1][2], e[1][3], e[2][0], e[2][1], e[2][2],
                e[2][3]);
    return t;
}

bool isSame(const AcGeMatrix3d& a, const AcGeMatrix3d& b) {
    return std::equal(&a.entry[0][0], &a.entry[0][0] + 16, &b.entry[0][0]);
}

bool isIdentity(const AcGeMatrix3d& m) { return isSame(m, {}); }

// Neither stretches, shears nor mirrors.
bool isRigid(const AcGeMatrix3d& m) {
    const AcGeVector3d x = m.axis(0), y = m.axis(1), z = m.axis(2);
    const auto near = [](double value, double wanted) { return std::abs(value - wanted) < 1e-9; };
    return near(x.length(), 1) && near(y.length(), 1) && near(z.length(), 1) && near(x.dotProduct(y), 0) &&
           near(y.dotProduct(z), 0) && near(z.dotProduct(x), 0) && m.det() > 0;
}

bool isSimilar(const AcGeMatrix3d& m) {
    const double size = m.scale();
    if (size < 1e-9)
        return false;
    AcGeMatrix3d unit;
    const double sign = m.det() < 0 ? -1 : 1;
    unit.setCoordSystem({}, m.axis(0) * (sign / size), m.axis(1) * (sign / size), m.axis(2) * (sign / size));
    return isRigid(unit);
}

// Null when the matrix flattens the shape.
TopoDS_Shape transformed(const TopoDS_Shape& shape, const AcGeMatrix3d& m) {
    if (std::abs(m.det()) < 1e-12)
        return {};
    if (isRigid(m))
        return shape.Moved(TopLoc_Location(trsf(m)));
    if (isSimilar(m))
        return BRepBuilderAPI_Transform(shape, trsf(m), true).Shape();
    gp_GTrsf general;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 4; ++column)
            general.SetValue(row + 1, column + 1, m.entry[row][column]);
    }
    return BRepBuilderAPI_GTransform(shape, general, true).Shape();
}

// A flat, cylindrical or conical face reaches nowhere further than its edges do; edges have exact bounds.
bool boundedByEdges(const TopoDS_Face& face) {
    const GeomAbs_SurfaceType kind = BRepAdaptor_Surface(face, false).GetType();
    return kind == GeomAbs_Plane || kind == GeomAbs_Cylinder || kind == GeomAbs_Cone ||
           kind == GeomAbs_SurfaceOfExtrusion;
}

// Throws on an edge that a broken matrix has stretched without end.
void addExtents(const TopoDS_Shape& shape, Bnd_Box& box) {
    for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next()) {
        const TopoDS_Face& f = TopoDS::Face(face.Current());
        if (!boundedByEdges(f)) {
            BRepBndLib::AddOptimal(f, box, false, false);
            continue;
        }
        for (TopExp_Explorer edge(f, TopAbs_EDGE); edge.More(); edge.Next()) {
            const TopoDS_Edge& e = TopoDS::Edge(edge.Current());
            if (!BRep_Tool::Degenerated(e))
                BndLib_Add3dCurve::AddOptimal(BRepAdaptor_Curve(e), 0, box);
        }
    }
}

bool exactExtents(const TopoDS_Shape& shape, AcDbExtents& extents) {
    Bnd_Box box;
    try {
        if (!shape.IsNull())
            addExtents(shape, box);
    } catch (const Standard_Failure&) {
        return false;
    }
    if (box.IsVoid())
        return false;
    box.SetGap(0);
    double x0, y0, z0, x1, y1, z1;
    box.Get(x0, y0, z0, x1, y1, z1);
    extents.addPoint({x0, y0, z0});
    extents.addPoint({x1, y1, z1});
    return true;
}

// Runs a piece of modelling; what the modeller throws is a failure like any other.
template <class Work> TopoDS_Shape attempt(Work work) {
    try {
        return work();
    } catch (const Standard_Failure&) {
        return {};
    }
}

TopoDS_Wire connect(const std::vector<Curve>& curves) {
    Handle(TopTools_HSequenceOfShape) edges = new TopTools_HSequenceOfShape, wires;
    for (const Curve& curve : curves) {
        const TopoDS_Wire wire = wireOf(curve);
        if (wire.IsNull())
            continue;
        for (TopExp_Explorer edge(wire, TopAbs_EDGE); edge.More(); edge.Next())
            edges->Append(edge.Current());
    }
    if (edges->IsEmpty())
        return {};
    ShapeAnalysis_FreeBounds::ConnectEdgesToWires(edges, kJoinGap, false, wires);
    return wires->Length() == 1 ? TopoDS::Wire(wires->First()) : TopoDS_Wire();
}

// All curves as one flat outline, when they are straight and round and each meets the next.
bool joined(std::vector<Curve> curves, OutlineShape& outline) {
    if (!curves.front().toOutline(outline))
        return false;
    curves.erase(curves.begin());
    while (!curves.empty()) {
        const auto next = std::find_if(curves.begin(), curves.end(), [&](const Curve& curve) {
            OutlineShape piece;
            return curve.toOutline(piece) && joinOutline(outline, piece, {kJoinGap, kJoinGap});
        });
        if (next == curves.end())
            return false;
        curves.erase(next);
    }
    return true;
}

}  // namespace

AcDbRegion::AcDbRegion() : face(std::make_unique<TopoDS_Shape>()) {}
AcDbRegion::AcDbRegion(const AcDbRegion& other)
    : AcDbEntity(other), face(std::make_unique<TopoDS_Shape>(*other.face)), outline(other.outline) {}
AcDbRegion::~AcDbRegion() = default;
std::unique_ptr<AcDbObject> AcDbRegion::copy() const { return std::make_unique<AcDbRegion>(*this); }

std::unique_ptr<AcDbRegion> AcDbRegion::createFromCurves(const std::vector<const AcDbCurve*>& entities) {
    std::vector<Curve> curves;
    for (const AcDbCurve* entity : entities)
        curves.push_back(entity->curve());
    if (curves.empty())
        return nullptr;

    // A circle keeps its one edge: holes with a single wall are cut more than twice as fast.
    const bool circle = curves.size() == 1 && std::holds_alternative<ArcShape>(curves.front().shape) &&
                        curves.front().isClosed();
    OutlineShape outline;
    if (!circle && joined(curves, outline)) {
        const Curve whole{outline};
        outline.closed = outline.closed || whole.startPoint().distanceTo(whole.endPoint()) <= kJoinGap;
        if (!outline.closed || crossesItself(outline))
            return nullptr;
        curves = {Curve{outline}};
    }
    const TopoDS_Shape face = attempt([&]() -> TopoDS_Shape {
        const TopoDS_Wire wire = curves.size() == 1 ? wireOf(curves.front()) : connect(curves);
        if (wire.IsNull() || !BRep_Tool::IsClosed(wire))
            return {};
        AcGePlane plane;
        if (curves.size() > 1)
            return BRepBuilderAPI_MakeFace(wire, true).Shape();
        if (!curves.front().isPlanar(&plane))
            return {};
        return BRepBuilderAPI_MakeFace(gp_Pln(pnt(plane.point), dir(plane.normal)), wire, true).Shape();
    });
    if (face.IsNull())
        return nullptr;
    double area = 0; // known from a single curve in a moment
    if (curves.size() > 1 || !curves.front().area(area))
        area = areaOf(face);
    if (area < kShortest)
        return nullptr;
    auto region = std::make_unique<AcDbRegion>();
    region->setShape(face);
    if (curves.size() == 1)
        region->outline = std::make_shared<Curve>(std::move(curves.front()));
    return region;
}

double AcDbRegion::area() const { return areaOf(*face); }
bool AcDbRegion::getGeomExtents(AcDbExtents& extents) const { return exactExtents(*face, extents); }
const TopoDS_Shape& AcDbRegion::shape() const { return *face; }
void AcDbRegion::setShape(const TopoDS_Shape& shape) {
    *face = shape;
    outline.reset();
}

bool AcDbRegion::transformGeometry(const AcGeMatrix3d& matrix) {
    const TopoDS_Shape moved = attempt([&] { return transformed(*face, matrix); });
    if (moved.IsNull())
        return false;
    *face = moved;
    if (outline) {
        auto image = std::make_shared<Curve>(*outline);
        outline = image->transformBy(matrix) ? image : nullptr;
    }
    return true;
}

// What is to be done to a shape. Cuts and unions in a row cost little more than one when they are done in
// one call, so they wait until the result is read.
struct AcDb3dSolid::Recipe {
    struct Step {
        AcDb::BoolOperType operation;
        std::shared_ptr<Recipe> tool;
        AcGeMatrix3d placement;  // of the tool, seen from this recipe
    };

    TopoDS_Shape start;
    std::vector<Step> steps;

    const TopoDS_Shape& result() {
        std::lock_guard lock(mutex);
        if (!steps.empty()) {
            start = attempt([this] { return work(); });
            steps.clear();
        }
        return start;
    }

    bool hasResult() {
        std::lock_guard lock(mutex);
        return steps.empty();
    }

    bool extents(const AcGeMatrix3d& placement, AcDbExtents& extents) {
        const TopoDS_Shape& shape = result();
        std::lock_guard lock(mutex);
        if (!known || !isSame(knownFor, placement)) {
            known.emplace();
            knownFor = placement;
            exactExtents(isIdentity(placement) ? shape : shape.Moved(TopLoc_Location(trsf(placement))), *known);
        }
        if (known->empty)
            return false;
        extents.addExt(*known);
        return true;
    }

private:
    // A shape that nothing else stands on may be marked by the modeller, which saves it a copy.
    static bool isShared(const TopoDS_Shape& shape) { return shape.TShape()->GetRefCount() > 1; }

    TopoDS_Shape work() {
        bool shared = !start.IsNull() && isShared(start);
        TopoDS_Shape shape = std::move(start);
        for (size_t i = 0; i < steps.size();) {
            const AcDb::BoolOperType operation = steps[i].operation;
            TopTools_ListOfShape tools;
            do {
                const Step& step = steps[i];
                if (const TopoDS_Shape& tool = step.tool->result(); !tool.IsNull()) {
                    // A tool that is copied to its place is cut faster than one that is only located there.
                    const bool inPlace = isIdentity(step.placement);
                    shared = shared || (inPlace && (isShared(tool) || step.tool.use_count() > 1));
                    tools.Append(inPlace ? tool : BRepBuilderAPI_Transform(tool, trsf(step.placement), true).Shape());
                }
                ++i;
            } while (operation != AcDb::kBoolIntersect && i < steps.size() && steps[i].operation == operation);
            shape = combine(operation, shape, tools, shared);
            shared = false;
        }
        return shape;
    }

    static TopoDS_Shape combine(AcDb::BoolOperType operation, const TopoDS_Shape& shape,
                                const TopTools_ListOfShape& tools, bool shared) {
        if (shape.IsNull() && operation == AcDb::kBoolUnite && !tools.IsEmpty()) {
            TopTools_ListOfShape others = tools;
            others.RemoveFirst();
            return combine(operation, tools.First(), others, shared);
        }
        if (tools.IsEmpty())
            return operation == AcDb::kBoolIntersect ? TopoDS_Shape() : shape;
        if (shape.IsNull())
            return shape;
        BRepAlgoAPI_Cut cut;
        BRepAlgoAPI_Fuse fuse;
        BRepAlgoAPI_Common common;
        BRepAlgoAPI_BooleanOperation& boolean = operation == AcDb::kBoolSubtract ? cut
                                                : operation == AcDb::kBoolUnite
                                                    ? static_cast<BRepAlgoAPI_BooleanOperation&>(fuse)
                                                    : common;
        TopTools_ListOfShape arguments;
        arguments.Append(shape);
        boolean.SetArguments(arguments);
        boolean.SetTools(tools);
        boolean.SetNonDestructive(shared);
        boolean.Build();
        if (!boolean.IsDone() || boolean.HasErrors())
            return {};
        if (operation == AcDb::kBoolUnite)
            boolean.SimplifyResult();
        return TopExp_Explorer(boolean.Shape(), TopAbs_SOLID).More() ? boolean.Shape() : TopoDS_Shape();
    }

    std::recursive_mutex mutex;
    std::optional<AcDbExtents> known;
    AcGeMatrix3d knownFor;
};

AcDb3dSolid::AcDb3dSolid() = default;
AcDb3dSolid::AcDb3dSolid(const AcDb3dSolid&) = default;
AcDb3dSolid::~AcDb3dSolid() = default;
std::unique_ptr<AcDbObject> AcDb3dSolid::copy() const { return std::make_unique<AcDb3dSolid>(*this); }

bool AcDb3dSolid::start(const TopoDS_Shape& shape) {
    if (shape.IsNull())
        return false;
    recipe = std::make_shared<Recipe>();
    recipe->start = shape;
    placement = {};
    return true;
}

bool AcDb3dSolid::createBox(double x, double y, double z) {
    if (!(x > kShortest && y > kShortest && z > kShortest))
        return false;
    return start(BRepPrimAPI_MakeBox(gp_Pnt(-x / 2, -y / 2, -z / 2), x, y, z).Shape());
}

bool AcDb3dSolid::createCylinder(double height, double radius) {
    if (!(height > kShortest && radius > kShortest))
        return false;
    return start(BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(0, 0, -height / 2), gp::DZ()), radius, height).Shape());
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

}  // namespace

bool AcDb3dSolid::extrude(const AcDbRegion& region, double height, double taper) {
    if (region.shape().IsNull() || !(std::abs(height) > kShortest))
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
    return start(attempt([&] { return sweep(region.shape(), curve); }));
}

bool AcDb3dSolid::booleanOper(AcDb::BoolOperType operation, const AcDb3dSolid& other) {
    if (!recipe || !other.recipe)
        return false;
    const Recipe::Step step{operation, other.recipe, placement.inverse() * other.placement};
    if (recipe.use_count() > 1) {
        auto own = std::make_shared<Recipe>();
        own->start = recipe->start;
        own->steps = recipe->steps;
        recipe = own;
    }
    recipe->steps.push_back(step);
    return true;
}

bool AcDb3dSolid::isNull() const { return !recipe || recipe->result().IsNull(); }
double AcDb3dSolid::volume() const { return recipe ? volumeOf(recipe->result()) : 0; }
double AcDb3dSolid::surfaceArea() const { return recipe ? areaOf(recipe->result()) : 0; }

bool AcDb3dSolid::getGeomExtents(AcDbExtents& extents) const {
    return recipe && recipe->extents(placement, extents);
}

TopoDS_Shape AcDb3dSolid::shape() const {
    if (isNull())
        return {};
    return isIdentity(placement) ? recipe->result() : recipe->result().Moved(TopLoc_Location(trsf(placement)));
}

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
