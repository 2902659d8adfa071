// Copies within a drawing and between drawings.

#include "platform/drawing/cloning.h"

#include "platform/drawing/dimension_variables.h"
#include "platform/drawing/drawing_data.h"
#include "platform/drawing/foreign_entity.h"
#include "platform/drawing/part_hooks.h"
#include "platform/text_encoding.h"

#include <QCryptographicHash>
#include <set>
#include <unordered_map>

QString numberedName(const QString& name, int number) {
    return number == 1 ? name : QStringLiteral("%1_%2").arg(name).arg(number);
}

// Copies entities with everything they refer to. Styles that the target has under the same name are used as
// they are, but for those of dimensions, whose factors make other numbers: these and blocks are used where
// they look the same. Anonymous blocks are always copied.
class Cloner {
public:
    Cloner(const DrawingData& from, DrawingData& to) : from(from), to(to) {
        if (&from != &to)
            to.foreignClasses.insert(from.foreignClasses.begin(), from.foreignClasses.end());
    }
    explicit Cloner(AcDbDatabase& within) : Cloner(*within.d, *within.d) {}

    AcDbObjectIdArray copyInto(ObjectSlot* block, const AcDbObjectIdArray& ids,
                               const AcGeMatrix3d* matrix = nullptr);
    void copyGroups();
    void linkHandles();    // at the end, when all copies are there
    void copyUsualStyle(); // into a new drawing, where nothing has it yet

    // Where a block finds its like under its name. Otherwise null, and the name becomes one that is free in
    // both drawings. Anonymous blocks have none.
    AcDbObjectId findAlike(QString& name, AcDbObjectId block);

private:
    const DrawingData& from;
    DrawingData& to;
    // Of blocks of both that have been compared. One that is being filled has none: it is like no other yet,
    // and may be the one that will show the block that is looked for.
    std::unordered_map<ObjectSlot*, QString> contents;
    Cloner* comparing = nullptr; // whose blocks this one only makes comparable
    std::unordered_map<ObjectSlot*, ObjectSlot*> copies;
    std::unordered_map<AcDbObjectId, AcDbObjectId> dimensionStyles;
    std::vector<ObjectSlot*> made;

    void copyReferences(AcDbEntity& entity, bool isOfPart = false);
    AcDbObjectId copyRecord(AcDbObjectId record);
    AcDbObjectId copyDimensionStyle(AcDbObjectId style);
    AcDbObjectId copyNamed(AcDbObjectId object);
    void copyForeign(AcDbForeignEntity& entity);
    void linkGroups(std::vector<ForeignGroup>& groups);
    void linkHandle(resbuf& item);
    AcDbObjectId copyBlock(AcDbObjectId block);
    QString contentOf(AcDbObjectId block);
};

AcDbObjectId Cloner::findAlike(QString& name, AcDbObjectId block) {
    if (name.startsWith(QLatin1Char('*')))
        return {};
    const QString wanted = name;
    for (int number = 1;; name = numberedName(wanted, ++number)) {
        const AcDbObjectId known = to.drawing->findBlock(name), namesake = from.drawing->findBlock(name);
        if (known.isNull() && (namesake.isNull() || namesake == block))
            return {};
        if (!known.isNull() && known.slot->members.size() == block.slot->members.size() &&
            contentOf(known) == contentOf(block))
            return known;
    }
}

// The same text for blocks that look the same, whatever they are called. Those inside are called by their
// own content there, so each is looked at once.
QString Cloner::contentOf(AcDbObjectId id) {
    const auto [known, isNew] = contents.try_emplace(id.slot);
    QString& content = known->second;
    if (isNew) {
        const AcDbObjectPointer<AcDbBlockTableRecord> block(id);
        AcDbDatabase alone;
        const AcDbObjectId copy = alone.addBlock(QStringLiteral("content"), block->origin);
        AcDbObjectPointer<AcDbBlockTableRecord>(copy, AcDb::kForWrite)->external = block->external;
        Cloner cloner(*id.slot->data, *alone.d);
        cloner.comparing = this;
        cloner.copyInto(copy.slot, block->entities());
        cloner.copyGroups();
        cloner.linkHandles();
        content = QCryptographicHash::hash(textOfBlocks(*alone.d), QCryptographicHash::Sha1).toHex();
    }
    return content;
}

AcDbObjectId Cloner::copyRecord(AcDbObjectId record) {
    if (AcDbObjectPointer<AcDbDimStyleTableRecord>(record))
        return copyDimensionStyle(record);
    const AcDbObjectPointer<AcDbSymbolTableRecord> original(record);
    if (!original || comparing)
        return {};
    std::unique_ptr<AcDbObject> copy = original->copy();
    return to.drawing->addRecord(
        std::unique_ptr<AcDbSymbolTableRecord>(static_cast<AcDbSymbolTableRecord*>(copy.release())));
}

