#include "platform/dialogs/dialog.h"
#include "platform/dialogs/messages.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QMainWindow>
#include <QTimer>

namespace {

struct AskingDialog : Dialog {
    AskingDialog() : Dialog(7, "問") { buttons(ok("確定")); }
    void onOk() override {
        QTimer::singleShot(0, [] { QApplication::activeModalWidget()->close(); });
        messageBox("是否真要退出?");
        endDialog(OK);
    }
};

TEST(Keyboard, ComesBackToTheProgramWhenAQuestionAndItsDialogCloseTogether) {
    AskingDialog dialog;
    QMainWindow program;
    program.show();
    program.activateWindow();
    QApplication::processEvents();
    QTimer::singleShot(0, [&] { dialog.onOk(); });
    EXPECT_EQ(dialog.exec(), Dialog::OK);
    QApplication::processEvents();
    EXPECT_TRUE(program.isActiveWindow());
}

} // namespace
