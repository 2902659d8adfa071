#include "platform/dxf/dxf_entities.h"

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/drawing/foreign_entity.h"
#include "platform/drawing/polygon_mesh.h"
#include "platform/drawing/rotated_dimension.h"
#include "platform/geometry/matrix.h"

namespace {

template <class T> void exchange(DxfFields& f, T& e);
template <class T> void exchangeParts(DxfFields&, T&) {}

// Hands `read` the fields of each object of that type that belongs to this one.
template <class Read> void readParts(DxfFields& f, std::string_view type, Read read) {
    for (const std::vector<DxfGroup>& groups : f.parts()) {
        if (groups[0].text != type)
            continue;
        const std::vector<DxfGroup> own(groups.begin() + 1, groups.end());
        DxfFields part = f.part(own);
        read(part);
        if (!part.ok())
            f.fail();
    }
}

template <> void exchange(DxfFields& f, AcDbPoint& e) {
    f.subclass("AcDbPoint");
    f.point(10, e.position);
}

template <> void exchange(DxfFields& f, AcDbLine& e) {
    f.subclass("AcDbLine");
    f.point(10, e.startPoint);
    f.point(11, e.endPoint);
}

template <> void exchange(DxfFields& f, AcDbCircle& e) {
    f.subclass("AcDbCircle");
    f.real(39, e.thickness, 0);
    f.planePoint(10, e.center, e.normal);
    f.real(40, e.radius);
    f.normal(e.normal);
}

template <> void exchange(DxfFields& f, AcDbArc& e) {
    f.subclass("AcDbCircle");
    f.planePoint(10, e.center, e.normal);
    f.real(40, e.radius);
    f.normal(e.normal);
    f.subclass("AcDbArc");
    f.angle(50, e.startAngle);
    f.angle(51, e.endAngle);
}

template <> void exchange(DxfFields& f, AcDbEllipse& e) {
    f.subclass("AcDbEllipse");
    f.point(10, e.center);
    f.vector(11, e.majorAxis);
    f.normal(e.normal);
    f.real(40, e.radiusRatio);
    f.real(41, e.startAngle);
    f.real(42, e.endAngle);
}

template <> void exchange(DxfFields& f, AcDbSpline& e) {
    constexpr int closedFlag = 1, rationalFlag = 4;
    f.subclass("AcDbSpline");
    int flags = f.isReading() ? 0 : (e.isClosed() ? closedFlag : 0) | (e.weights.empty() ? 0 : rationalFlag);
    int knots = int(e.knots.size()), points = int(e.controlPoints.size()), fitPoints = 0;
    f.integer(70, flags);
    f.integer(71, e.degree);
    f.integer(72, knots);
    f.integer(73, points);
    f.integer(74, fitPoints);
    if (!f.isReading()) {
        for (double knot : e.knots)
            f.real(40, knot);
        for (double weight : e.weights)
            f.real(41, weight);
        for (AcGePoint3d& point : e.controlPoints)
            f.point(10, point);
        return;
    }
    for (const DxfGroup& group : f.groups()) {
        if (group.code == 40)
            e.knots.push_back(f.toReal(group));
        else if (group.code == 41)
            e.weights.push_back(f.toReal(group));
        else if (group.code == 10)
            e.controlPoints.push_back({f.toReal(group), 0, 0});
        else if (group.code == 20 && !e.controlPoints.empty())
            e.controlPoints.back().y = f.toReal(group);
        else if (group.code == 30 && !e.controlPoints.empty())
            e.controlPoints.back().z = f.toReal(group);
    }
    bool fits = e.degree > 0 && e.knots.size() == e.controlPoints.size() + size_t(e.degree) + 1 &&
                (e.weights.empty() || e.weights.size() == e.controlPoints.size());
    if (!fits)
        f.fail();
}

// Walls may be drawn as one thick line. Takes the widths at both ends of what begins at each vertex, and
// gives 0 for a line that gets thinner on its way, as an arrow does.
double evenWidth(std::vector<double> widths, bool closed) {
    if (!closed && !widths.empty())
        widths.resize(widths.size() - 2); // nothing begins at the last vertex
    if (widths.empty())
        return 0;
    const auto [least, greatest] = std::ranges::minmax(widths);
    return greatest - least <= 1e-6 * greatest ? greatest : 0;
}

template <> void exchange(DxfFields& f, AcDbPolyline& e) {
    f.subclass("AcDbPolyline");
    int count = e.numVerts(), closed = e.closed;
    f.integer(90, count);
    f.integer(70, closed);
    DxfFields lenient = f; // no width makes a file unreadable
    lenient.real(43, e.width, 0);
    f.real(38, e.elevation, 0);
    for (AcDbPolyline::Vertex& vertex : e.vertices) {
        f.real(10, vertex.point.x);
        f.real(20, vertex.point.y);
        f.real(42, vertex.bulge, 0);
    }
    f.normal(e.normal);
    if (!f.isReading())
        return;
    e.closed = closed & 1;
    std::vector<double> widths;
    for (const DxfGroup& group : f.groups()) {
        if (group.code == 10) {
            e.vertices.push_back({{f.toReal(group), 0}});
            widths.insert(widths.end(), 2, 0);
        } else if (group.code == 20 && !e.vertices.empty()) {
            e.vertices.back().point.y = f.toReal(group);
        } else if (group.code == 42 && !e.vertices.empty()) {
            e.vertices.back().bulge = f.toReal(group);
        } else if ((group.code == 40 || group.code == 41) && !widths.empty()) {
            widths[widths.size() - (group.code == 40 ? 2 : 1)] = lenient.toReal(group);
        }
    }
    if (e.width <= 0)
        e.width = evenWidth(std::move(widths), e.closed);
}

// The older polylines have each vertex as an object behind them.
constexpr int closedPolyline = 1, spacePolyline = 8, curveFrame = 16;

// Hands `read` the fields and the flags of each vertex.
template <class Read> void readVertices(DxfFields& f, Read read) {
    readParts(f, "VERTEX", [&](DxfFields& part) {
        int flags = 0;
        part.integer(70, flags);
        read(part, flags);
    });
}

// Those that are drawn. Some programs leave the smoothing to the reader and give only the frame.
template <class Vertex, class Read> void readPath(DxfFields& f, std::vector<Vertex>& vertices, Read read) {
    std::vector<Vertex> frame;
    readVertices(f, [&](DxfFields& part, int flags) {
        read(part, (flags & curveFrame ? frame : vertices).emplace_back());
    });
    if (vertices.empty())
        vertices = std::move(frame);
}

void beginVertex(DxfFields& f, const AcDbEntity& e) {
    f.beginPart("VERTEX", e.layer());
    f.subclass("AcDbVertex");
}

// Gives all its flags.
int exchangePolylineHead(DxfFields& f, const char* subclass, bool& closed, int kind) {
    f.subclass(subclass);
    int verticesFollow = 1, flags = kind | (closed ? closedPolyline : 0);
    AcGePoint3d unused;
    f.integer(66, verticesFollow);
    f.point(10, unused);
    f.integer(70, flags);
    closed = flags & closedPolyline;
    return flags;
}

// The older flat polyline becomes one of today's.
void readFlatPolyline(DxfFields& f, AcDbEntity& entity) {
    auto& e = static_cast<AcDbPolyline&>(entity);
    int flags = 0;
    f.integer(70, flags);
    e.closed = flags & closedPolyline;
    f.real(30, e.elevation);
    f.normal(e.normal);
    std::vector<double> widths;
    const auto addWidths = [&widths](DxfFields lenient, double start, double end) {
        lenient.real(40, start);
        lenient.real(41, end);
        widths.insert(widths.end(), {start, end});
    };
    addWidths(f, 0, 0); // for all vertices that have none
    readPath(f, e.vertices, [&](DxfFields& part, AcDbPolyline::Vertex& vertex) {
        part.real(10, vertex.point.x);
        part.real(20, vertex.point.y);
        part.real(42, vertex.bulge);
        addWidths(part, widths[0], widths[1]);
    });
    widths.erase(widths.begin(), widths.begin() + 2);
    e.width = evenWidth(std::move(widths), e.closed);
}

template <> void exchange(DxfFields& f, AcDb3dPolyline& e) {
    exchangePolylineHead(f, "AcDb3dPolyline", e.closed, spacePolyline);
}

template <> void exchangeParts(DxfFields& f, AcDb3dPolyline& e) {
    if (f.isReading())
        return readPath(f, e.vertices, [](DxfFields& part, AcGePoint3d& vertex) { part.point(10, vertex); });
    for (AcGePoint3d& vertex : e.vertices) {
        int spaceVertex = 32;
        beginVertex(f, e);
        f.subclass("AcDb3dPolylineVertex");
        f.point(10, vertex);
        f.integer(70, spaceVertex);
    }
    f.beginPart("SEQEND", e.layer());
}

constexpr int polygonMesh = 16, faceMesh = 64;

template <> void exchange(DxfFields& f, AcDbPolygonMesh& e) {
    constexpr int smoothed = 4, closedInN = 32;
    const int flags =
        exchangePolylineHead(f, "AcDbPolygonMesh", e.closedInM,
                             polygonMesh | (e.isSmoothed() ? smoothed : 0) | (e.closedInN ? closedInN : 0));
    e.closedInN = flags & closedInN;
    f.integer(71, e.frame.m);
    f.integer(72, e.frame.n);
    f.integer(73, e.fit.m, 0);
    f.integer(74, e.fit.n, 0);
    f.integer(75, e.surfaceType, 0);
}

template <> void exchangeParts(DxfFields& f, AcDbPolygonMesh& e) {
    constexpr int fitVertex = 8, meshVertex = 64;
    if (f.isReading()) {
        readVertices(f, [&](DxfFields& part, int flags) {
            part.point(10, (flags & fitVertex ? e.fit : e.frame).vertices.emplace_back());
        });
        if (e.fit.vertices.empty()) // some programs leave the smoothing to the reader
            e.surfaceType = 0;
        return;
    }
    const auto write = [&](AcDbPolygonMesh::Grid& grid, int flags) {
        for (AcGePoint3d& vertex : grid.vertices) {
            beginVertex(f, e);
            f.subclass("AcDbPolygonMeshVertex");
            f.point(10, vertex);
            f.integer(70, flags);
        }
    };
    write(e.frame, meshVertex | (e.isSmoothed() ? curveFrame : 0));
    write(e.fit, meshVertex | fitVertex);
    f.beginPart("SEQEND", e.layer());
}

void exchangeTextBody(DxfFields& f, AcDbText& e) {
    f.subclass("AcDbText");
    f.planePoint(10, e.position, e.normal);
    f.real(40, e.height);
    f.text(1, e.textString);
    f.angle(50, e.rotation);
    f.real(41, e.widthFactor, 1);
    f.text(7, e.textStyle);
    int mode = e.horizontalMode;
    f.integer(72, mode, 0);
    e.horizontalMode = AcDb::TextHorzMode(std::clamp(mode, 0, int(AcDb::kTextFit)));
    if (f.isReading() || !e.isDefaultAlignment())
        f.planePoint(11, e.alignmentPoint, e.normal);
    f.normal(e.normal);
}

void exchangeVerticalMode(DxfFields& f, int code, AcDbText& e) {
    int mode = e.verticalMode;
    f.integer(code, mode, 0);
    e.verticalMode = AcDb::TextVertMode(std::clamp(mode, 0, int(AcDb::kTextTop)));
}

template <> void exchange(DxfFields& f, AcDbText& e) {
    exchangeTextBody(f, e);
    f.subclass("AcDbText");
    exchangeVerticalMode(f, 73, e);
}

template <> void exchange(DxfFields& f, AcDbAttribute& e) {
    exchangeTextBody(f, e);
    f.subclass("AcDbAttribute");
    f.text(2, e.tag);
    int flags = e.invisible;
    f.integer(70, flags);
    e.invisible = flags & 1;
    f.integer(73, e.fieldLength, 0);
    exchangeVerticalMode(f, 74, e);
}

template <> void exchange(DxfFields& f, AcDbAttributeDefinition& e) {
    exchangeTextBody(f, e);
    f.subclass("AcDbAttributeDefinition");
    f.text(3, e.prompt);
    f.text(2, e.tag);
    int flags = e.invisible | e.constant << 1 | e.verifiable << 2 | e.preset << 3;
    f.integer(70, flags);
    e.invisible = flags & 1;
    e.constant = flags & 2;
    e.verifiable = flags & 4;
    e.preset = flags & 8;
    f.integer(73, e.fieldLength, 0);
    exchangeVerticalMode(f, 74, e);
}

template <> void exchange(DxfFields& f, AcDbFace& e) {
    f.subclass("AcDbFace");
    for (int i = 0; i < 4; ++i)
        f.point(10 + i, e.vertices[i]);
    f.integer(70, e.hiddenEdges, 0);
}

void beginDimension(DxfFields& f) {
    f.subclass("AcDbDimension");
    f.text(2, f.dimensionBlock, {});
}

void exchangeStyle(DxfFields& f, AcDbObjectId& style) {
    AcDbObjectPointer<AcDbDimStyleTableRecord> record(style);
    QString name = record ? record->name : QStringLiteral("Standard");
    f.text(3, name);
    style = f.drawing.findRecord<AcDbDimStyleTableRecord>(name);
    if (style.isNull()) // others name styles that their file doesn't have
        style = f.drawing.findRecord<AcDbDimStyleTableRecord>(QStringLiteral("Standard"));
}

// The flags of a dimension: its type, and two switches.
enum DimensionType : int { rotatedType = 0, alignedType = 1, radiusType = 4, typeMask = 7 };
constexpr int ownBlock = 32, ownTextPlace = 128;

void exchangeLinear(DxfFields& f, AcDbAlignedDimension& e, DimensionType type, AcGeVector3d& normal) {
    beginDimension(f);
    f.point(10, e.dimLinePoint);
    f.planePoint(11, e.textPosition, normal);
    int flags = type | ownBlock | (e.ownTextPosition ? ownTextPlace : 0);
    f.integer(70, flags);
    e.ownTextPosition = flags & ownTextPlace;
    f.text(1, e.dimensionText, {});
    exchangeStyle(f, e.dimensionStyle);
    f.normal(normal);
    f.subclass("AcDbAlignedDimension");
    f.point(13, e.xLine1Point);
    f.point(14, e.xLine2Point);
}

template <> void exchange(DxfFields& f, AcDbAlignedDimension& e) {
    AcGeVector3d normal = AcGeVector3d::kZAxis; // its three points tell its plane
    exchangeLinear(f, e, alignedType, normal);
}

template <> void exchange(DxfFields& f, AcDbRotatedDimension& e) {
    exchangeLinear(f, e, rotatedType, e.normal);
    f.angle(50, e.rotation);
    f.subclass("AcDbRotatedDimension");
}

template <> void exchange(DxfFields& f, AcDbRadialDimension& e) {
    int radius = radiusType | ownBlock;
    beginDimension(f);
    f.point(10, e.center);
    f.integer(70, radius);
    f.text(1, e.dimensionText, {});
    exchangeStyle(f, e.dimensionStyle);
    f.subclass("AcDbRadialDimension");
    f.point(15, e.chordPoint);
    f.real(40, e.leaderLength);
}

template <> void exchange(DxfFields& f, AcDbBlockReference& e) {
    f.subclass("AcDbBlockReference");
    int attributesFollow = !e.attributes.empty();
    f.integer(66, attributesFollow, 0);
    AcDbObjectPointer<AcDbBlockTableRecord> shown(e.block);
    QString name = shown ? shown->name : QString();
    f.text(2, name);
    f.planePoint(10, e.position, e.normal);
    f.real(41, e.scale.sx, 1);
    f.real(42, e.scale.sy, 1);
    f.real(43, e.scale.sz, 1);
    if (f.isReading() && e.scale.sz == 0) // flat programs write this
        e.scale.sz = std::sqrt(std::abs(e.scale.sx * e.scale.sy));
    f.angle(50, e.rotation);
    f.normal(e.normal);
    if (f.isReading()) // all count on there being a block
        e.block = f.drawing.addBlock(name.isEmpty() ? kNamelessBlock : name);
}

template <> void exchangeParts(DxfFields& f, AcDbBlockReference& e) {
    if (!f.isReading()) {
        for (AcDbAttribute& attribute : e.attributes) {
            f.beginPart("ATTRIB");
            DxfAccess::exchangeCommon(f, attribute);
            exchange(f, attribute);
        }
        if (!e.attributes.empty())
            f.beginPart("SEQEND", e.layer());
        return;
    }
    readParts(f, "ATTRIB", [&](DxfFields& part) {
        AcDbAttribute& attribute = e.attributes.emplace_back();
        DxfAccess::exchangeCommon(part, attribute);
        exchange(part, attribute);
    });
}

// Where the fields of the kind itself begin: behind the second class name, in old files behind the layer.
size_t ownFieldsOf(const std::vector<DxfGroup>& groups) {
    constexpr int subclass = 100, layer = 8;
    size_t start = 0;
    for (size_t i = 0; i < groups.size() && groups[i].code != 0; ++i) {
        if (groups[i].code == subclass && groups[i].text != "AcDbEntity")
            return i;
        if (groups[i].code == layer && !start)
            start = i + 1;
    }
    return start;
}

// Line type and its scale, visibility, colour, being on paper. In old files no marker parts them from an
// entity's own fields.
bool isCommonField(int code) { return code == 6 || code == 48 || code == 60 || code == 62 || code == 67; }

constexpr int lastPiece = 1, blockName = 2, earlierPiece = 3, subclassMarker = 100;

// A text in paragraphs stands in pieces, which some programs cut in the middle of a character.
void addPieces(const QString& text, AcDbForeignEntity& e) {
    constexpr size_t longest = 250;
    const std::u32string characters = text.toStdU32String();
    for (size_t at = 0; at == 0 || at < characters.size(); at += longest) {
        e.groups.push_back({at + longest < characters.size() ? earlierPiece : lastPiece,
                            QString::fromStdU32String(characters.substr(at, longest)).toStdString()});
    }
}

void readForeign(DxfFields& f, AcDbForeignEntity& e) {
    const bool isParagraphs = e.type == QLatin1String("MTEXT"),
               showsBlock = e.type.endsWith("DIMENSION") || e.type == QLatin1String("ACAD_TABLE");
    std::string pieces;
    const size_t first = ownFieldsOf(f.groups());
    for (size_t i = first; i < f.groups().size() && f.groups()[i].code != 0; ++i) {
        const DxfGroup& group = f.groups()[i];
        if (f.groups()[first].code != subclassMarker && isCommonField(group.code))
            continue;
        if (isParagraphs && group.code == earlierPiece)
            pieces += group.text;
        else if (isParagraphs && group.code == lastPiece)
            addPieces(f.toCharacters(std::exchange(pieces, {}).append(group.text)), e);
        else if (group.code < 1000)
            e.groups.push_back({group.code, f.toCharacters(group.text).toStdString()});
        if (showsBlock && group.code == blockName && !f.toText(group).isEmpty())
            e.block = f.drawing.addBlock(f.toText(group));
    }
    if (!pieces.empty())
        addPieces(f.toCharacters(pieces), e);
}

template <> void exchange(DxfFields& f, AcDbForeignEntity& e) {
    if (f.isReading())
        return readForeign(f, e);
    // The block has another name when it was copied from one drawing into another.
    const AcDbObjectPointer<AcDbBlockTableRecord> block(e.block);
    for (const ForeignGroup& group : e.groups) {
        if (group.code == 0)
            break;
        f.group(group.code, block && group.code == blockName ? encodeDxfText(block->name) : group.text);
    }
}

template <> void exchangeParts(DxfFields& f, AcDbForeignEntity& e) {
    constexpr int handle = 5, owner = 330;
    if (f.isReading()) {
        for (const std::vector<DxfGroup>& part : f.parts()) {
            for (const DxfGroup& group : part) {
                if (group.code != handle && group.code != owner)
                    e.groups.push_back({group.code, f.toCharacters(group.text).toStdString()});
            }
        }
        return;
    }
    auto part =
        std::find_if(e.groups.begin(), e.groups.end(), [](const auto& group) { return group.code == 0; });
    bool hasParts = part != e.groups.end();
    for (; part != e.groups.end(); ++part) {
        if (part->code == 0)
            f.beginPart(part->text.c_str());
        else
            f.group(part->code, part->text);
    }
    if (hasParts)
        f.beginPart("SEQEND", e.layer());
}

template <class T> DxfEntityKind kind(const char* dxfName) {
    return {&T::GetThisClass, dxfName, []() -> std::unique_ptr<AcDbEntity> { return std::make_unique<T>(); },
            [](DxfFields& fields, AcDbEntity& entity) { exchange(fields, static_cast<T&>(entity)); },
            [](DxfFields& fields, AcDbEntity& entity) { exchangeParts(fields, static_cast<T&>(entity)); }};
}

const DxfEntityKind kinds[] = {
    kind<AcDbBlockReference>("INSERT"),
    kind<AcDbLine>("LINE"),
    kind<AcDbPolyline>("LWPOLYLINE"),
    kind<AcDbCircle>("CIRCLE"),
    kind<AcDbArc>("ARC"),
    kind<AcDbPoint>("POINT"),
    kind<AcDbText>("TEXT"),
    kind<AcDbEllipse>("ELLIPSE"),
    kind<AcDbSpline>("SPLINE"),
    kind<AcDb3dPolyline>("POLYLINE"),
    kind<AcDbPolygonMesh>("POLYLINE"),
    kind<AcDbFace>("3DFACE"),
    kind<AcDbAttributeDefinition>("ATTDEF"),
    kind<AcDbAttribute>("ATTRIB"),
    kind<AcDbAlignedDimension>("DIMENSION"),
    kind<AcDbRotatedDimension>("DIMENSION"),
    kind<AcDbRadialDimension>("DIMENSION"),
    kind<AcDbForeignEntity>(""),
};

const DxfEntityKind flatPolyline{
    &AcDbPolyline::GetThisClass, "POLYLINE",
    []() -> std::unique_ptr<AcDbEntity> { return std::make_unique<AcDbPolyline>(); }, readFlatPolyline,
    [](DxfFields&, AcDbEntity&) {}};

const DxfEntityKind* kindOfClass(const RuntimeClass& runtimeClass) {
    for (const DxfEntityKind& kind : kinds) {
        if (std::strcmp(kind.runtimeClass().name, runtimeClass.name) == 0)
            return &kind;
    }
    return nullptr;
}

} // namespace

