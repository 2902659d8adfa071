// Saving a drawing as DXF text.

#include "platform/drawing/drawing_data.h"
#include "platform/drawing/dxf_entities.h"
#include "platform/drawing/dxf_format.h"
#include "platform/drawing/solid_mesh.h"
#include "platform/geometry/matrix.h"
#include "platform/solids/solids.h"

#include <BinTools.hxx>
#include <OSD_Parallel.hxx>
#include <QSaveFile>
#include <Standard_Failure.hxx>
#include <TopoDS_Shape.hxx>

#include <numeric>
#include <sstream>
#include <unordered_map>

namespace {

// Upper-case digits without a prefix: 255 becomes FF. The marks on solids spell their handles the
// same way, and the entries of the shape dictionary use this text as their key, so the two must
// stay alike.
std::string hexadecimal(quint64 handle) { return QByteArray::number(handle, 16).toUpper().toStdString(); }

// A shape as other programs see it and as this one reads it back. Copies of a solid have one in common.
struct SharedShape {
    // The shape of the first solid that uses it, with that solid's own location. The places of the
    // other copies are measured from there.
    TopoDS_Shape shape;
    quint64 handle = 0;
    SolidMesh mesh;
    // The exact shape, compressed and written as hexadecimal digits, ready to be cut into lines.
    QByteArray exact;
};

struct SolidText {
    const AcDbEntity* entity;
    TopoDS_Shape shape;
    // Points into the writer's list of shapes. It stays null for an entity that has no shape.
    const SharedShape* shared = nullptr;
    AcGeMatrix3d place;  // seen from the shared shape
    // Begins a run of handles for the mesh vertices, the faces and the closing SEQEND. 0 means
    // that no mesh is written and a POINT stands in for the solid.
    quint64 firstHandle = 0;
    std::string text;
};

// OpenCASCADE counts rows and columns from 1, the matrix here from 0. So entry[0][3], the shift
// along x, comes from Value(1, 4).
AcGeMatrix3d matrixOf(const gp_Trsf& t) {
    AcGeMatrix3d m;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 4; ++column)
            m.entry[row][column] = t.Value(row + 1, column + 1);
    }
    return m;
}

// Calls work for the items on several threads at once, so work may change nothing but its own
// item. A failure is caught for each item separately: the others go on, and the failed one keeps
// what it had been given up to then.
template <class Item, class Work> void inParallel(std::vector<Item>& items, Work work) {
    OSD_Parallel::For(0, int(items.size()), [&](int i) {
        try {
            work(items[i]);
        } catch (const Standard_Failure&) {
            // The solid is saved without what failed.
        }
    });
}

// Other programs show a dimension by a block that holds its lines and texts.
struct DimensionBlock {
    ObjectSlot* dimension;
    QString name;
    quint64 record;
    EntityList parts;
};

// Writes one file and is then used up: the handles it gave out and the lists it prepared aren't
// reset. The drawing's own handle counter is only copied, so saving uses up none of its handles.
class DrawingWriter {
public:
    explicit DrawingWriter(DrawingData& data) : data(data), nextHandle(data.nextHandle) {}
    std::string write();

private:
    DrawingData& data;
    std::string out;
    quint64 nextHandle;  // what only the file has gets handles above those of the drawing
    // Solids keep pointers into this list, so it must not grow once they are set.
    std::vector<SharedShape> shapes;
    std::vector<SolidText> solids;
    // Points into the list of solids, which must not grow after this is filled.
    std::unordered_map<const AcDbEntity*, const SolidText*> textOfSolid;
    std::vector<DimensionBlock> dimensions;
    std::unordered_map<const AcDbEntity*, QString> blockOfDimension;

    void group(int code, std::string_view text) { appendGroup(out, code, text); }
    void group(int code, int value) { appendGroup(out, code, std::to_string(value)); }
    quint64 begin(const char* type, quint64 owner, quint64 handle = 0);  // 0: one that only the file has
    DxfFields fields() { return {*data.drawing, out, nextHandle}; }

