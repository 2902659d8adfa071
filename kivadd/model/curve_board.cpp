/*
 * Builds a board bent along a curve, which is the middle of its thickness, with the width raised
 * square to the curve's plane. A copy of the base line is moved to the origin and offset to both
 * sides; the faces bound an outline that is extruded and then placed by the frame p0 to p3. Once
 * rebuilt, the board reads its base line from its own block instead of the picked curve. The
 * length is measured on that line and is not stored with the other sizes. Attribute edits change a
 * member, rebuild, and reread the drawing if that fails.
 */
#include "kivadd/model/curve_board.h"

#include "kivadd/boardshape/block_entities.h"
#include "kivadd/boardshape/board_solids.h"
#include "kivadd/commands.h"
#include "kivadd/material/edge_dialogs.h"
#include "kivadd/material/material_dialogs.h"
#include "kivadd/model/attribute_editor.h"
#include "kivadd/model/size_change.h"
#include "kivadd/shell/coordinate_systems.h"
#include "kivadd/shell/entity_helpers.h"
#include "kivadd/shell/groups.h"
#include "kivadd/shell/layers.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/texts.h"
#include "kivadd/shell/user_moves.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/prompts.h"
#include "platform/geometry/curves.h"
#include "platform/geometry/plane.h"

#include <algorithm>

namespace {

using CurvePointer = std::unique_ptr<AcDbCurve>;

constexpr char kPickPrompt[] = "\n選擇曲線板的中心基線:";
constexpr double kSmallest = 0.1, kLargest = 1e6;

// Asks for width and thickness; the length is only shown, since it follows from the picked curve.
// Width and thickness come from the stored settings, while the length, edges and name are put in
// by the caller before exec.
struct CCurveBdDlg : Dialog {
    double L = 1000, W = 300, H = 18;
    SealEdge_Data edges;
    QString partName, partNo;
    std::vector<tagBoardMat> materials;
    std::vector<tagEdgeMat> edgeMaterials;

    CCurveBdDlg() : Dialog(696, "曲線板") {
        group("外形尺寸", row(label("長(&L)"), edit(1011, L).decimals(1).disabled()),
              row(label("寬(&W)"), edit(1003, W).range(kSmallest, kLargest)),
              row(label("厚(&H)"), edit(1004, H).range(kSmallest, kLargest)));
        row(button(1064, "封邊樣式 (&E)...",
                   [this] {
                       if (updateData())
                           kiv_GetSealEdgeData(edges, L, W, H);
                   })
                .disabled(),
            button(1505, "其它信息 (&O)...", [this] {
                // The fields are read back first, so the other dialog works with the sizes just
                // typed; input that is refused keeps it from opening.
                if (updateData())
                    kiv_GetBoardInfo(L, W, H, partName, partNo, materials, edgeMaterials);
            }));
        buttons(ok(), cancel(), help("CCurveBdDlg"));
    }

    // The stored sizes must be in the members before updateData(false) passes the members on to
    // the fields.
    void onInit() override {
        kiv_R("CCurveBdDlg", "m_W", W);
        kiv_R("CCurveBdDlg", "m_H", H);
        updateData(false);
    }

