/*
 * Reads a part from its entity's extended data, rebuilds its block and writes the data back. A
 * rebuild runs through BuildEntity: PrepareObject fills the entity lists, MakeEntity turns them
 * into an anonymous block and points the reference at it, and WriteLists stores the design on that
 * reference. The id ties these steps together: null means that a new reference is made, otherwise
 * the old one is kept and gets the new block. The setters change the object alone unless a rebuild
 * is asked for, while layer, colour and visibility go straight to the entity.
 */
#include "kivadd/model/furniture_part.h"

#include "kivadd/shell/blocks/attribute_commands.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/part_log.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/one_line.h"

#include <algorithm>
#include <map>

using EntityPointer = AcDbObjectPointer<AcDbEntity>;

static const QString partData = "KIV_FURPART";

// Older releases stored this text for a part without a number.
static QString partNumber(const QString& text) {
    // SetPartNo comes through here too, so a user who enters "NULL" clears the number. Of a text
    // with 70 characters the first 59 stay.
    return sameText(text, "NULL") ? QString() : text.left(FurniturePart::NameWidth);
}

QDebug operator<<(QDebug log, const FurniturePart& part) {
    return log << qPrintable(part.ClassName()) << part.name << qPrintable(part.GetPartHandle());
}

FurniturePart::FurniturePart() = default;

FurniturePart::~FurniturePart() = default;

bool FurniturePart::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    return FromObjectId(entity, rest);
}

// The id is taken before anything is checked, so the object holds it even when the answer is
// false.
bool FurniturePart::FromObjectId(AcDbObjectId entity, XDataReader& rest) {
    id = entity;
    const EntityPointer object(entity);
    if (!object || !object->hasXData(partData))
        return false;
    const ResbufList& list = object->xData(partData);
    // The members named with alsoStore are read here, before the items that every part begins
    // with.
    rest = XDataReader(list, 0, laterItems.read(list));
    return ReadFurniturePartxData(rest);
}

// Reads in the order in which PrepareXData writes; a change to one needs the same change in the
// other. The members are set only after the whole start has been read, so a list that is too short
// leaves them as they were.
bool FurniturePart::ReadFurniturePartxData(XDataReader& list) {
    list.text(XCode::Application);
    list.text(); // "FurniturePart"
    const QString storedName = list.text(), storedNumber = list.text();
    list.text(); // the class, which the part factory has read
    const QString storedHandle = list.text(XCode::Handle);
    if (!list.ok())
        return false;
    name = storedName.left(NameWidth);
    partNo = partNumber(storedNumber);
    upperHandle = storedHandle.left(HandleWidth);
    return true;
}

void FurniturePart::tidyNames() {
    for (QString* text : {&name, &partNo})
        *text = onOneLine(*text).trimmed();
}

ResbufList FurniturePart::PrepareXData() const {
    return {{XCode::Application, partData},     {XCode::Text, "FurniturePart"},
            resbuf(XCode::Text, name).unseen(), resbuf(XCode::Text, partNo).unseen(),
            {XCode::Text, UpClassName()},       resbuf(XCode::Handle, upperHandle).unseen()};
}

// Neither a base nor a derived class has to know the names of the other's members.
void FurniturePart::alsoStore(const char* member, const StoredItem& item, Sight sight, Written written) {
    // The key compares addresses, not texts, so `member` has to point to a text that stays as it
    // is, such as a literal.
    thread_local std::map<std::pair<const char*, const char*>, QString> names; // each part asks for them
    QString& name = names[{GetRuntimeClass().name, member}];
    // While a constructor runs, GetRuntimeClass gives the class of that constructor, not the final
    // one. A base and a derived class may therefore both store a member "depth" without a clash.
    if (name.isEmpty())
        name = ClassName() + '.' + member;
    laterItems.add(name, item, sight == Sight::Seen, written == Written::IfChanged);
}