    void prepareDimensions();
    void prepareSolids();
    void writeSolid(SolidText& solid) const;
    void writeHeader();
    void writeTables();
    quint64 beginTable(const char* name, size_t size);
    void beginRecord(const char* type, quint64 table, quint64 handle = 0);
    void writeTypeface(const QString& typeface);
    void writeBlocks();
    void beginBlock(const QString& name, quint64 record, int flags, AcGePoint3d origin);
    void endBlock(quint64 record);
    void writeEntities(const ObjectSlot* block);
    void writeEntity(ObjectSlot* slot);
    void writeFields(AcDbEntity& entity, const DxfEntityKind& kind);
    void writeObjects();
    quint64 beginDictionary(quint64 owner);
};

// Starts an object with its type, handle and owner, in this order, and returns the handle so that
// others can name the object as their owner. DXF keeps group 5 of a dimension style for something
// else, hence 105; the table around the styles still has its handle under 5.
quint64 DrawingWriter::begin(const char* type, quint64 owner, quint64 handle) {
    if (!handle)
        handle = nextHandle++;
    group(0, type);
    group(std::string_view(type) == "DIMSTYLE" ? 105 : 5, hexadecimal(handle));
    group(330, hexadecimal(owner));
    return handle;
}

// Both preparations come first, because the tables, blocks and entities refer to dimension blocks,
// shared shapes and handles that must be settled before any text is written.
std::string DrawingWriter::write() {
    prepareDimensions();
    prepareSolids();
    constexpr size_t usualRest = 1 << 20;
    // Room for the finished texts of the solids and one mebibyte for the rest, so that the long
    // string is seldom moved while it grows.
    out.reserve(std::accumulate(solids.begin(), solids.end(), usualRest,
                                [](size_t sum, const SolidText& solid) { return sum + solid.text.size(); }));
    // The checksum and the next free handle are known at the end and fill the places that are kept for them.
    constexpr size_t digits = 16;
    out = kChecksumComment;
    out.append(digits, '0').push_back('\n');
    size_t bodyStart = out.size();
    writeHeader();
    // The place of the value of $HANDSEED, which the header has left open. Group 5 takes two
    // characters before its digits, the 5 and the line end.
    size_t handlePlace = out.size();
    group(5, std::string(digits, '0'));
    group(0, "ENDSEC");
    writeTables();
    writeBlocks();
    group(0, "SECTION");
    group(2, "ENTITIES");
    writeEntities(data.modelSpace);
    writeEntities(data.paperSpace);
    group(0, "ENDSEC");
    writeObjects();
    out += kEndMark;
    std::string handle = hexadecimal(nextHandle);
    // Only the last digits are overwritten, the zeros before them stay. For 2A3 the text starts 13
    // digits into the place, which gives 00000000000002A3. This has to come before the checksum,
    // which covers these digits too.
    out.replace(handlePlace + 2 + digits - handle.size(), handle.size(), handle);
    out.replace(kChecksumComment.size(), digits, dxfChecksum(std::string_view(out).substr(bodyStart)));
    return std::move(out);
}

// Explodes each dimension once and keeps its parts for the blocks section. The handle of the block
// record is drawn here, because the record is written in the tables and named again as owner in
// the blocks. A dimension without parts gets no block.
void DrawingWriter::prepareDimensions() {
    for (ObjectSlot* block : data.blocks) {
        if (block->erased)
            continue;
        for (const auto& [order, slot] : block->members) {
            auto& entity = static_cast<AcDbEntity&>(*slot->object);
            EntityList parts = entity.dxfName() == QLatin1String("DIMENSION") ? entity.explode() : EntityList();
            if (parts.empty())
                continue;
            // Numbered from 1 in the order of finding, anew with each save.
            QString name = kDimensionBlock + QString::number(dimensions.size() + 1);
            dimensions.push_back({slot, name, nextHandle++, std::move(parts)});
            blockOfDimension[&entity] = name;
        }
    }
}

