#include "platform/dxf/dxf_solids.h"

#include "platform/drawing/database.h"
#include "platform/dxf/dxf_entities.h"
#include "platform/dxf/exact_shapes.h"
#include "platform/solids/solid_mesh.h"

#include <OSD_Parallel.hxx>
#include <Standard_Failure.hxx>
#include <TopoDS_Shape.hxx>

#include <deque>
#include <map>

ResbufList SolidMark::toXData() const {
    AcGePoint3d origin = place.origin();
    return {{XCode::Application, kSolidApplication},
            {XCode::Text, className},
            {XCode::Handle, QString::number(shape, 16).toUpper()},
            {XCode::WorldPoint, origin},
            {XCode::WorldPoint, origin + place.axis(0)},
            {XCode::WorldPoint, origin + place.axis(1)},
            {XCode::WorldPoint, origin + place.axis(2)}};
}

bool SolidMark::fromXData(const ResbufList& list) {
    XDataReader reader(list);
    reader.skip();
    className = reader.text();
    bool isNumber = false;
    shape = reader.text(XCode::Handle).toULongLong(&isNumber, 16);
    AcGePoint3d origin = reader.point(), x = reader.point(), y = reader.point(), z = reader.point();
    place.setCoordSystem(origin, x - origin, y - origin, z - origin);
    constexpr double greatestScale = 1e6;
    for (int i = 0; i < 3; ++i) {
        double length = place.axis(i).length();
        isNumber = isNumber && length < greatestScale && length > 1 / greatestScale;
    }
    return isNumber && reader.ok();
}

namespace {

struct SharedShape {
    TopoDS_Shape shape;
    quint64 handle;
    SolidMesh mesh;
    QByteArray exact;
    bool isExact = true; // otherwise it is the shape of the mesh
};

struct Solid {
    const AcDbEntity* entity;
    TopoDS_Shape shape;
    SharedShape* shared = nullptr;
    AcGeMatrix3d place; // seen from the shared shape
    quint64 firstHandle = 0;
    SolidTexts::Text text;
};

template <class Item, class Work> void forEach(std::vector<Item>& items, bool isAlone, Work work) {
    OSD_Parallel::For(
        0, int(items.size()), [&](int i) { work(items[i]); }, isAlone);
}

SolidMesh meshForOthers(const TopoDS_Shape& shape) {
    SolidMesh mesh;
    try {
        mesh = meshOf(shape);
    } catch (const Standard_Failure&) {
    }
    constexpr int most = 32767; // other programs count vertices with 16 bits
    std::erase_if(mesh.faces, [](const SolidMesh::Face& face) {
        return std::any_of(face.begin(), face.end(), [](int vertex) { return std::abs(vertex) > most; });
    });
    mesh.vertices.resize(std::min(mesh.vertices.size(), size_t(most)));
    mesh.faces.resize(std::min(mesh.faces.size(), size_t(most)));
    return mesh;
}

AcGeMatrix3d matrixOf(const TopLoc_Location& location) {
    AcGeMatrix3d m;
    for (int row = 0; row < 3 && !location.IsIdentity(); ++row) {
        for (int column = 0; column < 4; ++column)
            m.entry[row][column] = location.Transformation().Value(row + 1, column + 1);
    }
    return m;
}

AcGeMatrix3d placeOf(const TopoDS_Shape& copy, const SharedShape& shared) {
    return matrixOf(copy.Location() * shared.shape.Location().Inverted());
}

// Further away, the four points of a mark are too coarse to tell how a copy is turned.
bool isNear(const AcGeMatrix3d& place) {
    constexpr double farthest = 1e6;
    return place.origin().distanceTo({}) < farthest;
}

// Meshes are most of a file, so their text is put together from few pieces.
void appendMesh(std::string& text, const Solid& solid) {
    const SolidMesh& mesh = solid.shared->mesh;
    quint64 handle = solid.firstHandle;
    const AcDbObjectId space = solid.entity->ownerId();
    const bool isOnPaper = space == space.database()->paperSpace();
    const std::string onLayer = std::string("\n100\nAcDbEntity\n") + (isOnPaper ? "67\n1\n" : "") + "8\n" +
                                encodeDxfText(solid.entity->layer()) + "\n";
    auto beginPart = [&](const char* type) {
        text.append("0\n").append(type).append("\n5\n").append(dxfHandle(handle++)).append(onLayer);
    };
    auto appendLength = [&](const char* code, double value) {
        constexpr double precision = 1e4;
        text.append(code);
        appendNumber(text, std::round(value * precision) / precision);
    };
    for (const AcGePoint3d& vertex : mesh.vertices) {
        AcGePoint3d p = solid.place * vertex;
        beginPart("VERTEX");
        text += "100\nAcDbVertex\n100\nAcDbPolyFaceMeshVertex\n";
        appendLength("10\n", p.x);
        appendLength("\n20\n", p.y);
        appendLength("\n30\n", p.z);
        text += "\n70\n192\n";
    }
    for (const SolidMesh::Face& face : mesh.faces) {
        beginPart("VERTEX");
        text += "100\nAcDbFaceRecord\n10\n0.0\n20\n0.0\n30\n0.0\n70\n128\n";
        for (int corner = 0; corner < 4; ++corner) {
            if (face[corner])
                appendGroup(text, 71 + corner, std::to_string(face[corner]));
        }
    }
    beginPart("SEQEND");
}

void writeText(Solid& solid) {
    std::string& text = solid.text.fields;
    SolidMark mark{solid.entity->className(), solid.shared ? solid.shared->handle : 0, solid.place};
    bool isSeen = solid.shared && !solid.shared->mesh.faces.empty();
    if (isSeen) {
        const SolidMesh& mesh = solid.shared->mesh;
        constexpr size_t perRecord = 120;
        text.reserve(1000 + (mesh.vertices.size() + mesh.faces.size()) * perRecord);
        solid.text.type = "POLYLINE";
        text += "100\nAcDbPolyFaceMesh\n66\n1\n10\n0.0\n20\n0.0\n30\n0.0\n70\n64\n";
        appendGroup(text, 71, std::to_string(mesh.vertices.size()));
        appendGroup(text, 72, std::to_string(mesh.faces.size()));
    } else {
        // Nothing is left of it, yet it keeps its place in the block.
        solid.text.type = "POINT";
        text += "100\nAcDbPoint\n10\n0.0\n20\n0.0\n30\n0.0\n";
    }
    DxfAccess::writeXData(text, mark.toXData());
    DxfAccess::writeXData(text, *solid.entity);
    if (isSeen)
        appendMesh(text, solid);
}

} // namespace

