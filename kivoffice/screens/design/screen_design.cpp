#include "kivoffice/screens/design/screen_design.h"

#include "kivoffice/screens/design/design_dialog.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "kivoffice/screens/styles/screen_styles.h"

namespace {

void widen(std::vector<ScrSegment>& segments, double by) {
    for (ScrSegment& segment : segments)
        segment.width += by;
}

} // namespace

bool designScreen(FoldScreenBase& screen) {
    if (screen.segments.empty() || screen.segNumPerDir.empty())
        return false;
    const bool singleUnits = screen.designWay == kSingleUnitWay;
    RunDraft draft{screen.segments, screen.segNumPerDir, screen};
    if (!singleUnits)
        draft.sizes.sideAllow = 0;
    widen(draft.segments, 2 * draft.sizes.sideAllow);
    if (CSlideBmp(draft, screen.designWay, screen.productCodeMode).exec() != Dialog::OK)
        return false;
    widen(draft.segments, -2 * draft.sizes.sideAllow);
    screen.segments = draft.segments;
    screen.segNumPerDir = draft.segNumPerDir;
    static_cast<ScreenSizes&>(screen) = draft.sizes;
    return true;
}