// Works in turns: the parallel loops do the slow work, and the plain loops between them give out
// handles and links. Handles are thus drawn by one thread and in a fixed order.
void DrawingWriter::prepareSolids() {
    for (ObjectSlot* block : data.blocks) {
        for (const auto& [order, slot] : block->members) {
            const auto* entity = static_cast<const AcDbEntity*>(slot->object.get());
            // An entity without a DXF kind of its own lands here, even when it is neither a solid
            // nor a region; it then has no shape and is written as a point. writeEntity makes the
            // same choice and expects to find a text for each of them.
            if (!block->erased && !dxfKindOf(*entity))
                solids.push_back({entity});
        }
    }
    inParallel(solids, [](SolidText& solid) {
        if (solid.entity->isKindOf(AcDb3dSolid::GetThisClass()))
            solid.shape = static_cast<const AcDb3dSolid*>(solid.entity)->shape();
        else if (solid.entity->isKindOf(AcDbRegion::GetThisClass()))
            solid.shape = static_cast<const AcDbRegion*>(solid.entity)->shape();
    });

    // Copies of a solid point to the same TShape and differ in location, so the location is left
    // out of the key. The orientation is part of it, because a reversed shape isn't the same one.
    // The value is the index in shapes.
    std::map<std::pair<const void*, int>, size_t> known;
    // Entries of solids without a shape stay 0, which is also a real index. They mean nothing and
    // have to be skipped by asking for the null shape.
    std::vector<size_t> sharedBy(solids.size());
    for (size_t i = 0; i < solids.size(); ++i) {
        const TopoDS_Shape& shape = solids[i].shape;
        if (shape.IsNull())
            continue;
        auto [found, isNew] = known.try_emplace({shape.TShape().get(), shape.Orientation()}, shapes.size());
        if (isNew)
            shapes.push_back({shape, nextHandle++});
        sharedBy[i] = found->second;
    }
    inParallel(shapes, [](SharedShape& shared) {
        std::ostringstream stream;
        // The two flags leave out triangles and normals, which can be computed again from the
        // exact surfaces.
        BinTools::Write(shared.shape, stream, false, false, BinTools_FormatVersion_CURRENT);
        std::string bytes = stream.str();
        constexpr int fast = 1;
        // Comes before the mesh, so that a solid that can't be meshed still has its exact shape in
        // the file.
        shared.exact = qCompress(reinterpret_cast<const uchar*>(bytes.data()), int(bytes.size()), fast).toHex();
        shared.mesh = meshOf(shared.shape);
        // Other programs count vertices with 16 bits.
        constexpr int most = 32767;
        // The sign of a corner doesn't belong to its number: in DXF a negative one hides the edge
        // that starts there. Corners count from 1, so 32767 is the last vertex that is kept, and
        // no remaining face names one that is cut off below.
        std::erase_if(shared.mesh.faces, [](const SolidMesh::Face& face) {
            return std::any_of(face.begin(), face.end(), [](int vertex) { return std::abs(vertex) > most; });
        });
        shared.mesh.vertices.resize(std::min(shared.mesh.vertices.size(), size_t(most)));
        shared.mesh.faces.resize(std::min(shared.mesh.faces.size(), size_t(most)));
    });
    for (size_t i = 0; i < solids.size(); ++i) {
        SolidText& solid = solids[i];
        if (solid.shape.IsNull())
            continue;
        // Taken only now that the list of shapes is complete; a pointer taken while it grew could
        // be left dangling.
        solid.shared = &shapes[sharedBy[i]];
        // Undoes the location of the shared shape and applies that of this solid. With the shared
        // one at x = 10 and this one at x = 25, the way is a shift by 15. For the solid that gave
        // the shape it is the identity, and the place stays as it was made.
        TopLoc_Location way = solid.shape.Location() * solid.shared->shape.Location().Inverted();
        if (!way.IsIdentity())
            solid.place = matrixOf(way.Transformation());
        solid.firstHandle = nextHandle;
        // One handle for each vertex and face and one for SEQEND: 8 vertices and 6 faces take 15.
        // writeSolid counts through the same run, so both must change together.
        nextHandle += solid.shared->mesh.vertices.size() + solid.shared->mesh.faces.size() + 1;
    }
    inParallel(solids, [this](SolidText& solid) { writeSolid(solid); });
    for (const SolidText& solid : solids)
        textOfSolid[solid.entity] = &solid;
}

