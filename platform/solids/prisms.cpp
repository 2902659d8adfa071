#include "platform/solids/prisms.h"

#include "platform/solids/faces.h"
#include "platform/solids/wires.h"

#include <BRep_Tool.hxx>
#include <BRepAdaptor_Curve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

std::optional<Prism::Column> Prism::Column::between(const Curve& base, double otherHeight) {
    std::optional<Footprint> footprint = Footprint::of(base);
    if (!footprint)
        return std::nullopt;
    const double height = base.startPoint().z;
    return Column{std::move(*footprint), std::min(height, otherHeight), std::max(height, otherHeight)};
}

std::optional<Prism> Prism::over(const Curve& outline, const AcGeVector3d& way) {
    const AcGeMatrix3d frame = AcGeMatrix3d::planeToWorld(way);
    Curve base = outline;
    if (!base.transformBy(frame.inverse()))
        return std::nullopt;
    std::optional<Column> body = Column::between(base, base.startPoint().z + way.length());
    return body ? std::optional(Prism(frame, std::move(*body))) : std::nullopt;
}

// The tool in this prism's frame, if it is a column there.
std::optional<Prism::Column> Prism::columnOf(const Prism& tool, const AcGeMatrix3d& placement) const {
    const AcGeMatrix3d seen = frame.inverse() * placement * tool.frame;
    Curve base = tool.body.footprint.at(tool.body.low);
    if (!tool.holes.empty() || !seen.axis(2).isParallelTo(AcGeVector3d::kZAxis) || !base.transformBy(seen))
        return std::nullopt;
    return Column::between(base, (seen * AcGePoint3d{0, 0, tool.body.high}).z);
}

bool Prism::subtract(const Prism& tool, const AcGeMatrix3d& placement) {
    std::optional<Column> hole = columnOf(tool, placement);
    if (!hole)
        return false;
    if (hole->low > body.high - kFlush || hole->high < body.low + kFlush)
        return true;
    if (hole->low < body.low + kFlush)
        hole->low = body.low;
    if (hole->high > body.high - kFlush)
        hole->high = body.high;
    const Footprint::Relation relation = hole->footprint.relationTo(body.footprint);
    return relation == Footprint::Relation::Apart ||
           (relation == Footprint::Relation::Inside && sink(std::move(*hole)));
}

// For a hole that lies within the body.
bool Prism::sink(Column hole) {
    for (const Column& other : holes) {
        if (hole.low > other.high + kClear || other.low > hole.high + kClear)
            continue;
        const Footprint::Relation relation = hole.footprint.relationTo(other.footprint);
        if (relation == Footprint::Relation::Inside && hole.low >= other.low && hole.high <= other.high)
            return true; // nothing is left there
        if (relation != Footprint::Relation::Apart)
            return false;
    }
    const bool opensBelow = hole.low == body.low, opensAbove = hole.high == body.high;
    const auto isFloor = [this](double height) {
        return height > body.low + kClear && height < body.high - kClear;
    };
    if (!(opensBelow && opensAbove) && !(opensBelow && isFloor(hole.high)) &&
        !(opensAbove && isFloor(hole.low)))
        return false;
    holes.push_back(std::move(hole));
    return true;
}

std::optional<bool> Prism::overlaps(const Prism& other, const AcGeMatrix3d& placement) const {
    const std::optional<Column> column = columnOf(other, placement);
    if (!column || !holes.empty())
        return std::nullopt;
    const double common = std::min(column->high, body.high) - std::max(column->low, body.low);
    const Footprint::Relation relation = column->footprint.relationTo(body.footprint);
    if (common < -kClear || relation == Footprint::Relation::Apart)
        return false;
    return common > kClear && relation != Footprint::Relation::Meeting ? std::optional(true) : std::nullopt;
}

bool Prism::isWellInside(const AcGePoint3d& point) const {
    const AcGePoint2d flat{point.x, point.y};
    const std::vector<PlaneSegment>& sides = body.footprint.segments();
    return point.z > body.low + kClear && point.z < body.high - kClear && encloses(sides, flat) &&
           std::ranges::all_of(sides,
                               [&](const PlaneSegment& side) { return side.distanceTo(flat) > kClear; });
}

bool Prism::isEnteredBy(const TopoDS_Shape& other) const {
    constexpr int kLooks = 8; // along each edge
    const AcGeMatrix3d toFrame = frame.inverse();
    for (TopExp_Explorer edge(other, TopAbs_EDGE); edge.More() && holes.empty(); edge.Next()) {
        if (BRep_Tool::Degenerated(TopoDS::Edge(edge.Current())))
            continue;
        const BRepAdaptor_Curve curve(TopoDS::Edge(edge.Current()));
        const double from = curve.FirstParameter(), step = (curve.LastParameter() - from) / kLooks;
        for (int i = 0; i < kLooks; ++i) {
            if (isWellInside(toFrame * toPoint(curve.Value(from + (i + 0.5) * step))))
                return true;
        }
    }
    return false;
}

Bnd_Box Prism::boxAt(const AcGeMatrix3d& placement) const {
    Bnd_Box box;
    for (double height : {body.low, body.high}) {
        Curve end = body.footprint.at(height);
        AcGePoint3d min, max;
        if (end.transformBy(placement * frame) && end.extents(min, max))
            box.Update(min.x, min.y, min.z, max.x, max.y, max.z);
        else
            box.SetWhole();
    }
    return box;
}

// A hole is a column turned inside out. Where it is open, its rim goes into the body's face.
TopoDS_Shape Prism::shape() const {
    const auto rim = [this](const Column& column, double height) {
        Curve line = column.footprint.at(height);
        line.transformBy(frame);
        return wireOf(line);
    };
    const auto lookingUp = [this](double height, const Shapes& rims) {
        return flatFace(frame * AcGePoint3d{0, 0, height}, frame.axis(2), rims);
    };
    Shapes bottom{rim(body, body.low)}, top{rim(body, body.high)};
    Shapes faces = wallsBetween(bottom[0], top[0]);
    for (const Column& hole : holes) {
        const TopoDS_Wire lower = rim(hole, hole.low), upper = rim(hole, hole.high);
        for (const TopoDS_Shape& wall : wallsBetween(lower, upper))
            faces.push_back(wall.Reversed());
        if (hole.low == body.low)
            bottom.push_back(lower.Reversed());
        else
            faces.push_back(lookingUp(hole.low, {lower}));
        if (hole.high == body.high)
            top.push_back(upper.Reversed());
        else
            faces.push_back(lookingUp(hole.high, {upper}).Reversed());
    }
    faces.push_back(lookingUp(body.low, bottom).Reversed());
    faces.push_back(lookingUp(body.high, top));
    return solidWithin(faces);
}