const DxfEntityKind* dxfKindOf(const AcDbEntity& entity) { return kindOfClass(entity.GetRuntimeClass()); }

const DxfEntityKind* dxfKindOf(std::string_view dxfName, const std::vector<DxfGroup>& groups) {
    auto flagsOf = [&] {
        for (const DxfGroup& group : groups) {
            if (group.code == 70)
                return std::atoi(std::string(group.text).c_str());
        }
        return 0;
    };
    if (dxfName == "POLYLINE") {
        const int flags = flagsOf();
        if (!(flags & (spacePolyline | polygonMesh | faceMesh)))
            return &flatPolyline;
        return kindOfClass(flags & faceMesh      ? AcDbForeignEntity::GetThisClass()
                           : flags & polygonMesh ? AcDbPolygonMesh::GetThisClass()
                                                 : AcDb3dPolyline::GetThisClass());
    }
    if (dxfName == "DIMENSION") {
        int type = flagsOf() & typeMask;
        return kindOfClass(type == alignedType   ? AcDbAlignedDimension::GetThisClass()
                           : type == rotatedType ? AcDbRotatedDimension::GetThisClass()
                           : type == radiusType  ? AcDbRadialDimension::GetThisClass()
                                                 : AcDbForeignEntity::GetThisClass());
    }
    // A spline may be given by points on it alone.
    bool isCurve =
        std::any_of(groups.begin(), groups.end(), [](const DxfGroup& group) { return group.code == 10; });
    for (const DxfEntityKind& kind : kinds) {
        if (dxfName == kind.dxfName && (isCurve || dxfName != "SPLINE"))
            return &kind;
    }
    return kindOfClass(AcDbForeignEntity::GetThisClass());
}

