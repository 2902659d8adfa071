#include "kivhardware/model/older_fittings.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivhardware/model/standard_layout.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace {

using Rules = std::vector<RowRule>;

constexpr double kRounding = 0.35; // seen from its other end: each distance between was rounded to tenths
// By which a row's line may go beyond its joint, or end before it: more if its original is there.
constexpr double kOtherLength = 50, kLengthOfOriginal = 150;

struct LaidOutRow : Row {
    Rules rules;
};

LaidOutRow automaticRow(LayoutStyle style, int count, double length) {
    LaidOutRow row{{{}, length}};
    for (double measured = 0; const LayoutRow& member : automaticRows(style, count, length, 0)) {
        row.places.push_back(measured += member.increment);
        row.rules.push_back(member.rule);
    }
    return row;
}

// For a copy, or a row of which something was erased. `start`: how far behind that of its joint the other row
// begins. Nothing when a fitting stands elsewhere.
std::optional<Rules> rulesLike(const LaidOutRow& other, const Row& row, double start = 0) {
    Rules rules;
    for (double place : row.places) {
        const auto same = std::ranges::find_if(
            other.places, [&](double there) { return std::abs(start + there - place) < kRounding; });
        if (same == other.places.end())
            return {};
        rules.push_back(other.rules[same - other.places.begin()].movedTo(place, row.length, other.length));
    }
    return rules;
}

// One fitting may have been erased since.
std::optional<Rules> automaticRules(const Row& row, double line, double start) {
    for (size_t erased = 0; erased < std::min<size_t>(row.places.size(), 2); ++erased) {
        for (const LayoutStyle style :
             {LayoutStyle::EccentricsAndDowels, LayoutStyle::Eccentrics, LayoutStyle::Dowels}) {
            for (int count = 1; count <= countWithRoom(style, line, kMostCounted); ++count) {
                const LaidOutRow layout = automaticRow(style, count, line);
                if (layout.places.size() != row.places.size() + erased)
                    continue;
                if (const auto rules = rulesLike(layout, row, start))
                    return rules;
            }
        }
    }
    return {};
}

// One fitting was typed in beside the others.
std::optional<Rules> rulesWithAddition(const Row& row) {
    constexpr size_t kFewest = 3;
    for (size_t added = 0; added < row.places.size() && row.places.size() > kFewest; ++added) {
        Row others = row;
        others.places.erase(others.places.begin() + added);
        if (std::optional<Rules> rules = automaticRules(others, row.length, 0)) {
            rules->insert(rules->begin() + added, RowRule::measured(row.places[added]));
            return rules;
        }
    }
    return {};
}

// The same from both ends: what is nearer to one of them than to the middle keeps to it, with the dowel
// beside it.
std::optional<Rules> symmetricRules(const Row& row) {
    constexpr double kTyped = 1, kBesideCam = kDrillPitch + 0.5;
    std::vector<double> places = row.places;
    std::ranges::sort(places);
    for (size_t i = 0; i < places.size(); ++i) {
        if (std::abs(places[i] + places[places.size() - 1 - i] - row.length) > kTyped)
            return {};
    }
    double lastAtStart = -kBesideCam;
    for (double place : places) {
        if (place < row.length / 2 - kTyped && (place <= row.length / 4 || place - lastAtStart < kBesideCam))
            lastAtStart = place;
    }
    Rules rules;
    for (double place : row.places) {
        RowRule rule(RowRule::Measured, 2, 1);
        if (place <= lastAtStart)
            rule = RowRule::measured(0);
        else if (place >= row.length - lastAtStart - kTyped)
            rule.count = 1;
        rules.push_back(rule.movedTo(place, row.length, row.length));
    }
    return rules;
}

