#include "platform/dialogs/dialog.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QMouseEvent>
#include <QPushButton>

namespace {

// Two windows, of which the first lies where the other comes to light.
struct LateClicks : testing::Test {
    struct Window : Dialog {
        int clicks = 0;
        Window() : Dialog(8, "點擊") {
            row(button(1001, "增加", [this] { ++clicks; }));
        }
    } upper, lower;

    void click(Dialog& window, quint64 time, QPoint at = {200, 200},
               QEvent::Type kind = QEvent::MouseButtonPress) {
        for (const QEvent::Type type : {kind, QEvent::MouseButtonRelease}) {
            QMouseEvent event(type, {5, 5}, at, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
            event.setTimestamp(time);
            QApplication::sendEvent(window.widget(1001), &event);
        }
    }
};

TEST_F(LateClicks, ADoubleClickIsOneClickWhereItsFirstHalfClosesAWindow) {
    click(upper, 1000);
    click(lower, 1150, {201, 200}, QEvent::MouseButtonDblClick);
    click(lower, 1300); // and a triple one
    EXPECT_EQ(upper.clicks, 1);
    EXPECT_EQ(lower.clicks, 0);
    click(lower, 2000);
    click(lower, 2150, {200, 200}, QEvent::MouseButtonDblClick);
    EXPECT_EQ(lower.clicks, 2);
}

TEST_F(LateClicks, AQuickHandClicksElsewhereInTheNextWindow) {
    click(upper, 5000);
    click(lower, 5150, {260, 200});
    EXPECT_EQ(lower.clicks, 1);
    lower.widget(1001)->window()->setGeometry(8800, 0, 600, 400);
    click(upper, 9000, {9000, 200}); // beside an open list, which takes the click and closes
    click(lower, 9150, {9000, 200}, QEvent::MouseButtonDblClick);
    EXPECT_EQ(lower.clicks, 2);
}

} // namespace
