#include "kivhardware/placement/bias_dowel_dialog.h"

#include "kivadd/material/sketches.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"

#include <QPainter>

namespace {

namespace Lay {
enum Id {
    Automatic = 1038,
    Count = 1055,
    Dowels = 1089,
    L2Steps = 1092,
    L2 = 1093,
    L3Steps = 1094,
    L3 = 1095,
    L1 = 1096,
    Eccentrics = 1097,
    OnlyDowels = 1154,
    Both = 1155,
    OnlyEccentrics = 1156,
    Symmetric = 1157,
    L1Label = 1158,
    Picture = 1162,
    Reference = 1173
};
}

} // namespace

CBiasDowelDlg::CBiasDowelDlg(double jointLength, const QString& reference)
    : RememberingDialog(165, "偏心連接件 + 圓榫 定位"), jointLength(jointLength) {
    const auto styleButton = [this](Lay::Id id, const QString& text, const QString& tip) {
        return radio(id, text, m_lay_style).tip(tip).onChange([this] {
            showStyle();
            if (count() != proposedCount())
                showCount();
        });
    };
    const auto gap = [this](const QString& name, Lay::Id stepsId, double& steps, Lay::Id id,
                            double& distance) {
        const auto stepsTyped = [=, this] {
            setNumber(id, number(stepsId) * kDrillPitch, 1);
            keepSymmetric();
        };
        const auto distanceTyped = [this] {
            showSteps();
            keepSymmetric();
        };
        return row(label(name), edit(stepsId, steps).onChange(stepsTyped), label("x 32  = "),
                   edit(id, distance).onChange(distanceTyped));
    };
    label(Lay::Reference, reference);
    picture(Lay::Picture, 520, 150).onPaint([this](QPainter& painter, QSize size) {
        paintJoint(painter, size);
    });
    row(label("偏心件"), custom(Lay::Eccentrics, eccentrics).width(400));
    row(label("圓榫"), custom(Lay::Dowels, dowels).width(400));
    columns(
        group("布置方式",
              styleButton(Lay::Both, "偏心件圓榫聯合布置", "同時布置偏心件和圓榫，數量為偏心件的數量"),
              styleButton(Lay::OnlyEccentrics, "只布置偏心件", "單獨布置偏心件，數量為偏心件的數量"),
              styleButton(Lay::OnlyDowels, "只布置圓榫", "單獨布置圓榫，數量為圓榫的數量").onChange([this] {
                  askNumber("圓榫偏移", "偏移:", dowelOffset, 1);
              }),
              row(label("數量"), choice(Lay::Count, {"1", "2", "3", "4", "5"}).onChange([this] {
                  m_bias_num = text(Lay::Count);
                  showCount();
              }))),
        group("布置位置",
              row(check(Lay::Automatic, "自動計算", m_auto)
                      .tip("按標准布置方式自動計算布置位置")
                      .onChange([this] { showCount(); }),
                  check(Lay::Symmetric, "對稱布置 (&M)", m_symmetry)
                      .tip("布置方向五金件的位置是否對稱")
                      .onChange([this] { keepSymmetric(); })),
              column(row(label(Lay::L1Label, {}),
                         edit(Lay::L1, m_L1).name("L1").onChange([this] { repaint(Lay::Picture); }))),
              gap("L2:", Lay::L2Steps, m_L2_Num, Lay::L2, m_L2),
              gap("L3:", Lay::L3Steps, m_L3_Num, Lay::L3, m_L3)));
    buttons(ok(), cancel(), help("CBiasDowelDlg"));
}

Remembered CBiasDowelDlg::remembered() {
    return {"CBiasDowelDlg",
            {{"m_L1", m_L1},
             {"m_bias_num", m_bias_num},
             {"m_L2", m_L2},
             {"m_L2_Num", m_L2_Num},
             {"m_L3", m_L3},
             {"m_L3_Num", m_L3_Num},
             {"m_auto", m_auto},
             {"m_symmetry", m_symmetry},
             {"m_lay_style", m_lay_style},
             {"m_biasHwData", layout.eccentric},
             {"m_dowelHwData", layout.dowel}}};
}

void CBiasDowelDlg::onInit() {
    RememberingDialog::onInit();
    setIndex(Lay::Count, m_bias_num.toInt() - 1);
    eccentrics->choose(layout.eccentric);
    dowels->choose(layout.dowel);
    if (style() == LayoutStyle::EccentricsAndDowels)
        setChecked(Lay::Both); // also for a stored number that is no style
    showCount();
    showStyle();
}

void CBiasDowelDlg::onOk() {
    if (!updateData())
        return;
    layout.eccentric = eccentrics->chosen();
    layout.dowel = dowels->chosen();
    const double offset = style() == LayoutStyle::Dowels ? dowelOffset : kUsualOffset;
    layout.rows = isAutomatic() ? automaticRows(style(), count(), jointLength, offset) : typedRows(offset);
    if (!liesWithin(jointLength, layout.rows)) {
        messageBox("布置位置超過了定位面的長度，\n請修改布置數量或位置!");
        return;
    }
    if (!m_auto)
        m_bias_num = text(Lay::Count);
    RememberingDialog::onOk();
}