AcDbObjectId Cloner::copyDimensionStyle(AcDbObjectId id) {
    const auto [known, isNew] = dimensionStyles.try_emplace(id);
    if (!isNew)
        return known->second;
    const AcDbObjectPointer<AcDbDimStyleTableRecord> original(id);
    auto copy = std::make_unique<AcDbDimStyleTableRecord>(*original);
    const QString look = lookOf(*original);
    const auto isTaken = [&] {
        const AcDbObjectPointer<AcDbDimStyleTableRecord> namesake(
            to.drawing->findRecord<AcDbDimStyleTableRecord>(copy->name));
        return namesake && lookOf(*namesake) != look;
    };
    if (comparing)
        copy->name = look;
    for (int number = 1; isTaken();)
        copy->name = numberedName(original->name, ++number);
    copyRecord(from.drawing->findRecord<AcDbTextStyleTableRecord>(copy->textStyle));
    return known->second = to.drawing->addRecord(std::move(copy));
}

void Cloner::copyUsualStyle() {
    const AcDbObjectPointer<AcDbDimStyleTableRecord> copy(to.drawing->currentDimensionStyle(),
                                                          AcDb::kForWrite),
        usual(from.drawing->findRecord<AcDbDimStyleTableRecord>(copy->name));
    if (!usual)
        return;
    copyRecord(from.drawing->findRecord<AcDbTextStyleTableRecord>(usual->textStyle));
    copy->variables = usual->variables;
    copy->textStyle = usual->textStyle;
}

AcDbObjectId Cloner::copyBlock(AcDbObjectId id) {
    AcDbObjectPointer<AcDbBlockTableRecord> block(id);
    if (!block)
        return {};
    if (auto found = copies.find(id.slot); found != copies.end())
        return AcDbObjectId(found->second);
    if (comparing)
        return to.drawing->addBlock(comparing->contentOf(id));
    QString name = block->isAnonymous() ? QStringLiteral("*U") : block->name;
    const AcDbObjectId existing = findAlike(name, id);
    const AcDbObjectId copy = existing.isNull() ? to.drawing->addBlock(name, block->origin) : existing;
    copies[id.slot] = copy.slot;
    if (existing.isNull()) {
        copy.slot->object->extendedData = block->extendedData;
        auto& record = static_cast<AcDbBlockTableRecord&>(*copy.slot->object);
        record.external = block->external;
        record.isBuilt = block->isBuilt;
        copyInto(copy.slot, block->entities());
        if (from.blocksWithMeshes.contains(id))
            to.blocksWithMeshes.insert(copy);
    }
    return copy;
}

// A style or a block. Other entities don't come along: what has their handles would be a stranger.
AcDbObjectId Cloner::copyNamed(AcDbObjectId object) {
    const bool isSpace = object.slot == from.modelSpace || object.slot == from.paperSpace;
    const AcDbObjectPointer<AcDbBlockTableRecord> block(object);
    return block && !isSpace ? copyBlock(object) : copyRecord(object);
}

void Cloner::linkGroups(std::vector<ForeignGroup>& groups) {
    for (ForeignGroup& group : groups) {
        if (group.namesObject()) {
            const AcDbObjectId copy =
                copyNamed(from.drawing->objectByHandle(QString::fromStdString(group.text)));
            group.text = copy.isNull() ? "0" : copy.handle().toStdString();
        }
        if (!group.object)
            continue;
        auto object = std::make_shared<ForeignObject>(*group.object);
        linkGroups(object->groups);
        group.object = std::move(object);
    }
}

// Such an entity calls its styles by name.
void Cloner::copyForeign(AcDbForeignEntity& entity) {
    constexpr int textStyle = 7, dimensionStyle = 3;
    entity.block = copyBlock(entity.block);
    linkGroups(entity.groups);
    for (ForeignGroup& group : entity.groups) {
        const QString name = QString::fromStdString(group.text);
        if (group.code == textStyle)
            copyRecord(from.drawing->findRecord<AcDbTextStyleTableRecord>(name));
        if (group.code != dimensionStyle)
            continue;
        const AcDbObjectPointer<AcDbDimStyleTableRecord> style(
            copyRecord(from.drawing->findRecord<AcDbDimStyleTableRecord>(name)));
        if (style)
            group.text = style->name.toStdString();
    }
}

