// Saving a drawing as DXF text.

#include "platform/drawing/drawing_data.h"
#include "platform/drawing/part_hooks.h"
#include "platform/drawing/text_entities.h"
#include "platform/dxf/block_nesting.h"
#include "platform/dxf/dxf_entities.h"
#include "platform/dxf/dxf_format.h"
#include "platform/dxf/dxf_solids.h"
#include "platform/file_bytes.h"
#include "platform/spare_copy.h"

#include <QBuffer>
#include <QFileInfo>
#include <QSaveFile>
#include <ranges>
#include <unordered_map>

namespace {

// Other programs show a dimension by a block that holds its lines and texts.
struct DimensionBlock {
    ObjectSlot* dimension;
    QString name;
    quint64 record;
    EntityList parts;
};

// Every part has a nameless block, and leaves it behind when it is erased or built anew. Undo may need it,
// the file doesn't. Other programs note in such a block what it is for.
bool isOfPart(const AcDbBlockTableRecord& block) {
    return block.name.startsWith(QLatin1String("*U"), Qt::CaseInsensitive) && block.allXData().empty();
}

std::vector<const AcDbEntity*> solidsOf(const std::vector<ObjectSlot*>& blocks) {
    std::vector<const AcDbEntity*> solids;
    for (const ObjectSlot* block : blocks) {
        for (const auto& [order, slot] : block->members) {
            const auto* entity = static_cast<const AcDbEntity*>(slot->object.get());
            if (!dxfKindOf(*entity))
                solids.push_back(entity);
        }
    }
    return solids;
}

class DrawingWriter {
public:
    explicit DrawingWriter(DrawingData& data, bool isAlone = false)
        : data(data), blocks(data.blocksInUse(std::not_fn(isOfPart))), nextHandle(data.nextHandle),
          solids(solidsOf(blocks), nextHandle, isAlone) {}
    bool canBeReadAgain() const { return canBeUnfolded(data, blocks); }
    int savedAsMeshes() const { return solids.savedAsMeshes(); }
    bool write(QIODevice& file);

private:
    DrawingData& data;
    const std::vector<ObjectSlot*> blocks;
    std::string out;
    // Where the texts of solids come in, which aren't copied.
    std::vector<std::pair<size_t, const std::string*>> solidPlaces;
    quint64 nextHandle; // what only the file has gets handles above those of the drawing
    SolidTexts solids;
    std::vector<DimensionBlock> dimensions;
    std::unordered_map<const AcDbEntity*, QString> blockOfDimension;

    struct NamedObject {
        const ForeignObject* object;
        quint64 handle;
    };
    using Dictionary = std::map<std::string, NamedObject>;
    std::map<std::string, Dictionary> foreignObjects;

    void group(int code, std::string_view text) { appendGroup(out, code, text); }
    void group(int code, int value) { appendGroup(out, code, std::to_string(value)); }
    void writeGroups(const std::vector<ForeignGroup>& groups) {
        for (const ForeignGroup& own : groups)
            group(own.code, own.text);
    }
    quint64 begin(const char* type, quint64 owner, quint64 handle = 0); // 0: one that only the file has
    DxfFields fields() { return {*data.drawing, out, nextHandle}; }

