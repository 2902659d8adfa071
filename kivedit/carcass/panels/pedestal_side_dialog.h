#pragma once

#include "platform/dialogs/dialog.h"

// The side board of a desk pedestal, with the notch in its front edge. It remembers nothing itself: the
// pedestal's dialog does that.
struct CBDialog : Dialog {
    CBDialog();

    double m_cbHeight1 = 152; // above the notch
    double m_cbHeight2 = 152; // below it
    double m_cbHolew = 360;   // its depth
    double m_cbRadiu = 20;    // of its corners
    double m_cbThickness = 25;
};
