#include "kivadd/model/attribute_editor.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/caves/cave_editing.h"
#include "kivadd/model/board/caves/caves.h"
#include "kivadd/model/board/caves/mill_caves.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/prompts.h"
#include "platform/solids/solids.h"

#include <algorithm>

namespace {

// One mill cave of a board's list in the attribute editor
class MillCave : public FurniturePart {
public:
    KIV_CLASS(MillCave, FurniturePart)

    MillCave(std::vector<tagMillCaveData>& caves, size_t current, Board& board, ShownLines& paths)
        : millCaves(caves), current(current), board(board), paths(paths),
          face(board.caveFace(cave().facePoint, cave().dirPoint).value_or(CaveFace())) {}

    void PrepareObject() override {}
    bool GetModifyableStyle(QStringList& rows, QStringList& flags) override;
    void AttribModify(const QString& row) override;
    void AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) override;
    void AttribExtract(const QString& row) override;

    bool changed = false;

private:
    tagMillCaveData& cave() { return millCaves[current]; }
    AcGeMatrix3d toFace() const { return face.toWorld().inverse(); }
    void movePath();
    void replacePath();
    void replaceSection();
    void moveBasePoint();

    std::vector<tagMillCaveData>& millCaves;
    const size_t current;
    Board& board;
    ShownLines& paths;
    const CaveFace face;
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
    const TemporaryUcs ucs(face.origin, face.origin + face.x, face.origin + face.y);
    paths.move(current, worldToUcs(cave().path.startPoint()), cave().path);
}

void MillCave::replacePath() {
    AcDbObjectId picked;
    AcGePoint3d point;
    if (!kiv_SelectUntilGot("\n選擇新軌跡線：", picked, point) || !IsCaveBaseLine(picked, false))
        return;
    tagMillCaveData trial = cave();
    trial.path = AcDbObjectPointer<AcDbCurve>(picked)->curve();
    if (!liesAcross(trial.path, face.out) || !SweepMillCave(board, trial))
        return;
    cave() = trial;
    paths.replace(current, trial.path);
}

void MillCave::replaceSection() {
    AcDbObjectId picked;
    tagMillCaveData trial = cave();
    if (!PickMillSection(picked, trial.sectionBase, cave().kind))
        return;
    trial.section = AcDbObjectPointer<AcDbCurve>(picked)->curve();
    if (liesAcross(trial.section, face.out)) {
        trial.section.transformBy(toFace());
        trial.sectionBase.transformBy(toFace());
    } else if (!liesAcross(trial.section, AcGeVector3d::kZAxis)) {
        return;
    }
    if (SweepMillCave(board, trial))
        cave() = trial;
}

void MillCave::moveBasePoint() {
    AcDbObjectId section = drawCurve(cave().section);
    pickBasePoint(section, cave().sectionBase);
    kiv_DeleteObj(section);
}

void MillCave::AttribCopy(AcDbObjectIdArray& targets, const QStringList& rows) {
    changed = true;
    if (!kiv_ssgetPart(targets, Kiv::ssgetType::Any, false, "\n選擇要復制到的的軌跡線: "))
        return;
    const tagMillCaveData& source = cave();
    for (size_t place : paths.among(targets)) {
        tagMillCaveData& target = millCaves[place];
        if (place == current)
            continue;
        for (const QString& row : rows) {
            const QString label = kiv_AttribItemTextExtract(row);
            if (label == "銑刀" || label == "截面線") {
                target.section = source.section;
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
        copy = drawCurve(cave().path);
        QString answer;
        acedInitGet(kNoEmpty, "1 2");
        const bool answered = acedGetKword("\n提取到平面上<1>/提取到真實位置<2>:", answer) == RTNORM;
        if (answered && answer == "2")
            return;
        if (answered)
            kiv_TransformById(copy, toFace());
    } else if (label == "銑刀" || label == "截面線") {
        copy = drawCurve(cave().section);
    }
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