// The mesh is most of the file, so its text is put together from few pieces.
void DrawingWriter::writeSolid(SolidText& solid) const {
    std::string& text = solid.text;
    AcGePoint3d origin = solid.place.origin();
    // Ties the mesh to its exact shape: the class, the handle of the shape's record, and the place
    // as an origin with the tips of the three axes. The handle is 0 where there is no shape.
    ResbufList mark{{XCode::Application, kSolidApplication},
                    {XCode::Text, solid.entity->className()},
                    {XCode::Handle, QString::number(solid.shared ? solid.shared->handle : 0, 16).toUpper()},
                    {XCode::WorldPoint, origin},
                    {XCode::WorldPoint, origin + solid.place.axis(0)},
                    {XCode::WorldPoint, origin + solid.place.axis(1)},
                    {XCode::WorldPoint, origin + solid.place.axis(2)}};
    if (!solid.shared || solid.shared->mesh.faces.empty()) {
        // Nothing is left of the solid, yet it keeps its place in the block.
        solid.firstHandle = 0;
        text = "100\nAcDbPoint\n10\n0.0\n20\n0.0\n30\n0.0\n";
        DxfAccess::writeXData(text, mark);
        DxfAccess::writeXData(text, *solid.entity);
        return;
    }
    const SolidMesh& mesh = solid.shared->mesh;
    // 120 bytes for a vertex or a face is only an estimate; the string still grows if it is too
    // low.
    text.reserve(1000 + (mesh.vertices.size() + mesh.faces.size()) * 120);
    text += "100\nAcDbPolyFaceMesh\n66\n1\n10\n0.0\n20\n0.0\n30\n0.0\n70\n64\n";
    appendGroup(text, 71, std::to_string(mesh.vertices.size()));
    appendGroup(text, 72, std::to_string(mesh.faces.size()));
    DxfAccess::writeXData(text, mark);
    DxfAccess::writeXData(text, *solid.entity);

    quint64 handle = solid.firstHandle;
    // The same for all parts of the solid, so the layer is encoded once. The line end in front
    // closes the line of the handle.
    std::string onLayer = "\n100\nAcDbEntity\n8\n" + encodeDxfText(solid.entity->layer()) + "\n";
    auto beginPart = [&](const char* type) {
        text.append("0\n").append(type).append("\n5\n").append(hexadecimal(handle++)).append(onLayer);
    };
    // Four decimals keep the text short: 12.34567 becomes 12.3457. Only the mesh is rounded, the
    // exact shape is saved apart from it. No line end follows the number, so the next piece has to
    // begin with one.
    auto appendLength = [&](const char* code, double value) {
        constexpr double precision = 1e4;
        text.append(code);
        appendNumber(text, std::round(value * precision) / precision);
    };
    // Vertices come before faces, because the faces name them by their position in this order.
    // Both are VERTEX entities, told apart by their subclass and by the flags 192 and 128.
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
            // 0 is a corner that isn't there, as the fourth of a triangle, and its group is left
            // out.
            if (face[corner])
                appendGroup(text, 71 + corner, std::to_string(face[corner]));
        }
    }
    beginPart("SEQEND");
}

void DrawingWriter::writeHeader() {
    group(0, "SECTION");
    group(2, "HEADER");
    auto variable = [&](const char* name, int code, std::string_view value) {
        group(9, name);
        group(code, value);
    };
    variable("$ACADVER", 1, "AC1021");  // the first version whose texts are UTF-8
    variable("$DWGCODEPAGE", 3, "ANSI_950");
    group(9, "$INSBASE");
    DxfFields header = fields();
    header.point(10, static_cast<AcDbBlockTableRecord&>(*data.modelSpace->object).origin);
    variable("$CLAYER", 8, encodeDxfText(data.drawing->currentLayer()));
    // Without a current style that can be opened, the variable is left out.
    if (AcDbObjectPointer<AcDbDimStyleTableRecord> style(data.drawing->currentDimensionStyle()); style)
        variable("$DIMSTYLE", 2, encodeDxfText(style->name));
    variable("$ORTHOMODE", 70, data.orthomode ? "1" : "0");
    variable("$INSUNITS", 70, "4");     // millimetres
    variable("$MEASUREMENT", 70, "1");  // metric
    group(9, "$HANDSEED");  // its value follows
}