    void prepareDimensions();
    void writeHeader();
    void writeClasses();
    void writeTables();
    quint64 beginTable(const char* name, size_t size);
    void beginRecord(const char* type, quint64 table, quint64 handle = 0);
    void writeTypeface(const QString& typeface);
    void writeBlocks();
    void beginBlock(const QString& name, quint64 record, int flags, AcGePoint3d origin,
                    const QString& externalFile = {});
    void endBlock(quint64 record);
    void writeEntities(const ObjectSlot* block);
    void writeEntity(ObjectSlot* slot);
    void writeFields(DxfFields own, AcDbEntity& entity, const DxfEntityKind& kind);
    std::string handleOf(const ForeignObject& object);
    void writeObjects();
    quint64 beginDictionary(quint64 owner);
};

quint64 DrawingWriter::begin(const char* type, quint64 owner, quint64 handle) {
    if (!handle)
        handle = nextHandle++;
    group(0, type);
    group(std::string_view(type) == "DIMSTYLE" ? 105 : 5, dxfHandle(handle));
    group(330, dxfHandle(owner));
    return handle;
}

bool DrawingWriter::write(QIODevice& file) {
    prepareDimensions();
    // The next free handle is known at the end and fills the place that is kept for it.
    constexpr size_t digits = 16;
    writeHeader();
    size_t handlePlace = out.size();
    group(5, std::string(digits, '0'));
    group(0, "ENDSEC");
    writeClasses();
    writeTables();
    writeBlocks();
    group(0, "SECTION");
    group(2, "ENTITIES");
    writeEntities(data.modelSpace);
    writeEntities(data.paperSpace);
    group(0, "ENDSEC");
    writeObjects();
    group(0, "EOF");
    std::string handle = dxfHandle(nextHandle);
    out.replace(handlePlace + 2 + digits - handle.size(), handle.size(), handle);

    std::vector<std::string_view> pieces;
    size_t from = 0;
    for (const auto& [place, solid] : solidPlaces) {
        pieces.push_back(std::string_view(out).substr(from, place - from));
        pieces.push_back(*solid);
        from = place;
    }
    pieces.push_back(std::string_view(out).substr(from));
    DxfChecksum sum;
    for (std::string_view piece : pieces)
        sum.add(piece);
    std::string comment = std::string(kChecksumComment) + sum.text() + "\n";
    pieces.insert(pieces.begin(), comment);
    return std::all_of(pieces.begin(), pieces.end(), [&](std::string_view piece) {
        // A disk that fills up takes a part first, and says why only when it is given the rest.
        while (!piece.empty()) {
            qint64 written = file.write(piece.data(), qint64(piece.size()));
            if (written <= 0)
                return false;
            piece.remove_prefix(size_t(written));
        }
        return true;
    });
}

void DrawingWriter::prepareDimensions() {
    int number = 0;
    for (const ObjectSlot* block : blocks) {
        for (const auto& [order, slot] : block->members) {
            auto& entity = static_cast<AcDbEntity&>(*slot->object);
            EntityList parts =
                entity.dxfName() == QLatin1String("DIMENSION") ? entity.explode() : EntityList();
            if (parts.empty())
                continue;
            QString name;
            do
                name = kDimensionBlock + QString::number(++number);
            while (!data.drawing->findBlock(name).isNull()); // that of a foreign dimension
            dimensions.push_back({slot, name, nextHandle++, std::move(parts)});
            blockOfDimension[&entity] = name;
        }
    }
}

void DrawingWriter::writeHeader() {
    group(0, "SECTION");
    group(2, "HEADER");
    auto variable = [&](const char* name, int code, std::string_view value) {
        group(9, name);
        group(code, value);
    };
    variable("$ACADVER", 1, "AC1021"); // the first version whose texts are UTF-8
    variable("$DWGCODEPAGE", 3, "ANSI_950");
    group(9, "$INSBASE");
    DxfFields header = fields();
    header.point(10, static_cast<AcDbBlockTableRecord&>(*data.modelSpace->object).origin);
    variable("$CLAYER", 8, encodeDxfText(data.drawing->currentLayer()));
    if (AcDbObjectPointer<AcDbDimStyleTableRecord> style(data.drawing->currentDimensionStyle()); style)
        variable("$DIMSTYLE", 2, encodeDxfText(style->name));
    variable("$ORTHOMODE", 70, data.orthomode ? "1" : "0");
    variable("$INSUNITS", 70, "4");    // millimetres
    variable("$MEASUREMENT", 70, "1"); // metric
    group(9, "$LTSCALE");
    header.real(40, data.linetypeScale);
    variable(kMarkSetting, 70, std::to_string(kOurMark));
    variable(kPartsSetting, 40, std::to_string(data.drawing->partCount()) + ".0");
    const size_t furniture = data.drawing->entitiesWithXData(kLibraryMark).size();
    variable(kFurnitureSetting, 40, std::to_string(furniture) + ".0");
    group(9, "$HANDSEED"); // its value follows
}

void DrawingWriter::writeClasses() {
    if (data.foreignClasses.empty())
        return;
    group(0, "SECTION");
    group(2, "CLASSES");
    for (const auto& [name, groups] : data.foreignClasses) {
        group(0, "CLASS");
        writeGroups(groups);
    }
    group(0, "ENDSEC");
}

quint64 DrawingWriter::beginTable(const char* name, size_t size) {
    group(0, "TABLE");
    group(2, name);
    group(5, dxfHandle(nextHandle));
    group(330, "0");
    group(100, "AcDbSymbolTable");
    group(70, int(size));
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
            writeUsual("ByLayer");
        } else if (std::string_view(kind.table) == "VPORT" &&
                   !data.find(kind.runtimeClass(), QStringLiteral("*Active"))) {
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
    QStringList applications = data.applications + QStringList(QLatin1String(kSolidApplication));
    quint64 table = beginTable("APPID", applications.size());
    for (const QString& name : applications) {
        beginRecord("APPID", table);
        group(100, "AcDbRegAppTableRecord");
        group(2, encodeDxfText(name));
        group(70, 0);
    }
    group(0, "ENDTAB");
    table = beginTable("BLOCK_RECORD", blocks.size() + dimensions.size());
    auto writeRecord = [&](const QString& name, quint64 handle) {
        beginRecord("BLOCK_RECORD", table, handle);
        group(100, "AcDbBlockTableRecord");
        group(2, encodeDxfText(name));
    };
    for (const ObjectSlot* block : blocks) {
        writeRecord(static_cast<AcDbBlockTableRecord&>(*block->object).name, block->handle);
        DxfAccess::writeXData(out, *block->object);
    }
    for (const DimensionBlock& block : dimensions)
        writeRecord(block.name, block.record);
    group(0, "ENDTAB");
    group(0, "ENDSEC");
}

void DrawingWriter::beginBlock(const QString& name, quint64 record, int flags, AcGePoint3d origin,
                               const QString& externalFile) {
    begin("BLOCK", record);
    group(100, "AcDbEntity");
    group(8, "0");
    group(100, "AcDbBlockBegin");
    group(2, encodeDxfText(name));
    group(70, flags);
    DxfFields place = fields();
    place.point(10, origin);
    group(3, encodeDxfText(name));
    group(1, encodeDxfText(externalFile));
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
    for (const ObjectSlot* slot : blocks) {
        const auto& block = static_cast<AcDbBlockTableRecord&>(*slot->object);
        if (slot == data.modelSpace || slot == data.paperSpace) {
            // Their entities have a section of their own, their base point stands in the header.
            beginBlock(block.name, slot->handle, 0, {});
            endBlock(slot->handle);
            continue;
        }
        bool hasAttributes = std::any_of(slot->members.begin(), slot->members.end(), [](const auto& member) {
            return member.second->object->isKindOf(AcDbAttributeDefinition::GetThisClass());
        });
        int flags = (block.isAnonymous() ? anonymous : 0) | (hasAttributes ? withAttributes : 0);
        beginBlock(block.name, slot->handle, flags | block.external.switches, block.origin,
                   block.external.file);
        writeEntities(slot);
        endBlock(slot->handle);
    }
    for (const DimensionBlock& block : dimensions) {
        beginBlock(block.name, block.record, anonymous, {});
        for (const std::unique_ptr<AcDbEntity>& part : block.parts) {
            const DxfEntityKind* kind = dxfKindOf(*part);
            begin(kind->dxfName, block.record);
            writeFields(fields(), *part, *kind);
        }
        endBlock(block.record);
    }
    group(0, "ENDSEC");
}

void DrawingWriter::writeEntities(const ObjectSlot* block) {
    for (const auto& [order, slot] : block->members)
        writeEntity(slot);
}

void DrawingWriter::writeEntity(ObjectSlot* slot) {
    auto& entity = static_cast<AcDbEntity&>(*slot->object);
    const DxfEntityKind* kind = dxfKindOf(entity);
    group(0, kind ? entity.dxfName().toStdString() : solids.of(entity).type);
    group(5, dxfHandle(slot->handle));
    const bool isInBlock = slot->owner() != data.modelSpace && slot->owner() != data.paperSpace;
    if (!slot->groups.empty() && !isInBlock) {
        group(102, "{ACAD_REACTORS");
        for (const auto& [order, owner] : slot->groups)
            group(330, dxfHandle(owner->handle));
        group(102, "}");
    }
    group(330, dxfHandle(slot->owner()->handle));
    if (entity.isKindOf(AcDbForeignEntity::GetThisClass())) {
        for (ForeignGroup& own : static_cast<AcDbForeignEntity&>(entity).groups) {
            if (own.object)
                own.text = handleOf(*own.object);
        }
    }
    DxfFields own = fields();
    own.isOnPaper = slot->owner() == data.paperSpace;
    own.isUnseen = isUnseen(entity) && !data.drawing->isLayerFrozen(entity.layer());
    if (kind)
        return writeFields(own, entity, *kind);
    DxfAccess::exchangeCommon(own, entity);
    solidPlaces.push_back({out.size(), &solids.of(entity).fields});
}

void DrawingWriter::writeFields(DxfFields own, AcDbEntity& entity, const DxfEntityKind& kind) {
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

// Those of two drawings may have the same name.
std::string DrawingWriter::handleOf(const ForeignObject& object) {
    Dictionary& dictionary = foreignObjects[object.dictionary];
    std::string name = object.name;
    for (int number = 1;; ++number) {
        const auto [known, isNew] = dictionary.try_emplace(name, &object, nextHandle);
        nextHandle += isNew;
        if (*known->second.object == object)
            return dxfHandle(known->second.handle);
        name = object.name + '_' + std::to_string(number);
    }
}

void DrawingWriter::writeObjects() {
    group(0, "SECTION");
    group(2, "OBJECTS");
    quint64 groups = nextHandle + 1, blockGroups = nextHandle + 2, exactShapes = nextHandle + 3;
    quint64 root = beginDictionary(0), next = groups;
    std::vector<std::string> names{"ACAD_GROUP", kBlockGroupDictionary, kShapeDictionary};
    std::ranges::copy(std::views::keys(foreignObjects), std::back_inserter(names));
    for (const std::string& name : names) {
        group(3, name);
        group(350, dxfHandle(next++));
    }

    AcDbObjectIdArray inSpace, inBlocks;
    for (AcDbObjectId id : data.drawing->groups()) {
        const AcDbObjectId first = static_cast<AcDbGroup&>(*id.slot->object).firstEntity();
        ObjectSlot* owner = first.isNull() ? nullptr : first.slot->owner();
        if (owner == data.modelSpace || owner == data.paperSpace)
            inSpace.push_back(id);
        else if (owner && std::ranges::binary_search(blocks, owner->order, {}, &ObjectSlot::order))
            inBlocks.push_back(id);
    }
    for (const AcDbObjectIdArray* listed : {&inSpace, &inBlocks}) {
        beginDictionary(root);
        for (AcDbObjectId id : *listed) {
            group(3, encodeDxfText(static_cast<AcDbGroup&>(*id.slot->object).name));
            group(350, dxfHandle(id.slot->handle));
        }
    }
    beginDictionary(root);
    for (const SolidTexts::ExactShape& shape : solids.exactShapes()) {
        group(3, dxfHandle(shape.handle));
        group(350, dxfHandle(shape.handle));
    }
    DxfAccess::writeXData(out, {{XCode::Application, kSolidApplication},
                                {XCode::Text, QString::number(data.nextHandle, 16).toUpper()}});
    for (const Dictionary& dictionary : std::views::values(foreignObjects)) {
        const quint64 handle = beginDictionary(root);
        for (const auto& [name, named] : dictionary) {
            group(3, name);
            group(350, dxfHandle(named.handle));
        }
        for (const auto& [name, named] : dictionary) {
            begin(named.object->type.c_str(), handle, named.handle);
            writeGroups(named.object->groups);
        }
    }

    const auto writeGroup = [this](AcDbObjectId id) {
        const auto& members = static_cast<AcDbGroup&>(*id.slot->object);
        group(300, encodeDxfText(members.description));
        group(70, members.name.startsWith(QLatin1Char('*')) ? 1 : 0);
        group(71, members.selectable ? 1 : 0);
        for (AcDbObjectId member : members.entities())
            group(340, dxfHandle(member.slot->handle));
        DxfAccess::writeXData(out, members);
    };
    for (AcDbObjectId id : inSpace) {
        begin("GROUP", groups, id.slot->handle);
        group(100, "AcDbGroup");
        writeGroup(id);
    }
    for (AcDbObjectId id : inBlocks) {
        begin("XRECORD", blockGroups, id.slot->handle);
        group(100, "AcDbXrecord");
        group(280, 1);
        writeGroup(id);
    }
    for (const SolidTexts::ExactShape& shape : solids.exactShapes()) {
        begin("XRECORD", exactShapes, shape.handle);
        group(100, "AcDbXrecord");
        group(280, 1);
        constexpr int longestLine = 254;
        for (int at = 0; at < shape.digits.size(); at += longestLine) {
            size_t length = std::min<size_t>(longestLine, shape.digits.size() - at);
            group(310, std::string_view(shape.digits.constData() + at, length));
        }
    }
    group(0, "ENDSEC");
}

// Such a file may hold much that we neither read nor write.
bool holdsWorkOfOthers(const QString& path) {
    QFile file(path);
    if (!QFileInfo(file).isFile() || file.size() == 0)
        return false;
    const uchar* bytes = file.open(QIODevice::ReadOnly) ? file.map(0, file.size()) : nullptr;
    return !bytes || !isAsWeWroteIt({reinterpret_cast<const char*>(bytes), size_t(file.size())});
}

} // namespace

bool AcDbDatabase::save(const QString& path, QString* message) {
    auto fail = [&](const QString& why) {
        if (message)
            *message = QStringLiteral("無法保存 %1: %2").arg(path, why);
        return false;
    };
    DrawingWriter writer(*d);
    if (!writer.canBeReadAgain())
        return fail(QStringLiteral("圖塊嵌套過深或過多"));
    QSaveFile file(path);
    // What stands in a buffer until the end may not fit on the disk, and commit() wouldn't notice.
    if (!file.open(QIODevice::WriteOnly | QIODevice::Unbuffered) || !writer.write(file))
        return fail(file.errorString());
    QString copy;
    const bool isChanged = isFileChangedElsewhere() && QFileInfo(path) == QFileInfo(d->fileName);
    if ((isChanged || holdsWorkOfOthers(path)) && !keepSpareCopy(path, copy))
        return fail(QStringLiteral("無法生成文件 ") + copy);
    if (!file.commit())
        return fail(file.errorString());
    QStringList words;
    if (const int meshes = writer.savedAsMeshes())
        words << QStringLiteral("有 %1 個實體的精確外形不能保存,文件中只有其網格。").arg(meshes);
    if (!copy.isEmpty())
        words << (isChanged
                      ? QStringLiteral("別處保存的文件已保留為 ")
                      : QStringLiteral("原文件由其它程序寫成,其中有些內容本程序不能保存;原文件已保留為 ")) +
                     copy;
    if (message && !words.isEmpty())
        *message = words.join(QLatin1Char('\n'));
    d->fileName = path;
    d->fileStamp = stampOfFile(path);
    d->markSaved();
    return true;
}

QByteArray textOfBlocks(DrawingData& drawing) {
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    DrawingWriter(drawing).write(file);
    return file.data().mid(file.data().indexOf("\n2\nBLOCKS\n"));
}

bool AcDbDatabase::saveCopy(const QString& path) const {
    DrawingWriter writer(*d, true);
    QSaveFile file(path);
    return writer.canBeReadAgain() && // as the copy before this one can be
           file.open(QIODevice::WriteOnly | QIODevice::Unbuffered) && writer.write(file) && file.commit();
}
