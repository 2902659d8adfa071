#include "kivadd/model/attribute_editor.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/cave_editing.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/board/caves/mill_caves.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/prompts.h"
#include "platform/solids/solids.h"

#include <algorithm>

namespace {

AcGePoint3d startOf(AcDbObjectId line) {
    AcGePoint3d start;
    if (AcDbObjectPointer<AcDbCurve> curve(line); curve)
        curve->getStartPoint(start);
    return start;
}

AcDbObjectId copyOnLayer(AcDbObjectId line, const QString& layer) {
    const AcDbObjectId copy = kiv_ARX_CloneEntity(line, {});
    kiv_SetObjLayer(copy, layer, layer == "Hidden");
    return copy;
}

// One mill cave of a board in the attribute editor. It works on a copy of the board's list.
class MillCave : public FurniturePart {
public:
    KIV_CLASS(MillCave, FurniturePart)

    MillCave(const std::vector<tagMillCaveData>& caves, size_t current, Board& board)
        : millCaves(caves), current(current), board(board) {
        bool onEdge;
        board.GetCaveEdgeFaceCords(cave().facePoint, cave().dirPoint, faceOrigin, faceXPoint, faceYPoint,
                                   faceOutPoint, onEdge);
    }

    void PrepareObject() override {}
    bool GetModifyableStyle(QStringList& rows, QStringList& flags) override;
    void AttribModify(const QString& row) override;
    void AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) override;
    void AttribExtract(const QString& row) override;

    std::vector<tagMillCaveData> millCaves;
    bool changed = false;

private:
    tagMillCaveData& cave() { return millCaves[current]; }
    AcGeMatrix3d toFace() const { return kiv_GetUcsMatrix(faceOrigin, faceXPoint, faceYPoint).inverse(); }
    void movePath();
    void replacePath();
    void replaceSection();
    void moveBasePoint();

    size_t current;
    Board& board;
    AcGePoint3d faceOrigin, faceXPoint, faceYPoint, faceOutPoint;
};

bool MillCave::GetModifyableStyle(QStringList& rows, QStringList& flags) {
    const bool groove = cave().isGroove();
    auto add = [&](const QString& row, const char* allowed) {
        rows << row;
        flags << allowed;
    };
    add(groove ? "物體名稱\t銑槽" : "物體名稱\t裝飾線", "DDD");
    add("軌跡線\t", "EDE");
    add("軌跡線位置\t", "EDD");
    add(QString("圓弧等分數\t%1").arg(cave().arcDivisions), "EED");
    add(groove ? "銑刀\t" : "截面線\t", "EEE");
    add(groove ? "銑刀的基點\t" : "截面的基點\t", "EDD");
    add(cave().onFront ? "在板的哪一面\t正面" : "在板的哪一面\t反面", "EED");
    add(cave().leftRight ? "左右方向\t朝右" : "左右方向\t朝左", "EED");
    if (!groove)
        add("材料", "EED");
    return true;
}

void MillCave::AttribModify(const QString& row) {
    changed = true;
    const QString label = kiv_AttribItemTextExtract(row);
    if (label == "軌跡線位置") {
        movePath();
    } else if (label == "軌跡線") {
        replacePath();
    } else if (label == "圓弧等分數") {
        QString text = QString::number(cave().arcDivisions);
        if (kiv_ShowEditDlg("圓弧等分數(如果為0,則不等分!)", "等分數:", text))
            cave().arcDivisions = leadingInteger(text);
    } else if (label == "銑刀" || label == "截面線") {
        replaceSection();
    } else if (label == "銑刀的基點" || label == "截面的基點") {
        moveBasePoint();
    } else if (label == "在板的哪一面") {
        cave().onFront = !cave().onFront;
        std::swap(cave().facePoint, cave().dirPoint);
    } else if (label == "左右方向") {
        cave().leftRight = !cave().leftRight;
    }
}

void MillCave::movePath() {
    board.setVisibility(AcDb::kVisible);
    const TemporaryUcs ucs(faceOrigin, faceXPoint, faceYPoint);
    letUserMove({cave().pathId}, worldToUcs(startOf(cave().pathId)));
}