void Cloner::copyReferences(AcDbEntity& entity, bool isOfPart) {
    if (!comparing) {
        const AcDbObjectId layer = from.drawing->findLayer(entity.layer()), copy = copyRecord(layer);
        if (const AcDbObjectPointer<AcDbLayerTableRecord> record(layer); record) {
            copyRecord(from.drawing->findRecord<AcDbLinetypeTableRecord>(record->linetype));
            // Here it may be frozen since parts have it, too.
            if (!record->frozen && !isOfPart && sameText(entity.layer(), partHooks().unseenLayer))
                AcDbObjectPointer<AcDbLayerTableRecord>(copy, AcDb::kForWrite)->frozen = false;
        }
        copyRecord(from.drawing->findRecord<AcDbLinetypeTableRecord>(entity.linetype()));
    }
    if (entity.isKindOf(AcDbText::GetThisClass())) {
        copyRecord(
            from.drawing->findRecord<AcDbTextStyleTableRecord>(static_cast<AcDbText&>(entity).textStyle));
    } else if (entity.isKindOf(AcDbAlignedDimension::GetThisClass())) {
        AcDbObjectId& style = static_cast<AcDbAlignedDimension&>(entity).dimensionStyle;
        style = copyRecord(style);
    } else if (entity.isKindOf(AcDbRadialDimension::GetThisClass())) {
        AcDbObjectId& style = static_cast<AcDbRadialDimension&>(entity).dimensionStyle;
        style = copyRecord(style);
    } else if (entity.isKindOf(AcDbForeignEntity::GetThisClass())) {
        copyForeign(static_cast<AcDbForeignEntity&>(entity));
    } else if (entity.isKindOf(AcDbBlockReference::GetThisClass())) {
        auto& reference = static_cast<AcDbBlockReference&>(entity);
        reference.block = copyBlock(reference.block);
        for (AcDbAttribute& attribute : reference.attributes)
            copyReferences(attribute);
    }
}

static void makeDataSpare(AcDbEntity& copy) {
    ResbufList data = copy.xData(partHooks().countedData);
    if (data.empty())
        return;
    copy.setXData({data.front()}); // which takes it off
    data.front().value = partHooks().spareData;
    copy.setXData(data);
}

AcDbObjectIdArray Cloner::copyInto(ObjectSlot* block, const AcDbObjectIdArray& ids,
                                   const AcGeMatrix3d* matrix) {
    AcDbObjectIdArray result;
    contents[block].clear();
    for (AcDbObjectId id : ids) {
        AcDbObjectPointer<AcDbEntity> entity(id);
        if (!entity)
            continue;
        std::unique_ptr<AcDbEntity> copy =
            matrix ? entity->transformedCopy(*matrix)
                   : std::unique_ptr<AcDbEntity>(static_cast<AcDbEntity*>(entity->copy().release()));
        if (!copy)
            continue;
        if (&from != &to)
            copyReferences(*copy, isUnseen(*entity));
        else if (id.slot->owner() == block)
            makeDataSpare(*copy);
        ObjectSlot* slot = to.addEntity(std::move(copy), block);
        copies[id.slot] = slot;
        made.push_back(slot);
        result.push_back(AcDbObjectId(slot));
    }
    contents.erase(block);
    return result;
}

void Cloner::copyGroups() {
    AcDbObjectIdArray originals;
    for (const auto& [original, copy] : copies)
        originals.push_back(AcDbObjectId(original));
    for (AcDbObjectId id : groupsHolding(originals)) {
        AcDbObjectPointer<AcDbGroup> original(id);
        AcDbObjectIdArray members;
        for (AcDbObjectId member : original->entities()) {
            if (auto found = copies.find(member.slot); found != copies.end())
                members.push_back(AcDbObjectId(found->second));
        }
        if (members.empty())
            continue;
        AcDbObjectPointer<AcDbGroup> copy(to.drawing->addGroup(original->name, original->description),
                                          AcDb::kForWrite);
        copy->selectable = original->selectable;
        for (const auto& [application, list] : original->allXData()) {
            to.registerApplication(std::get<QString>((*list)[0].value));
            copy->setXData(*list);
        }
        for (AcDbObjectId member : members)
            copy->append(member);
    }
}

static std::set<TextHandleFinder>& textHandleFinders() {
    static std::set<TextHandleFinder> all;
    return all;
}

void registerTextHandle(TextHandleFinder finder) { textHandleFinders().insert(finder); }

