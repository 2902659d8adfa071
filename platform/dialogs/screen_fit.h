#pragma once

#include <QRect>

#include <optional>
#include <vector>

class QFont;
class QWidget;

// Of a text in the users' language, whose letters come from a taller font than the Latin ones.
double lineHeight(const QFont& font);

// The largest that a window's inside can be on its screen, beside panels and its own title bar.
QSize roomOnScreen(const QWidget& window);

// From a window's corner to that of its inside, as far as the desktop has told. The widget may not know yet.
QPoint borderOf(const QWidget& window);

// A dialog that would reach beyond the screen gets smaller. Where its controls can't, they scroll, above its
// buttons.
void fitToScreen(QWidget& frame, QWidget& controls, bool endsWithButtons);

// Moves a window, before it is shown, to where it is wanted, or else to the middle of the one that it stands
// above. From there it gives way to the areas, as far as the screen allows, and never leaves the screen.
// Gives its corner.
QPoint placeOnScreen(QWidget& window, const QWidget* above, std::optional<QPoint> wanted,
                     const std::vector<QRect>& areas);
QPoint freePlace(QPoint wanted, QSize size, const QRect& screen, const std::vector<QRect>& areas);
