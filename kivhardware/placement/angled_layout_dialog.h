#pragma once

#include "kivadd/shell/remembering_dialog.h"
#include "kivhardware/placement/joint_picking.h"

#include <array>

// How many angled connectors a joint gets, and how far each lies from the one before.
class CBiasAngDlg : public RememberingDialog {
public:
    CBiasAngDlg(const JointLine& joint, bool doubleEnded);

    std::vector<double> distances() const; // from the start of the joint
    RowRule rule(int number) const;        // of the one at that place
    void onInit() override;
    void onOk() override;

private:
    Remembered remembered() override;
    Control stepRow(int step);
    void recompute(int beingTyped = -1);

    double length;
    int m_num = 3;
    std::array<double, 5> wishes = {37, 64, 64, 64,
                                    64}; // as typed, whatever a symmetric layout makes of them
    std::array<double, 5> steps = wishes;
    bool m_symetry = true;
};