    void onOk() override {
        if (!updateData())
            return;
        // Sizes are stored only after the fields have been accepted, so a cancelled dialog leaves
        // the settings alone.
        kiv_W("CCurveBdDlg", "m_W", W);
        kiv_W("CCurveBdDlg", "m_H", H);
        endDialog(OK);
    }
};

// A copy outside of the drawing. It grows with the board; where the board lies and which way it faces is told
// by its frame.
CurvePointer baseLineOf(const CurveBoard& board) {
    AcDbObjectId line = board.baseLineSource;
    AcGeMatrix3d size;
    if (board.sourceIsBoard) {
        // The last entity of the block is taken as the base line. Only the scale of the block's
        // transform is applied, because position and direction come from the frame; applying them
        // here too would move the board twice.
        const AcDbObjectIdArray kept = kiv_RetrieveBlock(line);
        size = AcGeMatrix3d::scaling(kiv_GetBlockTransformMatrix(line).scale());
        line = kept.empty() ? AcDbObjectId() : kept.back();
    }
    const AcDbObjectPointer<AcDbCurve> curve(line);
    // Null when the curve can't be opened or the block is empty, so each caller has to test the
    // result. For a picked curve the matrix is still the identity.
    return CurvePointer(curve ? static_cast<AcDbCurve*>(curve->transformedCopy(size).release()) : nullptr);
}

// The width stands square on the plane of the curve: upwards, unless that plane is upright.
bool frameAtStart(const AcDbCurve& curve, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                  AcGePoint3d& p3) {
    // The frame points only mark directions: p1, p2 and p3 lie 100 from p0 whatever the size of
    // the board.
    constexpr double kAxis = 100, kUpright = 1e-9;
    AcGePlane plane;
    AcGePoint3d start;
    AcGeVector3d along;
    // A curve without a usable tangent at its start, or one that doesn't lie in a plane, has no
    // frame. The four points are written only after this test, so a failure leaves them as they
    // were.
    if (!curve.getStartPoint(start) || !curve.getFirstDeriv(start, along) || along.isZeroLength() ||
        !curve.isPlanar(&plane))
        return false;
    AcGeVector3d up = plane.normal.normal();
    // A curve with the normal (0, 0, -1) still gets a width that goes up. The tolerance keeps
    // rounding noise in an upright plane, say z = -1e-12, from turning the direction over.
    if (up.z < -kUpright)
        up = -up;
    p0 = start;
    p1 = start + along.normal() * kAxis;
    p2 = start + up * kAxis;
    // With the tangent along Y and the width along Z this gives X, the axis that Bend uses for the
    // thickness.
    p3 = start + along.normal().crossProduct(up) * kAxis;
    return true;
}

// The base line from the origin on along Y, with the thickness along X and the width along Z, and the faces
// of the board beside it.
struct Bend {
    // All three stay null if the line can't be read or has no frame, and a face is also null if
    // its offset fails. The code that uses them doesn't test again, so hasFaces has to hold first.
    CurvePointer middle, right, left;

    explicit Bend(const CurveBoard& board) {
        AcGePoint3d start, along, above, aside;
        const CurvePointer line = baseLineOf(board);
        if (!line || !frameAtStart(*line, start, along, above, aside))
            return;
        // This frame is worked out afresh from the line, not taken from the board's p0 to p3: the
        // line in a block has its own position. placeOf later carries the result to the board's
        // frame.
        const AcGeMatrix3d toOrigin = kiv_GetUcsMatrix(start, aside, along).inverse();
        middle.reset(static_cast<AcDbCurve*>(line->transformedCopy(toOrigin).release()));
        // Each face lies half the thickness from the base line: H = 18 gives offsets of 9 and -9.
        right = side(board.H / 2);
        left = side(-board.H / 2);
    }

    bool isRing() const { return middle->curve().isClosed(); }

