#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/board/caves/mill_caves.h"
#include "kivadd/model/board/resize.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <ranges>

using enum Kiv::Board_Style;

namespace {

bool changeBasePoint(SealStyle7& profile) {
    if (!profile.noBasePoint &&
        askYesNo("是否使用系統默認基點?\n\n選擇<是>使用系統默認基點，選擇<否>重新選擇基點")) {
        profile.noBasePoint = true;
        return true;
    }
    AcDbObjectId outline;
    profile.GetSealEdgeId(outline);
    if (outline.isNull())
        return false;
    kiv_SetObjLayer(outline, "0", false);
    AcGePoint3d base = profile.basePoint;
    if (profile.noBasePoint)
        AcDbObjectPointer<AcDbCurve>(outline)->getStartPoint(base);
    const bool picked = pickBasePoint(outline, base);
    if (picked) {
        profile.basePoint = base;
        profile.noBasePoint = false;
    }
    kiv_DeleteObj(outline);
    return picked;
}

// Another outline for the band of one segment, or for all of them when they share it.
bool changeBandOutline(SealEdge_Data& edges, tagOneSegEdgeData& segment) {
    if (edges.sameSection)
        return kiv_SelectRandomEdge(edges);
    SealEdge_Data alone;
    alone.segments = {segment};
    if (!kiv_SelectRandomEdge(alone))
        return false;
    segment = alone.segments.front();
    return true;
}

// The outline and the base point of each custom band.
void addBandRows(std::vector<AttributeRow>& rows, Board& board) {
    for (tagOneSegEdgeData& segment : board.sealEdge.segments) {
        if (segment.kind != kSealCustom)
            continue;
        SealStyle7& profile = segment.styles.style7;
        const auto changeOutline = [&board, &segment] {
            if (changeBandOutline(board.sealEdge, segment))
                board.Rebuild();
        };
        const auto changeBase = [&board, &profile] {
            if (changeBasePoint(profile))
                board.Rebuild();
        };
        const auto extract = [&profile] {
            AcDbObjectId outline;
            profile.GetSealEdgeId(outline);
            placeExtracted({outline});
        };
        rows.push_back({segment.GetText1(), "", "EDE", changeOutline, {}, extract});
        rows.push_back(
            {segment.GetText2(), profile.noBasePoint ? "系統默認基點" : "用戶指定基點", "EDD", changeBase});
    }
}

} // namespace

void Board::Attribute() {
    GrDraw_ForEditing(true);
    kiv_PressKeyToGoon();
    FurnitureBoard::Attribute();
}

// The board may have changed its size or place since its graphics were drawn.
void Board::PrepareDataForAttrib(CAttributeDlg& editor) {
    FurnitureBoard::PrepareDataForAttrib(editor);
    clearTemporaryVectors();
    GrDraw_ForEditing(true);
}

namespace {

// From the place of one board to the same place on another.
AcGeMatrix3d fromTo(const Board& a, const Board& b) {
    return kiv_GetTransformMatrix(a.p0, a.p1, a.p2, a.p3, b.p0, b.p1, b.p2, b.p3);
}

// What would lie beside a smaller board isn't copied to it.
void tellBeside(const Board& board, const QString& what) {
    tell("\n" + board.name + " 比較小，有" + what + "不在板上，沒有復制。");
}

void copyCaves(Board& from, Board& to) {
    const AcGeMatrix3d way = fromTo(from, to);
    const PlainBoard plain(to);
    for (tagBDCaveData cave : from.storedCaves()) {
        cave.line.transformBy(way);
        cave.facePoint = way * cave.facePoint;
        cave.dirPoint = way * cave.dirPoint;
        if (plain.isCutBy(cave))
            to.editCaves().push_back(cave);
        else
            tellBeside(to, "孔槽");
    }
}

void copyMillCaves(Board& from, Board& to, bool grooves) {
    const AcGeMatrix3d way = fromTo(from, to);
    for (tagMillCaveData cave : from.storedMillCaves()) {
        if (cave.isGroove() != grooves)
            continue;
        cave.path.transformBy(way);
        cave.facePoint = way * cave.facePoint;
        cave.dirPoint = way * cave.dirPoint;
        if (canBeMilled(to, cave))
            to.editMillCaves().push_back(cave);
        else
            tellBeside(to, grooves ? "銑槽" : "裝飾線");
    }
}

bool sameSize(const Board& a, const Board& b) {
    constexpr double kSame = 1e-10;
    return std::abs(a.L - b.L) < kSame && std::abs(a.W - b.W) < kSame && std::abs(a.H - b.H) < kSame;
}

std::optional<Curve> fullSizeSection(const Board& board) {
    const BdSty_RandomSect& section = board.styleData.randomSect;
    return section.SameSize || !section.drawn
               ? section.drawn
               : scaledOutline(*section.drawn, section.Edge1 ? board.L : board.W, board.H, section.ArcNum);
}

void extractShape(Board& board) {
    if (const auto line = board.style == RandomSect ? fullSizeSection(board) : board.fullSizeOutline())
        placeExtracted({drawCurve(*line)});
}

// The lines of all holes, as the user chooses: where the holes are, or flat, to be put somewhere else.
void extractCaves(Board& board) {
    const std::vector<tagBDCaveData> caves = board.storedCaves();
    QString answer;
    acedInitGet(kNoEmpty, "1 2");
    if (caves.empty() || acedGetKword("\n提取到平面上<1>/提取到真實位置<2>:", answer) != RTNORM)
        return;
    const bool inPlace = answer == "2";
    const AcGeMatrix3d toPlane = board.toWorld().inverse();
    AcDbObjectIdArray lines;
    for (Curve line : caves | std::views::transform(&tagBDCaveData::line)) {
        if (!inPlace)
            line.transformBy(toPlane);
        lines.push_back(drawCurve(line));
    }
    if (!inPlace)
        placeExtracted(lines);
}

void changeHollowCore(Board& board) {
    if (!board.IsFrameBoard()) {
        CreateFrameDefault(board);
    } else if (askYesNo("骨架布置信息將刪除,是否繼續?")) {
        board.frameLayers.clear();
        board.Rebuild();
    }
}

void copyHollowCore(const Board& from, Board& to) {
    if (!from.IsFrameBoard())
        to.frameLayers.clear();
    else if (!to.IsFrameBoard())
        CreateFrameDefault(to);
}

} // namespace

