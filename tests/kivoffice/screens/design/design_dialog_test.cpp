#include "kivoffice/screens/design/design_dialog.h"

#include "tests/support/test_root.h"

#include <QAbstractButton>
#include <QApplication>
#include <QKeyEvent>
#include <QMessageBox>
#include <QTimer>

namespace {

// A person who presses Escape until the dialog closes, and keeps his design when he is first asked.
struct Designer {
    CSlideBmp& dialog;
    int asked = 0, steps = 0;

    void act() {
        if (++steps == 100)
            return dialog.endDialog(Dialog::OK);
        QTimer::singleShot(10, dialog.window(), [this] { act(); });
        if (auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget()))
            return box->buttons().at(++asked == 1 ? 1 : 0)->click();
        QKeyEvent event(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
        QApplication::sendEvent(dialog.window(), &event);
    }
};

class DesignDialog : public TestRoot {};

TEST_F(DesignDialog, EscapeAsksOnlyWhenSomethingWasChanged) {
    setDialogDriver(nullptr);
    for (const bool changes : {false, true}) {
        RunDraft draft{{ScrSegment(1000, 1000)}, {1}, {}};
        CSlideBmp dialog(draft, "單個單元設計", false);
        Designer designer{dialog};
        QTimer::singleShot(0, [&] {
            if (changes)
                draft.resize(0, 1200, draft.height(0));
            designer.act();
        });
        EXPECT_EQ(dialog.exec(), Dialog::CANCEL);
        EXPECT_EQ(designer.asked, changes ? 2 : 0);
    }
}

} // namespace
