#include "kivedit/materials/current_materials.h"

#include "kivadd/material/material_library.h"
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/messages.h"
#include "kivedit/materials/library_dialog.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <algorithm>

namespace {

constexpr int kCurrentList = 1054, kCurrentFileName = 1033;
const QString kCurrentFilter = "當前材料庫數據文件 (*.lib)";

int currentHeadClicks = 0;

} // namespace

CMatCurrentDlg::CMatCurrentDlg() : Dialog(626, "當前使用材料庫"), current(*this, kCurrentList) {
    label("當前材料庫是用來方便指定板件材料用的臨時材料庫。當前材料庫中的材料應盡量少。");
    row(label("現使用的當前材料庫為: "), label(kCurrentFileName, {}));
    columns(current.sortable(currentHeadClicks),
            column(button(1010, "從原材料庫中選擇(&S)", [this] { addFromLibrary(); }),
                   button(1065, "刪除(&D)", [this] { deleteSelected(); }),
                   button(1066, "清空(&D)", [this] { deleteAll(); }),
                   button(1041, "打開...", [this] { openFile(); }), button(1042, "保存", [this] { save(); }),
                   button(1012, "另存為...", [this] { saveAs(); })));
    buttons(ok("確認"), cancel(), help("CMatCurrentDlg"));
}

void CMatCurrentDlg::onInit() {
    load();
    current.sortByType(currentHeadClicks);
}

// A file that can't be written keeps the dialog open only when changes would be lost: the user who came to
// pick a material still gets it.
void CMatCurrentDlg::onOk() {
    if (!save() && hasUnsaved())
        return;
    if (const tagBdMaterial* selected = current.selected())
        chosen = *selected;
    endDialog(OK);
}

bool CMatCurrentDlg::hasUnsaved() const {
    return !std::ranges::is_permutation(current.materials(), currentAtStart);
}

void CMatCurrentDlg::load() {
    const MaterialFiles files;
    hasLibrary = !files.library().empty();
    std::vector<tagBdMaterial> materials;
    kiv_ReadCurrentMatData(materials);
    currentAtStart = materials;
    current.show(std::move(materials));
    setIndex(kCurrentList, 0);
    setText(kCurrentFileName, kiv_GetCurrentMatFileName());
}

// The list shows only what the library has. Without one it is empty, whatever its file holds.
bool CMatCurrentDlg::save(bool replacesAll) {
    if (!hasLibrary) {
        acedAlert("原材料庫無法讀取或是空的,當前材料庫保持不變。");
        return false;
    }
    // The file that is shown stands in for a named one that is gone.
    if (!kiv_WriteCurrentMatFileName(text(kCurrentFileName)) ||
        !kiv_WriteCurrentMatData(current.materials(), replacesAll ? nullptr : &currentAtStart))
        return false;
    currentAtStart = current.materials();
    return true;
}

void CMatCurrentDlg::openFile() {
    QString chosen, path;
    if (mayLoseInput() && chooseFileToOpen(chosen, kCurrentFilter) &&
        kiv_WriteCurrentMatFileName(acedFindFile(chosen, path) ? path : chosen))
        load();
}

void CMatCurrentDlg::saveAs() {
    const QString before = text(kCurrentFileName);
    QString path;
    if (!chooseFileToSave(path, kCurrentFilter, "lib"))
        return;
    setText(kCurrentFileName, path);
    if (save(true))
        return;
    setText(kCurrentFileName, before);
    kiv_WriteCurrentMatFileName(before);
}

void CMatCurrentDlg::addFromLibrary() {
    CMatLibDlg library;
    if (library.exec() != OK)
        return;
    if (!hasLibrary)
        load();
    // A picked row goes to its caller as it stands here, so it has the price that the library has just
    // stored.
    const MaterialFiles files;
    std::vector<tagBdMaterial> materials = current.materials();
    materials.insert(materials.end(), library.chosen.begin(), library.chosen.end());
    for (tagBdMaterial& material : materials) {
        if (const tagBdMaterial* newest = files.inLibrary(material))
            material = *newest;
    }
    current.show(std::move(materials));
    setIndex(kCurrentList, rowCount(kCurrentList) - 1);
}

void CMatCurrentDlg::deleteSelected() {
    if (const int row = rowToDelete(*this, kCurrentList); row >= 0)
        current.remove(row);
}

void CMatCurrentDlg::deleteAll() {
    if (!current.materials().empty() && kiv_ToDeleteIt())
        current.show({});
}

std::optional<tagBdMaterial> pickCurrentMaterial() {
    CMatCurrentDlg dialog;
    dialog.exec();
    return dialog.chosen;
}

bool ShowMatCurrentDialog() { return CMatCurrentDlg().exec() == Dialog::OK; }

void cmd_CurrentMat() { ShowMatCurrentDialog(); }