    // A bend too tight for the thickness leaves no face, several pieces, or one that lacks an end.
    bool hasFaces(double thickness) const {
        constexpr double kNear = 1e-3;
        // At an end the faces must lie exactly one thickness apart. If a board 18 thick has faces
        // that start 25 apart, the offset has lost a piece there and the bend is refused. A ring
        // has no ends, so two whole faces are enough for it.
        const auto apart = [&](auto end) {
            AcGePoint3d a, b;
            return ((*right).*end)(a) && ((*left).*end)(b) && std::abs(a.distanceTo(b) - thickness) < kNear;
        };
        return right && left &&
               (isRing() || (apart(&AcDbCurve::getStartPoint) && apart(&AcDbCurve::getEndPoint)));
    }

private:
    CurvePointer side(double distance) const {
        std::vector<CurvePointer> curves;
        // An offset in several pieces counts as none, because the outline needs one continuous
        // curve on each side.
        const bool whole = middle && middle->getOffsetCurves(distance, curves) && curves.size() == 1;
        return whole ? std::move(curves[0]) : nullptr;
    }
};

// From where a bend is worked out to where the board stands.
AcGeMatrix3d placeOf(const CurveBoard& board) { return kiv_GetUcsMatrix(board.p0, board.p3, board.p1); }

// The width of a mirrored board goes the other way.
AcGeVector3d wayUp(const CurveBoard& board) {
    AcGeVector3d ex, ey, ez;
    board.GetVector3d(ex, ey, ez);
    // The triple product is negative for a left-handed frame. placeOf builds its matrix without p2
    // and so can't show the mirroring; the sign of the width has to: W = 300 then gives (0, 0,
    // -300).
    return AcGeVector3d::kZAxis * (ex.crossProduct(ey).dotProduct(ez) < 0 ? -board.W : board.W);
}

// The curves have to enclose a region together. The path starts at the origin, so only the
// direction and length of the way matter. Null if the region or the extrusion fails.
std::unique_ptr<AcDb3dSolid> raise(const std::vector<const AcDbCurve*>& outline, const AcGeVector3d& way) {
    const auto region = AcDbRegion::createFromCurves(outline);
    auto solid = std::make_unique<AcDb3dSolid>();
    return region && solid->extrudeAlongPath(*region, AcDbLine({}, AcGePoint3d{} + way)) ? std::move(solid)
                                                                                         : nullptr;
}

// An open bend is one outline of two faces and two end lines. A ring has no end lines, so the body
// inside its inner face is cut out of the one inside its outer face.
std::unique_ptr<AcDb3dSolid> bentBody(const Bend& bend, const AcGeVector3d& way) {
    const AcDbCurve &right = *bend.right, &left = *bend.left;
    if (!bend.isRing()) {
        AcGePoint3d ends[4];
        right.getStartPoint(ends[0]), left.getStartPoint(ends[1]);
        right.getEndPoint(ends[2]), left.getEndPoint(ends[3]);
        const AcDbLine start(ends[0], ends[1]), end(ends[2], ends[3]);
        return raise({&start, &right, &end, &left}, way);
    }
    double rightArea = 0, leftArea = 0;
    right.getArea(rightArea), left.getArea(leftArea);
    // Which offset is the outer one isn't known beforehand, so the larger area decides. A circle
    // of radius 100 with H = 18 has faces of radius 109 and 91, and the smaller is subtracted.
    auto body = raise({rightArea > leftArea ? &right : &left}, way);
    const auto hollow = raise({rightArea > leftArea ? &left : &right}, way);
    return body && hollow && body->booleanOper(AcDb::kBoolSubtract, *hollow) ? std::move(body) : nullptr;
}

// Where a face has an upright edge: at the vertices of an outline, at the ends of any other line.
std::vector<AcGePoint3d> cornersOf(const AcDbCurve& face) {
    std::vector<AcGePoint3d> corners;
    if (face.isKindOf(AcDbPolyline::GetThisClass())) {
        const auto& outline = static_cast<const AcDbPolyline&>(face);
        for (int i = 0; i < outline.numVerts(); i++)
            corners.push_back(outline.getPointAt(i));
        return corners;
    }
    // On a closed curve start and end are the same point, so front and back share one element and
    // the upright isn't drawn twice.
    corners.resize(face.curve().isClosed() ? 1 : 2);
    face.getEndPoint(corners.back());
    face.getStartPoint(corners.front());
    return corners;
}

// Matches the size letter in brackets in either case, as in 寬(W), and only with some text before
// the bracket.
bool isLabelOfSize(const QString& label, char size) {
    return label.toUpper().indexOf(QStringLiteral("(%1)").arg(QLatin1Char(size))) > 0;
}

} // namespace

CurveBoard::CurveBoard() {
    name = kindText = "曲線板";
    colour = 2;
}

