#include "kivadd/model/attribute_editor.h"
#include "kivadd/model/board/board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/blocks/blocks.h"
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

#include <algorithm>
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

// The segment with a custom band whose text is this label.
tagOneSegEdgeData* segmentNamed(SealEdge_Data& edges, const QString& label,
                                QString (tagOneSegEdgeData::*text)() const) {
    const auto found = std::ranges::find_if(edges.segments, [&](const tagOneSegEdgeData& segment) {
        return segment.kind == kSealCustom && (segment.*text)() == label;
    });
    return found == edges.segments.end() ? nullptr : &*found;
}

} // namespace

bool Board::GetModifyableStyle(QStringList& rows, QStringList& flags) {
    FurnitureBoard::GetModifyableStyle(rows, flags);
    const auto add = [&](const QString& label, const QString& value, const char* allowed) {
        rows << label + '\t' + value;
        flags << allowed;
    };
    add(lengthCaption + "(L)", kiv_FtoS(L, 1), "EED");
    add(widthCaption + "(W)", kiv_FtoS(W, 1), "EED");
    add("厚(H)", kiv_FtoS(H, 1), "EED");
    QString styleName, colourName;
    kiv_translateStyle(style, styleName, true);
    add("板樣式", styleName, style == Dwg ? "EED" : "EEE");
    if (style == Random)
        add("板外形線", {}, "EDD");
    if (style == RandomSect)
        add("板截面線", {}, "EDD");
    if (style != RandomSect && style != Dwg) {
        add("封邊樣式", {}, "EED");
        for (const tagOneSegEdgeData& segment : sealEdge.segments) {
            if (segment.kind != kSealCustom)
                continue;
            add(segment.GetText1(), {}, "EDE");
            add(segment.GetText2(), segment.styles.style7.noBasePoint ? "系統默認基點" : "用戶指定基點",
                "EDD");
        }
    }
    if (style != Dwg && HaveCave())
        add("開孔", {}, "EEE");
    if (style != Dwg && HaveMillCave())
        add("銑槽", {}, "EED");
    kiv_GetColorStr(colorIndex(), colourName);
    add("顏色", colourName, "EED");
    add("圖層", Layer(), "EED");
    return true;
}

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

void Board::AttribModify(const QString& row) {
    const QString label = kiv_AttribItemTextExtract(row);
    const auto changeShape = [](Board& board) {
        if (board.PickShape(true))
            board.Rebuild();
    };
    static const std::pair<QString, void (*)(Board&)> changes[] = {
        {"封邊樣式", [](Board& board) { board.ModifySealEdge(); }},
        {"開孔", [](Board& board) { board.ModifyCave(); }},
        {"銑槽", [](Board& board) { board.ModifyMillCave(0); }},
        {"裝飾線", [](Board& board) { board.ModifyMillCave(1); }},
        {"木紋方向大小位置", [](Board& board) { board.ModifyTextureMark(); }},
        {"木紋表示方式",
         [](Board& board) {
             board.tmark.arrow = !board.tmark.arrow;
             board.Rebuild();
         }},
        {"材料", [](Board& board) { board.GetMaterialInfoFromDlg(); }},
        {"板樣式", [](Board& board) { board.ModifyBoardStyle(); }},
        {"板外形線", changeShape},
        {"板截面線", changeShape},
        {"板外觀", changeShape},
        {"空心板",
         [](Board& board) {
             if (!board.IsFrameBoard()) {
                 CreateFrameDefault(board);
             } else if (askYesNo("骨架布置信息將刪除,是否繼續?")) {
                 board.frameLayers.clear();
                 board.Rebuild();
             }
         }},
        {"空心板骨架布置", [](Board& board) { ModifyFrameLayOut(board); }},
    };
    const auto change = std::ranges::find(changes, label, &std::pair<QString, void (*)(Board&)>::first);
    if (change != std::end(changes)) {
        change->second(*this);
    } else if (auto* outlined = segmentNamed(sealEdge, label, &tagOneSegEdgeData::GetText1)) {
        if (changeBandOutline(sealEdge, *outlined))
            Rebuild();
    } else if (auto* based = segmentNamed(sealEdge, label, &tagOneSegEdgeData::GetText2)) {
        if (changeBasePoint(based->styles.style7))
            Rebuild();
    } else {
        switch (sizeLetter(label)) {
        case 'L':
            return ModifyL();
        case 'W':
            return ModifyW();
        case 'H':
            return ModifyH();
        default:
            FurnitureBoard::AttribModify(row);
        }
    }
}