// The user may have typed other distances since.
bool CBiasDowelDlg::isAutomatic() const {
    constexpr double kRounding = 0.11;
    double L1 = m_L1, L2 = m_L2, L3 = m_L3;
    CalcBiasDowelAutoLayout(jointLength, count(), L1, L2, L3);
    return m_auto && std::abs(L1 - m_L1) < kRounding && std::abs(L2 - m_L2) < kRounding &&
           std::abs(L3 - m_L3) < kRounding;
}

// Of a symmetric row the distances between the fittings stay as typed.
std::vector<LayoutRow> CBiasDowelDlg::typedRows(double offset) const {
    std::vector<LayoutRow> rows = standardRows(style(), count(), jointLength, m_L1, m_L2, m_L3, offset);
    const double between = jointLength - 2 * symmetricStart(jointLength, count(), m_L2, m_L3);
    for (double measured = 0; LayoutRow & row : rows) {
        measured += row.increment;
        row.rule = m_symmetry ? RowRule(RowRule::Measured, 2, 1, measured - m_L1, between)
                              : RowRule::measured(measured);
    }
    return rows;
}

int CBiasDowelDlg::count() const { return index(Lay::Count) + 1; }

int CBiasDowelDlg::proposedCount() const {
    return isChecked(Lay::Automatic) ? countWithRoom(style(), jointLength, m_bias_num.toInt()) : count();
}

LayoutStyle CBiasDowelDlg::style() const {
    if (isChecked(Lay::OnlyDowels))
        return LayoutStyle::Dowels;
    return isChecked(Lay::OnlyEccentrics) ? LayoutStyle::Eccentrics : LayoutStyle::EccentricsAndDowels;
}

// What OK places, to scale along the joint.
void CBiasDowelDlg::paintJoint(QPainter& painter, QSize size) const {
    constexpr double kMargin = 12, kMeasures = 24, kTop = 48, kSeam = 114, kBottom = 138, kCam = 76;
    const QColor kSteel(196, 204, 212), kDowel(192, 138, 62);
    const auto x = [&](double position) {
        return kMargin + position * (size.width() - 2 * kMargin) / jointLength;
    };
    const auto draw = [&](double from, double to, double top, double bottom, const QColor& colour) {
        painter.setBrush(colour);
        painter.drawRect(QRectF(QPointF(from, top), QPointF(to, bottom)));
    };
    const auto rowsOf = [this](LayoutStyle which) {
        return standardRows(which, count(), jointLength, number(Lay::L1), number(Lay::L2), number(Lay::L3),
                            0);
    };
    painter.fillRect(QRect({}, size), kPaper);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(kLineColour);
    draw(x(0), x(jointLength), kTop, kSeam, kBoardColour);
    draw(x(0), x(jointLength), kSeam, kBottom, kBoardColour.darker(115));

    double from = 0;
    for (int i = 0; const LayoutRow& row : rowsOf(LayoutStyle::Eccentrics)) {
        const double to = from + row.increment;
        const char* const name = i == 0 ? "L1" : i == 1 || i == count() - 1 ? "L2" : "L3";
        drawMeasure(painter, {x(from), kMeasures}, {x(to), kMeasures}, name);
        painter.drawLine(QPointF(x(to), kMeasures), QPointF(x(to), kSeam));
        from = to;
        ++i;
    }
    painter.setPen(kLineColour);
    double place = 0;
    for (const LayoutRow& row : rowsOf(style())) {
        const double middle = x(place += row.increment);
        if (row.kind == FittingKind::Dowel) {
            draw(middle - 4, middle + 4, kSeam - 20, kSeam + 14, kDowel);
        } else {
            draw(middle - 3, middle + 3, kCam, kSeam + 16, kSteel);
            painter.drawEllipse(QPointF(middle, kCam), 11, 11);
        }
    }
}

void CBiasDowelDlg::showCount() {
    setIndex(Lay::Count, proposedCount() - 1);
    for (const Lay::Id id : {Lay::L2Steps, Lay::L2})
        enable(id, count() >= 2);
    for (const Lay::Id id : {Lay::L3Steps, Lay::L3})
        enable(id, count() >= 4);
    if (isChecked(Lay::Automatic)) {
        double L1 = 0, L2 = number(Lay::L2), L3 = number(Lay::L3);
        CalcBiasDowelAutoLayout(jointLength, count(), L1, L2, L3);
        setNumber(Lay::L1, L1, 1);
        setNumber(Lay::L2, L2, 1);
        setNumber(Lay::L3, L3, 1);
    }
    showSteps();
    keepSymmetric();
}

void CBiasDowelDlg::showStyle() {
    const QString startLabels[] = {
        "第一個偏心件與開始端的距離(L1):", "偏心件與開始端的距離(L1):", "園榫與開始端的距離(L1):"};
    setText(Lay::L1Label, startLabels[int(style())]);
    eccentrics->offer(style() != LayoutStyle::Dowels);
    dowels->offer(style() != LayoutStyle::Eccentrics);
    repaint(Lay::Picture);
}

void CBiasDowelDlg::showSteps() {
    setText(Lay::L2Steps, kiv_FtoS(number(Lay::L2) / kDrillPitch, 2));
    setText(Lay::L3Steps, kiv_FtoS(number(Lay::L3) / kDrillPitch, 2));
}

void CBiasDowelDlg::keepSymmetric() {
    enable(Lay::L1, !isChecked(Lay::Symmetric));
    if (isChecked(Lay::Symmetric))
        setNumber(Lay::L1, symmetricStart(jointLength, count(), number(Lay::L2), number(Lay::L3)), 1);
    repaint(Lay::Picture);
}