// The curve is picked first because the dialog shows its length. When this returns false the board
// may already hold the new line and frame, so the caller should drop it, as CreateCurveBd does.
bool CurveBoard::GetDataFromDlg() {
    AcDbObjectId line;
    if (acedEntSel(kPickPrompt, line) != RTNORM || !GetFixCords(line, p0, p1, p2, p3))
        return false;
    SetBaseLine(line);
    GetLength();

    CCurveBdDlg dialog;
    dialog.L = L;
    dialog.edges = sealEdge;
    dialog.partName = name;
    if (dialog.exec() != Dialog::OK)
        return false;
    SetDimension(L, dialog.W, dialog.H);
    sealEdge = dialog.edges;
    SetName(dialog.partName, false);
    SetPartNo(dialog.partNo, false);
    SetMaterial(dialog.materials, dialog.edgeMaterials);
    return true;
}

// Only records the source; the frame and the length need GetFixCords and GetLength afterwards.
void CurveBoard::SetBaseLine(AcDbObjectId curve) {
    baseLineSource = curve;
    sourceIsBoard = false;
}

// The source may be a curve or another board's block, and isBoard has to say which. The frame
// isn't set here, so the new shape is built at the board's present place.
bool CurveBoard::CopyBaseLine(AcDbObjectId source, bool isBoard) {
    baseLineSource = source;
    sourceIsBoard = isBoard;
    return Rebuild();
}

// Zero stands for a base line that can't be read.
void CurveBoard::GetLength() {
    const CurvePointer line = baseLineOf(*this);
    L = line ? line->length() : 0;
}

// The parameters hide the members of the same names, so the board's own frame changes only if the
// caller passes it in.
bool CurveBoard::GetFixCords(AcDbObjectId curve, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                             AcGePoint3d& p3) {
    const AcDbObjectPointer<AcDbCurve> line(curve);
    return line && frameAtStart(*line, p0, p1, p2, p3);
}

// Each call appends another copy to the drawing, on the layer Hidden, and the caller has to deal
// with it. The id stays null if the base line can't be read.
void CurveBoard::GetStyleLineId(AcDbObjectId& line) {
    line = {};
    if (CurvePointer copy = baseLineOf(*this)) {
        kiv_SetObjLayer(copy.get(), "Hidden", true);
        line = AcDbDatabase::working().append(std::move(copy));
    }
}

// Samples the right face in the board's frame, and leaves the array empty if the bend has no
// faces. Points on a straight run are dropped, so a straight board comes out as its two ends.
void CurveBoard::GetCurveLinePointArray(int, std::vector<AcGePoint3d>& points) {
    constexpr int kSteps = 20;
    constexpr double kStraight = 1e-10;
    points.clear();
    GetLength();
    const Bend bend(*this);
    if (!bend.hasFaces(H))
        return;
    std::vector<AcGePoint3d> all(1);
    bend.right->getStartPoint(all[0]);
    for (int i = 1; i < kSteps; i++) {
        // A distance that gives no point is skipped; the exact start and end are added separately.
        if (AcGePoint3d point; bend.right->getPointAtDist(i * L / kSteps, point))
            all.push_back(point);
    }
    all.emplace_back();
    bend.right->getEndPoint(all.back());

    for (const AcGePoint3d& point : all) {
        if (!points.empty() && points.back().isEqualTo(point))
            continue;
        // The last point goes if the way over it is no longer than the direct one: for 0, 50 and
        // 100 on a line, 50 + 50 - 100 = 0. It is a loop because dropping one point can make the
        // one before it needless too.
        while (points.size() > 1 && points[points.size() - 2].distanceTo(points.back()) +
                                            points.back().distanceTo(point) -
                                            points[points.size() - 2].distanceTo(point) <
                                        kStraight)
            points.pop_back();
        points.push_back(point);
    }
    for (AcGePoint3d& point : points)
        point.transformBy(placeOf(*this));
}

bool CurveBoard::ModifyBaseLine() {
    AcDbObjectId line;
    if (acedEntSel(kPickPrompt, line) != RTNORM || !AcDbObjectPointer<AcDbCurve>(line))
        return false;
    if (CopyBaseLine(line, false))
        return true;
    // Rereading the entity undoes the change of source: the board points to its own block again.
    FromObjectId(id);
    return false;
}

