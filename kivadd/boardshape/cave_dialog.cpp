/*
 * The dialog for caves; `make` chooses between the titles for making and changing.
 */
#include "kivadd/boardshape/cave_editing.h"

CModCaveDlg::CModCaveDlg(bool make) : Dialog(379, make ? "開孔槽" : "修改孔槽"), make(make) {}
