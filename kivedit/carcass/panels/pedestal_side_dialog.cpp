/*
 * Builds the form for the five sizes of a notched side board; each edit is bound to a member,
 * where the caller finds the size after OK.
 */
#include "kivedit/carcass/panels/pedestal_side_dialog.h"

#include "kivedit/carcass/steps/builder_dialog.h"

CBDialog::CBDialog() : Dialog(250, "側板尺寸") {
    columns(picture(1004, editPicture(192)),
            column(row(label("&a:"), edit(1012, m_cbHeight1)), row(label("&b:"), edit(1013, m_cbHeight2)),
                   row(label("&c:"), edit(1014, m_cbHolew)), row(label("&r:"), edit(1015, m_cbRadiu)),
                   row(label("厚:"), edit(1016, m_cbThickness))));
    buttons(ok(), cancel(), help("CBDialog"));
}
