#include "platform/drawing/database.h"

#include "platform/drawing/drawing_data.h"
#include "platform/drawing/part_hooks.h"
#include "platform/file_bytes.h"
#include "platform/text_encoding.h"

static void place(std::map<quint64, ObjectSlot*>& index, ObjectSlot* slot, bool in) {
    if (in)
        index.emplace_hint(index.end(), slot->order, slot);
    else
        index.erase(slot->order);
}

static const QString* nameOf(const AcDbObject& object) {
    if (object.isKindOf(AcDbBlockTableRecord::GetThisClass()))
        return &static_cast<const AcDbBlockTableRecord&>(object).name;
    if (object.isKindOf(AcDbGroup::GetThisClass()))
        return &static_cast<const AcDbGroup&>(object).name;
    if (object.isKindOf(AcDbSymbolTableRecord::GetThisClass()))
        return &static_cast<const AcDbSymbolTableRecord&>(object).name;
    return nullptr;
}

static QString nameKey(const RuntimeClass& kind, const QString& name) {
    return QLatin1String(kind.name) + QLatin1Char(' ') + name.toLower();
}

DrawingData::DrawingData(AcDbDatabase* drawing) : drawing(drawing), settings(&slots.emplace_back()) {
    settings->data = this;
    settings->erased = false;
    settings->object = std::make_unique<DrawingSettings>();
    settings->object->id = AcDbObjectId(settings);
}

ObjectSlot* DrawingData::find(const RuntimeClass& kind, const QString& name) {
    for (ObjectSlot* slot : maybeRenamed) {
        const QString* now = slot->erased ? nullptr : nameOf(*slot->object);
        if (now)
            byName[nameKey(slot->object->GetRuntimeClass(), *now)] = slot;
    }
    maybeRenamed.clear();
    ObjectSlot* slot = byName.value(nameKey(kind, name));
    bool current = slot && !slot->erased && sameText(*nameOf(*slot->object), name);
    return current ? slot : nullptr;
}

void DrawingData::index(ObjectSlot* slot, bool in) {
    const AcDbObject& object = *slot->object;
    if (object.isKindOf(AcDbEntity::GetThisClass())) {
        place(slot->owner()->members, slot, in);
        if (slot->owner() == modelSpace) {
            handles.touch(slot);
            countByKind[object.GetRuntimeClass().name] += in ? 1 : -1;
            for (const auto& [application, list] : object.allXData())
                place(byApplication[application], slot, in);
        }
        return;
    }
    if (object.isKindOf(AcDbBlockTableRecord::GetThisClass()))
        place(blocks, slot, in);
    if (object.isKindOf(AcDbGroup::GetThisClass())) {
        for (AcDbObjectId member : static_cast<const AcDbGroup&>(object).members)
            place(member.slot->groups, slot, in);
    }
    if (in)
        maybeRenamed.push_back(slot);
}

void DrawingData::indexXData(ObjectSlot* slot, const QString& key) {
    if (slot->erased || slot->owner() != modelSpace)
        return;
    place(byApplication[key], slot, slot->object->hasXData(key));
    handles.touch(slot);
}

void DrawingData::setHighlight(ObjectSlot* slot, bool on) {
    highlightChanged |= highlighted.contains(slot->order) != on;
    place(highlighted, slot, on);
}

void DrawingData::registerApplication(const QString& name) {
    if (applicationKeys.contains(name.toLower()))
        return;
    applicationKeys.insert(name.toLower());
    applications.append(name);
}

ObjectSlot* DrawingData::add(std::unique_ptr<AcDbObject> object, ObjectSlot* owner, quint64 handle) {
    for (const auto& [application, list] : object->allXData()) {
        if (!(*list).empty())
            registerApplication(std::get<QString>((*list)[0].value));
    }
    ObjectSlot* slot = &slots.emplace_back();
    slot->data = this;
    slot->handle = handle && !byHandle.count(handle) ? handle : nextHandle;
    nextHandle = std::max(nextHandle, slot->handle + 1);
    slot->order = nextOrder++;
    slot->noted = part;
    byHandle[slot->handle] = slot;
    object->id = AcDbObjectId(slot);
    object->owner = AcDbObjectId(owner);
    if (object->isKindOf(AcDbGroup::GetThisClass()))
        groups.push_back(slot);
    else if (object->isKindOf(AcDbSymbolTableRecord::GetThisClass()))
        records.push_back(slot);
    slot->object = std::move(object);
    toggle(slot, true);
    return slot;
}

