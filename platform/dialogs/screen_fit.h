#pragma once

#include <QSize>

class QWidget;

// The largest that a window's inside can be on its screen, beside panels and its own title bar.
QSize roomOnScreen(const QWidget& window);

// A dialog that would reach beyond the screen gets smaller. Where its controls can't, they scroll, above its
// buttons.
void fitToScreen(QWidget& frame, QWidget& controls, bool endsWithButtons);
