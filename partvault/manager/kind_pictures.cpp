#include "partvault/manager/kind_pictures.h"

#include "partvault/catalogue/catalogue.h"
#include "platform/dialogs/dialog.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

namespace {

class CDlgLibMaintain : public Dialog {
public:
    CDlgLibMaintain() : Dialog(132, "五金件庫預覽圖片維護") {
        columns(list(kNames).sorted().lines(14).width(200),
                column(button(1002, "設置圖片...", [this] { storePicture(); }),
                       button(1003, "取出圖片...", [this] { writePicture(); }), ok("退出")));
        for (CDBRecordset row(hwDatabase(), "SELECT Id, name FROM HwMain"); !row.IsEOF(); row.MoveNext())
            setRowData(kNames, addRow(kNames, row["name"].GetAsString()), row["Id"].GetAsInt());
    }

private:
    static constexpr int kNames = 1001;
    static constexpr const char* kFilter = "位圖文件 (*.bmp);;All Files (*)";

    int chosenId() const { return rowData(kNames, index(kNames)); }

    void storePicture() {
        QString path;
        if (index(kNames) < 0 || !chooseFileToOpen(path, kFilter, "打開一個五金件的位圖文件"))
            return;
        if (CDBField picture(CDBField::Type::Binary); picture.SetFromString(nativePath(path)))
            hwDatabase().updateRow("HwMain", chosenId(), {{"bmp", picture.value()}});
        else
            acedAlert("無法讀取文件 " + path);
    }

    void writePicture() {
        QString path;
        if (index(kNames) < 0 || !chooseFileToSave(path, kFilter, "bmp", "存盤一個五金件的位圖文件"))
            return;
        const CDBRecordset row(hwDatabase(), "SELECT bmp FROM HwMain WHERE Id = ?", {chosenId()});
        if (!row.IsEOF() && !row.SaveLongBinaryToFile("bmp", nativePath(path)))
            acedAlert("無法生成文件 " + path);
    }
};

} // namespace

void HardwareBmp() {
    if (hwDatabase().IsOpen() || OpenHwDb(hwDatabase()))
        CDlgLibMaintain().exec();
}
