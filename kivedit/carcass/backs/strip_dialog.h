#pragma once

#include "platform/dialogs/dialog.h"

#include <QRectF>

// One strip of a layout.
struct tagBackBeltData {
    double L = 0, W = 0, H = 0; // from left to right, upwards, from the rear to the front
    double setIn = 0;           // from the rear edges of the sides
    bool vertical = true;
    double position = 0; // from the left board, or from the lower one

    double breadth() const { return vertical ? L : W; }
    QRectF box() const { return {vertical ? position : 0, vertical ? 0 : position, L, W}; }
};

// Size and place of one strip, or of several that are spread evenly.
class CBackBeltDlg : public Dialog {
public:
    // `span` is the clear size in the direction in which positions are measured.
    CBackBeltDlg(const tagBackBeltData& offered, double span, bool editing);
    void onInit() override;

    std::vector<tagBackBeltData> strips() const; // after OK

private:
    QString distanceCaption(bool far) const;
    void changeReference();
    void showPlacement();

    tagBackBeltData strip;
    const double span;
    const bool editing;
    double distance;
    int fromFarSide = 0; // from the right or the upper board
    bool centred = false;
    bool even = false;
    int count = 1;
};
