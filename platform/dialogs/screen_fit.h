#pragma once

#include <QSize>

class QWidget;

// The largest that a window's inside can be on its screen, beside panels and its own title bar.
QSize roomOnScreen(const QWidget& window);

// A dialog that would reach beyond the screen gets smaller. Where its controls can't, they scroll, above its
// buttons.
void fitToScreen(QWidget& frame, QWidget& controls, bool endsWithButtons);

// Qt puts a dialog above the middle of the screen, and so the title bar of a tall one beyond its edge.
void keepTitleOnScreen(QWidget& frame);
