#include "partvault/manager/settings.h"

#include "partvault/catalogue/catalogue.h"
#include "platform/dialogs/dialog.h"

namespace {

constexpr int kLongestTitle = 99, kSettingsId = 1;

struct CSettingDlg : Dialog {
    ManagerSettings values = managerSettings;

    CSettingDlg() : Dialog(103, "設置") {
        row(label("標題:"), edit(1004, values.Title).limit(kLongestTitle));
        row(check(1005, "安裝完五金件后返回五金件管理界面", values.FixReturn));
        row(check(1006, "啟動五金件管理界面時窗口最大化", values.MaxWin));
        row(check(1008, "安裝五金件時如果找不到設定的模型時提示", values.AlertNoDwg));
        buttons(ok("確認"), cancel("取消"));
    }
};

} // namespace

void readManagerSettings() {
    const CDBRecordset row(hwDatabase(), "SELECT * FROM HwSetting ORDER BY Id");
    managerSettings = {.Title = row["Title"].GetAsString().left(kLongestTitle),
                       .MaxWin = row["MaxWin"].GetAsInt() != 0,
                       .FixReturn = row["FixReturn"].GetAsInt() != 0,
                       .AlertNoDwg = row["AlertNoDwg"].GetAsInt() != 0};
}

void editManagerSettings() {
    CSettingDlg dialog;
    if (dialog.exec() != Dialog::OK)
        return;
    const ManagerSettings& chosen = dialog.values;
    if (hwDatabase().updateRow("HwSetting", kSettingsId,
                               {{"Title", chosen.Title},
                                {"MaxWin", int(chosen.MaxWin)},
                                {"FixReturn", int(chosen.FixReturn)},
                                {"AlertNoDwg", int(chosen.AlertNoDwg)}}))
        managerSettings = chosen;
}
