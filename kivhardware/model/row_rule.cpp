#include "kivhardware/model/row_rule.h"

#include "kivadd/shell/texts.h"
#include "kivhardware/model/standard_layout.h"

#include <QStringList>

#include <cmath>

RowRule::RowRule(const QString& text) {
    const QStringList parts = text.split(' ');
    if (parts.size() != 5)
        return;
    kind = parts[0].toInt(), count = parts[1].toInt(), number = parts[2].toInt();
    start = parts[3].toDouble(), rest = parts[4].toDouble();
}

QString RowRule::text() const {
    const auto distance = [](double value) {
        return QString::number(std::round(value * 1e6) / 1e6 + 0.0, 'g', 12);
    };
    return QString("%1 %2 %3 %4 %5").arg(kind).arg(count).arg(number).arg(distance(start), distance(rest));
}

static std::optional<double> automaticPlace(const RowRule& rule, double line) {
    const auto style = LayoutStyle(rule.kind - RowRule::Automatic);
    if (countWithRoom(style, line, rule.count) < rule.count)
        return {};
    const std::vector<LayoutRow> rows = automaticRows(style, rule.count, line, 0);
    if (rule.number < 0 || rule.number >= std::ssize(rows) || rows[rule.number].rule.kind != rule.kind)
        return {};
    double place = 0;
    for (int i = 0; i <= rule.number; ++i)
        place += rows[i].increment;
    return place;
}

std::optional<double> RowRule::place(double length) const {
    constexpr double kLeastFromEnd = 12 + 15 / 2.0; // the wood behind a cam of 15 has to hold
    const std::optional<double> onLine = placeOnLine(length - rest);
    if (kind < Automatic || rest >= 0)
        return onLine;
    // The last fitting is as far from the end of the line as the first from its start.
    const std::optional<double> first = automaticPlace({kind, count, 0}, length - rest);
    if (!first || *first + rest >= kLeastFromEnd)
        return onLine;
    // Seen from the far end, the row of a copy starts beyond that by `rest`.
    const double moved = std::abs(start) < std::abs(start - rest) ? start : start - rest;
    const std::optional<double> own = RowRule(kind, count, number, moved).placeOnLine(length);
    return own ? own : onLine;
}

std::optional<double> RowRule::placeOnLine(double line) const {
    if (kind >= Automatic) {
        const std::optional<double> place = automaticPlace(*this, line);
        return place ? std::optional(start + *place) : std::nullopt;
    }
    if (kind == Untold || (count > 0 && line < 0))
        return {};
    return start + (count > 0 ? number * asShown(line / count) : 0);
}

RowRule RowRule::movedTo(double newPlace, double length, double lengthBefore) const {
    RowRule moved = *this;
    moved.rest += length - lengthBefore;
    if (const std::optional<double> placeBefore = place(lengthBefore))
        moved.start += newPlace - *placeBefore;
    return moved;
}
