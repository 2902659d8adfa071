#pragma once

#include "kivcabinet/model/project_runs.h"
#include "platform/dialogs/dialog.h"

// The first dialog of every command on projects. It deletes and assigns models in the set itself; for all
// else it ends with a code and leaves what was chosen in its members.
class CCabEntryDlg : public Dialog {
public:
    enum Mode { Design, Delete, Rebuild, ChangeModels, Quote, DrawPlan }; // which actions it offers
    enum EndCode {
        NewGroundRun = 100,
        NewWallRun = 101,
        EditRun = 102,
        Quotation = 103,
        Plan = 104,
        RebuildProject = 105
    };

    CCabEntryDlg(KitchenCabinetSet& set, Mode mode);
    void onInit() override;
    bool hasUnsaved() const override { return set != setAtStart; }

    QString project;
    QStringList runTexts; // of the project's runs
    RunPlaces runs;       // the same runs, as the list has them from top to bottom
    RunPlace selectedRun; // for EditRun
    QStringList added;    // new projects, which last only if they get a run

private:
    void showProject();
    void addProject();
    void actOnProject();
    void actOnRun();
    void deleteProject();
    void deleteRun();
    void assignModels(RunPlace place);
    void askForQuotation();

    KitchenCabinetSet& set;
    const KitchenCabinetSet setAtStart;
    const Mode mode;
};
