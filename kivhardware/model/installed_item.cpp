#include "kivhardware/model/installed_item.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivhardware/model/drawing_fittings.h"
#include "partvault/manager/hand_off.h"
#include "platform/editor/output.h"

#include <optional>

// The newest installed item of the kind that the catalogue still has, or else its first one.
static std::optional<tagHwLabel> itemToPlace(HardWare& kind) {
    for (const tagHwLabel& item : installedItems()) {
        kind.SetLabel(item);
        if (kind.GetDataFromLib())
            return item;
    }
    const std::vector<tagHwLabel> items = kind.GetHwLabelArray();
    return items.empty() ? std::nullopt : std::optional(items.front());
}

void placeInstalledItem(HardWare&& kind, const std::function<void(const tagHwLabel& item)>& place) {
    const CCadCommandStart command;
    const QString kindName = kind.name;
    tagHwLabel newest; // may be of another kind
    bool returnToManager = true;
    hwlib_GetFixedHwInfo(newest, returnToManager);
    if (const PlacingReport report; const std::optional<tagHwLabel> item = itemToPlace(kind)) {
        acutPrintf("\n安裝: " + item->text());
        place(*item);
    } else {
        acedAlert("五金件庫中沒有" + kindName + "!");
    }
    if (returnToManager)
        hwlib_ShowHwLibDlg();
}