// A handle in the data of a copy names the copy of what it named; one from another drawing that has no copy
// here would name a stranger, also when what it named has been erased.
void Cloner::linkHandle(resbuf& item) {
    QString* text = std::get_if<QString>(&item.value);
    if (!text || text->toULongLong(nullptr, 16) == 0)
        return;
    const AcDbObjectId named = from.drawing->objectByHandle(*text);
    if (auto found = copies.find(named.slot); found != copies.end())
        *text = AcDbObjectId(found->second).handle();
    else if (&from != &to)
        text->clear();
}

void Cloner::linkHandles() {
    for (ObjectSlot* slot : made) {
        for (auto& [application, shared] : slot->object->extendedData) {
            ResbufList& list = shared.toChange();
            for (resbuf& item : list)
                if (item.code == XCode::Handle)
                    linkHandle(item);
            for (const TextHandleFinder find : textHandleFinders())
                if (resbuf* item = find(list))
                    linkHandle(*item);
        }
    }
}

AcDbObjectIdArray AcDbDatabase::deepClone(const AcDbObjectIdArray& ids, AcDbObjectId intoBlock) {
    AcDbObjectPointer<AcDbBlockTableRecord> block(intoBlock);
    if (!block || intoBlock.database() != this)
        return {};
    Cloner cloner(*this);
    AcDbObjectIdArray copies = cloner.copyInto(intoBlock.slot, ids);
    cloner.linkHandles();
    return copies;
}

AcDbObjectId AcDbDatabase::cloneWithMatrix(AcDbObjectId id, const AcGeMatrix3d& matrix) {
    Cloner cloner(*this);
    AcDbObjectIdArray copies = cloner.copyInto(d->modelSpace, {id}, &matrix);
    return copies.empty() ? AcDbObjectId() : copies[0];
}

bool appendPieces(AcDbDatabase& drawing, const AcDbEntity& entity, size_t* missing) {
    if (!entity.isKindOf(AcDbBlockReference::GetThisClass())) {
        EntityList pieces = entity.explode();
        for (auto& piece : pieces)
            drawing.append(std::move(piece));
        return !pieces.empty();
    }
    const auto& reference = static_cast<const AcDbBlockReference&>(entity);
    const AcDbObjectPointer<AcDbBlockTableRecord> block(reference.block);
    if (!block)
        return false;
    const AcGeMatrix3d matrix = reference.blockTransform();
    Cloner cloner(drawing);
    const AcDbObjectIdArray pieces = cloner.copyInto(drawing.modelSpace().slot, block->entities(), &matrix);
    cloner.copyGroups();
    cloner.linkHandles();
    if (const auto linkAgain = partHooks().linkAgain)
        linkAgain(pieces);
    if (missing)
        *missing += block->entities().size() - pieces.size();
    return !pieces.empty();
}

// What the drawing shows under that name keeps its look.
AcDbObjectId AcDbDatabase::insert(const QString& blockName, const AcDbDatabase& source) {
    if (blockName.isEmpty() || &source == this)
        return {};
    QString name = blockName;
    Cloner cloner(*source.d, *d);
    if (const AcDbObjectId known = cloner.findAlike(name, source.modelSpace()); !known.isNull())
        return known;
    const AcDbObjectId block =
        addBlock(name, AcDbObjectPointer<AcDbBlockTableRecord>(source.modelSpace())->origin);
    cloner.copyInto(block.slot, source.entities());
    cloner.copyGroups();
    cloner.linkHandles();
    return block;
}

AcDbObjectIdArray AcDbDatabase::insertExploded(const AcDbDatabase& source, const AcGeMatrix3d& matrix) {
    AcDbObjectPointer<AcDbBlockTableRecord> space(source.modelSpace());
    if (&source == this)
        return {};
    AcGeMatrix3d fromBase = matrix * AcGeMatrix3d::translation(AcGePoint3d{} - space->origin);
    Cloner cloner(*source.d, *d);
    AcDbObjectIdArray copies = cloner.copyInto(d->modelSpace, source.entities(), &fromBase);
    cloner.copyGroups();
    cloner.linkHandles();
    return copies;
}

std::unique_ptr<AcDbDatabase> AcDbDatabase::wblock(const AcDbObjectIdArray& ids,
                                                   const AcGePoint3d& base) const {
    auto target = std::make_unique<AcDbDatabase>();
    target->d->linetypeScale = d->linetypeScale;
    AcDbObjectPointer<AcDbBlockTableRecord>(target->modelSpace(), AcDb::kForWrite)->origin = base;
    Cloner cloner(*d, *target->d);
    cloner.copyUsualStyle();
    cloner.copyInto(target->d->modelSpace, ids);
    cloner.copyGroups();
    cloner.linkHandles();
    target->d->forgetHistory();
    return target;
}