std::vector<AttributeRow> Board::attributeRows() {
    std::vector<AttributeRow> rows = FurnitureBoard::attributeRows();
    rowNamed(rows, kPartNoRow).copy = [this](Board& to) { to.SetPartNo(GetPartNo(), false); };
    std::vector<AttributeRow> own;
    const auto add = [&](AttributeRow row) { own.push_back(std::move(row)); };

    add({lengthCaption + "(L)", kiv_FtoS(L, 1), "EED", [this] { ModifyL(); },
         [this](Board& to) { to.L = L; }});
    add({widthCaption + "(W)", kiv_FtoS(W, 1), "EED", [this] { ModifyW(); },
         [this](Board& to) { to.W = W; }});
    add({"厚(H)", kiv_FtoS(H, 1), "EED", [this] { ModifyH(); },
         [this](Board& to) { to.SetDimension(to.L, to.W, H); }});

    QString styleName;
    kiv_translateStyle(style, styleName, true);
    const auto changeShape = [this] {
        const BoardOutline former = bandedOutline();
        if (PickShape(true) && rebuildKeepingBands(former))
            tellOfStretching(*this);
    };
    add({kShapeRow, styleName, style == Dwg ? "EED" : "EEE", [this] { ModifyBoardStyle(); },
         [this](Board& to) { to.SetBdStyle(style, styleData); }, [this] { extractShape(*this); }});
    if (style == Random)
        add({"板外形線", "", "EDD", changeShape});
    if (style == RandomSect)
        add({"板截面線", "", "EDD", changeShape});
    add({"板外觀", "", kNotShown, changeShape});

    if (styleData.Object(style)->bands() != BoardOutline::None) {
        add({"封邊樣式", "", "EED", [this] { ModifySealEdge(); },
             [this](Board& to) { to.takeBands(*this); }});
        addBandRows(own, *this);
    }
    if (hasBody() && HaveCave())
        add({"開孔", "", "EEE", [this] { ModifyCave(); }, [this](Board& to) { copyCaves(*this, to); },
             [this] { extractCaves(*this); }});
    if (hasBody() && HaveMillCave())
        add({"銑槽", "", "EED", [this] { ModifyMillCave(0); },
             [this](Board& to) { copyMillCaves(*this, to, true); }});
    add(colourRow());
    add(layerRow());
    insertBefore(kMaterialKindRow, rows, own);

    const auto changeMark = [this] {
        tmark.arrow = !tmark.arrow;
        Rebuild();
    };
    const auto copyLayers = [this](Board& to) {
        if (sameSize(*this, to))
            to.frameLayers = frameLayers;
    };
    const auto shownIf = [this](bool has) { return has && hasBody() ? QStringLiteral("EED") : kNotShown; };
    const QString material = boardMats.empty() ? QString() : boardMats.front().name;
    rows.insert(rows.end(),
                {{"裝飾線", "", shownIf(HaveDecoLine()), [this] { ModifyMillCave(1); },
                  [this](Board& to) { copyMillCaves(*this, to, false); }},
                 {"木紋方向大小位置", "", shownIf(tmarkOn), [this] { ModifyTextureMark(); },
                  [this](Board& to) { to.tmarkOn = true, to.tmark = tmark; }},
                 {"木紋表示方式", tmark.arrow ? "箭頭" : "山紋", shownIf(tmarkOn), changeMark,
                  [this](Board& to) { to.tmark.arrow = tmark.arrow; }},
                 {"材料", material, shownIf(true), [this] { GetMaterialInfoFromDlg(); },
                  [this](Board& to) { to.TakeMaterial(*this); }},
                 {"空心板", "", kNotShown, [this] { changeHollowCore(*this); },
                  [this](Board& to) { copyHollowCore(*this, to); }},
                 {"空心板骨架布置", "", kNotShown, [this] { ModifyFrameLayOut(*this); }, copyLayers},
                 {"骨料所用材料", "", kNotShown, {}, [this](Board& to) { to.TakeStripMaterial(*this); }}});
    return rows;
}
