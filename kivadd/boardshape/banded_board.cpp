#include "kivadd/model/board.h"

EntityList Board::MakeBoardWithSegEdge() { return {}; }
