/*
 * Keeps a column's stored items, sockets and height in step with its entity in the drawing.
 * Reading and writing both go through exchange(), so one sequence of calls sets the stored layout,
 * and a version number lets older entities be read. ChangeHeight stretches the entity and alters
 * the field but stores nothing; ModifyColoum and the edit of the height row write the items
 * afterwards. Columns of a particular style may come from a registered factory, with the plain
 * class as the fallback.
 */
#include "kivoffice/screens/columns/column.h"

#include "kivadd/model/attribute_rows.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/screens/columns/assembly.h"
#include "kivoffice/screens/styles/screen_styles.h"
#include "platform/drawing/database.h"

namespace {

const QString kColumnName = "屏風連接柱";
constexpr int kColumnVersion = 3;
constexpr int kColumnColour = 2;
constexpr int kReservedWidth1 = 29, kReservedWidth2 = 21;

std::vector<ColumnFactory> columnFactories;

} // namespace

FsColoum::FsColoum() { name = kindText = kColumnName; }

bool FsColoum::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    return FromObjectId(entity, rest);
}

bool FsColoum::FromObjectId(AcDbObjectId entity, XDataReader& rest) {
    sockets.clear();
    if (!FurniturePart::FromObjectId(entity, rest))
        return false;
    name = kColumnName;
    // A read that breaks off midway could leave some of the sockets filled in, so a failed one
    // leaves none.
    if (!readItems(rest, *this))
        sockets.clear();
    return rest.ok();
}

ResbufList FsColoum::PrepareXData() const { return storeItems(FurniturePart::PrepareXData(), *this); }

// The order of the calls is the stored layout. Version 1 lacks the three texts, and versions 1 and
// 2 hold the type as text. A new field needs a higher kColumnVersion and a branch here, or older
// entities would be read out of step.
void FsColoum::exchange(ItemExchange& items) {
    items.passing(QString("FsColoum"));
    const int version = items.passing(kColumnVersion);
    if (version < 1 || version > kColumnVersion)
        return items.reader->fail();
    const auto laterText = [&](QString& text, int width) {
        if (version > 1)
            items.text(text, width);
    };
    if (version < 3)
        type = kiv_GetFsClmType(items.reader->text());
    else
        items(type);
    laterText(style, kStyleNameWidth);
    items(reservedReal1, reservedReal2, height);
    laterText(reservedText1, kReservedWidth1);
    laterText(reservedText2, kReservedWidth2);
    items.resize(sockets);
    for (auto& [point, direction] : sockets)
        items(point, direction);
}

// Socket 1 is sockets[0]; for a k out of range both points stay as they were. `towards` lies to
// the left of the socket's direction because kiv_FsAssemble expects its p4 there.
bool FsColoum::GetAssePt(int k, AcGePoint3d& point, AcGePoint3d& towards) const {
    if (k < 1 || k > std::ssize(sockets))
        return false;
    const ColumnSocket& socket = sockets[k - 1];
    point = socket.point;
    towards = pointLeftOf(point, socket.direction - point);
    return true;
}

void FsColoum::ChangeHeight(double newHeight) {
    if (newHeight <= 0 || height <= 0)
        return;
    // The scale is multiplied, not set, so an earlier stretch still counts: from 1200 to 1500 it
    // grows by 1.25. `height` must hold the old value until this is done.
    if (const AcDbObjectPointer<AcDbBlockReference> reference(id, AcDb::kForWrite); reference)
        reference->scale.sz *= newHeight / height;
    height = newHeight;
}

void FsColoum::ModifyColoum(double newHeight) {
    ChangeHeight(newHeight);
    SetColoumXdata();
    setLayer("屏風柱");
    setColorIndex(kColumnColour);
}

std::vector<AttributeRow> FsColoum::attributeRows() {
    const auto changeHeight = [this] {
        double wanted = height;
        if (askNumber("改屏風柱高", "柱高:", wanted, 1)) {
            ChangeHeight(wanted);
            SetColoumXdata();
        }
    };
    // The callbacks hold `this`, so the rows can't be used once the column is gone.
    return {
        {kPartNameRow, name, "EDD"},
        {"柱樣式", kiv_GetFsClmStr(type), "DDD"},
        {"柱高", kiv_FtoS(height, 1), "EED", changeHeight, [this](FsColoum& to) { to.ChangeHeight(height); }},
        {kPartNoRow, "", kNotShown, {}, [this](FsColoum& to) { to.SetPartNo(partNo, false); }}};
}

void kiv_RegClmPtrFunction(ColumnFactory factory) { columnFactories.push_back(factory); }

std::unique_ptr<FsColoum> CreateColoumPart(const QString& style) {
    // Factories are asked in the order of their registration, and the first that returns a column
    // wins.
    for (ColumnFactory factory : columnFactories) {
        if (auto column = factory(style))
            return column;
    }
    return std::make_unique<FsColoum>();
}