QString AcDbEntity::dxfName() const {
    if (isKindOf(AcDbForeignEntity::GetThisClass()))
        return static_cast<const AcDbForeignEntity*>(this)->type;
    if (const DxfEntityKind* kind = dxfKindOf(*this))
        return QLatin1String(kind->dxfName);
    return className() == QLatin1String("AcDbRegion") ? QStringLiteral("REGION") : QStringLiteral("3DSOLID");
}

void DxfAccess::exchangeCommon(DxfFields& f, AcDbEntity& e) {
    f.beginEntity();
    if (f.isReading())
        e.layerName = QStringLiteral("0");
    f.text(8, e.layerName);
    f.text(6, e.linetypeName, QStringLiteral("ByLayer"));
    f.integer(62, e.color, 256);
    f.real(48, e.linetypeFactor, 1);
    int invisible = f.isUnseen || e.visible == AcDb::kInvisible;
    f.integer(60, invisible, 0);
    if (f.isReading())
        e.visible = invisible ? AcDb::kInvisible : AcDb::kVisible;
}

// Other programs take texts of at most 255 bytes, so a longer one goes on in the next item; and a handle must
// be a number, so any other text stands in its place as a marked text.
static const QChar goesOn(0x1f), inPlaceOfHandle(0x01);

static void writeXDataText(std::string& out, int code, const QString& text) {
    constexpr int longest = 80; // characters, of at most three bytes each
    if (code == XCode::Handle) {
        bool isHandle = false;
        text.toULongLong(&isHandle, 16);
        if (!isHandle) {
            writeXDataText(out, XCode::Text, inPlaceOfHandle + text);
            return;
        }
    }
    int from = 0;
    while (code == XCode::Text && text.size() - from > longest) {
        int length = text[from + longest - 1].isHighSurrogate() ? longest - 1 : longest;
        appendGroup(out, code, encodeDxfText(text.mid(from, length) + goesOn));
        from += length;
    }
    appendGroup(out, code, encodeDxfText(text.mid(from)));
}