// The reference is to W or H of the same board. The array gives, for each choice in the dialog,
// the share of the change that moves the origin.
static void resize(CurveBoard& board, CModifyDimDlg::Mode mode, double& size, const AcGePoint3d& axisPoint,
                   const std::array<double, 3>& atOrigin) {
    const auto change = askSize(board, mode, atOrigin);
    if (!change)
        return;
    // Widening from 300 to 400 with share 1 moves the frame by -100, so the far side stays put.
    // The thickness grows from the middle: from 18 to 28 with share 0.5 moves it by -5, which
    // keeps the far face at 14 - 5 = 9.
    const AcGeVector3d way = (axisPoint - board.p0).normal() * ((size - change->wanted) * change->atOrigin);
    board.SetFourPoints(board.p0 + way, board.p1 + way, board.p2 + way, board.p3 + way);
    // Only now, since the shift above needs the old size.
    size = change->wanted;
    if (!board.Rebuild())
        board.FromObjectId(board.id);
}

void CurveBoard::ModifyW() { resize(*this, CModifyDimDlg::Width, W, p2, {0, 1, 0.5}); }

// The base line is the middle of the thickness.
void CurveBoard::ModifyH() { resize(*this, CModifyDimDlg::Thickness, H, p3, {-0.5, 0.5, 0}); }

// Reads the values in the order in which PrepareXData writes them; a change to one needs the same
// change in the other. Members are overwritten as they are read, so a false at the end can leave a
// partly changed board.
bool CurveBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    int edgeVersion = 0, materialVersion = 0;
    if (!FurnitureBoard::FromObjectId(entity, list, edgeVersion, materialVersion) || list.atEnd())
        return false;
    list.text();    // class name
    list.integer(); // layout
    list.integer();
    W = list.real(XCode::Distance);
    H = list.real(XCode::Distance);
    for (AcGePoint3d* point : {&p0, &p1, &p2, &p3})
        *point = list.point();
    mobileStyle = Kiv::MobileStyle(list.integer());
    axis1 = list.point();
    axis2 = list.point();
    pivot = list.point();
    text = list.text(XCode::Handle).left(TextWidth);
    shift = list.real();
    // With material version 1 the materials follow in this same list, so they can be read only
    // after all the fields above.
    if (materialVersion == 1 && !list.atEnd())
        MatReadXdata(list, materialVersion);
    // The source must be set before GetLength, which measures the line kept in the block.
    baseLineSource = id;
    sourceIsBoard = true;
    baseLineCopy = {};
    GetLength();
    return list.ok();
}

// The length isn't written, because it is measured again on reading. An empty list from the base
// class is passed on without adding curve data to it.
ResbufList CurveBoard::PrepareXData() const {
    ResbufList list = FurnitureBoard::PrepareXData();
    if (list.empty())
        return list;
    list.insert(list.end(), {{XCode::Text, "CurveBoard"},
                             {XCode::Short, 1},
                             {XCode::Short, 0},
                             {XCode::Distance, W},
                             {XCode::Distance, H},
                             {XCode::WorldPoint, p0},
                             {XCode::WorldPoint, p1},
                             {XCode::WorldPoint, p2},
                             {XCode::WorldPoint, p3},
                             {XCode::Short, int(mobileStyle)},
                             {XCode::WorldPoint, axis1},
                             {XCode::WorldPoint, axis2},
                             {XCode::WorldPoint, pivot},
                             {XCode::Handle, text},
                             {XCode::Real, shift}});
    return list;
}

std::vector<ResbufList> CurveBoard::PrepareLists() const {
    return {PrepareXData(), EdgePrepareXData(), MatPrepareXdata()};
}

// Without a valid body no entity is added. The body is made at the origin, so it has to be moved
// by placeOf before it is handed over.
void CurveBoard::PrepareObject() {
    cloneIds.clear();
    GetLength();
    const Bend bend(*this);
    auto core = bend.hasFaces(H) ? bentBody(bend, wayUp(*this)) : nullptr;
    if (!core)
        return;
    core->transformBy(placeOf(*this));
    // Colour 0 is ByBlock, so the solid shows the colour given to the board's block reference.
    core->setColorIndex(0);
    kiv_SetObjLayer(core.get(), kCoreLayer, false);
    entities.push_back(std::move(core));
    // The base line is handed over as a clone, not among the entities; baseLineOf later looks for
    // it at the end of the block.
    GetStyleLineId(baseLineCopy);
    cloneIds = {baseLineCopy};
    BoolOperWithPrimitive();
    if (!entities.empty())
        MakeGlassFrame();
}

