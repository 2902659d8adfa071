// The six commands on projects. Each loads all projects, lets the user choose one and an action, and writes
// the file back when the action has changed it.

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/text_files.h"
#include "kivcabinet/editor/outline_dialogs.h"
#include "kivcabinet/editor/run_editor_dialog.h"
#include "kivcabinet/generation/drawn_parts.h"
#include "kivcabinet/generation/generation.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/generation/run_layout.h"
#include "kivcabinet/model/project_file.h"
#include "kivcabinet/output/cabinet_quotation.h"
#include "kivcabinet/output/kitchen_plan.h"
#include "kivcabinet/pillar/pillar_cut.h"
#include "kivcabinet/projects/project_dialog.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/selection.h"

#include <map>

namespace {

// All in which the making of ground and wall runs differs.
template <class Run> struct RunSteps;
template <> struct RunSteps<GroundKitchenCabinet> {
    using OutlineDialog = CGrndCabOutlineDlg;
    static constexpr double depth = 550;
    static constexpr auto generate = GenerateGroundRun;
};
template <> struct RunSteps<WallKitchenCabinet> {
    using OutlineDialog = CWallCabOutlineDlg;
    static constexpr double depth = 380;
    static constexpr auto generate = GenerateWallRun;
};

// Leads back and forth between the outline dialog and the editor. True when the run was generated; else it
// may be half changed, and isn't to be saved.
template <class Run>
bool editRun(Run& run, const QStringList& runTexts, bool isNew, const CellOptions& options) {
    const Run before = run;
    typename RunSteps<Run>::OutlineDialog outline(run, runTexts, isNew);
    int code = CCabinetSetDlg::BACK;
    while (code == CCabinetSetDlg::BACK && outline.exec() == Dialog::OK)
        code = CCabinetSetDlg(run, CCabinetSetDlg::Design, &before).exec();
    if (code != Dialog::OK)
        return false;
    RunSteps<Run>::generate(run, options);
    return true;
}

// The parameter may still be on from another customer's draft.
bool hasSimpleFrames(const KitchenCabinet& run, const CellOptions& options) {
    return options.Cab_Simple && std::ranges::any_of(run.cells, [](const CabinetCell& cell) {
               return isBuilt(cell) && !cell.isLibraryUnit();
           });
}

// New parts stand where they were designed. They go where their kitchen has been moved, turned and mirrored
// to.
using RunWays = std::vector<std::pair<RunPlace, AcGeMatrix3d>>;
void bringNewParts(AcDbObjectId before, const KitchenCabinetSet& set, const RunWays& ways,
                   const CellOptions& options) {
    std::map<QString, AcGeMatrix3d> wayOf;
    bool isSimple = false;
    for (const auto& [place, way] : ways) {
        wayOf[identityOf(runAt(set, place))] = way;
        isSimple = isSimple || hasSimpleFrames(runAt(set, place), options);
    }
    for (AcDbObjectId id : AcDbDatabase::working().entitiesAfter(before)) {
        if (const std::optional<PartOrigin> origin = originOf(id))
            AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->transformBy(wayOf[origin->run]);
    }
    if (isSimple)
        tell("按「櫥柜參數」只生成了簡單框架, 沒有背板和結構板.");
}

void tellOfPillar(AcDbObjectId before) {
    if (reachIntoPillar(AcDbDatabase::working().entitiesAfter(before)))
        tell("新櫥柜的板件伸進了柱子. 請再用<台面遇柱>.");
}

// The cabinets stay on the right of the outline.
void moveOutline(std::vector<AcGePoint3d>& outline, const AcGeMatrix3d& way) {
    for (AcGePoint3d& point : outline) {
        point.transformBy(way);
        point.z = 0;
    }
    if (way.det() < 0)
        std::ranges::reverse(outline);
}

template <class Run>
bool addRun(KitchenCabinetSet& set, std::vector<Run>& runs, const CCabEntryDlg& chosen,
            const CellOptions& options) {
    const AcGeMatrix3d way = wayOfProject(set, chosen.project);
    Run& run = runs.emplace_back();
    run.projectName = chosen.project;
    findWallCabinets(set, chosen.project);
    if (!PickRunOutline(run.outline))
        return false;
    moveOutline(run.outline, way.inverse());
    run.depths.assign(run.outline.size() - 1, RunSteps<Run>::depth);
    run.corners.resize(run.outline.size() - 2);
    const AcDbObjectId before = AcDbDatabase::working().lastEntity();
    if (!editRun(run, chosen.runTexts, true, options))
        return false;
    bringNewParts(before, set, {{{run.kind, int(runs.size()) - 1}, way}}, options);
    if (standsInOtherCabinets(run, way))
        tell("新櫥柜的位置上還有別的櫥柜板件. 請檢查是否需要刪除.");
    tellOfPillar(before);
    return true;
}

// What stands in the drawing of runs that are made anew.
struct Replaced {
    AcDbObjectIdArray parts;
    RunWays ways;
    AcDbObjectId before; // the new ones
    bool hasOthers = false, isHidden = false;
    int builtIn = 0;

