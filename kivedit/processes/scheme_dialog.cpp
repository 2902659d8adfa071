/*
 * Lets the user choose a scheme and edit the steps of his own ones. CProcessModeDlg works on
 * schemes in memory: each edit of a step goes through stepsToChange, and showSteps then fills the
 * list again. Names are managed in a second dialog, on a copy that is taken over on OK. The file
 * is written in onOk and nowhere else.
 */
#include "kivedit/processes/scheme_dialog.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/texts.h"
#include "kivedit/processes/step_dialog.h"

namespace {

enum { kSchemes = 1533, kSteps = 1054, kAddStep = 1010, kDeleteStep = 1065, kChangeStep = 1247 };

// The predicate holds its own copy of the name, so it doesn't depend on the caller's string.
auto schemeNamed(const QString& name) {
    return [name](const tagProcData& scheme) { return sameText(scheme.name, name); };
}

// A new name has no scheme until it gets its first step.
struct CProcessModeModDlg : NameListDialog {
    std::vector<tagProcData> schemes;
    QString current; // to be chosen after OK: the one last worked on; none when that was deleted or renamed

    CProcessModeModDlg() : NameListDialog(741, "工藝編制方案", "工藝編制方案", "方案:") {
        longestName = kLongestSchemeName;
        // Notes the name before the work, which may change the selection. After a deletion or a
        // rename the noted name is no longer found, and offerSchemes falls back to its first row.
        // After a copy, add replaces it with the new name.
        const auto onSelected = [this](void (CProcessModeModDlg::*work)()) {
            return [=, this] {
                current = text(kNames);
                (this->*work)();
            };
        };
        columns(nameList().width(220).lines(10),
                column(button(1010, "新方案 (&A)", [this] { addNew(); }),
                       button(1065, "刪除 (&D)", onSelected(&CProcessModeModDlg::deleteSelected)),
                       button(1247, "修改 (&M)", onSelected(&CProcessModeModDlg::renameSelected)),
                       button(1057, "復制 (&C)", onSelected(&CProcessModeModDlg::copySelected))));
        buttons(ok("確認"), cancel(), help("CProcessModeModDlg"));
    }

    bool onRename(const QString& from, const QString& to) override {
        const auto scheme = std::ranges::find_if(schemes, schemeNamed(from));
        if (scheme != schemes.end())
            scheme->name = to;
        return scheme != schemes.end();
    }

    bool onDelete(const QString& name) override {
        if (const auto scheme = std::ranges::find_if(schemes, schemeNamed(name)); scheme != schemes.end())
            schemes.erase(scheme);
        // True even when nothing was erased, since a name without steps has no scheme yet.
        return true;
    }

    int countOf(const QString& name) const override {
        const auto scheme = std::ranges::find_if(schemes, schemeNamed(name));
        return scheme == schemes.end() ? 0 : int(scheme->steps.size());
    }

    bool isFixed(const QString& name) const override { return name == kStandardScheme; }

    void add(const QString& name) {
        current = name;
        setIndex(kNames, addRow(kNames, name));
    }

    void addNew() {
        if (QString name; askForNewName(name))
            add(name);
    }

    void copySelected() {
        const auto scheme = std::ranges::find_if(schemes, schemeNamed(text(kNames)));
        if (QString name; index(kNames) >= 0 && askForNewName(name) && scheme != schemes.end()) {
            // The steps are copied into a temporary before push_back, which may move the vector's
            // storage. The iterator must not be used after this.
            schemes.push_back({name, scheme->steps});
            add(name);
        }
    }
};

} // namespace

CProcessModeDlg::CProcessModeDlg() : Dialog(724, "工藝編制方案") {
    row(label("工藝編制方案(&N):"),
        choice(kSchemes).name("方案").width(240).onChange([this] { showSteps(); }),
        button(1019, "方案管理(&E)...", [this] { manageSchemes(); }));
    row(report(kSteps, {{"工序號", 90, Column::Centre},
                        {"工序名稱", 90, Column::Centre},
                        {"工序類型", 75, Column::Centre},
                        {"標准名稱", 75, Column::Centre},
                        {"工藝尺寸", 130, Column::Centre},
                        {"材料", 90, Column::Centre},
                        {"工藝要求", 190, Column::Centre},
                        {"存在條件", 130, Column::Centre}})
            .name("工序")
            .lines(14)
            .onDoubleClick([this] { changeStep(); }));
    buttons(button(kAddStep, "增加工序", [this] { addStep(); }),
            button(kDeleteStep, "刪除工序", [this] { deleteStep(); }),
            button(kChangeStep, "修改工序", [this] { changeStep(); }), ok("確認"), cancel(),
            help("CProcessModeDlg"));
}

