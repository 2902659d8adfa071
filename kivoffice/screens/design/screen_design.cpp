#include "kivoffice/screens/design/screen_design.h"

#include "kivoffice/screens/model/fold_screen_base.h"
#include "platform/dialogs/dialog.h"

namespace {

struct CSlideBmp : Dialog {
    CSlideBmp() : Dialog(384, "屏風設計與布置") { buttons(ok("完成"), cancel("取消")); }
};

bool design(FoldScreenBase& screen) {
    return !screen.segments.empty() && !screen.segNumPerDir.empty() && CSlideBmp().exec() == Dialog::OK;
}

} // namespace

bool designRun(FoldScreenBase& screen, int&) { return design(screen); }

bool designUnits(FoldScreenBase& screen, double&) { return design(screen); }