quint64 DrawingWriter::beginTable(const char* name, size_t size) {
    group(0, "TABLE");
    group(2, name);
    group(5, hexadecimal(nextHandle));
    group(330, "0");
    group(100, "AcDbSymbolTable");
    group(70, int(size));
    // The number that group 5 has just shown. The caller needs it as the owner of the records.
    return nextHandle++;
}

void DrawingWriter::beginRecord(const char* type, quint64 table, quint64 handle) {
    begin(type, table, handle);
    group(100, "AcDbSymbolTableRecord");
}

void DrawingWriter::writeTypeface(const QString& typeface) {
    if (!typeface.isEmpty())
        DxfAccess::writeXData(out, {{XCode::Application, "ACAD"}, {XCode::Text, typeface}, {XCode::Long, 0}});
}

void DrawingWriter::writeTables() {
    group(0, "SECTION");
    group(2, "TABLES");
    for (const DxfRecordKind& kind : dxfRecordKinds()) {
        std::vector<ObjectSlot*> records;
        // The list holds erased records too, so they have to be sifted out before the count is
        // written.
        for (ObjectSlot* slot : data.records) {
            if (!slot->erased && slot->object->isKindOf(kind.runtimeClass()))
                records.push_back(slot);
        }
        quint64 table = beginTable(kind.table, records.size());
        if (std::string_view(kind.table) == "DIMSTYLE")
            group(100, "AcDbDimStyleTable");
        // Some that every file must have are no records here.
        auto writeUsual = [&](const char* name) {
            auto usual = kind.make();
            usual->name = QLatin1String(name);
            beginRecord(kind.table, table);
            DxfFields record = fields();
            kind.exchange(record, *usual);
        };
        if (std::string_view(kind.table) == "LTYPE") {
            writeUsual("ByBlock");
            // A view of the drawing's own named *Active goes out with the other records, so the
            // usual one is only added when there is none.
            writeUsual("ByLayer");
        } else if (std::string_view(kind.table) == "VPORT" && !data.find(kind.runtimeClass(), QStringLiteral("*Active"))) {
            writeUsual("*Active");
        }
        for (ObjectSlot* slot : records) {
            beginRecord(kind.table, table, slot->handle);
            DxfFields record = fields();
            kind.exchange(record, static_cast<AcDbSymbolTableRecord&>(*slot->object));
            DxfAccess::writeXData(out, *slot->object);
            if (slot->object->isKindOf(AcDbTextStyleTableRecord::GetThisClass()))
                writeTypeface(static_cast<AcDbTextStyleTableRecord&>(*slot->object).typeface);
        }
        group(0, "ENDTAB");
    }
    for (const char* unused : {"VIEW", "UCS"}) {
        beginTable(unused, 0);
        group(0, "ENDTAB");
    }
    // DXF wants an application registered here before its extended data is used, and the marks on
    // solids use this one.
    QStringList applications = data.applications + QStringList(QLatin1String(kSolidApplication));
    quint64 table = beginTable("APPID", applications.size());
    for (const QString& name : applications) {
        beginRecord("APPID", table);
        group(100, "AcDbRegAppTableRecord");
        group(2, encodeDxfText(name));
        group(70, 0);
    }
    group(0, "ENDTAB");
    AcDbObjectIdArray blocks = data.drawing->blocks();
    table = beginTable("BLOCK_RECORD", blocks.size() + dimensions.size());
    // Blocks keep their own handle, while those of dimensions use the one drawn in
    // prepareDimensions. BLOCK and ENDBLK later name the same handle as their owner.
    auto writeRecord = [&](const QString& name, quint64 handle) {
        beginRecord("BLOCK_RECORD", table, handle);
        group(100, "AcDbBlockTableRecord");
        group(2, encodeDxfText(name));
    };
    for (AcDbObjectId id : blocks) {
        writeRecord(static_cast<AcDbBlockTableRecord&>(*id.slot->object).name, id.slot->handle);
        DxfAccess::writeXData(out, *id.slot->object);
    }
    for (const DimensionBlock& block : dimensions)
        writeRecord(block.name, block.record);
    group(0, "ENDTAB");
    group(0, "ENDSEC");
}

