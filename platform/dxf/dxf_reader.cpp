// Reading a drawing from DXF text. Nothing in a file is believed: counts are counted, references looked up,
// and what makes no sense makes the whole file fail, so that damage never takes the place of a good drawing.

#include "platform/drawing/drawing_data.h"
#include "platform/drawing/foreign_entity.h"
#include "platform/drawing/part_hooks.h"
#include "platform/dxf/block_nesting.h"
#include "platform/dxf/dxf_entities.h"
#include "platform/dxf/dxf_format.h"
#include "platform/dxf/dxf_solids.h"
#include "platform/dxf/exact_shapes.h"
#include "platform/dxf/repeated_references.h"
#include "platform/file_bytes.h"
#include "platform/geometry/matrix.h"
#include "platform/solids/solid_mesh.h"
#include "platform/solids/solids.h"

#include <map>
#include <OSD_Parallel.hxx>
#include <QFile>
#include <TopoDS_Shape.hxx>
#include <unordered_map>

namespace {

quint64 toHandle(std::string_view text) {
    constexpr quint64 greatest = quint64(1) << 60;
    quint64 handle = QByteArray(text.data(), qsizetype(text.size())).trimmed().toULongLong(nullptr, 16);
    return handle < greatest ? handle : 0;
}

struct ExactShape {
    std::vector<DxfGroup> groups;
    TopoDS_Shape shape;
    bool isRead = false;
};

struct BlockInFile {
    DxfScanner entities;
    AcGePoint3d origin;
    ExternalDrawing external;
};

struct DictionaryEntry {
    quint64 dictionary = 0;
    std::string_view name;
};

struct OtherObject {
    std::string_view type;
    std::vector<DxfGroup> groups;
};

// A solid whose exact shape stands further down in the file.
struct WaitingSolid {
    ObjectSlot* slot;
    quint64 shape;
    AcGeMatrix3d place;
};

void readShape(ExactShape& exact) {
    QByteArray digits;
    for (const DxfGroup& group : exact.groups) {
        if (group.code == 310)
            digits.append(group.text.data(), qsizetype(group.text.size()));
    }
    exact.isRead = unpackShape(digits, exact.shape);
}

// What other programs see of a solid.
SolidMesh meshIn(DxfFields& polyline) {
    constexpr int kFace = 128, kPoint = 64;
    SolidMesh mesh;
    std::map<int, double> vertex;
    const auto take = [&] {
        if (const int flags = int(vertex[70]); flags & kPoint)
            mesh.vertices.push_back({vertex[10], vertex[20], vertex[30]});
        else if (flags & kFace)
            mesh.faces.push_back({int(vertex[71]), int(vertex[72]), int(vertex[73]), int(vertex[74])});
        vertex.clear();
    };
    bool isVertex = false; // the first groups are those of the whole
    for (const DxfGroup& group : polyline.groups()) {
        if (group.code != 0) {
            const bool isCoordinate = group.code == 10 || group.code == 20 || group.code == 30;
            vertex[group.code] =
                isCoordinate ? polyline.toReal(group) : std::atof(std::string(group.text).c_str());
            continue;
        }
        if (std::exchange(isVertex, true))
            take();
        vertex.clear();
    }
    if (isVertex)
        take();
    return mesh;
}

// The name of a TrueType font stands in the extended data of its style.
void takeTypeface(AcDbTextStyleTableRecord& style) {
    ResbufList data = DxfAccess::takeXData(style, QStringLiteral("ACAD"));
    XDataReader reader(data);
    reader.skip();
    style.typeface = reader.text();
}

// Others leave out what is usual in the format, which isn't what is usual here. Our own "Standard" says
// nothing, and stays so when they write it.
void addUsualSizes(AcDbDimStyleTableRecord& style, bool wasOurs, int decimals) {
    if (wasOurs && style.variables.empty())
        return;
    constexpr std::pair<const char*, double> usual[] = {
        {"DIMTXT", 0.18}, {"DIMASZ", 0.18}, {"DIMEXE", 0.18}, {"DIMEXO", 0.0625}, {"DIMGAP", 0.09}};
    for (const auto& [name, value] : usual)
        style.variables.try_emplace(QLatin1String(name), value);
    style.variables.try_emplace(QStringLiteral("DIMDEC"), decimals);
}

// The blocks of dimensions and of further layouts are read only if an entity names them.
bool isOptionalBlock(const QString& name) {
    const QLatin1String layout("*Paper_Space");
    return name.startsWith(kDimensionBlock, Qt::CaseInsensitive) ||
           (name.startsWith(layout, Qt::CaseInsensitive) && name.size() > layout.size());
}

class DrawingReader {
public:
    // The exact shapes with these handles are missing or no good; their solids are read as the meshes that
    // are there.
    using Handles = std::unordered_set<quint64>;
    DrawingReader(std::string_view text, bool isAsWritten, AcDbDatabase& drawing, DrawingData& data,
                  const Handles& damaged)
        : scanner(text), isAsWritten(isAsWritten), drawing(drawing), data(data), damaged(damaged) {}
    bool read();
    Handles damagedShapes; // once it has read
    std::vector<RepeatedReference> repeated;
    bool hasOurMark() const { return setting(kMarkSetting).toInt() == kOurMark; }

private:
    DxfScanner scanner;
    const bool isAsWritten; // by us
    AcDbDatabase& drawing;
    DrawingData& data;
    DxfEncoding encoding;
    const Handles& damaged;
    bool good = true;

