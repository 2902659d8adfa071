#pragma once

#include "kivadd/boardshape/board_styles.h"
#include "kivedit/carcass/drawers/drawer_data.h"

// The wizard in which a drawer is designed, board by board. When it is finished, `data` is the new design,
// which is also stored; a cancel changes nothing and gives false.
//
// `fromStore` begins with the stored design. Otherwise it begins with `data`, whose front has its sizes
// already, and the handle cut of the front is edited in `g_DrawerFaceStyleData`.
KIVEDIT_API bool kiv_GetDrawerData(bool fromStore, DrawerData& data);

extern tagBoardStyleData g_DrawerFaceStyleData;