void MillCave::replacePath() {
    AcDbObjectId picked;
    AcGePoint3d point;
    if (!kiv_SelectUntilGot("\n選擇新軌跡線：", picked, point))
        return;
    tagMillCaveData trial = cave();
    trial.pathId = copyOnLayer(picked, "Hidden");
    if (IsCaveBaseLine(trial.pathId, false) &&
        IsCurveParallelToPlane(trial.pathId, faceOrigin, faceOutPoint) && SweepMillCave(board, trial))
        std::swap(trial, cave());
    kiv_DeleteObj(trial.pathId);
}

void MillCave::replaceSection() {
    AcDbObjectId picked;
    AcGePoint3d base;
    if (!PickMillSection(picked, base, cave().kind))
        return;
    tagMillCaveData trial = cave();
    trial.sectionId = copyOnLayer(picked, "Hidden");
    const bool onFace = IsCurveParallelToPlane(trial.sectionId, faceOrigin, faceOutPoint);
    if (onFace) {
        kiv_TransformById(trial.sectionId, toFace());
        base.transformBy(toFace());
    }
    trial.sectionBase = base;
    if ((onFace || IsCurveFlatInWorld(trial.sectionId)) && SweepMillCave(board, trial))
        std::swap(trial, cave());
    kiv_DeleteObj(trial.sectionId);
}

void MillCave::moveBasePoint() {
    AcDbObjectId copy = copyOnLayer(cave().sectionId, "0");
    pickBasePoint(copy, cave().sectionBase);
    kiv_DeleteObj(copy);
}

void MillCave::AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) {
    changed = true;
    if (!kiv_ssgetPart(targets, Kiv::ssgetType::Any, false, "\n選擇要復制到的的軌跡線: "))
        return;
    const tagMillCaveData& source = cave();
    for (tagMillCaveData& target : millCaves) {
        if (&target == &source || std::ranges::find(targets, target.pathId) == targets.end())
            continue;
        for (const QString& row : rows) {
            const QString label = kiv_AttribItemTextExtract(row);
            if (label == "銑刀" || label == "截面線") {
                kiv_DeleteObj(target.sectionId);
                target.sectionId = kiv_ARX_CloneEntity(source.sectionId, {});
                target.sectionBase = source.sectionBase;
            } else if (label == "圓弧等分數") {
                target.arcDivisions = source.arcDivisions;
            } else if (label == "在板的哪一面") {
                target.onFront = source.onFront;
                target.facePoint = source.facePoint;
                target.dirPoint = source.dirPoint;
            } else if (label == "左右方向") {
                target.leftRight = source.leftRight;
            }
        }
    }
}

void MillCave::AttribExtract(const QString& row) {
    const QString label = kiv_AttribItemTextExtract(row);
    AcDbObjectId copy;
    if (label == "軌跡線") {
        copy = copyOnLayer(cave().pathId, "0");
        QString answer;
        acedInitGet(kNoEmpty, "1 2");
        const bool answered = acedGetKword("\n提取到平面上<1>/提取到真實位置<2>:", answer) == RTNORM;
        if (answered && answer == "2")
            return;
        if (answered)
            kiv_TransformById(copy, toFace());
    } else if (label == "銑刀" || label == "截面線") {
        copy = copyOnLayer(cave().sectionId, "0");
    }
    placeExtracted({copy});
}

} // namespace

void Board::ModifyMillCave(int kind) {
    GrDraw_ForEditing(false);
    ExtractMillCaveData();
    for (const tagMillCaveData& cave : millCaves) {
        if (cave.isGroove() == (kind == 0))
            kiv_SetObjLayer(cave.pathId, "0", false);
    }
    setVisibility(AcDb::kInvisible);
    GrDraw_Contour(true);
    AcDbObjectId picked;
    AcGePoint3d point;
    const bool got = kiv_SelectUntilGot("\n選擇軌跡線：", picked, point);
    GrDraw_Contour(false);

    bool changed = false;
    auto current = std::ranges::find(millCaves, picked, &tagMillCaveData::pathId);
    if (got && current != millCaves.end()) {
        const HighlightedEntities lit({picked});
        MillCave editor(millCaves, current - millCaves.begin(), *this);
        editor.Attribute();
        millCaves = editor.millCaves;
        changed = editor.changed;
        for (const tagMillCaveData& cave : millCaves)
            kiv_SetObjLayer(cave.pathId, "Hidden", true);
    }
    const std::vector<tagMillCaveData> shown = millCaves;
    if (!changed || !Rebuild()) {
        millCaves = shown;
        DeleteMillCaveLines();
    }
    setVisibility(AcDb::kVisible);
    GrDraw_ForEditing(true);
}
