/*
 * Reads, stores and measures a board that exists as a polyline on a drawn sheet. exchange()
 * describes the stored list for both directions; FromObjectId reads it and then replaces the
 * materials by those of the solid board named in sourceBoard. Changes of material go the other
 * way, through GiveMaterialToSource, so that the two stay equal. Areas, contours and band widths
 * start from the polyline, moved back into the board's own axes by fullSizeOutline.
 */
#include "kivedit/part_drawings/plandraw_board.h"

#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/board/shape/plan_drawing.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/item_exchange.h"
#include "kivedit/purchased_parts/attached_parts.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

namespace {

constexpr int kVersion = 1;
constexpr double kPerMetre = 1000, kPerSquareMetre = kPerMetre * kPerMetre;

// Serves reading and writing alike, so the order of the items is the stored format. A field that
// is moved or added here makes lists in existing drawings unreadable unless the version is
// handled.
void exchange(ItemExchange& items, std::vector<tagDetailItem>& parts) {
    items.resize(parts);
    for (tagDetailItem& part : parts) {
        items(part.className, part.material, part.count, part.name, part.code);
        items.as(XCode::Real, part.price);
        items(part.specs, part.unit);
    }
}

} // namespace

PlandrawBoard::PlandrawBoard() { kindText = "平面板件"; }

// The base class reads its part first and leaves the reader for the items of this class. The
// materials come last, because they depend on sourceBoard, which readItems has just set.
bool PlandrawBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    int edgeVersion = 0, materialVersion = 0;
    if (!FurnitureBoard::FromObjectId(entity, list, edgeVersion, materialVersion) || !readItems(list, *this))
        return false;
    TakeSourceMaterial();
    return true;
}

// sourceItem counts places in this order. An item put in before the source handle has to be added
// to its kPlace as well.
void PlandrawBoard::exchange(ItemExchange& items) {
    items.passing(QString("PlandrawBoard"));
    items.passing(kVersion);
    items(L, W, H, p0, p1, p2, p3);
    // An erased source is stored as an empty text, so no handle of a dead board is kept.
    const QString source = items.passing(sourceBoard.isErased() ? QString() : sourceBoard.handle());
    if (items.reader) // a bill also reads drawings other than the open one
        sourceBoard = id.database()->objectByHandle(source);
    ::exchange(items, attachedFittings);
    ::exchange(items, attachedPurchases);
}

ResbufList PlandrawBoard::PrepareXData() const { return storeItems(FurnitureBoard::PrepareXData(), *this); }

// With the class name at place 0, the version is at 1, L, W and H at 2 to 4, the points at 5 to 8
// and the source at 9. The name is looked for at any place, since other data may stand before it.
// Starting at 9 keeps i - kPlace from going below zero.
resbuf* PlandrawBoard::sourceItem(ResbufList& list) {
    constexpr size_t kPlace = 9; // behind the class: the version, three sizes, four points
    for (size_t i = kPlace; i < list.size(); ++i)
        if (list[i].code == XCode::Text && list[i - 1].code == XCode::WorldPoint &&
            list[i - kPlace] == resbuf(XCode::Text, "PlandrawBoard"))
            return &list[i];
    return nullptr;
}

std::vector<ResbufList> PlandrawBoard::OtherLists() const { return {EdgePrepareXData(), MatPrepareXdata()}; }

bool PlandrawBoard::Rebuild() { return WriteLists(); }

std::optional<Curve> PlandrawBoard::outline() { return curveOf(id); }

std::optional<Curve> PlandrawBoard::fullSizeOutline() {
    std::optional<Curve> line = curveOf(id);
    // The opposite direction also counts as parallel, so a mirrored board is brought back as well.
    // The inverse matrix puts p0 at the origin and the length along X. A board whose thickness is
    // not along Z keeps its outline as drawn.
    if (line && thickness().isParallelTo(AcGeVector3d::kZAxis, kAligned))
        line->transformBy(AcGeMatrix3d().setCoordSystem(p0, length(), width(), thickness()).inverse());
    return line;
}

bool PlandrawBoard::Outline(int arcSteps, std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    const std::optional<Curve> line = fullSizeOutline();
    // Copies, so that the call cannot alter the size of the board.
    double length = L, width = W;
    return line && contourPoints(*line, true, length, width, arcSteps, points, corners);
}

bool PlandrawBoard::GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    constexpr int kArcSteps = 10;
    return Outline(kArcSteps, points, corners);
}

