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
#include "kivcabinet/model/project_file.h"
#include "kivcabinet/output/cabinet_quotation.h"
#include "kivcabinet/output/kitchen_plan.h"
#include "kivcabinet/projects/project_dialog.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/selection.h"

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
    typename RunSteps<Run>::OutlineDialog outline(run, runTexts, isNew);
    int code = CCabinetSetDlg::BACK;
    while (code == CCabinetSetDlg::BACK && outline.exec() == Dialog::OK)
        code = CCabinetSetDlg(run, CCabinetSetDlg::Design).exec();
    if (code != Dialog::OK)
        return false;
    RunSteps<Run>::generate(run, options);
    return true;
}

template <class Run>
bool addRun(std::vector<Run>& runs, const CCabEntryDlg& chosen, const CellOptions& options) {
    Run& run = runs.emplace_back();
    run.projectName = chosen.project;
    if (!PickRunOutline(run.outline))
        return false;
    run.depths.assign(run.outline.size() - 1, RunSteps<Run>::depth);
    run.corners.resize(run.outline.size() - 2);
    return editRun(run, chosen.runTexts, true, options);
}

AcDbObjectIdArray drawnPartsOf(const KitchenCabinetSet& set, const RunPlaces& runs) {
    AcDbObjectIdArray parts;
    for (RunPlace place : runs)
        withRun(set, place,
                [&](const auto& run) { std::ranges::copy(drawnPartsOf(run), std::back_inserter(parts)); });
    return parts;
}

// True when the set is to be saved. `replaced` is what stands in the drawing where a run was made anew.
bool chooseAndAct(KitchenCabinetSet& set, CCabEntryDlg& chosen, const CellOptions& options,
                  AcDbObjectIdArray& replaced) {
    switch (chosen.exec()) {
    case Dialog::OK:
        return true;
    case CCabEntryDlg::NewGroundRun:
        return addRun(set.groundRuns, chosen, options);
    case CCabEntryDlg::NewWallRun:
        return addRun(set.wallRuns, chosen, options);
    case CCabEntryDlg::EditRun: {
        const AcDbObjectIdArray drawn = drawnPartsOf(set, {chosen.selectedRun});
        const bool generated = withRun(set, chosen.selectedRun, [&](auto& run) {
            return editRun(run, chosen.runTexts, false, options);
        });
        if (generated)
            replaced = drawn;
        return generated;
    }
    case CCabEntryDlg::Quotation:
        MakeCabinetQuotation(set, chosen.runs);
        return true; // also after Cancel: models may have been assigned on the way
    case CCabEntryDlg::Plan:
        DrawKitchenPlan(set, chosen.project);
        return false;
    case CCabEntryDlg::RebuildProject:
        replaced = drawnPartsOf(set, runsOfProject(set, chosen.project));
        RebuildProjectRuns(set, chosen.project, options);
        return false;
    default:
        return false;
    }
}

void RunKitchenCommand(CCabEntryDlg::Mode mode, AcDbObjectIdArray& replaced) {
    const CCadCommandStart command;
    const IconOff noIcon;
    const SnapOff noSnap;
    const std::optional<CellOptions> options = currentCellOptions();
    QString path;
    KitchenCabinetSet set;
    if (!options) { // each door gets one
        acedAlert("五金件庫中沒有拉手!");
        return;
    }
    if (!findInstalledFile(kKitchenFile, path))
        return kiv_CannotFindFile(kKitchenFile);
    if (!LoadKitchenProjects(path, set))
        return;
    const KitchenCabinetSet atStart = set;
    CCabEntryDlg chosen(set, mode);
    const bool isChanged = chooseAndAct(set, chosen, *options, replaced);
    for (const QString& project : chosen.added) {
        if (!isChanged || runsOfProject(set, project).empty())
            tell("新項目 \"" + project + "\" 中還沒有櫥柜, 因此沒有保存.");
    }
    if (!isChanged)
        return;
    const WritingTurn turn;
    JoinKitchenProjects(path, atStart, set);
    // Nothing else holds what was designed.
    while (!SaveKitchenProjects(path, set) && askYesNo("櫥柜項目還沒有保存, 是否重試?")) {
    }
}

void RunKitchenCommand(CCabEntryDlg::Mode mode) {
    AcDbObjectIdArray unused;
    RunKitchenCommand(mode, unused);
}

} // namespace

void cmd_MakeKit() { RunKitchenCommand(CCabEntryDlg::Design); }
void cmd_DelCab() { RunKitchenCommand(CCabEntryDlg::Delete); }
void cmd_RebuildCab() {
    AcDbObjectIdArray replaced;
    RunKitchenCommand(CCabEntryDlg::Rebuild, replaced);
    if (replaced.empty())
        return;
    leaveSelected(replaced); // behind the command's undo step, whose end puts out all lights
    tell(QString("原來的櫥柜還在圖中, 與新的重疊! 它的%1個零件已選中, 按Delete鍵即可刪除.")
             .arg(replaced.size()));
}
void cmd_ModCabStyle() { RunKitchenCommand(CCabEntryDlg::ChangeModels); }
void cmd_CabQuo() { RunKitchenCommand(CCabEntryDlg::Quote); }
void cmd_CabinetDrawing() { RunKitchenCommand(CCabEntryDlg::DrawPlan); }
