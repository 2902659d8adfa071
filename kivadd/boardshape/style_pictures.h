#pragma once

class QPainter;
class QSize;

namespace Kiv {
enum class Board_Style : int;
}

// A sample board of a style with the names of its values.
void paintBoardStyle(QPainter& painter, QSize size, Kiv::Board_Style style);
