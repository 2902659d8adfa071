#include "kivhardware/model/standard_layout.h"

#include "kivadd/shell/texts.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

constexpr double kFromEnd = 12; // of a narrow joint: the wood beside a hole has to hold

std::vector<double> gaps(int count, double L2, double L3) {
    const std::vector<double> byCount[] = {{}, {L2}, {L2, L2}, {L2, L3, L2}, {L2, L3, L3, L2}};
    return count >= 1 && count <= kMostCounted ? byCount[count - 1] : std::vector<double>();
}

// The eccentrics stand where they would alone; most dowels stand one pitch beside one. Where the joint ends
// before that, those of a single eccentric come nearer, as long as its cam leaves them room.
std::vector<LayoutRow> mixedRows(int count, double length, double L1, double L2, double L3) {
    constexpr auto E = FittingKind::Eccentric, D = FittingKind::Dowel;
    constexpr double p = kDrillPitch, kBesideCam = 16;
    const double near = length / 2 < p + kHalfHole ? length / 2 - kFromEnd : p;
    if (count == 1 && near < kBesideCam)
        return {{E, L1}};
    const std::vector<LayoutRow> byCount[] = {
        {{D, L1 - near}, {E, near}, {D, near}},
        {{E, L1}, {D, p}, {D, L2 - 2 * p}, {E, p}},
        {{E, L1}, {D, p}, {E, L2 - p}, {D, L2 - p}, {E, p}},
        {{E, L1}, {D, p}, {E, L2 - p}, {D, L3 / 2}, {E, L3 / 2}, {D, L2 - p}, {E, p}},
        {{E, L1}, {D, p}, {D, L2 - 2 * p}, {E, p}, {E, L3}, {E, L3}, {D, p}, {D, L2 - 2 * p}, {E, p}},
    };
    return byCount[count - 1];
}

std::vector<LayoutRow> rowsOfOneKind(FittingKind kind, int count, double L1, double L2, double L3) {
    std::vector<LayoutRow> rows{{kind, L1}};
    for (const double gap : gaps(count, L2, L3))
        rows.push_back({kind, gap});
    return rows;
}

double oneDecimal(double value) { return QString::number(value, 'f', 1).toDouble(); }

} // namespace

void CalcBiasDowelAutoLayout(double length, int count, double& L1, double& L2, double& L3) {
    // The outer fittings stand an even number of pitches apart, and at least one pitch from the ends.
    const int whole = int(length / kDrillPitch), even = whole - (whole % 2 ? 3 : 2);
    const int pitches = count == 2 ? std::max(even, 1) : even; // two need no more than that between them
    const double span = pitches * kDrillPitch;
    L1 = asShown(count == 1 ? length / 2 : (length - span) / 2);
    if (count == 2 || count == 3) {
        L2 = span / (count - 1);
    } else if (count == 4) {
        const int third = pitches / 3, shift = third == 1 ? -1 : third == 2 ? 1 : 0;
        L2 = (pitches + shift) * kDrillPitch / 3;
        L3 = span - 2 * L2;
    } else if (count == 5) {
        const int half = pitches / 2, shift = half % 2 ? 1 : 2;
        L2 = (half + shift) * kDrillPitch / 2;
        L3 = span / 2 - L2;
    }
}

double symmetricStart(double length, int count, double L2, double L3) {
    const std::vector<double> between = gaps(count, L2, L3);
    return (length - std::accumulate(between.begin(), between.end(), 0.0)) / 2;
}

int countWithRoom(LayoutStyle style, double length, int wished) {
    const double L2Least = style == LayoutStyle::EccentricsAndDowels ? 2 * kDrillPitch : kDrillPitch;
    const auto hasRoom = [&](int count) {
        double L1 = 0, L2 = 0, L3 = 0;
        CalcBiasDowelAutoLayout(length, count, L1, L2, L3);
        return L1 >= kFromEnd && L2 >= L2Least && (count < 4 || L3 >= kDrillPitch);
    };
    int count = std::min(wished, kMostCounted);
    while (count > 1 && !hasRoom(count))
        --count;
    return count;
}

std::vector<LayoutRow> standardRows(LayoutStyle style, int count, double length, double L1, double L2,
                                    double L3, double offset) {
    if (count < 1 || count > kMostCounted)
        return {};
    const FittingKind alone = style == LayoutStyle::Dowels ? FittingKind::Dowel : FittingKind::Eccentric;
    std::vector<LayoutRow> rows = style == LayoutStyle::EccentricsAndDowels
                                      ? mixedRows(count, length, L1, L2, L3)
                                      : rowsOfOneKind(alone, count, L1, L2, L3);
    for (LayoutRow& row : rows)
        row = {row.kind, oneDecimal(row.increment), oneDecimal(offset)};
    return rows;
}

std::vector<LayoutRow> automaticRows(LayoutStyle style, int count, double length, double offset) {
    double L1 = 0, L2 = 0, L3 = 0;
    CalcBiasDowelAutoLayout(length, count, L1, L2, L3);
    std::vector<LayoutRow> rows =
        standardRows(style, count, length, L1, oneDecimal(L2), oneDecimal(L3), offset);
    for (int number = 0; LayoutRow & row : rows)
        row.rule = RowRule(RowRule::Automatic + int(rows.size() == 1 ? LayoutStyle::Eccentrics : style),
                           count, number++);
    return rows;
}

std::vector<Station> stationsOf(const std::vector<LayoutRow>& rows) {
    constexpr double kSameHole = 0.5;
    std::vector<Station> stations;
    double measured = 0;
    for (const LayoutRow& row : rows) {
        measured += row.increment;
        const auto taken = std::ranges::find_if(stations, [&](const Station& other) {
            return std::hypot(other.measured - measured, other.row.offset - row.offset) < kSameHole;
        });
        if (taken == stations.end())
            stations.push_back({row, measured});
        else if (row.kind == FittingKind::Eccentric)
            *taken = {row, measured};
    }
    return stations;
}

bool liesWithin(double length, const std::vector<LayoutRow>& rows) {
    constexpr double kLeast = kHalfHole - 0.1; // increments are rounded
    double position = 0;
    return std::ranges::all_of(rows, [&](const LayoutRow& row) {
        position += row.increment;
        return position > kLeast && position < length - kLeast;
    });
}
