// Several single units of one style, side by side in one design dialog.

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/screens/joins/unit_ends.h"
#include "kivoffice/screens/units/single_unit.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

namespace {

using PickedUnits = std::vector<std::unique_ptr<FoldScreen2>>;

// In the order of the picks; none after a cancel.
PickedUnits pickUnits() {
    PickedUnits units;
    for (;;) {
        AcDbObjectId entity;
        const PromptResult result = acedEntSel(QString("\n請選擇第%1塊屏風:").arg(units.size() + 1), entity);
        if (result == RTCAN)
            return {};
        if (result != RTNORM)
            return units;
        auto unit = openAs<FoldScreen2>(entity);
        if (std::ranges::any_of(units, [entity](const auto& known) { return known->id == entity; }))
            hint("這塊屏風已經選過，請選另一塊");
        else if (unit)
            units.push_back(std::move(unit));
        else
            hint(kNoScreen);
    }
}

} // namespace

void cmd_ModifyFs2() {
    const CCadCommandStart command;
    const PickedUnits units = pickUnits();
    if (units.empty())
        return;
    FoldScreen2 draft;
    draft.CopyStyleValues(*units.front());
    draft.segments.clear();
    for (const auto& unit : units) {
        if (!sameText(unit->styleName, draft.styleName)) {
            acedAlert("必須選擇同一款式屏風!");
            return;
        }
        unit->DisPlayFace1Face2();
        draft.segments.push_back(unit->segments.front());
    }
    draft.InitSegNumPerDir();
    // The first one's design counts for all.
    const auto hasOwnFace2 = [](const ScrSegment& screen) { return screen.side1 != screen.side2; };
    if (!draft.doubleSided && std::ranges::any_of(draft.segments, hasOwnFace2))
        tell("\n有的屏風面2 和面1 不同，一起修改以後就和面1 一樣了。要保留面2，請分開修改。");
    kiv_PressKeyToGoon();
    if (!draft.DesignUnitsData())
        return;
    // The dialog neither adds single units nor takes any away.
    for (size_t i = 0; i < std::min(units.size(), draft.segments.size()); ++i)
        units[i]->refit(draft, draft.segments[i]);
}
