#include "kivcabinet/projects/project_dialog.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/editor/run_editor_dialog.h"
#include "kivcabinet/generation/drawn_parts.h"
#include "kivcabinet/model/help_button.h"
#include "platform/dialogs/messages.h"

namespace {

enum EntryControl {
    Projects = 1070,
    Runs = 1045,
    AddProject = 1051,
    AddGroundRun = 1046,
    AddWallRun = 1049,
    ProjectAction = 1004,
    RunAction = 1219
};

// By Mode. A button without a text is hidden.
const struct {
    QString onProject, onRun;
} kActions[] = {{"", "改型號"}, {"刪除", "刪除"},   {"重新生成", "重新生成"},
                {"", "改型號"}, {"報價", "改型號"}, {"平面圖", ""}};

QString lastProject; // with which the next command probably goes on

// One whose cabinets the drawing holds: the last one, if that has some.
std::optional<QString> projectInDrawing(const KitchenCabinetSet& set) {
    const std::set<QString> drawn = runsInDrawing();
    const auto isDrawn = [&](const QString& project) {
        return std::ranges::any_of(runsOfProject(set, project), [&](RunPlace place) {
            return drawn.empty() ? !drawnRun(set, place).parts.empty()
                                 : drawn.contains(identityOf(runAt(set, place)));
        });
    };
    if (isDrawn(lastProject))
        return lastProject;
    const QStringList projects = projectNames(set);
    const auto found = std::ranges::find_if(projects, isDrawn);
    return found == projects.end() ? std::nullopt : std::optional(*found);
}

struct CCabProjectDlg : Dialog {
    const QStringList taken;
    QString name;

    explicit CCabProjectDlg(const QStringList& taken) : Dialog(117, "項目名稱"), taken(taken) {
        row(label("項目名稱"), edit(1012, name).width(220));
        buttons(ok(), cancel());
    }

    void onOk() override {
        updateData();
        if (taken.contains(name))
            messageBox("該名稱的項目已存在.\n\n請輸入其它名稱.", Buttons::Ok, Icon::Stop);
        else
            endDialog(OK);
    }
};

bool lacksModel(const CabinetCell& cell) {
    return cell.kind != CabinetCell::Empty &&
           (sameText(cell.model, kNoModel) || sameText(cell.model, "未指定"));
}

} // namespace

CCabEntryDlg::CCabEntryDlg(KitchenCabinetSet& set, Mode mode)
    : Dialog(114, "櫥柜設計"), set(set), setAtStart(set), mode(mode) {
    columns(column(label("項目列表"),
                   list(Projects).sorted().lines(8).width(240).onChange([this] { showProject(); })),
            column(label(""), button(AddProject, "新項目", [this] { addProject(); }),
                   button(AddGroundRun, "新建地柜", [this] { endDialog(NewGroundRun); }),
                   button(AddWallRun, "新建吊柜", [this] { endDialog(NewWallRun); }),
                   button(ProjectAction, kActions[mode].onProject, [this] { actOnProject(); })));
    columns(column(label("項目中的櫥柜"), list(Runs)
                                              .sorted()
                                              .lines(8)
                                              .width(240)
                                              .onChange([this] { enable(RunAction, index(Runs) >= 0); })
                                              .onDoubleClick([this, mode] {
                                                  if (mode != Delete && isVisible(RunAction))
                                                      actOnRun();
                                              })),
            column(label(""), button(RunAction, kActions[mode].onRun, [this] { actOnRun(); })));
    buttons(ok("退出"), kitchenHelp(*this, "CCabEntryDlg"));
}

void CCabEntryDlg::onInit() {
    setRows(Projects, projectNames(set));
    const std::optional<QString> drawn = projectInDrawing(set);
    if (drawn || mode != Design) // new cabinets in a drawing without any are mostly another customer's
        setIndex(Projects, std::max(0, int(rows(Projects).indexOf(drawn.value_or(lastProject)))));
    enable(AddProject, mode == Design);
    setVisible(AddGroundRun, mode == Design);
    setVisible(AddWallRun, mode == Design);
    setVisible(ProjectAction, !kActions[mode].onProject.isEmpty());
    setVisible(RunAction, !kActions[mode].onRun.isEmpty());
    showProject();
}

void CCabEntryDlg::showProject() {
    const bool isChosen = index(Projects) >= 0; // a project's name may be empty
    project = text(Projects);
    if (isChosen)
        lastProject = project;
    clearRows(Runs);
    runs.clear();
    if (isChosen)
        for (RunPlace place : runsOfProject(set, project))
            runs.insert(runs.begin() + addRow(Runs, runText(place.kind, runAt(set, place).name)), place);
    runTexts = rows(Runs);
    setIndex(Runs, 0);
    for (int action : {ProjectAction, AddGroundRun, AddWallRun})
        enable(action, isChosen);
    enable(RunAction, !runs.empty());
}

void CCabEntryDlg::addProject() {
    CCabProjectDlg question(rows(Projects));
    if (question.exec() != OK)
        return;
    added << question.name;
    setIndex(Projects, addRow(Projects, question.name));
    showProject();
}

void CCabEntryDlg::actOnProject() {
    if (index(Projects) < 0)
        return;
    if (mode == Delete)
        deleteProject();
    else if (mode == Quote)
        askForQuotation();
    else
        endDialog(mode == Rebuild ? RebuildProject : Plan);
}

void CCabEntryDlg::actOnRun() {
    if (index(Runs) < 0)
        return;
    selectedRun = runs[index(Runs)];
    if (mode == Delete)
        deleteRun();
    else if (mode == Rebuild)
        endDialog(EditRun);
    else
        assignModels(selectedRun);
}

void CCabEntryDlg::deleteProject() {
    if (!askYesNo("真的要刪除項目 \"" + project + "\" 嗎?"))
        return;
    removeProject(set, project);
    deleteRow(*this, Projects, index(Projects));
    showProject();
}

void CCabEntryDlg::deleteRun() {
    if (!askYesNo("確定要刪除選中的櫥柜嗎?"))
        return;
    removeRun(set, selectedRun);
    showProject(); // the runs behind it have other places now
}

// The editor also tidies depths and frames; of its copy only what a quotation asks for is taken.
void CCabEntryDlg::assignModels(RunPlace place) {
    withRun(set, place, [](auto& run) {
        auto copy = run;
        if (CCabinetSetDlg(copy, CCabinetSetDlg::AssignModels).exec() != OK)
            return;
        for (size_t i = 0; i < run.cells.size(); i++) {
            run.cells[i].model = copy.cells[i].model;
            run.cells[i].productCode = copy.cells[i].productCode;
            run.cells[i].priceFactor = copy.cells[i].priceFactor;
            run.cells[i].accessories = copy.cells[i].accessories;
        }
    });
}

void CCabEntryDlg::askForQuotation() {
    const auto unfinished = std::ranges::find_if(
        runs, [this](RunPlace place) { return std::ranges::any_of(runAt(set, place).cells, lacksModel); });
    if (unfinished != runs.end() && messageBox("部分柜單元未指定型號!\n\n要現在指定嗎?", Buttons::YesNo,
                                               Icon::Information) == Answer::Yes)
        assignModels(*unfinished);
    else
        endDialog(Quotation);
}
