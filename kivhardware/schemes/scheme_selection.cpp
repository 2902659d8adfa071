#include "kivhardware/schemes/scheme_selection.h"

#include "kivadd/shell/messages.h"
#include "kivadd/shell/record_file.h"
#include "kivhardware/schemes/scheme_editor.h"
#include "platform/editor/paths.h"

bool SelectDisposeScheme(bool placing, double length, JointLayout& layout) {
    const QString file = "BiasDef1.dat";
    QString path;
    if (!findInstalledFile(file, path)) {
        kiv_CannotFindFile(file);
        return false;
    }
    CBiasDefDlg editor(placing ? std::optional(length) : std::nullopt);
    if (!ReadDisposeSchemes(path, editor.schemes)) {
        cannotReadFile(file); // an editor would show it as empty, and its OK would make it so
        return false;
    }
    editor.schemesAtStart = editor.schemes;
    // Schemes that can't be saved keep nobody from placing one, but mustn't be lost.
    do {
        if (editor.exec() != Dialog::OK)
            return false;
    } while (!WriteDisposeSchemes(file, editor.schemes, editor.schemesAtStart) && !placing);
    if (placing && editor.scheme())
        layout = editor.scheme()->layout(editor.equalEnds);
    return true;
}

void cmd_BiasDef() {
    JointLayout unused;
    SelectDisposeScheme(false, 0, unused);
}
