/*
 * Asks for numbers at the command line and draws the arrow that shows how distances are measured.
 * The size and distance questions share one loop that repeats until the number is in range or the
 * prompt ends in another way. Enter therefore keeps an offered size, but ends a list of distances.
 */
#include "kivhardware/drilling/asked_sizes.h"

#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <algorithm>

namespace {

// `value` changes only when a number is accepted; on Enter or cancel the caller still has what it
// passed in.
PromptResult askWithin(const QString& what, const QString& offer, double& value, double lowest,
                       double highest) {
    constexpr double kRounding = 1e-6;
    for (;;) {
        double typed = 0;
        const PromptResult result = acedGetReal("\n" + what + "<" + offer + ">:", typed);
        if (result != RTNORM)
            return result;
        if (typed >= lowest - kRounding && typed <= highest + kRounding) {
            value = typed;
            return result;
        }
        tell("\n數值必須在 " + kiv_FtoS(lowest, 2) + " 與 " + kiv_FtoS(highest, 2) + " 之間。");
    }
}

} // namespace

bool askSize(const QString& what, double& value, double lowest, double highest) {
    // The offer is brought within bounds first, because Enter takes it without a further check. If
    // highest is below lowest, lowest wins.
    value = std::max(lowest, std::min(value, highest));
    return askWithin(what, kiv_FtoS(value, 2), value, lowest, highest) != RTCAN;
}

bool askCount(const QString& what, int& count, int highest) {
    acedInitGet(kNoNegative);
    return acedGetInt(QString("\n%1<%2>:").arg(what).arg(count), count, highest) != RTCAN;
}

bool askDistances(const QString& what, double length, double margin, std::vector<double>& distances) {
    const auto question = [&](size_t number) { return QString("第%1個%2的距離").arg(number).arg(what); };
    // On a short edge the quarter limit keeps the two offers apart: length 100 with margin 50
    // offers 25 and 75.
    margin = std::min(margin, length / 4);
    distances = {margin, length - margin};
    if (!askSize(question(1), distances[0], 0, length) || !askSize(question(2), distances[1], 0, length))
        return false;
    for (;;) {
        double next = 0;
        const PromptResult result = askWithin(question(distances.size() + 1), "結束", next, 0, length);
        if (result != RTNORM)
            return result != RTCAN;
        // Distances stay in the order typed, unsorted and with duplicates kept.
        distances.push_back(next);
    }
}

void showMeasuringArrow(const AcGePoint3d& from, const AcGePoint3d& to, const AcGeVector3d& side) {
    constexpr int kYellow = 2;
    // An arrow 800 long gets a barb that reaches 100 back and 50 aside.
    const double head = from.distanceTo(to) / 8;
    const AcGePoint3d barb = to + (from - to).normal() * head + side.normal() * (head / 2);
    kiv_GR_Draw(LineChain::Joined, {from, to}, kYellow);
    drawMark({to, head}, LineChain::Joined, {to, barb}, kYellow);
}
