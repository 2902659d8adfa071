#include "kivhardware/model/installed_item.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivhardware/model/drawing_fittings.h"
#include "partvault/manager/hand_off.h"
#include "platform/editor/output.h"

void placeInstalledItem(HardWare&& kind, const std::function<void(const tagHwLabel& item)>& place) {
    const CCadCommandStart command;
    const QString kindName = kind.name;
    tagHwLabel installed;
    bool returnToManager = true;
    hwlib_GetFixedHwInfo(installed, returnToManager);
    kind.SetLabel(installed);
    const auto sayAndPlace = [&](const tagHwLabel& item) {
        acutPrintf("\n安裝: " + item.text());
        place(item);
    };
    if (const PlacingReport report; kind.GetDataFromLib())
        sayAndPlace(installed);
    else if (const std::vector<tagHwLabel> items = kind.GetHwLabelArray(); !items.empty())
        sayAndPlace(items.front());
    else
        acedAlert("五金件庫中沒有" + kindName + "!");
    if (returnToManager)
        hwlib_ShowHwLibDlg();
}