ObjectSlot* DrawingData::addEntity(std::unique_ptr<AcDbEntity> entity, ObjectSlot* block, quint64 handle) {
    if (!find(AcDbLayerTableRecord::GetThisClass(), entity->layer()))
        drawing->addLayer(entity->layer());
    return add(std::move(entity), block, handle);
}

static std::unique_ptr<AcDbDatabase>& workingDrawing() {
    static auto drawing = std::make_unique<AcDbDatabase>();
    return drawing;
}

AcDbDatabase& AcDbDatabase::working() { return *workingDrawing(); }

std::unique_ptr<AcDbDatabase> AcDbDatabase::replaceWorking(std::unique_ptr<AcDbDatabase> next) {
    if (!next)
        next = std::make_unique<AcDbDatabase>();
    workingDrawing()->d->wasWorking = true;
    std::swap(workingDrawing(), next);
    return next;
}

AcDbDatabase::AcDbDatabase() : AcDbDatabase(Empty()) {
    d->supplyUsual();
    // Entities begin here whatever records a new drawing has, so that print-outs with handles stay valid.
    constexpr quint64 firstEntity = 0x100;
    d->nextHandle = firstEntity;
    d->forgetHistory();
}

AcDbDatabase::AcDbDatabase(Empty) : d(std::make_unique<DrawingData>(this)) {}

void DrawingData::supplyUsual() {
    if (modelSpace)
        return;
    modelSpace = drawing->addBlock(QStringLiteral("*Model_Space")).slot;
    paperSpace = drawing->addBlock(QStringLiteral("*Paper_Space")).slot;
    drawing->addLayer(QStringLiteral("0"));

    const std::pair<const char*, std::vector<double>> lineTypes[] = {
        {"Continuous", {}},
        {"Dashed", {12.7, -6.35}},
        {"Hidden", {6.35, -3.175}},
        {"Center", {31.75, -6.35, 6.35, -6.35}},
    };
    for (const auto& [name, dashes] : lineTypes) {
        auto record = std::make_unique<AcDbLinetypeTableRecord>();
        record->name = QLatin1String(name);
        record->dashes = dashes;
        drawing->addRecord(std::move(record));
    }
    auto textStyle = std::make_unique<AcDbTextStyleTableRecord>();
    textStyle->name = QStringLiteral("Standard");
    textStyle->fontFile = QStringLiteral("txt");
    drawing->addRecord(std::move(textStyle));
    auto dimensionStyle = std::make_unique<AcDbDimStyleTableRecord>();
    dimensionStyle->name = QStringLiteral("Standard");
    AcDbObjectId standard = drawing->addRecord(std::move(dimensionStyle));
    registerApplication(QStringLiteral("ACAD"));
    changeSetting().dimensionStyle = standard;
}

AcDbDatabase::~AcDbDatabase() {
    if (!d->wasWorking)
        return;
    // Modules may still hold ids of a drawing that was closed: they name nothing then, but stay safe to ask.
    // (Never freed, since the last drawing is closed when the program ends.)
    static auto& closedDrawings = *new std::vector<std::deque<ObjectSlot>>;
    for (ObjectSlot& slot : d->slots) {
        quint64 handle = slot.handle;
        slot = ObjectSlot();
        slot.handle = handle;
    }
    closedDrawings.push_back(std::move(d->slots));
}

DrawingSettings& DrawingData::changeSetting() {
    note(settings);
    return static_cast<DrawingSettings&>(*settings->object);
}

AcDbObject* AcDbDatabase::open(AcDbObjectId id, AcDb::OpenMode mode) {
    if (id.isErased() || id.database() != this)
        return nullptr;
    if (mode == AcDb::kForWrite)
        d->note(id.slot);
    return id.slot->object.get();
}

static AcDbObjectIdArray livingOf(const std::vector<ObjectSlot*>& slots) {
    AcDbObjectIdArray ids;
    for (ObjectSlot* slot : slots) {
        if (!slot->erased)
            ids.push_back(AcDbObjectId(slot));
    }
    return ids;
}

AcDbObjectId AcDbDatabase::modelSpace() const { return AcDbObjectId(d->modelSpace); }
AcDbObjectId AcDbDatabase::paperSpace() const { return AcDbObjectId(d->paperSpace); }
AcDbObjectIdArray AcDbDatabase::blocks() const { return idsOf(d->blocks); }
AcDbObjectIdArray AcDbDatabase::entities() const { return idsOf(d->modelSpace->members); }