    std::string_view type;        // of the object that was taken last
    std::vector<DxfGroup> object; // its groups
    std::unordered_map<std::string, std::vector<DxfGroup>> header;
    std::unordered_map<QString, BlockInFile> optionalBlocks; // by their names in lower case
    std::vector<WaitingSolid> solids;
    std::unordered_map<quint64, ExactShape> shapes;
    std::unordered_map<quint64, std::vector<DxfGroup>> groupObjects;
    std::vector<DxfGroup> groupNames;
    std::vector<AcDbForeignEntity*> foreignEntities;
    std::unordered_map<quint64, OtherObject> otherObjects;
    std::unordered_map<quint64, DictionaryEntry> entries; // of the dictionaries that aren't ours
    bool hasRoot = false;
    quint64 groupDictionary = 0, blockGroupDictionary = 0, shapeDictionary = 0, storedNextHandle = 0;

    void take();
    void takeParts();
    DxfFields fields() { return {drawing, object, encoding}; }
    const DxfGroup* find(int code) const;
    quint64 handle(int code = 5) const;
    QString text(int code) const;

    void readSection(std::string_view name);
    void readHeader();
    QString setting(const char* name) const;
    int usualDecimals() const;
    void readRecord();
    void readBlock();
    void readContent(const BlockInFile& content, ObjectSlot* block); // no block: it is passed over
    void readEntity(ObjectSlot* block);
    void noteRepetition(AcDbObjectId reference);
    bool readSolid(ObjectSlot* block);
    void readObject();
    std::vector<ForeignGroup> kept(std::span<const DxfGroup> groups) const;
    std::shared_ptr<const ForeignObject> foreignObject(quint64 handle);
    bool canShow(const AcDbForeignEntity& entity, ObjectSlot* named) const;
    void finishBlocks();
    void finishSolids();
    void finishGroups();
    void finishForeign();
    void finishSettings();
};

// The object that begins with the current group; the scanner then stands on the next one.
void DrawingReader::take() {
    type = scanner.current().text;
    object.clear();
    while (scanner.next().code != 0)
        object.push_back(scanner.current());
}

// Vertices and attributes, up to the end of their sequence.
void DrawingReader::takeParts() {
    while (scanner.ok() && (scanner.is(0, "VERTEX") || scanner.is(0, "ATTRIB"))) {
        do
            object.push_back(scanner.current());
        while (scanner.next().code != 0);
    }
    if (scanner.is(0, "SEQEND")) {
        while (scanner.next().code != 0) {
        }
    }
}

const DxfGroup* DrawingReader::find(int code) const {
    auto found =
        std::find_if(object.begin(), object.end(), [&](const DxfGroup& group) { return group.code == code; });
    return found == object.end() ? nullptr : &*found;
}

quint64 DrawingReader::handle(int code) const {
    const DxfGroup* group = find(code);
    return group ? toHandle(group->text) : 0;
}

QString DrawingReader::text(int code) const {
    const DxfGroup* group = find(code);
    return group ? encoding.text(group->text) : QString();
}

bool DrawingReader::read() {
    scanner.next();
    while (good && scanner.is(0, "SECTION")) {
        scanner.next();
        if (scanner.current().code != 2)
            return false;
        readSection(scanner.current().text);
        if (!good || !scanner.is(0, "ENDSEC"))
            return false;
        scanner.next();
    }
    if (!good || !scanner.is(0, "EOF"))
        return false;
    data.supplyUsual();
    finishBlocks();
    finishSolids();
    finishGroups();
    finishForeign();
    finishSettings();
    return good;
}

void DrawingReader::readSection(std::string_view name) {
    if (name == "HEADER") {
        readHeader();
        return;
    }
    if (name != "CLASSES" && name != "TABLES")
        data.supplyUsual(); // what the tables didn't have
    while (scanner.next().code != 0) {
    }
    while (good && scanner.ok() && !scanner.is(0, "ENDSEC")) {
        take();
        if (name == "TABLES")
            readRecord();
        else if (name == "BLOCKS")
            readBlock();
        else if (name == "ENTITIES")
            readEntity(text(67).trimmed() == QLatin1String("1") ? data.paperSpace : data.modelSpace);
        else if (name == "OBJECTS")
            readObject();
        else if (name == "CLASSES")
            data.foreignClasses[text(1).toStdString()] = kept(object);
    }
}

void DrawingReader::readHeader() {
    constexpr int variable = 9;
    // Some programs end the header once before its end.
    const auto goesOn = [this] { return DxfScanner(scanner).next().code == variable; };
    std::string name;
    while (scanner.next().code != 0 || (scanner.is(0, "ENDSEC") && goesOn())) {
        if (scanner.current().code == variable)
            name = scanner.current().text;
        else
            header[name].push_back(scanner.current());
    }
    encoding = {setting("$ACADVER"), setting("$DWGCODEPAGE")};
    data.nextHandle = std::max(data.nextHandle, toHandle(setting("$HANDSEED").toStdString()));
}

// In old forms no style has decimals of its own; the drawing's count for all.
int DrawingReader::usualDecimals() const {
    const QString decimals = setting("$LUPREC");
    return decimals.isEmpty() || setting("$ACADVER") >= QLatin1String("AC1012")
               ? 4
               : std::clamp(decimals.toInt(), 0, 8);
}

QString DrawingReader::setting(const char* name) const {
    auto found = header.find(name);
    return found == header.end() || found->second.empty() ? QString()
                                                          : encoding.text(found->second[0].text).trimmed();
}

void DrawingReader::readRecord() {
    DxfFields record = fields();
    if (type == "APPID") {
        if (QString name = text(2); name != QLatin1String(kSolidApplication))
            drawing.registerApplication(name);
    } else if (type == "BLOCK_RECORD") {
        auto block = std::make_unique<AcDbBlockTableRecord>();
        block->name = text(2);
        DxfAccess::readXData(record, *block);
        if (!block->name.isEmpty() && !isOptionalBlock(block->name) &&
            drawing.findBlock(block->name).isNull())
            data.add(std::move(block), nullptr, handle());
    }
    for (const DxfRecordKind& kind : dxfRecordKinds()) {
        if (type != kind.table)
            continue;
        auto entry = kind.make();
        kind.exchange(record, *entry);
        DxfAccess::readXData(record, *entry);
        if (type == "STYLE")
            takeTypeface(static_cast<AcDbTextStyleTableRecord&>(*entry));
        if (type == "DIMSTYLE" && !isAsWritten)
            addUsualSizes(static_cast<AcDbDimStyleTableRecord&>(*entry), hasOurMark(), usualDecimals());
        bool isUsual = type == "LTYPE" ? entry->name.startsWith(QLatin1String("By"), Qt::CaseInsensitive)
                                       : type == "VPORT" && entry->allXData().empty();
        if (!isUsual && !entry->name.isEmpty() && !data.find(kind.runtimeClass(), entry->name))
            data.add(std::move(entry), nullptr, handle(type == "DIMSTYLE" ? 105 : 5));
    }
    good = good && record.ok();
}

void DrawingReader::readBlock() {
    if (type != "BLOCK")
        return;
    QString name = text(2);
    DxfFields record = fields();
    BlockInFile block{.entities = scanner};
    record.point(10, block.origin);
    record.integer(70, block.external.switches);
    if (block.external.switches &= ExternalDrawing::kSwitches)
        record.text(1, block.external.file);
    good = record.ok();
    if (!good)
        return;
    if (name.isEmpty()) { // its record may have one
        const AcDbObjectPointer<AcDbBlockTableRecord> own(drawing.objectByHandle(text(330)));
        name = own ? own->name : kNamelessBlock;
    }
    if (isOptionalBlock(name))
        optionalBlocks.emplace(name.toLower(), block);
    readContent(block, isOptionalBlock(name) ? nullptr : drawing.addBlock(name).slot);
}

void DrawingReader::readContent(const BlockInFile& content, ObjectSlot* block) {
    scanner = content.entities;
    if (block) {
        auto& record = static_cast<AcDbBlockTableRecord&>(*block->object);
        record.origin = content.origin;
        record.external = content.external;
    }
    while (good && scanner.ok() && !scanner.is(0, "ENDBLK") && !scanner.is(0, "ENDSEC")) {
        take();
        if (block)
            readEntity(block);
    }
    good = good && scanner.is(0, "ENDBLK");
    take();
}

void DrawingReader::finishBlocks() {
    for (const auto& [order, block] : data.blocks) { // their number may grow
        const QString& name = static_cast<AcDbBlockTableRecord&>(*block->object).name;
        if (const auto named = optionalBlocks.extract(name.toLower()))
            readContent(named.mapped(), block);
    }
}

void DrawingReader::readEntity(ObjectSlot* block) {
    if (readSolid(block))
        return;
    if (type == "POLYLINE" || type == "INSERT")
        takeParts();
    const DxfEntityKind* kind = dxfKindOf(type, object);
    auto entity = kind->make();
    if (entity->isKindOf(AcDbForeignEntity::GetThisClass()))
        static_cast<AcDbForeignEntity&>(*entity).type =
            QString::fromUtf8(type.data(), qsizetype(type.size()));
    DxfFields record = fields();
    DxfAccess::exchangeCommon(record, *entity);
    kind->exchange(record, *entity);
    kind->exchangeParts(record, *entity);
    DxfAccess::readXData(record, *entity);
    DxfAccess::takeXData(*entity, kSolidApplication);
    good = good && record.ok();
    ObjectSlot* slot = data.addEntity(std::move(entity), block, handle());
    if (slot->object->isKindOf(AcDbForeignEntity::GetThisClass()))
        foreignEntities.push_back(static_cast<AcDbForeignEntity*>(slot->object.get()));
    if (type != "INSERT")
        return;
    noteRepetition(AcDbObjectId(slot));
    auto& reference = static_cast<AcDbBlockReference&>(*slot->object);
    if (const auto isBuilt = partHooks().isBuilt; isBuilt && isBuilt(reference))
        static_cast<AcDbBlockTableRecord&>(*reference.block.slot->object).isBuilt = true;
}

void DrawingReader::noteRepetition(AcDbObjectId reference) {
    RepeatedReference all{reference};
    DxfFields record = fields(); // of its own: a file may be read whatever stands there
    record.integer(70, all.columns);
    record.integer(71, all.rows);
    if (all.columns <= 1 && all.rows <= 1)
        return;
    record.real(44, all.across);
    record.real(45, all.up);
    repeated.push_back(all);
}

bool DrawingReader::readSolid(ObjectSlot* block) {
    bool isMarked = std::any_of(object.begin(), object.end(), [](const DxfGroup& group) {
        return group.code == XCode::Application && group.text == kSolidApplication;
    });
    if (!isMarked)
        return false;
    DxfFields record = fields();
    std::unique_ptr<AcDbEntity> entity = std::make_unique<AcDb3dSolid>();
    DxfAccess::readXData(record, *entity);
    SolidMark mark;
    bool makesSense = mark.fromXData(DxfAccess::takeXData(*entity, kSolidApplication));
    const bool isDamaged = damaged.contains(mark.shape);
    if (mark.className == QLatin1String("AcDbRegion") && !isDamaged)
        entity = std::make_unique<AcDbRegion>();
    DxfAccess::exchangeCommon(record, *entity);
    DxfAccess::readXData(record, *entity);
    DxfAccess::takeXData(*entity, kSolidApplication);
    good = good && record.ok() && makesSense;
    ObjectSlot* slot = data.addEntity(std::move(entity), block, handle());
    if (isDamaged) {
        takeParts();
        data.blocksWithMeshes.insert(AcDbObjectId(block));
        static_cast<AcDb3dSolid&>(*slot->object).setShape(shapeOfMesh(meshIn(record)));
        good = good && record.ok();
        return true;
    }
    if (mark.shape)
        solids.push_back({slot, mark.shape, mark.place});

    // The mesh is for others.
    if (type == "POLYLINE") {
        scanner.skipTo("SEQEND");
        takeParts();
    }
    return true;
}

void DrawingReader::readObject() {
    quint64 own = handle(), owner = handle(330);
    if (type == "DICTIONARY") {
        if (own && (own == groupDictionary || own == blockGroupDictionary)) {
            groupNames.insert(groupNames.end(), object.begin(), object.end());
        } else if (own && own == shapeDictionary) {
            DxfFields record = fields();
            AcDbPoint holder;
            DxfAccess::readXData(record, holder);
            ResbufList mark = DxfAccess::takeXData(holder, kSolidApplication);
            XDataReader reader(mark);
            reader.skip();
            storedNextHandle = toHandle(reader.text().toStdString());
        } else {
            for (size_t i = 0; i + 1 < object.size(); ++i) {
                if (object[i].code == 3)
                    entries[toHandle(object[i + 1].text)] = {own, object[i].text};
            }
        }
        // The first dictionary names the others.
        bool isRoot = !std::exchange(hasRoot, true);
        for (size_t i = 0; isRoot && i + 1 < object.size(); ++i) {
            if (object[i].code != 3)
                continue;
            if (object[i].text == "ACAD_GROUP")
                groupDictionary = toHandle(object[i + 1].text);
            else if (object[i].text == kBlockGroupDictionary)
                blockGroupDictionary = toHandle(object[i + 1].text);
            else if (object[i].text == kShapeDictionary)
                shapeDictionary = toHandle(object[i + 1].text);
        }
    } else if (type == "XRECORD" && shapeDictionary && owner == shapeDictionary) {
        shapes[own].groups = object;
    } else if (type == "GROUP" ||
               (type == "XRECORD" && blockGroupDictionary && owner == blockGroupDictionary)) {
        groupObjects[own] = object;
    } else {
        otherObjects[own] = {type, std::move(object)};
    }
}

std::vector<ForeignGroup> DrawingReader::kept(std::span<const DxfGroup> groups) const {
    std::vector<ForeignGroup> kept;
    for (const DxfGroup& group : groups) {
        if (group.code >= XCode::Text)
            break;
        kept.push_back({group.code, encoding.characters(group.text).toStdString()});
        if (kept.back().namesObject() && !data.byHandle.contains(toHandle(group.text)))
            kept.back().text = "0";
    }
    return kept;
}

// Null for one that no dictionary lists: it belongs to something that isn't kept.
std::shared_ptr<const ForeignObject> DrawingReader::foreignObject(quint64 handle) {
    constexpr int className = 100; // behind what all objects have
    const DictionaryEntry &entry = entries[handle], &dictionary = entries[entry.dictionary];
    const auto found = otherObjects.find(handle);
    if (found == otherObjects.end() || dictionary.name.empty())
        return nullptr;
    const auto& [type, groups] = found->second;
    const auto own = std::ranges::find(groups, className, &DxfGroup::code);
    return std::make_shared<ForeignObject>(std::string(type), std::string(dictionary.name),
                                           encoding.characters(entry.name).toStdString(),
                                           kept({own, groups.end()}));
}

// Some name the space or the block in which they lie.
bool DrawingReader::canShow(const AcDbForeignEntity& entity, ObjectSlot* named) const {
    const auto isSpace = [this](const ObjectSlot* block) {
        return block == data.modelSpace || block == data.paperSpace;
    };
    ObjectSlot* around = entity.objectId().slot->owner();
    return named->object->isKindOf(AcDbBlockTableRecord::GetThisClass()) && !isSpace(named) &&
           named != around && (isSpace(around) || std::ranges::count(withAllShown({named}), around) == 0);
}

// What foreign entities name by its handle and the drawing doesn't have goes along with them.
void DrawingReader::finishForeign() {
    std::unordered_map<quint64, std::shared_ptr<const ForeignObject>> known;
    for (AcDbForeignEntity* entity : foreignEntities) {
        const bool showsOne = !entity->block.isNull(); // by its name
        for (ForeignGroup& group : entity->groups) {
            const quint64 named = group.namesObject() ? toHandle(group.text) : 0;
            if (!named)
                continue;
            if (const auto ours = data.byHandle.find(named); ours != data.byHandle.end()) {
                if (!showsOne && canShow(*entity, ours->second))
                    entity->block = AcDbObjectId(ours->second);
                continue;
            }
            const auto [object, isNew] = known.try_emplace(named);
            if (isNew)
                object->second = foreignObject(named);
            group.object = object->second;
            group.text = "0";
        }
    }
}

void DrawingReader::finishSolids() {
    std::vector<ExactShape*> all;
    for (auto& [handle, shape] : shapes)
        all.push_back(&shape);
    OSD_Parallel::For(0, int(all.size()), [&](int i) { readShape(*all[i]); });
    for (const WaitingSolid& solid : solids) {
        auto found = shapes.find(solid.shape);
        if (found == shapes.end() || !found->second.isRead) {
            damagedShapes.insert(solid.shape);
            continue;
        }
        auto& entity = static_cast<AcDbEntity&>(*solid.slot->object);
        if (entity.isKindOf(AcDbRegion::GetThisClass()))
            static_cast<AcDbRegion&>(entity).setShape(found->second.shape);
        else
            static_cast<AcDb3dSolid&>(entity).setShape(found->second.shape);
        if (solid.place != AcGeMatrix3d())
            DxfAccess::transformShape(entity, solid.place);
    }
}

// In the order of their making, which tells a drawer from its cabinet. Other programs list them by name, and
// their members in any order.
void DrawingReader::finishGroups() {
    const bool isRewritten = hasOurMark() && !isAsWritten;
    std::map<quint64, QString> names;
    for (size_t i = 0; i + 1 < groupNames.size(); ++i) {
        if (groupNames[i].code == 3)
            names.emplace(toHandle(groupNames[i + 1].text), encoding.text(groupNames[i].text));
    }
    for (const auto& [place, name] : names) {
        auto content = groupObjects.find(place);
        if (content == groupObjects.end())
            continue;
        object = std::move(content->second);
        auto group = std::make_unique<AcDbGroup>();
        group->name = name;
        DxfFields record = fields();
        int selectable = 1;
        record.integer(71, selectable);
        record.text(300, group->description);
        DxfAccess::readXData(record, *group);
        group->selectable = selectable;
        good = good && record.ok();
        auto& members = static_cast<AcDbGroup&>(*data.add(std::move(group), nullptr, handle())->object);
        std::vector<ObjectSlot*> found;
        for (const DxfGroup& member : object) {
            auto slot = member.code == 340 ? data.byHandle.find(toHandle(member.text)) : data.byHandle.end();
            if (slot != data.byHandle.end() && slot->second->object->isKindOf(AcDbEntity::GetThisClass()))
                found.push_back(slot->second);
        }
        if (isRewritten)
            std::ranges::sort(found, {}, &ObjectSlot::order);
        for (ObjectSlot* slot : found)
            members.append(AcDbObjectId(slot));
        if (const auto headOf = partHooks().headOfGroup)
            members.putFirst(headOf(members));
    }
}

void DrawingReader::finishSettings() {
    if (!drawing.isLayerFrozen(setting("$CLAYER")))
        drawing.setCurrentLayer(setting("$CLAYER"));
    // Layer 0 may be off as well, and what the user draws has to be seen.
    if (const AcDbObjectId current = drawing.findLayer(drawing.currentLayer()); !current.isNull())
        static_cast<AcDbLayerTableRecord&>(*current.slot->object).frozen = false;
    drawing.setCurrentDimensionStyle(drawing.findRecord<AcDbDimStyleTableRecord>(setting("$DIMSTYLE")));
    drawing.setOrthomode(setting("$ORTHOMODE") == QLatin1String("1"));
    if (const double scale = setting("$LTSCALE").toDouble(); scale > 0)
        data.linetypeScale = scale;
    DxfFields base(drawing, header["$INSBASE"], encoding);
    base.point(10, static_cast<AcDbBlockTableRecord&>(*data.modelSpace->object).origin);
    good = good && base.ok();
    if (hasOurMark()) {
        const auto lost = [this](const char* count, const QString& application) {
            constexpr double kMost = 1e9; // whatever a damaged file says
            const double stored = std::min(kMost, setting(count).toDouble());
            return int(std::max(0.0, stored - double(drawing.entitiesWithXData(application).size())));
        };
        data.partsLost = lost(kPartsSetting, partHooks().application);
        data.furnitureLost = lost(kFurnitureSetting, kLibraryMark);
    }
    quint64 greatest = 0;
    for (const auto& [handle, slot] : data.byHandle)
        greatest = std::max(greatest, handle);
    if (storedNextHandle)
        data.nextHandle = std::max(storedNextHandle, greatest + 1);
}

} // namespace

