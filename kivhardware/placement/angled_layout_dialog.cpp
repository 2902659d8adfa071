#include "kivhardware/placement/angled_layout_dialog.h"

#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "widgets/diagram.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr int kAngledCount = 1118, kAngledSymmetry = 1210, kAngledPicture = 1162;
constexpr std::array kAngledSteps = {1096, 1093, 1095, 1013, 1014};

// Keeps the steps of the first half, and works out the others. Gives how many the user may type.
int makeSymmetric(std::array<double, 5>& L, int count, double length) {
    const double inner = length - 2 * L[0], innermost = inner - 2 * L[1];
    if (count == 1)
        L[0] = length / 2;
    else if (count == 2)
        L[1] = inner;
    else if (count == 3)
        L[1] = L[2] = inner / 2;
    else if (count == 4)
        L = {L[0], L[1], innermost, L[1], L[4]};
    else if (count == 5)
        L = {L[0], L[1], innermost / 2, innermost / 2, L[1]};
    return count < 4 ? 1 : 2;
}

} // namespace

CBiasAngDlg::CBiasAngDlg(const JointLine& joint, bool doubleEnded)
    : RememberingDialog(449, doubleEnded ? "角度雙頭偏心布置" : "角度單頭偏心布置"), length(joint.length) {
    row(label(1170, joint.referenceText()));
    const auto changed = [this] { recompute(); };
    columns(group("布置數量及位置",
                  row(label("數量(&N):"),
                      choice(kAngledCount, m_num, {"0", "1", "2", "3", "4", "5"}).onChange(changed)),
                  stepRow(0), stepRow(1), stepRow(2), stepRow(3), stepRow(4),
                  row(check(kAngledSymmetry, "對稱布置 (&M)", m_symetry)
                          .tip("布置方向五金件的位置是否對稱")
                          .onChange([this] {
                              if (!isChecked(kAngledSymmetry)) // the user goes on from what is shown
                                  std::ranges::transform(kAngledSteps, wishes.begin(),
                                                         [this](int field) { return number(field); });
                              recompute();
                          }))),
            picture(kAngledPicture, 260, 220));
    buttons(ok("確認"), cancel("取消"), help("CBiasAngDlg"));
}

Control CBiasAngDlg::stepRow(int step) {
    return row(label(QString("L&%1").arg(step + 1)),
               edit(kAngledSteps[step], steps[step]).onChange([this, step] {
                   wishes[step] = number(kAngledSteps[step]);
                   recompute(step);
               }));
}

Remembered CBiasAngDlg::remembered() {
    return {"CBiasAngDlg",
            {{"m_num", m_num},
             {"m_L1", wishes[0]},
             {"m_L2", wishes[1]},
             {"m_L3", wishes[2]},
             {"m_L4", wishes[3]},
             {"m_L5", wishes[4]},
             {"m_symetry", m_symetry}}};
}

void CBiasAngDlg::onInit() {
    RememberingDialog::onInit();
    setPixmap(kAngledPicture, diagram(":/kivhardware/505.svg"));
    recompute();
}

void CBiasAngDlg::onOk() {
    if (!updateData())
        return;
    constexpr double kCam = 15, kRounding = 0.1; // of what the fields show
    const std::vector<double> places = distances();
    const auto overlap = [](double place, double next) { return next - place < kCam - kRounding; };
    const double least = kHalfHole - kRounding;
    if (!places.empty() && (std::ranges::adjacent_find(places, overlap) != places.end() ||
                            places.front() < least || places.back() > length - least)) {
        messageBox("布置位置重疊或超過了定位面的長度，\n請修改布置數量或位置!");
        return;
    }
    RememberingDialog::onOk();
}

void CBiasAngDlg::recompute(int beingTyped) {
    std::array<double, 5> shown = wishes;
    const int count = index(kAngledCount);
    const int free = isChecked(kAngledSymmetry) ? makeSymmetric(shown, count, length) : count;
    for (int step = 0; step < int(shown.size()); ++step) {
        enable(kAngledSteps[step], step < std::min(free, count));
        if (step != beingTyped)
            setText(kAngledSteps[step], kiv_FtoS(shown[step], 1));
    }
}

std::vector<double> CBiasAngDlg::distances() const {
    std::vector<double> sums(std::clamp(m_num, 0, int(steps.size())));
    std::partial_sum(steps.begin(), steps.begin() + sums.size(), sums.begin());
    return sums;
}

// A symmetric row keeps to both ends, and its middle to the middle.
RowRule CBiasAngDlg::rule(int number) const {
    const double place = distances()[number];
    const int toMiddle = m_num - 1 - 2 * number;
    if (!m_symetry || toMiddle > 0)
        return RowRule::measured(place);
    return RowRule(RowRule::Measured, toMiddle == 0 ? 2 : 1, 1).movedTo(place, length, length);
}
