#include "kivhardware/model/line_places.h"

#include <algorithm>
#include <cmath>

namespace {

using Line = std::vector<LineMember>;
using Places = std::vector<double>;

// Or nearly: people type round numbers.
bool isInMiddle(const LineMember& member) {
    return std::abs(member.place - member.length / 2) < member.length / 16;
}

double inMiddle(const LineMember& member, double length) {
    return member.place + (length - member.length) / 2;
}

// As far from the end that is nearer.
double fromEnd(const LineMember& member, double length) {
    if (isInMiddle(member))
        return inMiddle(member, length);
    return member.place < member.length / 2 ? member.place : member.place + length - member.length;
}

std::optional<double> byRule(const LineMember& member, double length) {
    const std::optional<double> place = member.rule->place(length);
    return place && member.fromFarEnd ? length - *place : place;
}

// Nothing when a rule gives no place.
std::optional<Places> usualPlaces(const Line& line, double length) {
    constexpr double kBesideOuter = 0.19; // six hinges may stand at equal distances
    const auto part = [](const LineMember& member) { return member.place / member.length; };
    const auto [first, last] = std::ranges::minmax_element(line, {}, part);
    Places places;
    for (const LineMember& member : line) {
        std::optional<double> place = member.rule ? byRule(member, length) : fromEnd(member, length);
        if (!place)
            return {};
        const double start = fromEnd(*first, member.length), end = fromEnd(*last, member.length);
        const double part = (member.place - start) / (end - start);
        if (!member.rule && !isInMiddle(member) && kBesideOuter < part && part < 1 - kBesideOuter)
            place = std::lerp(fromEnd(*first, length), fromEnd(*last, length), part);
        places.push_back(*place);
    }
    return places;
}

// Whether fittings that have this room still have it.
bool keepApart(const Places& before, const Places& now, double room) {
    constexpr double kRounding = 1; // layouts are typed in tenths
    std::vector<std::pair<double, double>> seats;
    for (size_t i = 0; i < now.size(); ++i)
        seats.emplace_back(before[i], now[i]);
    std::ranges::sort(seats);
    const auto meet = [&](const auto& a, const auto& b) {
        return b.second - a.second < std::min(b.first - a.first, room) - kRounding;
    };
    return std::ranges::adjacent_find(seats, meet) == seats.end();
}

Places placesWithoutRoom(Line line, double length) {
    constexpr double kFromEnd = 12;
    for (LineMember& member : line) { // the rule may have been told anew since the fitting was placed
        if (member.rule)
            member.place = byRule(member, member.length).value_or(member.place);
    }
    const bool fitInMiddle = std::ranges::all_of(line, [&](const LineMember& member) {
        const double place = inMiddle(member, length);
        return place >= kFromEnd && place <= length - kFromEnd;
    });
    Places places;
    for (const LineMember& member : line)
        places.push_back(fitInMiddle         ? inMiddle(member, length)
                         : member.fromFarEnd ? member.place + length - member.length
                                             : member.place);
    return places;
}

} // namespace

std::vector<double> placesOn(double length, const std::vector<LineMember>& line, double room) {
    const std::optional<Places> usual = usualPlaces(line, length);
    if (!usual)
        return placesWithoutRoom(line, length);
    const double longest = std::ranges::max(line, {}, &LineMember::length).length;
    const std::optional<Places> before = usualPlaces(line, longest);
    return !before || keepApart(*before, *usual, room) ? *usual : placesWithoutRoom(line, length);
}
