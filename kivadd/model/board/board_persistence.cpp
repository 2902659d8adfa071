/*
 * Stores a board as lists of extended data on its drawing entity and reads it back. Reading takes
 * the items of the base class first, then goes through exchange, then through the separate lists
 * for mark, neighbours, frame, holes and grooves, and at last corrects angles and a mirrored
 * frame. The order of the items in exchange is the format itself, so it must not change without
 * regard to drawings that exist. RebuildData compares the new lists with the stored ones and
 * writes just the data if the board would look the same; otherwise it calls Rebuild.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/part_log.h"
#include "platform/drawing/database.h"

#include <algorithm>
#include <numbers>

using enum Kiv::Board_Style;

// The three points lie 1000 along the axes of the drawing, which gives a new board three distinct
// directions before it has a size.
Board::Board() {
    kindText = "板";
    p1 = AcGePoint3d(1000, 0, 0);
    p2 = AcGePoint3d(0, 1000, 0);
    p3 = AcGePoint3d(0, 0, 1000);
    alsoStore("isPiece", {XCode::Short, &styleData.random.isPiece}, Sight::Unseen, Written::IfChanged);
}

void Board::SetValue(double length, double width, double thickness, const AcGePoint3d& origin,
                     const AcGePoint3d& lengthEnd, const AcGePoint3d& widthEnd,
                     const AcGePoint3d& thicknessPoint) {
    SetDimension(length, width, thickness);
    SetFourPoints(origin, lengthEnd, widthEnd, thicknessPoint);
}

void Board::SetBdStyle(Kiv::Board_Style newStyle, const tagBoardStyleData& data) {
    // Styles with a handle are refused without a message, and both the old style and its data
    // stay.
    if (hasHandle(newStyle))
        return;
    style = newStyle;
    styleData = data;
}

void Board::GetBdStyle(Kiv::Board_Style& currentStyle, tagBoardStyleData& data) const {
    currentStyle = style;
    data = styleData;
    double length = L, width = W;
    // The fitting to the present size is done on the caller's copy; styleData keeps the values as
    // they were entered.
    data.Object(style)->fitTo(length, width, H);
}

void Board::GetSelectStyle(QStringList& names) const { names += styleNames(kPlainBoards); }

// The items of the base class come first, the same order in which FromObjectId reads them.
ResbufList Board::PrepareXData() const { return storeItems(FurnitureBoard::PrepareXData(), *this); }

void Board::exchange(ItemExchange& items, int edgeVersion, int materialVersion) {
    XDataReader* const reader = items.reader;
    items.passing(QString("Board"));
    const Kiv::Board_Style stored = items.passing(style);
    items(L, W, H);
    // The check comes before style is set, so a damaged item or a number without a style object
    // never gets into the board.
    if (reader) {
        if (!reader->ok() || !styleData.Object(stored))
            return reader->fail();
        // Two old styles are replaced by their successors. The stored number still goes to the
        // style's own exchange below, which can tell the older layout by it.
        style = stored == OneRadius ? FilletRect : stored == OldRandom ? Random : stored;
    }
    // The values of a door with a handle follow with the items of GeneralBoard.
    if (!hasHandle(style))
        styleData.Object(style)->exchange(items, stored);
    items(p0, p1, p2, p3);
    // Data of version 1 stands between the other items and has to be read right here, or what
    // follows is out of step. The reader is needed for it, so this version may be passed only
    // while reading.
    if (edgeVersion == 1)
        EdgeReadXData(*reader, edgeVersion);
    items(mobileStyle, axis1, axis2);
    items.text(text, TextWidth);
    if (materialVersion == 1)
        MatReadXdata(*reader, materialVersion);
}

static std::optional<Curve> keptOutline(const Board& board, const SealStyle7& profile) {
    return lineAsDrawn(board.id, profile.entityPosition);
}

// For callers that don't go on reading; the other overload leaves the reader behind the board's
// own items.
bool Board::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    return FromObjectId(entity, rest);
}

bool Board::FromObjectId(AcDbObjectId entity, XDataReader& rest) {
    // Clears what an earlier read into the same object left behind, before the new data arrives.
    // After a failure the board may be partly filled.
    caves.reset();
    millCaves.reset();
    frameLayers.clear();
    sealEdge.segments.clear();
    int edgeVersion = 0, materialVersion = 0;
    if (!FurnitureBoard::FromObjectId(entity, rest, edgeVersion, materialVersion))
        return false;
    ItemExchange items(rest);
    exchange(items, edgeVersion, materialVersion);
    if (!rest.ok())
        return false;

    // Drawn lines aren't among the items that were just read, so they are fetched once the style
    // and the segments are known.
    if (DrawnStyle* shape = styleData.Drawn(style))
        shape->drawn = keptLine(id, 1);
    for (tagOneSegEdgeData& segment : sealEdge.segments) {
        if (segment.kind == kSealCustom)
            segment.styles.style7.outline = keptOutline(*this, segment.styles.style7);
    }
    sealEdge.AssertDataValid(styleData.Object(style)->hasOneBand());
    readFrom = id;

    const AcDbObjectPointer<AcDbEntity> object(id);
    // The five readers run while the array is built, before a result is looked at. The first list
    // that is damaged is logged and ends the reading.
    const std::pair<const char*, bool> lists[] = {{"grain mark", TMarkReadXData(*object)},
                                                  {"neighbours", InterfereReadXData(*object)},
                                                  {"frame", FrameReadXData(*object)},
                                                  {"holes", CaveReadXData(*object).has_value()},
                                                  {"grooves", MillCaveReadXData(*object).has_value()}};
    for (const auto& [topic, sound] : lists) {
        if (!sound) {
            qCDebug(partLog) << *this << "has a damaged list of its" << topic;
            return false;
        }
    }
    // The angles are put right first. frameOfAxis is taken after Update, which may turn the frame
    // over, so that hinge movements are later measured from the frame in use.
    RestoreAngles(userScale(*object));
    Update(false);
    frameOfAxis = *this;
    return true;
}

std::vector<ResbufList> Board::OtherLists() const {
    std::vector<ResbufList> lists = OtherDataLists();
    // The holes and grooves go in front. RebuildData uses the lists without them, because it has
    // already chosen Rebuild if either is set.
    lists.insert(lists.begin(), {CavePrepareXData(), MillCavePrepareXData()});
    return lists;
}

std::vector<ResbufList> Board::OtherDataLists() const {
    return {TMarkPrepareXData(), InterferePrepareXData(), FramePrepareXData(), EdgePrepareXData(),
            MatPrepareXdata()};
}

// Whether a board shows the same with the stored list as with the new one.
static bool showSame(const ResbufList& stored, const ResbufList& list) {
    const QString application = std::get<QString>(list.front().value);
    // Material and neighbours don't change how the board is drawn, so a difference there needs no
    // rebuild.
    if (application == "BOARD_MATERIAL" || application == "BdsNormalInter")
        return true;
    // A board without a grain mark, for example, prepares a list of one item, which equals having
    // nothing stored.
    if (list.size() == 1) // a list of the name alone isn't stored
        return stored.empty();
    // The lengths must agree. An item that differs is let pass only if the new one is marked as
    // unseen.
    return std::ranges::equal(stored, list,
                              [](const resbuf& a, const resbuf& b) { return a == b || !b.isSeen; });
}

// Whether the board has just been given another line. Its lists don't tell.
static bool hasNewLine(Board& board) {
    const DrawnStyle* shape = board.styleData.Drawn(board.style);
    // Compares the line held in memory with the one kept at the entity, for the board's shape and
    // then for its custom edge profiles.
    return (shape && shape->drawn != keptLine(board.id, 1)) ||
           std::ranges::any_of(board.sealEdge.segments, [&](const tagOneSegEdgeData& segment) {
               const SealStyle7& profile = segment.styles.style7;
               return segment.kind == kSealCustom && profile.outline != keptOutline(board, profile);
           });
}

bool Board::RebuildData() {
    const AcDbObjectPointer<AcDbBlockReference> reference(id);
    // These cases can't be settled by comparing lists, or the entity is scaled and has to be drawn
    // anew in true size.
    if (!reference || caves || millCaves || hasNewLine(*this) || userScale(*reference) != 1)
        return Rebuild();
    std::vector<ResbufList> lists = OtherDataLists();
    lists.push_back(PartList());
    // Empty lists have no first item, and the loop below reads the application name from it.
    std::erase_if(lists, [](const ResbufList& list) { return list.empty(); });
    // Comparing ends before writing begins, so a rebuild never follows on lists that were half
    // replaced here.
    for (const ResbufList& list : lists) {
        if (!showSame(reference->xData(std::get<QString>(list.front().value)), list))
            return Rebuild();
    }
    DrawingAttempt attempt;
    // Stops at the first list that can't be stored, and the attempt is then not kept.
    const bool done = std::ranges::all_of(lists, [this](const ResbufList& list) { return setXData(list); });
    if (done)
        attempt.keep();
    return done;
}

// Does nothing to a board that isn't mirrored. Without rebuild it changes just the object in
// memory; whatever depends on the side that is seen has to turn with the frame.
void Board::Update(bool rebuild) {
    if (!IsMirrored())
        return;
    if (rebuild) {
        Rebuild();
        return;
    }
    // The frame is left-handed: seen from the other large face it is right-handed again.
    setFrame(withThicknessReversed());
    sealEdge.ReverseAllDir();
    std::ranges::reverse(boardMats); // they are listed from the front
    if (style == RandomSect)
        styleData.randomSect.UpDown = !styleData.randomSect.UpDown;
}

ResbufList Board::TMarkPrepareXData() const {
    ResbufList list{{XCode::Application, "BOARD_TMARK"}};
    if (tmarkOn) {
        // The angle is written as a distance like the others, so it grows when the entity is
        // scaled; RestoreAngles undoes that after reading.
        for (double value : {tmark.x, tmark.y, tmark.angle, tmark.size})
            list.emplace_back(XCode::Distance, value);
        list.emplace_back(XCode::Short, tmark.arrow);
    }
    return list;
}

// By how much the user has scaled the board since it was built.
double Board::userScale(const AcDbObject& entity) const {
    const bool isScaled = style != Dwg && entity.isKindOf(AcDbBlockReference::GetThisClass());
    const double scale =
        isScaled ? static_cast<const AcDbBlockReference&>(entity).blockTransform().scale() : 1;
    // Tiny deviations count as no scaling, and so does zero, because callers divide by the result.
    return std::abs(scale - 1) < AcGeTol{}.equalVector || scale == 0 ? 1 : scale;
}

// Some angles are stored as lengths, which grow with the board.
void Board::RestoreAngles(double scale) {
    // On a board scaled by 2 an angle of 45 is read as 90, and dividing by 2 gives 45 again.
    if (tmarkOn)
        tmark.angle /= scale;
    if (style == BossDesk) {
        BdSty_BossDesk& desk = styleData.bossDesk;
        desk.SetValue(desk.a, desk.b, desk.c, desk.ang / scale);
    }
    for (tagOneSegEdgeData& segment : sealEdge.segments) {
        if (segment.kind == kSealDuckBill)
            segment.styles.style4.Ang /= scale;
        else if (segment.kind == kSealTriangle)
            segment.styles.style5.Ang /= scale;
    }
}

bool Board::TMarkReadXData(const AcDbObject& entity) {
    // Without a stored mark its values are just prepared: a board of 400 by 900 gets the middle
    // (200, 450) and a quarter turn, as its width is the longer side.
    if (!entity.hasXData("BOARD_TMARK")) {
        tmark.x = L / 2;
        tmark.y = W / 2;
        if (L < W)
            tmark.angle = std::numbers::pi / 2;
        return true;
    }
    XDataReader list(entity.xData("BOARD_TMARK"));
    list.skip();
    // The same order as in TMarkPrepareXData; the two must be changed together.
    for (double* value : {&tmark.x, &tmark.y, &tmark.angle, &tmark.size})
        *value = list.real(XCode::Distance);
    tmark.arrow = list.flag();
    tmarkOn = true;
    return list.ok();
}

void Board::AssignNormalInterfereBds(const AcDbObjectIdArray& boards) { normalInterfereBds = boards; }

void Board::AddNormalInterfereBds(const AcDbObjectIdArray& boards) {
    for (AcDbObjectId board : boards) {
        // Boards that are already known are passed over, also when the given list repeats one. The
        // order of the others stays.
        if (std::ranges::find(normalInterfereBds, board) == normalInterfereBds.end())
            normalInterfereBds.push_back(board);
    }
}

void Board::GetNormalInterfereBds(AcDbObjectIdArray& boards) const { boards = normalInterfereBds; }

ResbufList Board::InterferePrepareXData() const {
    ResbufList list{{XCode::Application, "BdsNormalInter"}};
    for (AcDbObjectId board : normalInterfereBds) {
        // Erased boards aren't written, though the member goes on holding them.
        if (!board.isErased())
            list.emplace_back(XCode::Handle, board.handle());
    }
    return list;
}

bool Board::InterfereReadXData(const AcDbObject& entity) {
    normalInterfereBds.clear();
    XDataReader list(entity.xData("BdsNormalInter"));
    // A board without this list has no name to skip and simply has no neighbours.
    if (!list.atEnd())
        list.skip();
    while (list.ok() && !list.atEnd()) {
        // Handles that lead to no object in this drawing are dropped without making the list count
        // as damaged.
        const AcDbObjectId board = id.database()->objectByHandle(list.text(XCode::Handle));
        if (!board.isNull())
            normalInterfereBds.push_back(board);
    }
    return list.ok();
}