bool CurveBoard::Rebuild() {
    if (!FurnitureBoard::Rebuild())
        return false;
    // From here on the board's own block supplies the line, so later changes to the picked curve
    // don't reach the board.
    baseLineSource = id;
    sourceIsBoard = true;
    // Groups register as persistent reactors on their members, so a board that has some isn't
    // given another group at each rebuild.
    if (!HasPersistentReactors(id))
        kiv_MakeAGroup({id});
    return true;
}

// The edges of both faces.
void CurveBoard::MakeGlassFrame() {
    if (matStyle != Kiv::Board_MatStyle::Glass)
        return;
    // This runs before the lines are added, which would otherwise lose their own layer. Entities
    // on the hidden layer stay there.
    for (auto& entity : entities) {
        if (entity->layer().compare("hidden", Qt::CaseInsensitive) != 0)
            kiv_SetObjLayer(entity.get(), "玻璃", false);
    }
    const Bend bend(*this);
    const AcGeVector3d way = wayUp(*this);
    const auto add = [&](std::unique_ptr<AcDbEntity> line) {
        kiv_SetObjLayer(line.get(), "玻璃示意線", false);
        line->setColorIndex(7);
        line->transformBy(placeOf(*this));
        entities.push_back(std::move(line));
    };
    const auto addBelowAndAbove = [&](const AcDbEntity& line) {
        add(line.transformedCopy({}));
        add(line.transformedCopy(AcGeMatrix3d::translation(way)));
    };
    // An open arc gets the twelve edges of a bent box: each face gives two curves and two
    // uprights, and the ends add four lines across the thickness.
    for (const CurvePointer* face : {&bend.right, &bend.left}) {
        addBelowAndAbove(**face);
        for (const AcGePoint3d& corner : cornersOf(**face))
            add(std::make_unique<AcDbLine>(corner, corner + way));
    }
    if (bend.isRing())
        return;
    for (const auto end : {&AcDbCurve::getStartPoint, &AcDbCurve::getEndPoint}) {
        AcDbLine across;
        ((*bend.right).*end)(across.startPoint);
        ((*bend.left).*end)(across.endPoint);
        addBelowAndAbove(across);
    }
}

// The length is ignored, since the curve alone decides it. The new sizes show only after a
// rebuild.
bool CurveBoard::SetDimension(double, double width, double thickness) {
    W = width;
    H = thickness;
    return true;
}

// For sizes in millimetres this is in square metres: 2000 by 300 gives 0.6. GetAreaCircum likewise
// gives metres, here 4.6.
double CurveBoard::CaculateBoundArea() const { return L * W / 1e6; }

bool CurveBoard::GetAreaCircum(double& area, double& circumference) {
    area = CaculateBoundArea();
    circumference = (W + L) * 2 / 1000;
    return true;
}

// The board laid flat as a rectangle of L by W, with the first vertex repeated to close it and
// each vertex marked as a corner.
bool CurveBoard::GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) {
    points = {{0, 0, 0}, {L, 0, 0}, {L, W, 0}, {0, W, 0}, {0, 0, 0}};
    corners.assign(points.size(), true);
    return true;
}

bool CurveBoard::GetRandomBdEdge(AcGePoint3d&, AcGePoint3d&) {
    messageBox("not complete");
    return false;
}

// Only an empty list is filled. Each edge runs from its corner to the next, and the modulo leads
// the last one from 3 back to 0.
void CurveBoard::GetDefaultEdgeMat(std::vector<tagEdgeMat>& edges) {
    if (!edges.empty())
        return;
    for (int i = 0; i < 4; i++) {
        tagEdgeMat edge;
        edge.name = "無封邊";
        edge.from = i;
        edge.to = (i + 1) % 4;
        edges.push_back(edge);
    }
}

