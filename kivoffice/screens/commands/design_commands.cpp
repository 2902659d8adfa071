#include "kivadd/shell/drawing/command_bracket.h"
#include "kivoffice/screens/model/plan_view.h"
#include "kivoffice/screens/runs/fold_screen.h"
#include "kivoffice/screens/styles/style_list_dialog.h"
#include "kivoffice/screens/units/unit_run.h"

void cmd_FoldScr2() {
    const UndoStep step;
    CFsStylenoDlg styles(true);
    if (styles.exec() != Dialog::OK)
        return;
    const QStringList chosen = tabbedFields(styles.m_styleno);
    if (chosen.size() != 2)
        return;
    const QString &style = chosen[0], &way = chosen[1];
    if (way == kMultiUnitWay)
        DesignMultiUnitScreens(style);
    else if (way == kSingleUnitWay)
        DesignSingleUnitScreens(style);
    kiv_FsTransToPlan();
}

void cmd_FsStyleno() { CFsStylenoDlg(false).exec(); }