// The rectangle around the board, not its true outline: 2400 by 600 gives 1.44 square metres.
double PlandrawBoard::CaculateBoundArea() const { return L * W / kPerSquareMetre; }

// Arcs are replaced by short chords, so both values are approximations for a curved outline. They
// are set to zero first, and a caller that ignores the false gets zeros.
bool PlandrawBoard::GetAreaCircum(double& area, double& circumference) {
    constexpr int kArcSteps = 18;
    area = circumference = 0;
    std::vector<AcGePoint3d> points;
    std::vector<bool> corners;
    if (!Outline(kArcSteps, points, corners))
        return false;
    const AcDb3dPolyline path(points);
    path.getArea(area);
    area /= kPerSquareMetre;
    circumference = path.length() / kPerMetre;
    return true;
}

void PlandrawBoard::GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) {
    const std::optional<Curve> line = fullSizeOutline();
    const auto widths = line && !edgeMats.empty() ? bandWidthsAround(*line, edgeMats) : std::nullopt;
    // Without an outline, without bands or without a match between them, all four widths become 0.
    // tuple_cat turns the array into a tuple, which tie can take apart.
    std::tie(w1, w2, w3, w4) = std::tuple_cat(widths.value_or(std::array<double, 4>{}));
}

void PlandrawBoard::GetAsseArray(std::vector<tagDetailItem>& fittings,
                                 std::vector<tagDetailItem>& purchased) {
    fittings = attachedFittings;
    purchased = attachedPurchases;
}

void PlandrawBoard::SetAsseArray(const std::vector<tagDetailItem>& fittings,
                                 const std::vector<tagDetailItem>& purchased) {
    attachedFittings = fittings;
    attachedPurchases = purchased;
}

std::unique_ptr<FurnitureBoard> PlandrawBoard::OpenSource() const {
    // Asked before it is opened: outlines that name each other would open each other without end.
    if (kiv_IsKivClassPart(sourceBoard, GetThisClass(), Kiv::ClsDerived::KindOf))
        return nullptr;
    return openAs<FurnitureBoard>(sourceBoard);
}

void PlandrawBoard::TakeSourceMaterial() {
    if (const std::unique_ptr<FurnitureBoard> source = OpenSource())
        source->GetMaterial(boardMats, edgeMats);
}

// The solid board does the work on a borrowed copy of the bands, and the result is taken back.
// RebuildData is not called on it, unlike in GiveMaterialToSource.
void PlandrawBoard::takeTapeOffGluedEnds() {
    if (const std::unique_ptr<FurnitureBoard> source = OpenSource()) {
        source->edgeMats = edgeMats;
        source->takeTapeOffGluedEnds();
        edgeMats = source->edgeMats;
    }
}

void PlandrawBoard::GiveMaterialToSource() const {
    if (const std::unique_ptr<FurnitureBoard> source = OpenSource()) {
        source->SetMaterial(boardMats, edgeMats);
        source->RebuildData();
    }
}

// The source is asked first, so the dialog starts from its present materials. A cancelled dialog
// returns before anything is given back to it.
bool PlandrawBoard::GetMaterialInfoFromDlg() {
    TakeSourceMaterial();
    if (!FurnitureBoard::GetMaterialInfoFromDlg())
        return false;
    GiveMaterialToSource();
    return true;
}

void PlandrawBoard::Attribute() {
    if (AcDbObjectPointer<AcDbPolyline>(id))
        FurnitureBoard::Attribute();
}

std::vector<AttributeRow> PlandrawBoard::attributeRows() {
    std::vector<AttributeRow> rows = FurnitureBoard::attributeRows();
    rowNamed(rows, kPartNoRow).copy = [this](PlandrawBoard& to) { to.SetPartNo(GetPartNo(), false); };
    // The target's source gets the materials too. Otherwise the next FromObjectId of the target
    // would bring the old ones back from there.
    const auto copyMaterial = [this](PlandrawBoard& to) {
        to.TakeMaterial(*this);
        to.GiveMaterialToSource();
    };
    const auto changeAttached = [this] {
        if (EditAttachedParts(attachedFittings, attachedPurchases, AttachedParts::Edit))
            Rebuild();
    };
    const bool bare = attachedFittings.empty() && attachedPurchases.empty();
    rows.insert(rows.end(),
                {{"材料", "", "EED", [this] { GetMaterialInfoFromDlg(); }, copyMaterial},
                 {"附加配件", bare ? "無" : "有", "EED", changeAttached,
                  [this](PlandrawBoard& to) { to.SetAsseArray(attachedFittings, attachedPurchases); }}});
    return rows;
}