// A copied row begins at the start or at the end of its joint, as the other did on a longer or shorter one.
// Its outer fittings tell how long that was, unless one of them is the erased one.
std::optional<Rules> rulesOfCopy(const Row& row) {
    constexpr size_t kFewest = 3; // two may have been typed so
    if (row.places.size() < kFewest)
        return {};
    const auto [first, last] = std::ranges::minmax(row.places);
    for (const double erased : {0.0, kDrillPitch, -kDrillPitch}) {
        for (const bool atEnd : {false, true}) {
            const double line = (atEnd ? 2 * row.length - first - last : first + last) + erased;
            if (std::abs(line - row.length) > kOtherLength)
                continue;
            if (const auto rules = automaticRules(row, line, atEnd ? row.length - line : 0))
                return rules;
        }
    }
    return {};
}

std::vector<long> inTenths(const Row& row) {
    std::vector<long> places;
    for (double place : row.places)
        places.push_back(std::lround(place * 10));
    std::ranges::sort(places);
    return places;
}

} // namespace

std::vector<std::optional<Rules>> readRules(const std::vector<Row>& rows) {
    std::vector<std::optional<Rules>> read(rows.size());
    std::multimap<std::vector<long>, size_t> originals; // by their places, also without one of them
    for (size_t i = 0; i < rows.size(); ++i) {
        read[i] = automaticRules(rows[i], rows[i].length, 0);
        if (!read[i])
            read[i] = symmetricRules(rows[i]);
        if (!read[i])
            read[i] = rulesWithAddition(rows[i]);
        if (!read[i])
            continue;
        const std::vector<long> places = inTenths(rows[i]);
        originals.emplace(places, i);
        for (size_t left = 0; left < places.size(); ++left) {
            std::vector<long> others = places;
            others.erase(others.begin() + left);
            originals.emplace(others, i);
        }
    }
    for (size_t i = 0; i < rows.size(); ++i) {
        const auto [begin, end] = originals.equal_range(inTenths(rows[i]));
        for (auto place = begin; !read[i] && place != end; ++place) {
            const Row& original = rows[place->second];
            if (std::abs(original.length - rows[i].length) < kLengthOfOriginal)
                read[i] = rulesLike({original, *read[place->second]}, rows[i]);
        }
        if (!read[i])
            read[i] = rulesOfCopy(rows[i]);
    }
    return read;
}

// A copied row stands as far from the beginning of its board's edge as the first one, whichever end that was
// measured from.
struct OlderMember {
    HardWare& fitting;
    double measured; // from its own end
};

void findMissingRules(const std::vector<HardWare::Joint>& joints) {
    std::vector<Row> rows;
    std::vector<std::vector<OlderMember>> members;
    for (const HardWare::Joint& joint : joints) {
        std::unique_ptr<Board> first;
        std::map<long, size_t> places; // by the length that the joint had
        for (const auto& fitting : joint) {
            if (!fitting->rowRule.isEmpty() || fitting->boards.empty())
                continue;
            if (!first && !(first = openAs<Board>(fitting->boards.front())))
                break;
            const std::optional<RowPlace> now = fitting->PlaceInRow(*first);
            if (!now)
                continue;
            const RowPlace before = fitting->PlaceBefore(*now);
            const auto [place, isNew] = places.emplace(std::lround(before.length * 10), rows.size());
            if (isNew) {
                rows.push_back({{}, before.length});
                members.emplace_back();
            }
            rows[place->second].places.push_back(before.from(fitting->fix[1] - fitting->fix[0]));
            members[place->second].push_back({*fitting, before.place});
        }
    }
    const std::vector<std::optional<std::vector<RowRule>>> rules = readRules(rows);
    for (size_t i = 0; i < rows.size(); ++i) {
        for (size_t j = 0; j < members[i].size(); ++j) {
            const auto& [fitting, measured] = members[i][j];
            fitting.rowRule = (rules[i] ? (*rules[i])[j] : RowRule::measured(measured)).text();
            fitting.measuredFromEnd = fitting.measuredFromEnd && !rules[i];
        }
    }
}