void DrawingWriter::beginBlock(const QString& name, quint64 record, int flags, AcGePoint3d origin) {
    begin("BLOCK", record);
    group(100, "AcDbEntity");
    group(8, "0");
    group(100, "AcDbBlockBegin");
    group(2, encodeDxfText(name));
    group(70, flags);
    DxfFields place = fields();
    place.point(10, origin);
    group(3, encodeDxfText(name));
    group(1, "");
}

void DrawingWriter::endBlock(quint64 record) {
    begin("ENDBLK", record);
    group(100, "AcDbEntity");
    group(8, "0");
    group(100, "AcDbBlockEnd");
}

void DrawingWriter::writeBlocks() {
    constexpr int anonymous = 1, withAttributes = 2;
    group(0, "SECTION");
    group(2, "BLOCKS");
    for (AcDbObjectId id : data.drawing->blocks()) {
        const auto& block = static_cast<AcDbBlockTableRecord&>(*id.slot->object);
        if (id.slot == data.modelSpace || id.slot == data.paperSpace) {
            // Their entities have a section of their own, their base point stands in the header.
            beginBlock(block.name, id.slot->handle, 0, {});
            endBlock(id.slot->handle);
            continue;
        }
        bool hasAttributes = std::any_of(id.slot->members.begin(), id.slot->members.end(), [](const auto& member) {
            return member.second->object->isKindOf(AcDbAttributeDefinition::GetThisClass());
        });
        // An anonymous block with attribute definitions gets 1 + 2 = 3.
        int flags = (block.isAnonymous() ? anonymous : 0) | (hasAttributes ? withAttributes : 0);
        beginBlock(block.name, id.slot->handle, flags, block.origin);
        writeEntities(id.slot);
        endBlock(id.slot->handle);
    }
    // The parts belong to no block of the drawing, so each gets a new handle. Their kinds must be
    // ones that dxfKindOf knows, as the text of solids is prepared only for entities of the
    // drawing.
    for (const DimensionBlock& block : dimensions) {
        beginBlock(block.name, block.record, anonymous, {});
        for (const std::unique_ptr<AcDbEntity>& part : block.parts) {
            const DxfEntityKind* kind = dxfKindOf(*part);
            begin(kind->dxfName, block.record);
            writeFields(*part, *kind);
        }
        endBlock(block.record);
    }
    group(0, "ENDSEC");
}

void DrawingWriter::writeEntities(const ObjectSlot* block) {
    for (const auto& [order, slot] : block->members)
        writeEntity(slot);
}

// Writes the handle and owner itself instead of calling begin, because the list of groups that
// hold the entity has its place between the two.
void DrawingWriter::writeEntity(ObjectSlot* slot) {
    auto& entity = static_cast<AcDbEntity&>(*slot->object);
    const DxfEntityKind* kind = dxfKindOf(entity);
    const SolidText* solid = kind ? nullptr : textOfSolid.at(&entity);
    bool isPoint = solid && !solid->firstHandle;
    group(0, kind ? entity.dxfName().toStdString() : isPoint ? "POINT" : "POLYLINE");
    group(5, hexadecimal(slot->handle));
    if (!slot->groups.empty()) {
        group(102, "{ACAD_REACTORS");
        for (const auto& [order, owner] : slot->groups)
            group(330, hexadecimal(owner->handle));
        group(102, "}");
    }
    group(330, hexadecimal(slot->owner()->handle));
    // DXF marks entities of paper space this way, as those of both spaces share one section.
    if (slot->owner() == data.paperSpace)
        group(67, 1);
    if (kind) {
        writeFields(entity, *kind);
        return;
    }
    DxfFields own = fields();
    DxfAccess::exchangeCommon(own, entity);
    out += solid->text;
}