SolidTexts::SolidTexts(const std::vector<const AcDbEntity*>& entities, quint64& nextHandle, bool isAlone) {
    std::vector<Solid> solids;
    for (const AcDbEntity* entity : entities)
        solids.push_back({entity});
    forEach(solids, isAlone, [](Solid& solid) { solid.shape = shapeOf(*solid.entity); });

    std::deque<SharedShape> shared;
    std::vector<SharedShape*> all;
    std::map<std::pair<const void*, int>, SharedShape*> known;
    for (Solid& solid : solids) {
        if (solid.shape.IsNull())
            continue;
        SharedShape*& found = known[{solid.shape.TShape().get(), solid.shape.Orientation()}];
        if (!found || !isNear(placeOf(solid.shape, *found))) {
            found = &shared.emplace_back(SharedShape{solid.shape, nextHandle++});
            all.push_back(found);
        }
        solid.shared = found;
    }
    forEach(all, isAlone, [](SharedShape* shape) {
        shape->mesh = meshForOthers(shape->shape);
        shape->exact = packShape(shape->shape);
        shape->isExact = !shape->exact.isEmpty();
        if (!shape->isExact)
            shape->exact = packShape(shapeOfMesh(shape->mesh));
    });
    for (SharedShape* shape : all) {
        if (shape->exact.isEmpty())
            shape->handle = 0;
        else
            shapes.push_back({shape->handle, std::move(shape->exact)});
    }

    for (Solid& solid : solids) {
        if (!solid.shared)
            continue;
        meshesOnly += !solid.shared->isExact;
        solid.place = placeOf(solid.shape, *solid.shared);
        solid.firstHandle = nextHandle;
        nextHandle += solid.shared->mesh.vertices.size() + solid.shared->mesh.faces.size() + 1;
    }
    forEach(solids, isAlone, writeText);
    for (Solid& solid : solids)
        texts.emplace(solid.entity, std::move(solid.text));
}
