#include "kivedit/materials/library_dialog.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/texts.h"
#include "kivedit/materials/material_data_dialog.h"
#include "kivedit/materials/paint_glue_units.h"
#include "platform/dialogs/messages.h"

#include <algorithm>

namespace {

constexpr int kLibraryList = 1054, kLibraryNames = 1193;

int libraryHeadClicks = 0;

// A library exists only through its materials, so renaming and deleting it is done to them.
struct CMatlibNameDlg : NameListDialog {
    std::vector<tagBdMaterial> library;

    static auto isIn(const QString& name) {
        return [name](const tagBdMaterial& material) { return sameText(material.group, name); };
    }

    CMatlibNameDlg() : NameListDialog(622, "原材料庫名管理", "原材料庫名", "庫名:") {
        columns(nameList().lines(10), column(button(1010, "新建庫 (&A)", [this] { addName(); }),
                                             button(1247, "修改 (&M)", [this] { renameSelected(); }),
                                             button(1065, "刪除 (&D)", [this] { deleteSelected(); })));
        buttons(ok("確認"), cancel(), help("CMatlibNameDlg"));
    }

    bool onRename(const QString& from, const QString& to) override {
        for (tagBdMaterial& material : library) {
            if (sameText(material.group, from))
                material.group = to;
        }
        return true;
    }

    bool onDelete(const QString& name) override {
        std::erase_if(library, isIn(name));
        return true;
    }

    int countOf(const QString& name) const override {
        return int(std::ranges::count_if(library, isIn(name)));
    }
};

} // namespace

CMatLibDlg::CMatLibDlg() : Dialog(530, "原材料庫"), shown(*this, kLibraryList) {
    row(label("材料庫(&L):"), choice(kLibraryNames).sorted().width(220).onChange([this] { showLibrary(); }),
        button(1012, "庫名管理(&N)...", [this] { manageNames(); }));
    columns(shown.sortable(libraryHeadClicks).multi().onDoubleClick([this] { changeMaterial(); }),
            column(button(1010, "入庫(&A)...", [this] { addMaterial(); }),
                   button(1247, "修改(&M)", [this] { changeMaterial(); }),
                   button(1065, "刪除(&D)", [this] { deleteMaterials(); }),
                   button(1198, "油漆/膠水單位", [this] { editUnits(); })));
    buttons(ok("確認"), cancel(), help("CMatLibDlg"));
}

void CMatLibDlg::onInit() {
    kiv_ReadMatLibData(library);
    libraryAtStart = library;
    QStringList names;
    for (const tagBdMaterial& material : library)
        names += material.group;
    QString last;
    kiv_R("CMatLibDlg", "m_libname", last);
    showNames(names, last);
    focus(kLibraryList);
    shown.sortByType(libraryHeadClicks);
}

// One may choose from a library that one can't write to, such as the firm's shared one. And one that showed
// nothing may only have been out of reach.
void CMatLibDlg::onOk() {
    const bool nothingToWrite = library.empty() && libraryAtStart.empty();
    if (!nothingToWrite && !kiv_WriteMatLibData(library, &libraryAtStart) && hasUnsaved())
        return;
    for (int row : selectedRows(kLibraryList))
        chosen.push_back(shown.materials()[row]);
    kiv_W("CMatLibDlg", "m_libname", libraryName());
    endDialog(OK);
}

QString CMatLibDlg::libraryName() const { return text(kLibraryNames).trimmed(); }

void CMatLibDlg::showNames(const QStringList& names, const QString& selected) {
    clearRows(kLibraryNames);
    for (const QString& name : names) {
        if (findRow(kLibraryNames, name) < 0)
            addRow(kLibraryNames, name);
    }
    setIndex(kLibraryNames, std::max(findRow(kLibraryNames, selected), 0));
    showLibrary();
}

void CMatLibDlg::showLibrary() {
    shown.showGroup(library, libraryName());
    setIndex(kLibraryList, 0);
}

void CMatLibDlg::addMaterial() {
    if (libraryName().isEmpty())
        return;
    CMatLibDataDlg dialog;
    dialog.material.group = libraryName();
    if (dialog.exec() != OK || !isNew(dialog.material, Nowhere))
        return;
    library.push_back(dialog.material);
    shown.append(dialog.material);
}

void CMatLibDlg::changeMaterial() {
    if (libraryName().isEmpty())
        return;
    const std::vector<int> selected = selectedRows(kLibraryList);
    if (selected.size() != 1) {
        messageBox("請選擇而且只選擇一項!");
        return;
    }
    const int row = selected.front();
    CMatLibDataDlg dialog(shown.materials()[row]);
    if (dialog.exec() != OK || !isNew(dialog.material, row))
        return;
    *shown.recordOf(row, library) = dialog.material;
    shown.replace(row, dialog.material);
}

void CMatLibDlg::deleteMaterials() {
    for (int row : rowsToDelete(*this, kLibraryList)) {
        library.erase(shown.recordOf(row, library));
        shown.remove(row);
    }
}

void CMatLibDlg::manageNames() {
    CMatlibNameDlg dialog;
    dialog.library = library;
    dialog.names = rows(kLibraryNames);
    dialog.selected = libraryName();
    if (dialog.exec() != OK)
        return;
    library = dialog.library;
    showNames(dialog.names, dialog.selected);
}

void CMatLibDlg::editUnits() {
    if (CMatPaintGlueUnitDlg(library).exec() == OK)
        showLibrary();
}

int CMatLibDlg::FindSameMaterial(const QString& code, const QString& name, const QString& thickness) const {
    const auto asTyped = [](const QString& text) { return text.isEmpty() ? "0" : text; }; // none becomes 0
    const auto same = [&](const tagBdMaterial& m) {
        return sameText(m.code, code) && sameText(m.name, name) &&
               sameText(asTyped(m.thickness), asTyped(thickness));
    };
    if (const auto row = std::ranges::find_if(shown.materials(), same); row != shown.materials().end())
        return int(row - shown.materials().begin());
    const auto other = std::ranges::find_if(library, same);
    if (other == library.end())
        return Nowhere;
    messageBox(QString("材料庫\"%1\"中含有相同的材料數據!").arg(other->group), Buttons::Ok, Icon::None);
    return InOtherLibrary;
}

bool CMatLibDlg::isNew(const tagBdMaterial& material, int ownRow) {
    const int same = FindSameMaterial(material.code, material.name, material.thickness);
    if (same == Nowhere || same == ownRow)
        return true;
    if (same != InOtherLibrary) {
        messageBox("有相同的材料! 注意: 名稱,代號與厚度三項中必須有一項不同!");
        setIndex(kLibraryList, same);
    }
    return false;
}

void cmd_MatPrice() {
    const UndoStep step;
    CMatLibDlg().exec();
}