bool CurveBoard::GetModifyableStyle(QStringList& rows, QStringList& flags) {
    FurnitureBoard::GetModifyableStyle(rows, flags);
    QString colourName;
    kiv_GetColorStr(colorIndex(), colourName);
    // The text before the tab is the label that AttribModify and copyProperty compare, so rename
    // it in all of these places together.
    const std::pair<QString, const char*> own[] = {
        {"基線\t", "EEE"},
        {"基線長(L)\t" + kiv_FtoS(L, 1), "DDD"},
        {"寬(W)\t" + kiv_FtoS(W, 1), "EED"},
        {"厚(H)\t" + kiv_FtoS(H, 1), "EED"},
        {"封邊樣式\t", "EED"},
        {"材料\t", "EED"},
        {"顏色\t" + colourName, "EED"},
        {"圖層\t" + Layer(), "EED"},
    };
    for (const auto& [row, allowed] : own) {
        rows << row;
        flags << allowed;
    }
    return true;
}

// Rows without a branch here, such as length, colour and layer, go to the base class.
void CurveBoard::AttribModify(const QString& row) {
    const QString label = kiv_AttribItemTextExtract(row);
    if (label == "基線")
        ModifyBaseLine();
    else if (label == "封邊樣式")
        ModifySealEdge();
    else if (label == "材料")
        GetMaterialInfoFromDlg();
    else if (isLabelOfSize(label, 'W'))
        ModifyW();
    else if (isLabelOfSize(label, 'H'))
        ModifyH();
    else
        FurnitureBoard::AttribModify(row);
}

// False for a row that says nothing of curved boards.
static bool copyProperty(const QString& label, const CurveBoard& from, CurveBoard& to) {
    if (label == "零件代號") {
        to.SetPartNo(from.GetPartNo(), false);
    } else if (label == "基線") {
        // The flag has to go with the id; otherwise the target would take a board's block for a
        // plain curve.
        to.baseLineSource = from.baseLineSource;
        to.sourceIsBoard = from.sourceIsBoard;
    } else if (label == "封邊樣式") {
        to.SetSealEdgeInfo(from.sealEdge, false);
    } else if (label == "材料") {
        to.SetMaterial(from.boardMats, from.edgeMats);
    } else if (isLabelOfSize(label, 'W')) {
        to.W = from.W;
    } else if (isLabelOfSize(label, 'H')) {
        to.H = from.H;
    } else {
        return false;
    }
    return true;
}

void CurveBoard::AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) {
    FurnitureBoard::AttribCopy(targets, rows);
    copyToParts(targets, [&](FurniturePart& target) {
        // The kind is tested before the cast, so other parts are passed over. count_if visits each
        // row, whereas any_of would stop at the first match and leave the later properties
        // uncopied.
        return target.kivIsKindOf(GetThisClass()) &&
               std::ranges::count_if(rows, [&](const QString& row) {
                   return copyProperty(kiv_AttribItemTextExtract(row), *this,
                                       static_cast<CurveBoard&>(target));
               }) > 0;
    });
}

// Only the base line can be drawn out; other rows are ignored.
void CurveBoard::AttribExtract(const QString& row) {
    if (kiv_AttribItemTextExtract(row) != "基線")
        return;
    AcDbObjectId line;
    GetStyleLineId(line);
    placeExtracted({line});
}

// Makes a board without a dialog. The frame must be found before Rebuild, which places the body by
// it; a null id means that one of the two failed.
AcDbObjectId kiv_MakeCurveBoard(const QString& name, double width, double thickness, AcDbObjectId baseLine) {
    CurveBoard board;
    board.SetName(name, false);
    board.SetDimension(0, width, thickness);
    board.SetBaseLine(baseLine);
    const bool built = board.GetFixCords(baseLine, board.p0, board.p1, board.p2, board.p3) && board.Rebuild();
    return built ? board.id : AcDbObjectId();
}

void commands::CreateCurveBd() {
    CurveBoard board;
    if (board.GetDataFromDlg())
        board.Rebuild();
}