void CProcessModeDlg::onInit() {
    ReadProcModes(schemes);
    // hasUnsaved compares with this copy, and WriteProcModes gets it beside the edited schemes, so
    // it must not change while the dialog is open.
    schemesAtStart = schemes;
    QStringList names;
    for (const tagProcData& scheme : schemes)
        names << scheme.name;
    // The remembered name has to be read before offerSchemes, because showSteps overwrites m_sMode
    // with the name that the list then shows.
    kiv_R("CProcessModeDlg", "m_sMode", m_sMode);
    offerSchemes(names, m_sMode);
}

// A file that can't be written holds up the process sheet only when changes would be lost.
void CProcessModeDlg::onOk() {
    if (!WriteProcModes(schemes, schemesAtStart) && schemes != schemesAtStart)
        return;
    // The choice is remembered after the early return, so a dialog that stays open leaves the
    // setting as it was.
    kiv_W("CProcessModeDlg", "m_sMode", m_sMode);
    endDialog(OK);
}

void CProcessModeDlg::offerSchemes(const QStringList& names, const QString& chosen) {
    setRows(kSchemes, QStringList{kStandardScheme} + names);
    // A name that isn't in the list, such as a remembered one that was deleted since, gives row 0,
    // the standard scheme.
    setIndex(kSchemes, std::max(findRow(kSchemes, chosen), 0));
    showSteps();
}

void CProcessModeDlg::showSteps(int selected) {
    m_sMode = text(kSchemes);
    const bool own = m_sMode != kStandardScheme;
    for (const int control : {kAddStep, kDeleteStep, kChangeStep})
        enable(control, own);
    clearRows(kSteps);
    if (!own)
        return;
    // Rows are numbered by the count so far: the list is empty at first, so the first step gets
    // number 1.
    for (const tagOneProcData& step : stepsOfScheme(schemes, m_sMode))
        addRow(kSteps, {QString("第%1道工序").arg(rowCount(kSteps) + 1), step.name, step.type,
                        step.standardName, step.sizeForm, step.material, step.requirement, step.condition});
    // Keeps the selection within the list. After the last of three steps is deleted, selected is 2
    // and two rows are left, so row 1 is chosen; with no rows left it is -1, which is also the
    // default for no selection.
    setIndex(kSteps, std::min(selected, rowCount(kSteps) - 1));
}

// The steps as the list shows them, now in one scheme, which is made if there was none.
std::vector<tagOneProcData>& CProcessModeDlg::stepsToChange() {
    // The rows in the list are the joined steps of this name, so a row number fits a vector only
    // after joining. With schemes A, B, A the result is A, B, the first A holding the steps of
    // both. A new name is found nowhere, so its place is the end. The joined copy must be made
    // before the erasing, and the place stays right because nothing ahead of the first match is
    // removed. The returned reference holds until schemes changes again.
    const tagProcData joined{m_sMode, stepsOfScheme(schemes, m_sMode)};
    const auto place = std::ranges::find_if(schemes, schemeNamed(m_sMode)) - schemes.begin();
    std::erase_if(schemes, schemeNamed(m_sMode));
    return schemes.insert(schemes.begin() + place, joined)->steps;
}

void CProcessModeDlg::addStep() {
    // With three steps the new one is offered place 4 of 4, which is position 3, the end of the
    // vector.
    CProcessModeDataDLg dialog({}, rowCount(kSteps), rowCount(kSteps) + 1);
    if (dialog.exec() != OK)
        return;
    auto& steps = stepsToChange();
    steps.insert(steps.begin() + dialog.position, dialog.step);
    showSteps(dialog.position);
}

void CProcessModeDlg::changeStep() {
    const int row = index(kSteps);
    // A double click comes here as well as the button, so a missing selection is dealt with here.
    if (row < 0)
        return;
    // The dialog edits a copy of the step, so a cancel leaves the scheme untouched.
    CProcessModeDataDLg dialog(stepsOfScheme(schemes, m_sMode)[row], row, rowCount(kSteps));
    if (dialog.exec() != OK)
        return;
    auto& steps = stepsToChange();
    // Taken out before it is put back, so that position is the final place. Moving the first of A,
    // B, C to position 2 leaves B, C and then gives B, C, A.
    steps.erase(steps.begin() + row);
    steps.insert(steps.begin() + dialog.position, dialog.step);
    showSteps(dialog.position);
}

void CProcessModeDlg::deleteStep() {
    if (const int row = rowToDelete(*this, kSteps); row >= 0) {
        auto& steps = stepsToChange();
        steps.erase(steps.begin() + row);
        showSteps(row);
    }
}

void CProcessModeDlg::manageSchemes() {
    CProcessModeModDlg dialog;
    dialog.schemes = schemes;
    // Leaves out the standard scheme, which offerSchemes puts back in front.
    dialog.names = rows(kSchemes).mid(1);
    dialog.selected = dialog.current = m_sMode;
    if (dialog.exec() != OK)
        return;
    schemes = dialog.schemes;
    // The names go over separately from the schemes, since a name just added has no scheme that
    // could supply it.
    offerSchemes(dialog.names, dialog.current);
}

void cmd_ProcessMode() { CProcessModeDlg().exec(); }