AcDbObjectId AcDbDatabase::addBlock(const QString& name, const AcGePoint3d& origin) {
    QString own = name;
    if (sameText(name, "*U")) {
        do
            own = QStringLiteral("*U%1").arg(d->nextAnonymous++);
        while (!findBlock(own).isNull());
    }
    if (AcDbObjectId existing = findBlock(own); !existing.isNull())
        return existing;
    auto block = std::make_unique<AcDbBlockTableRecord>();
    block->name = own;
    block->origin = origin;
    return AcDbObjectId(d->add(std::move(block)));
}

AcDbObjectId AcDbDatabase::findBlock(const QString& name) const {
    return AcDbObjectId(d->find(AcDbBlockTableRecord::GetThisClass(), name));
}

AcDbObjectId AcDbDatabase::lastEntity() const {
    return d->modelSpace->members.empty() ? AcDbObjectId()
                                          : AcDbObjectId(d->modelSpace->members.rbegin()->second);
}

AcDbObjectIdArray AcDbDatabase::entitiesAfter(AcDbObjectId last) const {
    const auto& members = d->modelSpace->members;
    AcDbObjectIdArray ids;
    for (auto next = members.upper_bound(last.isNull() ? 0 : last.slot->order); next != members.end(); ++next)
        ids.push_back(AcDbObjectId(next->second));
    return ids;
}

AcDbObjectIdArray AcDbDatabase::entitiesWithXData(const QString& application) const {
    auto found = d->byApplication.find(application.toLower());
    return found == d->byApplication.end() ? AcDbObjectIdArray() : idsOf(found->second);
}

AcDbObjectIdArray AcDbDatabase::entitiesNear(const AcDbExtents& box) const {
    AcDbObjectIdArray ids;
    for (ObjectSlot* slot : d->nearby.find(box, d->modelSpace))
        ids.push_back(AcDbObjectId(slot));
    return ids;
}

bool AcDbDatabase::holdsAny(const RuntimeClass& kind) const { return d->countByKind[kind.name] > 0; }

AcDbObjectIdArray AcDbDatabase::highlightedEntities() const { return idsOf(d->highlighted); }

AcDbObjectId AcDbDatabase::append(std::unique_ptr<AcDbEntity> entity) {
    return entity ? AcDbObjectId(d->addEntity(std::move(entity), d->modelSpace)) : AcDbObjectId();
}

bool AcDbDatabase::erase(AcDbObjectId id) {
    bool needed = id == modelSpace() || id == paperSpace() || id == findLayer(QStringLiteral("0"));
    if (id.isErased() || id.database() != this || needed)
        return false;
    d->toggle(id.slot);
    return true;
}

AcDbObjectId AcDbDatabase::objectByHandle(const QString& hexadecimal) const {
    bool isNumber = false;
    auto found = d->byHandle.find(hexadecimal.toULongLong(&isNumber, 16));
    bool living = isNumber && found != d->byHandle.end() && !found->second->isGone();
    return living ? AcDbObjectId(found->second) : AcDbObjectId();
}

AcDbObjectId AcDbDatabase::addLayer(const QString& name, bool frozen) {
    auto layer = std::make_unique<AcDbLayerTableRecord>();
    layer->name = name;
    layer->frozen = frozen;
    return addRecord(std::move(layer));
}

AcDbObjectId AcDbDatabase::findLayer(const QString& name) const {
    return AcDbObjectId(d->find(AcDbLayerTableRecord::GetThisClass(), name));
}

QStringList AcDbDatabase::layerNames() const {
    QStringList names;
    for (AcDbObjectId id : records<AcDbLayerTableRecord>())
        names.append(AcDbObjectPointer<AcDbLayerTableRecord>(id)->name);
    return names;
}

bool AcDbDatabase::isLayerFrozen(const QString& name) const {
    AcDbObjectPointer<AcDbLayerTableRecord> layer(findLayer(name));
    return layer && layer->frozen;
}

QString AcDbDatabase::currentLayer() const { return d->setting().currentLayer; }

bool AcDbDatabase::setCurrentLayer(const QString& name) {
    AcDbObjectPointer<AcDbLayerTableRecord> layer(findLayer(name));
    if (!layer)
        return false;
    if (currentLayer() != layer->name)
        d->changeSetting().currentLayer = layer->name;
    return true;
}

AcDbObjectId AcDbDatabase::addRecord(std::unique_ptr<AcDbSymbolTableRecord> record) {
    if (!record || record->name.isEmpty())
        return {};
    ObjectSlot* existing = d->find(record->GetRuntimeClass(), record->name);
    return AcDbObjectId(existing ? existing : d->add(std::move(record)));
}