std::unique_ptr<AcDbDatabase> AcDbDatabase::read(const QString& path, QString* message) {
    auto fail = [&](const QString& why) {
        if (message)
            *message = QStringLiteral("無法打開 %1: %2").arg(path, why);
        return nullptr;
    };
    QFile file(path);
    const QString stamp = stampOfFile(path);
    if (!file.open(QIODevice::ReadOnly))
        return fail(file.errorString());
    QByteArray bytes = file.readAll();
    if (file.error() != QFileDevice::NoError)
        return fail(file.errorString());
    if (bytes.left(64).contains('\0'))
        return fail(QStringLiteral("只能讀取文本格式的 DXF 文件"));
    std::string_view text(bytes.constData(), size_t(bytes.size()));
    constexpr std::string_view byteOrderMark = "\xef\xbb\xbf";
    if (text.substr(0, 3) == byteOrderMark)
        text.remove_prefix(3);
    std::unique_ptr<AcDbDatabase> drawing;
    DrawingReader::Handles damaged;
    std::vector<RepeatedReference> repeated;
    const bool isAsWritten = isAsWeWroteIt(text);
    bool wasOurs = text.starts_with(kChecksumComment);
    for (bool isWhole = false; !isWhole;) {
        drawing.reset(new AcDbDatabase(Empty()));
        DrawingReader reader(text, isAsWritten, *drawing, *drawing->d, damaged);
        if (!reader.read())
            return fail(QStringLiteral("文件已損壞"));
        isWhole = reader.damagedShapes.empty();
        wasOurs = wasOurs || reader.hasOurMark();
        damaged.merge(reader.damagedShapes);
        repeated = std::move(reader.repeated);
    }
    if (!canBeUnfolded(*drawing->d, drawing->d->blocksInUse([](const auto&) { return true; })))
        return fail(QStringLiteral("圖塊嵌套過深或過多"));
    QStringList words;
    if (!damaged.empty())
        words << QStringLiteral("%1 中有 %2 個實體的精確外形已損壞或缺失,改為顯示其網格。")
                     .arg(path)
                     .arg(damaged.size());
    else if (wasOurs && !isAsWritten)
        words << QStringLiteral("%1 保存後在別處被修改過,請檢查圖形。").arg(path);
    if (const qint64 missing = repeatReferences(*drawing->d, repeated))
        words << QStringLiteral("%1 中有 %2 個重複排列的圖塊沒有讀入 (超過上限)。").arg(path).arg(missing);
    if (message && !words.isEmpty())
        *message = words.join(QLatin1Char('\n'));
    drawing->d->forgetHistory();
    drawing->d->fileName = path;
    drawing->d->fileStamp = stamp;
    return drawing;
}
