#include "kivedit/carcass/backs/back_board.h"

BackBoard::BackBoard() {
    name = layer = "背板";
    colour = 30;
    lengthCaption = "寬";
    widthCaption = "高";
}