namespace {

// From the place of one board to the same place on another.
AcGeMatrix3d fromTo(const Board& a, const Board& b) {
    return kiv_GetTransformMatrix(a.p0, a.p1, a.p2, a.p3, b.p0, b.p1, b.p2, b.p3);
}

void copyCaves(Board& from, Board& to) {
    const AcGeMatrix3d way = fromTo(from, to);
    for (tagBDCaveData cave : from.storedCaves()) {
        cave.line.transformBy(way);
        cave.facePoint = way * cave.facePoint;
        cave.dirPoint = way * cave.dirPoint;
        to.editCaves().push_back(cave);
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
        to.editMillCaves().push_back(cave);
    }
}

bool sameSize(const Board& a, const Board& b) {
    constexpr double kSame = 1e-10;
    return std::abs(a.L - b.L) < kSame && std::abs(a.W - b.W) < kSame && std::abs(a.H - b.H) < kSame;
}

struct Copy {
    QString label;
    void (*copy)(Board& from, Board& to);
};
const Copy copies[] = {
    {"零件代號", [](Board& from, Board& to) { to.SetPartNo(from.GetPartNo(), false); }},
    {"封邊樣式", [](Board& from, Board& to) { to.SetSealEdgeInfo(from.sealEdge, false); }},
    {"木紋方向大小位置",
     [](Board& from, Board& to) {
         to.tmarkOn = true;
         to.tmark = from.tmark;
     }},
    {"木紋表示方式", [](Board& from, Board& to) { to.tmark.arrow = from.tmark.arrow; }},
    {"材料", [](Board& from, Board& to) { to.TakeMaterial(from); }},
    {"開孔", copyCaves},
    {"銑槽", [](Board& from, Board& to) { copyMillCaves(from, to, true); }},
    {"裝飾線", [](Board& from, Board& to) { copyMillCaves(from, to, false); }},
    {"板樣式", [](Board& from, Board& to) { to.SetBdStyle(from.style, from.styleData); }},
    {"空心板",
     [](Board& from, Board& to) {
         if (!from.IsFrameBoard())
             to.frameLayers.clear();
         else if (!to.IsFrameBoard())
             CreateFrameDefault(to);
     }},
    {"空心板骨架布置",
     [](Board& from, Board& to) {
         if (sameSize(from, to))
             to.frameLayers = from.frameLayers;
     }},
    {"骨料所用材料", [](Board& from, Board& to) { to.TakeStripMaterial(from); }},
    {"(L)", [](Board& from, Board& to) { to.SetDimension(from.L, to.W, to.H); }},
    {"(W)", [](Board& from, Board& to) { to.SetDimension(to.L, from.W, to.H); }},
    {"(H)", [](Board& from, Board& to) { to.SetDimension(to.L, to.W, from.H); }},
};

const Copy* copyOf(const QString& row) {
    QString label = kiv_AttribItemTextExtract(row);
    if (const char letter = sizeLetter(label))
        label = QStringLiteral("(%1)").arg(letter);
    const auto found = std::ranges::find(copies, label, &Copy::label);
    return found == std::end(copies) ? nullptr : found;
}

} // namespace

void Board::AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) {
    FurnitureBoard::AttribCopy(targets, rows);
    std::vector<const Copy*> chosen;
    std::ranges::transform(rows, std::back_inserter(chosen), copyOf);
    std::erase(chosen, nullptr);
    if (chosen.empty())
        return;
    copyToParts(targets, [&](FurniturePart& part) {
        if (!part.kivIsKindOf(Board::GetThisClass()))
            return false;
        for (const Copy* row : chosen)
            row->copy(*this, static_cast<Board&>(part));
        return true;
    });
}

// The lines of all holes, as the user chooses: where the holes are, or flat, to be put somewhere else.
static AcDbObjectIdArray copyCaveLines(Board& board, bool& inPlace) {
    const std::vector<tagBDCaveData> caves = board.storedCaves();
    QString answer;
    acedInitGet(kNoEmpty, "1 2");
    if (caves.empty() || acedGetKword("\n提取到平面上<1>/提取到真實位置<2>:", answer) != RTNORM)
        return {};
    inPlace = answer == "2";
    const AcGeMatrix3d toPlane = board.toWorld().inverse();
    AcDbObjectIdArray lines;
    for (Curve line : caves | std::views::transform(&tagBDCaveData::line)) {
        if (!inPlace)
            line.transformBy(toPlane);
        lines.push_back(drawCurve(line));
    }
    return lines;
}

void Board::AttribExtract(const QString& row) {
    const QString label = kiv_AttribItemTextExtract(row);
    AcDbObjectIdArray extracted;
    if (label == "板樣式") {
        AcDbObjectId line;
        if (style == RandomSect)
            styleData.randomSect.GetStyleLineId(line);
        else
            GetStyleLineId(line);
        extracted = {line};
    } else if (label == "開孔") {
        bool inPlace = false;
        extracted = copyCaveLines(*this, inPlace);
        if (inPlace)
            return;
    } else if (const tagOneSegEdgeData* segment =
                   segmentNamed(sealEdge, label, &tagOneSegEdgeData::GetText1)) {
        extracted.emplace_back();
        segment->styles.style7.GetSealEdgeId(extracted.back());
    }
    std::erase_if(extracted, [](AcDbObjectId id) { return id.isNull(); });
    placeExtracted(extracted);
}