    Replaced() = default;
    Replaced(const KitchenCabinetSet& set, const RunPlaces& runs) {
        for (RunPlace place : runs) {
            const DrawnRun drawn = drawnRun(set, place);
            std::ranges::copy(drawn.parts, std::back_inserter(parts));
            ways.emplace_back(place, drawn.way);
            hasOthers = hasOthers || drawn.hasOthers;
            builtIn += boardsBuiltInto(runAt(set, place), drawn);
        }
        isHidden = parts.empty() && isInBlock(set, runs);
        before = AcDbDatabase::working().lastEntity();
    }

    // Behind the command's undo step, whose end puts out all lights.
    void leaveToUser() {
        const CopiedParts copies = ways.empty() ? CopiedParts() : copiesOfNewRuns(before, parts);
        std::ranges::copy(copies.covered, std::back_inserter(parts));
        leaveSelected(parts); // and nothing else that was selected before
        if (!parts.empty())
            tell(QString("原來的櫥柜還在圖中, 與新的重疊! 它的%1個零件已選中, 按Delete鍵即可刪除.")
                     .arg(parts.size()));
        if (!ways.empty()) // once the old ones are deleted
            tellOfPillar(before);
        if (builtIn > 0)
            tell(QString("後來裝進這些櫥柜的%1塊板(例如擱板、抽屜)還在原處, 沒有選中. 請檢查是否需要刪除.")
                     .arg(builtIn));
        if (carryAccessories(parts))
            tell("水槽等配件還在原處, 新的台面沒有開孔. 請把配件移到新的台面上, 再用<為配件開孔>.");
        if (copies.others > 0)
            tell(QString("圖中還有為這些櫥柜生成的另外%1個零件, 沒有選中.").arg(copies.others));
        if (isHidden)
            tell("原來的櫥柜在一個圖塊中, 因此沒有選中. 要刪除它的零件, 請先用 EXPLODE 分解圖塊.");
        if (hasOthers)
            tell("新櫥柜的位置上還有別的櫥柜板件, 不是這個項目完整的一套, 因此沒有選中. 請檢查是否需要刪除.");
    }
};

// New wall cabinets may hang where a worktop lies, or leave room for one.
void tellOfOtherWorktops(KitchenCabinetSet& set, const QString& project) {
    const std::vector<GroundKitchenCabinet> drawn = set.groundRuns;
    findWallCabinets(set, project);
    for (size_t i = 0; i < drawn.size(); i++) {
        const GroundKitchenCabinet& run = set.groundRuns[i];
        if (std::ranges::any_of(run.cells, [&](const CabinetCell& cell) {
                return isUnderWorktop(run, cell) != isUnderWorktop(drawn[i], cell);
            }))
            tell(QString("地柜 \"%1\" 的台面要配合吊柜修改, 請用「修改與重新生成」再畫一遍.").arg(run.name));
    }
}

// The runs of a project that can be made anew as they are stored.
RunPlaces runsToRebuild(const KitchenCabinetSet& set, const QString& project) {
    RunPlaces runs = runsOfProject(set, project);
    std::erase_if(runs, [&](RunPlace place) {
        const KitchenCabinet& run = runAt(set, place);
        const auto blocked = segmentsInEachOther(run);
        if (blocked)
            messageBox(
                QString("%1 第%2段的柜單元太長, 伸進了第%3段, 因此沒有重新生成. 請用「修改與重新生成」改小.")
                    .arg(runText(run.kind, run.name))
                    .arg(blocked->first + 1)
                    .arg(blocked->second + 1));
        return blocked.has_value();
    });
    return runs;
}

// True when the set is to be saved. `replaced` is what stands in the drawing where a run was made anew.
bool chooseAndAct(KitchenCabinetSet& set, CCabEntryDlg& chosen, const CellOptions& options,
                  Replaced& replaced) {
    const int choice = chosen.exec();
    const bool hasNewModels = chosen.hasUnsaved();
    const auto add = [&](auto& runs) {
        const bool isMade = addRun(set, runs, chosen, options);
        if (!isMade)
            runs.pop_back();
        return isMade || hasNewModels;
    };
    findWallCabinets(set, chosen.project);
    switch (choice) {
    case Dialog::OK:
        return true;
    case CCabEntryDlg::NewGroundRun:
        return add(set.groundRuns);
    case CCabEntryDlg::NewWallRun:
        return add(set.wallRuns);
    case CCabEntryDlg::EditRun: {
        const Replaced drawn(set, {chosen.selectedRun});
        if (!withRun(set, chosen.selectedRun,
                     [&](auto& run) { return editRun(run, chosen.runTexts, false, options); }))
            return false;
        replaced = drawn;
        bringNewParts(replaced.before, set, replaced.ways, options);
        return true;
    }
    case CCabEntryDlg::Quotation:
        MakeCabinetQuotation(set, chosen.runs);
        return true; // also after Cancel: models may have been assigned on the way
    case CCabEntryDlg::Plan:
        DrawKitchenPlan(set, chosen.project);
        return false;
    case CCabEntryDlg::RebuildProject: {
        replaced = Replaced(set, runsToRebuild(set, chosen.project));
        const KitchenCabinetSet before = set;
        RebuildProjectRuns(set, chosen.project, options);
        bringNewParts(replaced.before, set, replaced.ways, options);
        return set != before; // the quotation asks for the new worktop's length, RebuildCab for its parts
    }
    default:
        return false;
    }
}

Replaced RunKitchenCommand(CCabEntryDlg::Mode mode) {
    const CCadCommandStart command;
    const IconOff noIcon;
    const std::optional<CellOptions> options = currentCellOptions();
    QString path;
    KitchenCabinetSet set;
    if (!options) { // each door gets one
        acedAlert("五金件庫中沒有拉手!");
        return {};
    }
    if (!findInstalledFile(kKitchenFile, path)) {
        kiv_CannotFindFile(kKitchenFile);
        return {};
    }
    if (!LoadKitchenProjects(path, set))
        return {};
    const KitchenCabinetSet atStart = set;
    CCabEntryDlg chosen(set, mode);
    Replaced replaced;
    const bool isChanged = chooseAndAct(set, chosen, *options, replaced);
    for (const QString& project : chosen.added) {
        if (!isChanged || runsOfProject(set, project).empty())
            tell("新項目 \"" + project + "\" 中還沒有櫥柜, 因此沒有保存.");
    }
    if (!isChanged)
        return replaced;
    tellOfOtherWorktops(set, chosen.project);
    const WritingTurn turn;
    JoinKitchenProjects(path, atStart, set);
    // Nothing else holds what was designed.
    while (!SaveKitchenProjects(path, set) && askYesNo("櫥柜項目還沒有保存, 是否重試?")) {
    }
    return replaced;
}

} // namespace

void cmd_MakeKit() { RunKitchenCommand(CCabEntryDlg::Design); }
void cmd_DelCab() { RunKitchenCommand(CCabEntryDlg::Delete); }
void cmd_RebuildCab() { RunKitchenCommand(CCabEntryDlg::Rebuild).leaveToUser(); }
void cmd_ModCabStyle() { RunKitchenCommand(CCabEntryDlg::ChangeModels); }
void cmd_CabQuo() { RunKitchenCommand(CCabEntryDlg::Quote); }
void cmd_CabinetDrawing() { RunKitchenCommand(CCabEntryDlg::DrawPlan); }
