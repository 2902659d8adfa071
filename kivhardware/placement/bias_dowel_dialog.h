#pragma once

#include "kivadd/shell/remembering_dialog.h"
#include "kivhardware/model/standard_layout.h"
#include "kivhardware/schemes/label_box.h"

// Asks for the items, the count and the distances of one of the usual layouts along a joint.
class CBiasDowelDlg : public RememberingDialog {
public:
    CBiasDowelDlg(double jointLength, const QString& reference);

    void onInit() override;
    void onOk() override;

    JointLayout layout;

private:
    static constexpr double kUsualOffset = 9; // until the eccentrics say where their bolts run

    Remembered remembered() override;
    int count() const;
    int proposedCount() const;
    LayoutStyle style() const;
    bool isAutomatic() const;
    std::vector<LayoutRow> typedRows(double offset) const;

    void paintJoint(QPainter& painter, QSize size) const;
    void showCount();
    void showStyle();
    void showSteps();
    void keepSymmetric();

    const double jointLength;
    HwLabelBox* const eccentrics = new HwLabelBox(FittingKind::Eccentric);
    HwLabelBox* const dowels = new HwLabelBox(FittingKind::Dowel);
    QString m_bias_num = "3"; // as wished; a short joint may show less
    double m_L1 = 60, m_L2 = 160, m_L3 = 160;
    double m_L2_Num = 5, m_L3_Num = 5; // the same in pitches
    bool m_auto = true, m_symmetry = false;
    int m_lay_style = 0;
    double dowelOffset = kUsualOffset;
};
