#include "kivhardware/schemes/scheme_selection.h"

#include "kivhardware/schemes/scheme_editor.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/paths.h"

bool SelectDisposeScheme(bool placing, double length, JointLayout& layout) {
    const QString file = "BiasDef1.dat";
    QString path;
    if (!acedFindFile(file, path))
        return false;
    CBiasDefDlg editor(placing ? std::optional(length) : std::nullopt);
    if (!ReadDisposeSchemes(path, editor.schemes)) {
        messageBox("無法讀取文件 " + file); // an editor would show it as empty, and its OK would make it so
        return false;
    }
    if (editor.exec() != Dialog::OK)
        return false;
    if (placing && editor.scheme())
        layout = editor.scheme()->layout();
    WriteDisposeSchemes(file, editor.schemes);
    return true;
}

void cmd_BiasDef() {
    JointLayout unused;
    SelectDisposeScheme(false, 0, unused);
}
