#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/cave_editing.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/board/caves/mill_caves.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivadd/shell/small_dialogs.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/prompts.h"
#include "platform/solids/solids.h"

namespace {

// One mill cave of a board's list in the attribute editor. Its rows are copied to others of the list.
class MillCave : public FurniturePart {
public:
    KIV_CLASS(MillCave, FurniturePart)

    MillCave(std::vector<tagMillCaveData>& caves, size_t current, Board& board, ShownLines& paths)
        : millCaves(caves), current(current), board(board), paths(paths),
          face(board.caveFace(cave().facePoint, cave().dirPoint).value_or(CaveFace())) {}

    void PrepareObject() override {}
    std::vector<AttributeRow> attributeRows() override;

    bool changed = false;

protected:
    void copyRows(AcDbObjectIdArray& targets, const std::vector<AttributeRow>& rows) override;

private:
    tagMillCaveData& cave() { return millCaves[current]; }
    AcGeMatrix3d toFace() const { return face.toWorld().inverse(); }
    void movePath();
    void replacePath();
    void replaceSection();
    void moveBasePoint();
    void extractPath();

    std::vector<tagMillCaveData>& millCaves;
    const size_t current;
    Board& board;
    ShownLines& paths;
    const CaveFace face;
};

std::vector<AttributeRow> MillCave::attributeRows() {
    const bool groove = cave().isGroove();
    const auto changeDivisions = [this] {
        askArcSteps("圓弧等分數(如果為0,則不等分!)", cave().arcDivisions, 0);
    };
    const auto copySection = [this](MillCave& to) {
        to.cave().section = cave().section;
        to.cave().sectionBase = cave().sectionBase;
    };
    const auto turnOver = [this] {
        cave().onFront = !cave().onFront;
        std::swap(cave().facePoint, cave().dirPoint);
    };
    const auto copyFace = [this](MillCave& to) {
        to.cave().onFront = cave().onFront;
        to.cave().facePoint = cave().facePoint;
        to.cave().dirPoint = cave().dirPoint;
    };
    std::vector<AttributeRow> rows = {
        {"物體名稱", groove ? "銑槽" : "裝飾線", "DDD"},
        {"軌跡線", "", "EDE", [this] { replacePath(); }, {}, [this] { extractPath(); }},
        {"軌跡線位置", "", "EDD", [this] { movePath(); }},
        {"圓弧等分數", QString::number(cave().arcDivisions), "EED", changeDivisions,
         [this](MillCave& to) { to.cave().arcDivisions = cave().arcDivisions; }},
        {groove ? "銑刀" : "截面線", "", "EEE", [this] { replaceSection(); }, copySection,
         [this] { placeExtracted({drawCurve(cave().section)}); }},
        {groove ? "銑刀的基點" : "截面的基點", "", "EDD", [this] { moveBasePoint(); }},
        {"在板的哪一面", cave().onFront ? "正面" : "反面", "EED", turnOver, copyFace},
        {"左右方向", cave().leftRight ? "朝右" : "朝左", "EED",
         [this] { cave().leftRight = !cave().leftRight; },
         [this](MillCave& to) { to.cave().leftRight = cave().leftRight; }},
    };
    if (!groove)
        rows.push_back({"材料", "", "EED"});
    for (AttributeRow& row : rows) {
        if (row.modify)
            row.modify = [this, modify = row.modify] {
                changed = true;
                modify();
            };
    }
    return rows;
}

void MillCave::movePath() {
    board.setVisibility(AcDb::kVisible);
    const TemporaryUcs ucs(face.origin, face.origin + face.x, face.origin + face.y);
    paths.move(current, worldToUcs(cave().path.startPoint()), cave().path);
}

void MillCave::replacePath() {
    AcDbObjectId picked;
    AcGePoint3d point;
    if (!kiv_SelectUntilGot("\n選擇新軌跡線：", picked, point) || !IsCaveBaseLine(picked, false))
        return;
    tagMillCaveData trial = cave();
    trial.path = *curveOf(picked);
    if (!liesAcross(trial.path, face.out) || !canBeMilled(board, trial))
        return;
    cave() = trial;
    paths.replace(current, trial.path);
}

void MillCave::replaceSection() {
    AcDbObjectId picked;
    tagMillCaveData trial = cave();
    if (!PickMillSection(picked, trial.sectionBase, cave().kind))
        return;
    trial.section = *curveOf(picked);
    if (liesAcross(trial.section, face.out)) {
        trial.section.transformBy(toFace());
        trial.sectionBase.transformBy(toFace());
    } else if (!liesAcross(trial.section, AcGeVector3d::kZAxis)) {
        return;
    }
    if (canBeMilled(board, trial))
        cave() = trial;
}

void MillCave::moveBasePoint() {
    AcDbObjectId section = drawCurve(cave().section);
    pickBasePoint(section, cave().sectionBase);
    kiv_DeleteObj(section);
}

void MillCave::copyRows(AcDbObjectIdArray& targets, const std::vector<AttributeRow>& rows) {
    changed = true;
    if (!kiv_ssgetPart(targets, Kiv::ssgetType::Any, false, "\n選擇要復制到的的軌跡線: "))
        return;
    for (size_t place : paths.among(targets)) {
        MillCave target(millCaves, place, board, paths);
        for (const AttributeRow& row : rows)
            row.copy(target);
    }
}

void MillCave::extractPath() {
    AcDbObjectId copy = drawCurve(cave().path);
    QString answer;
    acedInitGet(kNoEmpty, "1 2");
    const bool answered = acedGetKword("\n提取到平面上<1>/提取到真實位置<2>:", answer) == RTNORM;
    if (answered && answer == "2")
        return;
    if (answered)
        kiv_TransformById(copy, toFace());
    placeExtracted({copy});
}

} // namespace

// The user changes one of the mill caves of a kind. False when he leaves all as it is.
static bool editMillCave(Board& board, std::vector<tagMillCaveData>& caves, int kind) {
    ShownLines paths(board, caves, kind);
    AcGePoint3d at;
    const auto place = paths.pickOne("\n選擇軌跡線：", at);
    if (!place)
        return false;
    const HighlightedEntities lit({paths[*place]});
    MillCave editor(caves, *place, board, paths);
    editor.Attribute();
    return editor.changed;
}

void Board::ModifyMillCave(int kind) {
    GrDraw_ForEditing(false);
    std::vector<tagMillCaveData> edited = storedMillCaves();
    if (editMillCave(*this, edited, kind)) {
        millCaves = std::move(edited);
        Rebuild();
    }
    GrDraw_ForEditing(true);
}