AcDbObjectId AcDbDatabase::findRecord(const RuntimeClass& kind, const QString& name) const {
    return AcDbObjectId(d->find(kind, name));
}

AcDbObjectIdArray AcDbDatabase::records(const RuntimeClass& kind) const {
    AcDbObjectIdArray ids = livingOf(d->records);
    std::erase_if(ids, [&](AcDbObjectId id) { return !id.slot->object->isKindOf(kind); });
    return ids;
}

AcDbObjectId AcDbDatabase::currentDimensionStyle() const {
    AcDbObjectId style = d->setting().dimensionStyle;
    return style.isErased() ? findRecord<AcDbDimStyleTableRecord>(QStringLiteral("Standard")) : style;
}

void AcDbDatabase::setCurrentDimensionStyle(AcDbObjectId style) {
    if (style != d->setting().dimensionStyle && AcDbObjectPointer<AcDbDimStyleTableRecord>(style))
        d->changeSetting().dimensionStyle = style;
}

const AcGeMatrix3d& AcDbDatabase::userSystem() const { return d->setting().userSystem; }

void AcDbDatabase::setUserSystem(const AcGeMatrix3d& toWorld) {
    if (toWorld != userSystem())
        d->changeSetting().userSystem = toWorld;
}

bool AcDbDatabase::registerApplication(const QString& name) {
    if (!name.isEmpty())
        d->registerApplication(name);
    return !name.isEmpty();
}

bool AcDbDatabase::isRegistered(const QString& name) const {
    return d->applicationKeys.contains(name.toLower());
}
QStringList AcDbDatabase::applications() const { return d->applications; }

AcDbObjectId AcDbDatabase::addGroup(const QString& name, const QString& description) {
    auto group = std::make_unique<AcDbGroup>();
    group->description = description;
    group->name = name.startsWith(QLatin1Char('*')) ? QString() : name;
    while (group->name.isEmpty() || !findGroup(group->name).isNull())
        group->name = QStringLiteral("*A%1").arg(d->nextAnonymous++);
    return AcDbObjectId(d->add(std::move(group)));
}

AcDbObjectId AcDbDatabase::findGroup(const QString& name) const {
    return AcDbObjectId(d->find(AcDbGroup::GetThisClass(), name));
}

AcDbObjectIdArray AcDbDatabase::groups() const { return livingOf(d->groups); }

AcDbObjectIdArray AcDbDatabase::groupsOf(AcDbObjectId entity) const {
    return entity.isErased() ? AcDbObjectIdArray() : idsOf(entity.slot->groups);
}

bool AcDbDatabase::orthomode() const { return d->orthomode; }
void AcDbDatabase::setOrthomode(bool on) { d->orthomode = on; }

std::unordered_set<AcDbObjectId> AcDbDatabase::takeBlocksWithMeshes() {
    return std::exchange(d->blocksWithMeshes, {});
}

PartHooks& partHooks() {
    static PartHooks hooks;
    return hooks;
}

bool isUnseen(const AcDbEntity& member) {
    if (!sameText(member.layer(), partHooks().unseenLayer))
        return false;
    const AcDbObjectPointer<AcDbBlockTableRecord> block(member.ownerId());
    return block && block->isBuilt;
}

int AcDbDatabase::partCount() const {
    const auto parts = d->byApplication.find(partHooks().application.toLower());
    return parts == d->byApplication.end() ? 0 : int(parts->second.size());
}

int AcDbDatabase::partsLost() const { return d->partsLost; }
int AcDbDatabase::furnitureLost() const { return d->furnitureLost; }

QString AcDbDatabase::fileName() const { return d->fileName; }
void AcDbDatabase::setFileName(const QString& path) { d->fileName = path; }
bool AcDbDatabase::isModified() const { return d->isModified(); }
QString AcDbDatabase::fileStamp() const { return d->fileStamp; }
bool AcDbDatabase::isFileChangedElsewhere() const {
    const QString now = stampOfFile(d->fileName);
    return !d->fileStamp.isEmpty() && !now.isEmpty() && now != d->fileStamp;
}
void AcDbDatabase::standFor(const QString& path, const QString& stamp) {
    d->closeStep();
    reportChanges();
    d->forgetHistory(); // nothing was done yet that the user could take back
    d->fileName = path;
    d->fileStamp = stamp;
    d->saved.reset();
}