ResbufList FurniturePart::PartList() const {
    ResbufList list = PrepareXData();
    // An empty list stays empty, since WriteLists takes that as a failure; added items would hide
    // it.
    if (!list.empty())
        laterItems.appendTo(list);
    return list;
}

std::vector<ResbufList> FurniturePart::PrepareLists() const {
    std::vector<ResbufList> lists = OtherLists();
    // WriteLists relies on the part's own list being the first.
    lists.insert(lists.begin(), PartList());
    return lists;
}

bool FurniturePart::setXData(const ResbufList& list) {
    const EntityPointer entity(id, AcDb::kForWrite);
    return entity && entity->setXData(list);
}

// Without a first list nothing is written and the answer is false. Other empty lists are skipped,
// and writing stops at the first list that the entity doesn't take.
bool FurniturePart::WriteLists() {
    const std::vector<ResbufList> lists = PrepareLists();
    return !lists.front().empty() && std::ranges::all_of(lists, [this](const ResbufList& list) {
        return list.empty() || setXData(list);
    });
}

// Every rebuild leaves the part's former block behind. They are cleared away in one go, which takes a look at
// all parts and so waits until there are as many.
static void clearBlocksLeftBehind() {
    constexpr int kOftenEnough = 31;
    static int leftBehind = 0;
    AcDbDatabase& drawing = AcDbDatabase::working();
    // With 10 parts in the drawing the 31st call clears, with 200 parts the 200th.
    if (++leftBehind < std::max(kOftenEnough, drawing.partCount()))
        return;
    drawing.purgeBlocks(true);
    leftBehind = 0;
}

// Each line goes before the earlier ones, so places counted from the end stay valid: the first
// line gets 1, the second gets 2 and stands before it, and the first is still the last.
int FurniturePart::keep(std::unique_ptr<AcDbEntity> line) {
    keptLines.insert(keptLines.begin(), std::move(line));
    return int(keptLines.size());
}

int FurniturePart::keep(const Curve& line) {
    std::unique_ptr<AcDbCurve> entity = AcDbCurve::create(line);
    kiv_SetObjLayer(entity.get(), "Hidden", true);
    return keep(std::move(entity));
}

bool FurniturePart::MakeEntity() {
    AcDbObjectId block;
    if (!MakeAnonymousBlock(entities, {}, attributes, block))
        return false;
    {
        // The inner block closes the record before the reference is opened and pointed at it.
        const AcDbObjectPointer<AcDbBlockTableRecord> record(block, AcDb::kForWrite);
        record->isBuilt = true;
        // The lines go behind the entities that are in the block already, as the places given by
        // keep() require. The exchange leaves the part's own list empty, as the record now owns
        // them.
        for (std::unique_ptr<AcDbEntity>& line : std::exchange(keptLines, {}))
            record->append(std::move(line));
    }
    const bool isNew = id.isNull();
    if (isNew)
        id = AcDbDatabase::working().append(std::make_unique<AcDbBlockReference>(block));
    const AcDbObjectPointer<AcDbBlockReference> reference(id, AcDb::kForWrite);
    if (!reference)
        return false;
    // The block stands where the part is by now, so what moved the reference there is done with.
    DeleteBlockRefAttributes(*reference);
    reference->block = block;
    reference->position = {};
    reference->rotation = 0;
    reference->normal = AcGeVector3d::kZAxis;
    reference->scale = {};
    // Only now are the old attributes gone and does the reference name the new block.
    AppendBlockAttributes(block, *reference);

    // A new part has no former block to leave behind.
    if (!isNew)
        clearBlocksLeftBehind();
    return true;
}