// The name of the dimension's block has to be set before the fields are written. Extended data
// closes the entity itself and so comes before its parts; after them it would be taken for theirs.
void DrawingWriter::writeFields(AcDbEntity& entity, const DxfEntityKind& kind) {
    DxfFields own = fields();
    if (auto found = blockOfDimension.find(&entity); found != blockOfDimension.end())
        own.dimensionBlock = found->second;
    DxfAccess::exchangeCommon(own, entity);
    kind.exchange(own, entity);
    DxfAccess::writeXData(out, entity);
    kind.exchangeParts(own, entity);
}

quint64 DrawingWriter::beginDictionary(quint64 owner) {
    quint64 handle = begin("DICTIONARY", owner);
    group(100, "AcDbDictionary");
    group(281, 1);
    return handle;
}

void DrawingWriter::writeObjects() {
    group(0, "SECTION");
    group(2, "OBJECTS");
    // The root dictionary names the two others before they are written, so their handles are
    // foretold: with 500 as the next one, the root gets 500, the groups 501 and the shapes 502.
    // Nothing may draw a handle before the third dictionary has begun, and their order must stay.
    quint64 groups = nextHandle + 1, exactShapes = nextHandle + 2;
    quint64 root = beginDictionary(0);
    for (auto [name, handle] : {std::pair("ACAD_GROUP", groups), std::pair(kShapeDictionary, exactShapes)}) {
        group(3, name);
        group(350, hexadecimal(handle));
    }

    beginDictionary(root);
    AcDbObjectIdArray all = data.drawing->groups();
    for (AcDbObjectId id : all) {
        group(3, encodeDxfText(static_cast<AcDbGroup&>(*id.slot->object).name));
        group(350, hexadecimal(id.slot->handle));
    }
    beginDictionary(root);
    for (const SharedShape& shape : shapes) {
        // The key is the handle itself, the same text that the mark of a solid carries, so the way
        // leads from the mesh to its exact shape.
        group(3, hexadecimal(shape.handle));
        group(350, hexadecimal(shape.handle));
    }
    // Where the drawing's own handles end: those from this number on were given out for this file
    // alone.
    DxfAccess::writeXData(out, {{XCode::Application, kSolidApplication},
                                {XCode::Text, QString::number(data.nextHandle, 16).toUpper()}});

    for (AcDbObjectId id : all) {
        const auto& members = static_cast<AcDbGroup&>(*id.slot->object);
        begin("GROUP", groups, id.slot->handle);
        group(100, "AcDbGroup");
        group(300, encodeDxfText(members.description));
        group(70, members.name.startsWith(QLatin1Char('*')) ? 1 : 0);
        group(71, members.selectable ? 1 : 0);
        for (AcDbObjectId member : members.entities())
            group(340, hexadecimal(member.slot->handle));
        DxfAccess::writeXData(out, members);
    }
    for (const SharedShape& shape : shapes) {
        // Uses the handle drawn in prepareSolids, since the marks and the dictionary have named it
        // already.
        begin("XRECORD", exactShapes, shape.handle);
        group(100, "AcDbXrecord");
        group(280, 1);
        // An even length, so that no byte is split between two lines: 254 digits are 127 bytes. A
        // shape of 600 digits gives lines of 254, 254 and 92.
        constexpr int longestLine = 254;
        for (int at = 0; at < shape.exact.size(); at += longestLine) {
            size_t length = std::min<size_t>(longestLine, shape.exact.size() - at);
            group(310, std::string_view(shape.exact.constData() + at, length));
        }
    }
    group(0, "ENDSEC");
}

}  // namespace

bool AcDbDatabase::save(const QString& path, QString* message) {
    // The whole text is ready before the file is opened, so trouble while putting it together
    // doesn't touch the disk.
    std::string text = DrawingWriter(*d).write();
    // QSaveFile writes beside the old file and replaces it in commit, so a full disk or a short
    // write leaves the former file as it was. The steps stop at the first that fails.
    QSaveFile file(path);
    bool written = file.open(QIODevice::WriteOnly) && file.write(text.data(), qint64(text.size())) == qint64(text.size()) &&
                   file.commit();
    if (!written) {
        if (message)
            *message = QStringLiteral("無法保存 %1: %2").arg(path, file.errorString());
        return false;
    }
    // Reached only after success; a failed save leaves the drawing with its former name.
    d->fileName = path;
    d->modified = false;
    return true;
}