void DxfAccess::writeXData(std::string& out, const ResbufList& list) {
    for (const resbuf& item : list) {
        if (const auto* text = std::get_if<QString>(&item.value)) {
            writeXDataText(out, item.code, *text);
        } else if (const auto* number = std::get_if<int>(&item.value)) {
            appendGroup(out, item.code, std::to_string(*number));
        } else {
            const auto* point = std::get_if<AcGePoint3d>(&item.value);
            const double values[] = {point ? point->x : std::get<double>(item.value), point ? point->y : 0,
                                     point ? point->z : 0};
            for (int i = 0; i < (point ? 3 : 1); ++i) {
                std::string value;
                appendNumber(value, values[i]);
                appendGroup(out, item.code + 10 * i, value);
            }
        }
    }
}

void DxfAccess::writeXData(std::string& out, const AcDbObject& object) {
    for (const auto& [application, list] : object.extendedData)
        writeXData(out, *list);
}

void DxfAccess::readXData(DxfFields& f, AcDbObject& object) {
    ResbufList* list = nullptr;
    bool continued = false;
    for (const DxfGroup& group : f.groups()) {
        int code = group.code;
        if (code == 0)
            break;
        continued = continued && code == XCode::Text;
        if (code == XCode::Application) {
            QString name = f.toText(group);
            list = &object.extendedData[name.toLower()].toChange();
            *list = {{XCode::Application, name}};
            continue;
        }
        if (code < XCode::Text || code > XCode::Long || !list)
            continue;
        auto* point = std::get_if<AcGePoint3d>(&list->back().value);
        if (code < 1010) {
            QString text = f.toText(group);
            if (continued)
                text.prepend(std::get<QString>(list->back().value));
            else
                list->push_back({short(code), QString()});
            continued = code == XCode::Text && text.endsWith(goesOn);
            if (continued)
                text.chop(1);
            if (code == XCode::Text && text.startsWith(inPlaceOfHandle)) {
                text.remove(0, 1);
                list->back().code = XCode::Handle;
            }
            list->back().value = text;
        } else if (code < 1020) {
            list->push_back({short(code), AcGePoint3d{f.toReal(group), 0, 0}});
        } else if (code < 1040 && point) {
            (code < 1030 ? point->y : point->z) = f.toReal(group);
        } else if (code < 1060) {
            list->push_back({short(code), f.toReal(group)});
        } else {
            list->push_back({short(code), f.toInteger(group)});
        }
    }
}

ResbufList DxfAccess::takeXData(AcDbObject& object, const QString& application) {
    auto node = object.extendedData.extract(application.toLower());
    return node ? std::move(node.mapped().toChange()) : ResbufList();
}

void DxfAccess::transformShape(AcDbEntity& entity, const AcGeMatrix3d& matrix) {
    entity.transformGeometry(matrix);
}

bool AcDbForeignEntity::isHollow() const {
    constexpr int content = 1;
    return std::ranges::count(groups, ForeignGroup{subclassMarker, "AcDbModelerGeometry"}) > 0 &&
           std::ranges::count(groups, content, &ForeignGroup::code) == 0;
}

bool AcDbForeignEntity::transformGeometry(const AcGeMatrix3d& matrix) { return matrix == AcGeMatrix3d(); }