// The lists are emptied first because the same object may be rebuilt several times, and what an
// earlier run left would get into the new block. The data comes last: setXData opens the entity by
// the id, which a new part gets only in MakeEntity.
bool FurniturePart::BuildEntity() {
    DrawingAttempt attempt;
    const AcDbObjectId former = id;
    entities.clear();
    attributes.clear();
    keptLines.clear();
    PrepareObject();
    const bool made = MakeEntity() && !id.isNull();
    if (made && former.isNull()) {
        setLayer();
        setColor();
    }
    if (made && WriteLists()) {
        attempt.keep();
        return true;
    }
    // A part that was new has a null id again, so the next attempt also starts with a new
    // reference.
    id = former;
    qCDebug(partLog) << *this << "can't be built:"
                     << (made ? "the drawing doesn't take its lists"
                              : "nothing to make it of, or its entity can't be opened");
    return false;
}

// A failure is told once: its name goes into the list while there is one, otherwise the user gets
// a message at once.
bool FurniturePart::Rebuild() {
    const bool done = BuildEntity();
    if (!done && unbuilt)
        *unbuilt += name;
    else if (!done)
        reportFault("\n無法生成 " + name);
    return done;
}

bool FurniturePart::RebuildData() { return Rebuild(); }

bool FurniturePart::SetName(const QString& text, bool rebuild) {
    name = text.left(NameWidth);
    if (rebuild)
        RebuildData();
    return true;
}

bool FurniturePart::SetPartNo(const QString& text, bool rebuild) {
    partNo = partNumber(text);
    if (rebuild)
        RebuildData();
    return true;
}

QString FurniturePart::GetPartHandle() const { return EntityPointer(id) ? id.handle() : QString(); }

int FurniturePart::colorIndex() const {
    const EntityPointer entity(id);
    return entity ? entity->colorIndex() : 0;
}

QString FurniturePart::Layer() const {
    const EntityPointer entity(id);
    return entity ? entity->layer() : QString();
}

AcDb::Visibility FurniturePart::visibility() const {
    const EntityPointer entity(id);
    return entity ? entity->visibility() : AcDb::kInvisible;
}

// Factors (-1, 1, 1) give -1 and count as mirrored, (-1, -1, 1) give 1 and don't. What is no block
// reference is never mirrored.
bool FurniturePart::isMirrored(AcDbObjectId entity) {
    const AcDbObjectPointer<AcDbBlockReference> reference(entity);
    // Two factors below zero are half a turn.
    return reference && reference->scale.sx * reference->scale.sy * reference->scale.sz < 0;
}

bool FurniturePart::setVisibility(AcDb::Visibility visibility) {
    const EntityPointer entity(id, AcDb::kForWrite);
    if (entity)
        entity->setVisibility(visibility);
    return bool(entity);
}

// The answer says whether the entity can be opened, not whether its colour has changed.
bool FurniturePart::setColorIndex(int index) {
    kiv_SetObjColor(id, index);
    return bool(EntityPointer(id));
}

bool FurniturePart::setLayer(const QString& layer) {
    if (!EntityPointer(id))
        return false;
    kiv_SetObjLayer(id, layer, false);
    return true;
}

bool FurniturePart::highlight() const {
    const EntityPointer entity(id);
    if (entity)
        entity->highlight();
    return bool(entity);
}

bool FurniturePart::unhighlight() const {
    const EntityPointer entity(id);
    if (entity)
        entity->unhighlight();
    return bool(entity);
}

// SetName answers true whatever its own rebuild gives. The rebuild is therefore called here, so
// that its result reaches the caller.
bool FurniturePart::ModifyPartName() {
    CPartNameDlg dialog;
    dialog.name = GetName();
    return dialog.exec() == Dialog::OK && SetName(dialog.name, false) && RebuildData();
}

bool FurniturePart::ModifyPartNo() {
    CPartNoDlg dialog;
    dialog.text = GetPartNo();
    return dialog.exec() == Dialog::OK && SetPartNo(dialog.text, false) && RebuildData();
}

bool FurniturePart::ModifyColor() {
    int chosen = colorIndex();
    return acedSetColorDialog(chosen, true) && setColorIndex(chosen);
}

bool FurniturePart::ModifyLayer() {
    QString chosen = Layer();
    return pickLayer(chosen) && setLayer(chosen);
}
