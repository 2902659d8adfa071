#include "kivadd/material/edges/edge_map.h"

#include "kivadd/material/material_library.h"
#include "kivadd/material/vertex_ranges.h"

namespace {

// An edge of an outline that is shrunk or stretched into a square with sides of 1.
struct Edge {
    std::vector<AcGePoint2d> points;
    AcGeVector2d way; // from its start to its end, on the outline as it is

    double length() const {
        double sum = 0;
        for (size_t i = 1; i < points.size(); ++i)
            sum += points[i].distanceTo(points[i - 1]);
        return sum;
    }

    AcGePoint2d middle() const {
        double left = length() / 2;
        for (size_t i = 1; i < points.size(); ++i) {
            const double step = points[i].distanceTo(points[i - 1]);
            if (step >= left && step > 0)
                return points[i - 1] + (points[i] - points[i - 1]) * (left / step);
            left -= step;
        }
        return points.back();
    }

    bool passes(const AcGePoint2d& place) const {
        for (size_t i = 1; i < points.size(); ++i) {
            const AcGeVector2d step = points[i] - points[i - 1];
            const double square = step.dotProduct(step);
            const double part =
                square > 0 ? std::clamp((place - points[i - 1]).dotProduct(step) / square, 0.0, 1.0) : 0;
            if (place.distanceTo(points[i - 1] + step * part) < kNear)
                return true;
        }
        return false;
    }

    bool isCurved() const { return points.size() > 2; }
    bool runsAlongLength() const { return std::abs(way.x) > std::abs(way.y); }

    // How far both run together. Less than 0 is the gap between two on one straight line; nothing when they
    // have nothing to do with each other.
    std::optional<double> together(const Edge& other) const {
        constexpr double kSameWay = 0.75; // a rounding doesn't run along the edges beside it
        if (way.normal().dotProduct(other.way.normal()) <= kSameWay)
            return {};
        if (!isCurved() && !other.isCurved()) {
            const AcGeVector2d along = (other.points.back() - other.points.front()).normal();
            const AcGeVector2d first = points.front() - other.points.front(),
                               last = points.back() - other.points.front();
            if (std::max(std::abs(along.crossProduct(first)), std::abs(along.crossProduct(last))) < kNear)
                return std::min(along.dotProduct(last), other.length()) -
                       std::max(along.dotProduct(first), 0.0);
        }
        if (passes(other.middle()) || other.passes(middle()))
            return other.length();
        return {};
    }

private:
    static constexpr double kNear = 1e-3;
};

std::vector<Edge> edgesOf(const BoardOutline& outline) {
    std::vector<Edge> edges;
    if (outline.points.empty() || outline.isVertex.size() != outline.points.size())
        return edges;
    const auto [lowX, highX] = std::ranges::minmax(outline.points, {}, &AcGePoint2d::x);
    const auto [lowY, highY] = std::ranges::minmax(outline.points, {}, &AcGePoint2d::y);
    const double L = highX.x - lowX.x, W = highY.y - lowY.y;
    if (!(L > 0 && W > 0))
        return edges;
    AcGePoint2d start;
    for (size_t i = 0; i < outline.points.size(); ++i) {
        const AcGePoint2d& point = outline.points[i];
        const AcGePoint2d place{(point.x - lowX.x) / L, (point.y - lowY.y) / W};
        if (!edges.empty())
            edges.back().points.push_back(place);
        if (!outline.isVertex[i])
            continue;
        if (!edges.empty())
            edges.back().way = point - start;
        start = point;
        edges.push_back({{place}, {}});
    }
    edges.pop_back(); // it would begin at the closing vertex
    return edges;
}

// By how many right angles to the left the one has to turn to look to the front as the other does.
int turnsToFront(const BoardOutline& from, const BoardOutline& to) {
    return from.front > 0 && to.front > 0 ? (to.front - from.front + 4) % 4 : 0;
}

BoardOutline turnedLeft(BoardOutline outline, int turns) {
    for (; turns > 0; --turns) {
        for (AcGePoint2d& point : outline.points)
            point = {-point.y, point.x};
    }
    return outline;
}

// What the edges between two that stayed have come from: the old ones that vanished there.
void mapStretch(EdgeMap& map, const std::vector<Edge>& edges, int begin, int count,
                const std::vector<int>& vanished) {
    const int size = int(edges.size());
    const auto way = [&](int k) { return edges[(begin + k + size) % size].way; };
    bool turnsOut = true; // all the way from the edge before to the edge behind
    for (int k = 0; k < count; ++k)
        turnsOut &= way(-1).crossProduct(way(k)) > 0 && way(k).crossProduct(way(count)) > 0;
    for (int k = 0; k < count; ++k) {
        int& edge = map[(begin + k) % size];
        if (!vanished.empty())
            edge = vanished[(2 * k + 1) * vanished.size() / (2 * count)];
        else
            edge = turnsOut ? kRounding : kCutEdge;
    }
}

bool isNone(const tagOneSegEdgeData& band) { return band.kind == kSealNone; }
bool isNone(const tagEdgeMat& material) { return kiv_IsNoSealEdge(material); }

// Runs from vertex to vertex, as bands and materials are.
template <class Run> class Runs {
public:
    explicit Runs(const std::vector<Run>& runs) : runs(runs) {}

    // The one on an edge. Rows without a band may lie under one that has.
    const Run* on(int edge) const {
        const Run* found = nullptr;
        for (const Run& run : runs) {
            if (coversEdge(run, edge) && (!found || isNone(*found)))
                found = &run;
        }
        return found;
    }

    bool leaveBare(int edges) const {
        for (int edge = 0; edge < edges; ++edge) {
            if (const Run* run = on(edge); !run || isNone(*run))
                return true;
        }
        return false;
    }

    std::vector<const Run*> onEdges(const EdgeMap& map) const {
        const int count = int(map.size());
        std::vector<const Run*> laid(count);
        for (int i = 0; i < count; ++i)
            laid[i] = map[i] < 0 ? nullptr : on(map[i]);
        for (int i = 0; i < count; ++i) {
            if (map[i] != kRounding)
                continue;
            const auto beside = [&](int step) {
                int edge = i;
                for (int steps = 0; steps < count && map[edge] == kRounding; ++steps)
                    edge = (edge + step + count) % count;
                return laid[edge];
            };
            if (isSame(beside(-1), beside(1)))
                laid[i] = beside(-1);
        }
        return laid;
    }

    static bool isSame(const Run* a, const Run* b) {
        return a == b || (a && b && !isNone(*a) && !isNone(*b) && *a == *b);
    }

private:
    const std::vector<Run>& runs;
};

template <class Run, class Together>
std::vector<Run> mapRuns(const std::vector<Run>& runs, const EdgeMap& map, Together together) {
    const std::vector<const Run*> laid = Runs(runs).onEdges(map);
    const int count = int(laid.size());
    const auto begins = [&](int edge) { return !together(laid[(edge + count - 1) % count], laid[edge]); };
    int first = 0;
    while (first < count && !begins(first))
        ++first;
    std::vector<Run> mapped;
    const auto add = [&](const Run* run, int from, int to) {
        if (!run)
            return;
        mapped.push_back(*run);
        mapped.back().from = from;
        mapped.back().to = to % count;
    };
    if (first == count) { // one goes all the way round, or there is none
        if (count > 0)
            add(laid[0], 0, 0);
        return mapped;
    }
    for (int i = first; i < first + count;) {
        const int from = i;
        do
            ++i;
        while (i < first + count && !begins(i % count));
        add(laid[from % count], from % count, i);
    }
    return mapped;
}

// Whether the edges are the same and only counted in another way.
bool isRenumbering(EdgeMap map) {
    std::ranges::sort(map);
    for (int i = 0; i < int(map.size()); ++i) {
        if (map[i] != i)
            return false;
    }
    return true;
}

QString nameOf(const tagOneSegEdgeData& band) {
    return QString("封邊 %1->%2 %3").arg(band.from + 1).arg(band.to + 1).arg(SealKindName(band.kind));
}
QString nameOf(const tagEdgeMat& material) {
    return QString("封邊材料 %1->%2 %3").arg(material.from + 1).arg(material.to + 1).arg(material.name);
}

// Where no edge was bare, none becomes so: a new one takes what is on the old one that looks the same way.
template <class Run>
EdgeMap withoutBareEdges(EdgeMap map, const std::vector<Run>& runs, const BoardOutline& from,
                         const BoardOutline& to) {
    const Runs old(runs);
    if (old.leaveBare(from.edges()))
        return map;
    const std::vector<Edge> edges = edgesOf(turnedLeft(from, turnsToFront(from, to))), now = edgesOf(to);
    const std::vector<const Run*> laid = old.onEdges(map);
    for (size_t i = 0; i < map.size(); ++i) {
        const auto alike = [&](const Edge& edge) { // rounded: a corner looks both ways, and takes the first
            return std::round(1e6 * edge.way.normal().dotProduct(now[i].way.normal()));
        };
        if (!laid[i])
            map[i] = int(std::ranges::max_element(edges, {}, alike) - edges.begin());
    }
    return map;
}

// Those of which nothing is left. One isn't missed when an equal one has taken its place, or that of the
// corner where it was; nor, where no edge is bare, when there is an equal one.
template <class Run>
QStringList lostRuns(const std::vector<Run>& runs, const EdgeMap& map, const BoardOutline& from,
                     const BoardOutline& to) {
    const Runs old(runs);
    const bool hadBare = old.leaveBare(from.edges());
    const std::vector<const Run*> laid = old.onEdges(map);
    const EdgeMap back = sameEdges(to, from);
    const int count = int(back.size());
    const auto hasOne = [&](int edge, const Run& run) {
        const int now = back[(edge + count) % count];
        return now >= 0 && laid[now] && Runs<Run>::isSame(laid[now], &run);
    };
    QStringList lost;
    for (const Run& run : runs) {
        const bool isLeft = std::ranges::any_of(
            laid, [&](const Run* now) { return hadBare ? now == &run : Runs<Run>::isSame(now, &run); });
        if (!isNone(run) && !isLeft && !hasOne(run.from, run) && !hasOne(run.from - 1, run) &&
            !hasOne(run.to, run))
            lost << nameOf(run);
    }
    return lost;
}

// What goes all the way round is the first one.
template <class Run> QStringList keepFirst(std::vector<Run>& runs) {
    const auto first = std::ranges::find_if_not(runs, [](const Run& run) { return isNone(run); });
    QStringList lost;
    for (auto run = first; run != runs.end(); ++run) {
        if (!Runs<Run>::isSame(&*first, &*run) && !isNone(*run))
            lost << nameOf(*run);
    }
    if (!runs.empty()) {
        runs = {first == runs.end() ? runs.front() : *first};
        runs[0].from = runs[0].to = 0;
    }
    return lost;
}

template <class Run> bool isSameAllRound(const std::vector<Run>& runs, int count) {
    const Runs laid(runs);
    for (int edge = 1; edge < count; ++edge) {
        if (!Runs<Run>::isSame(laid.on(0), laid.on(edge)))
            return false;
    }
    return true;
}

// From the edges along a side, which is the front, and along the opposite one or, where others are bare,
// maybe from all. Where none was bare, front and rear keep what is on both if they are the long edges.
// Otherwise they take what another edge has, too: that of the front before that of the rear. When a side
// becomes a door, tape on its front alone goes; oak on the front and white on the rest become white all
// round.
template <class Run>
QStringList takeOut(std::vector<Run>& runs, const std::vector<Edge>& edges, int side, bool fromAll,
                    bool areLong) {
    const int count = int(edges.size());
    const bool isAlongLength = side % 2 == 1;
    const auto ahead = [=](const Edge& edge) {
        return (isAlongLength ? edge.way.x : edge.way.y) * (side < 3 ? 1 : -1);
    };
    const auto longest = std::ranges::minmax_element(edges, {}, ahead);
    const int front = int(longest.max - edges.begin()), rear = int(longest.min - edges.begin());
    const Runs laid(runs);
    const bool hadBare = laid.leaveBare(count);
    if (isSameAllRound(runs, count) || (areLong && !hadBare && laid.isSame(laid.on(front), laid.on(rear))))
        return {};
    std::vector<Run> out;
    for (int edge = 0; edge < count; ++edge) {
        const int next = (edge + 1) % count;
        if (edges[edge].runsAlongLength() != isAlongLength && !(fromAll && hadBare))
            continue;
        if (const std::optional<Run> run = takeEdgeOut(runs, edge, next)) {
            out.push_back(*run);
            out.back().from = edge;
            out.back().to = next;
        }
    }
    const std::vector<Run> left = hadBare ? std::vector<Run>() : runs;
    const auto isLeft = [&left](const Run& run) { return std::ranges::find(left, run) != left.end(); };
    const Run* other = left.empty() ? nullptr : &left.front();
    for (int edge : {rear, front}) {
        const auto run = std::ranges::find(out, edge, &Run::from);
        if (run != out.end() && isLeft(*run))
            other = &*run;
    }
    QStringList lost;
    for (const Run& run : out) {
        if (!isNone(run) && !isLeft(run))
            lost << nameOf(run);
        if (!other)
            continue;
        runs.push_back(*other);
        runs.back().from = run.from;
        runs.back().to = run.to;
    }
    return lost;
}

} // namespace

EdgeMap sameEdges(const BoardOutline& from, const BoardOutline& to) {
    const std::vector<Edge> old = edgesOf(turnedLeft(from, turnsToFront(from, to))), now = edgesOf(to);
    const int oldCount = int(old.size()), count = int(now.size());
    EdgeMap map(count, kCutEdge);
    for (int i = 0; i < count; ++i) {
        double longest = 1e-6;
        for (int k = 0; k < oldCount; ++k) {
            if (const double length = now[i].together(old[k]).value_or(0); length > longest) {
                longest = length;
                map[i] = k;
            }
        }
    }
    std::vector<int> stayed;
    for (int i = 0; i < count; ++i) {
        // Round corners may have pushed a side along its line.
        for (int k = 0; k < oldCount && map[i] == kCutEdge; ++k) {
            if (std::ranges::find(map, k) == map.end() && now[i].together(old[k]))
                map[i] = k;
        }
        if (map[i] != kCutEdge)
            stayed.push_back(i);
    }
    for (size_t i = 0; i < stayed.size(); ++i) {
        const int before = stayed[i], behind = stayed[(i + 1) % stayed.size()];
        const int between = (behind - before + count - 1) % count;
        std::vector<int> vanished;
        // Two parts of one edge have lost nothing between them.
        if (map[before] != map[behind] || stayed.size() == 1) {
            for (int k = (map[before] + 1) % oldCount; k != map[behind]; k = (k + 1) % oldCount)
                vanished.push_back(k);
        }
        // Round corners stay what they are when the side between them vanishes. Where one has become round
        // with it, the whole bend is that side.
        const auto isCorner = [&](int k) { return old[k].isCurved(); };
        const auto corners = std::ranges::count_if(vanished, isCorner);
        if (corners != between && corners < std::ssize(vanished))
            std::erase_if(vanished, isCorner);
        mapStretch(map, now, before + 1, between, vanished);
    }
    return map;
}

SealEdge_Data MapEdgeSealing(const SealEdge_Data& bands, const EdgeMap& map) {
    using Band = const tagOneSegEdgeData*;
    const bool joins = !isRenumbering(map);
    SealEdge_Data mapped = bands;
    mapped.segments = mapRuns(bands.segments, map, [joins](Band a, Band b) {
        return joins ? Runs<tagOneSegEdgeData>::isSame(a, b) : a == b;
    });
    return mapped;
}

std::vector<tagEdgeMat> mapEdgeMaterials(const std::vector<tagEdgeMat>& materials, const EdgeMap& map) {
    return mapRuns(materials, map, std::equal_to());
}

QStringList changeOutline(BoardMakeup& makeup, const BoardOutline& from, const BoardOutline& to) {
    if (from.edges() == 0 || to.edges() == 0)
        return {};
    for (tagBoardMat& layer : makeup.boardMats)
        std::ranges::rotate(layer.allowance, layer.allowance.end() - turnsToFront(from, to));
    QStringList lost;
    const bool hadMore = from.bands == BoardOutline::OnEdges;
    if (hadMore && (to.bands == BoardOutline::AllRound || to.bands == BoardOutline::OnSides))
        lost += keepFirst(makeup.sealEdge.segments);
    if (hadMore && to.bands == BoardOutline::AllRound)
        return lost + keepFirst(makeup.edgeMats);
    if (to.bands == BoardOutline::None) {
        for (const tagOneSegEdgeData& band : std::exchange(makeup.sealEdge.segments, {})) {
            if (!isNone(band))
                lost << nameOf(band);
        }
    }
    const EdgeMap map = sameEdges(from, to);
    if (from.edges() == to.edges() && std::ranges::is_sorted(map) && isRenumbering(map))
        return lost;
    const auto goesRound = [](const auto& runs) { return runs.size() == 1 && runs[0].from == runs[0].to; };
    const auto keepStart = [&to](auto& run) {
        if (run.from >= to.edges()) // it has begun at a vertex that is no more
            run.from = run.to = 0;
    };
    if (goesRound(makeup.sealEdge.segments)) {
        keepStart(makeup.sealEdge.segments[0]);
    } else {
        const EdgeMap full = withoutBareEdges(map, makeup.sealEdge.segments, from, to);
        lost += lostRuns(makeup.sealEdge.segments, full, from, to);
        makeup.sealEdge = MapEdgeSealing(makeup.sealEdge, full);
    }
    if (goesRound(makeup.edgeMats)) {
        keepStart(makeup.edgeMats[0]);
    } else {
        const EdgeMap full = withoutBareEdges(map, makeup.edgeMats, from, to);
        lost += lostRuns(makeup.edgeMats, full, from, to);
        makeup.edgeMats = mapEdgeMaterials(makeup.edgeMats, full);
    }
    return lost;
}

QStringList takeOver(BoardMakeup& makeup, const BoardOutline& from, const BoardOutline& to) {
    QStringList lost;
    if ((from.front > 0) != (to.front > 0)) {
        const std::vector<Edge> edges = edgesOf(from);
        const int side = std::max(from.front, to.front);
        const bool isUnknown = std::min(from.front, to.front) < 0;
        // A door has its long edges where a side has front and rear, and a floor its ends.
        const std::vector<Edge> frontless = from.front > 0 ? edgesOf(to) : edges;
        const auto longest =
            std::ranges::max_element(frontless, {}, [](const Edge& edge) { return edge.way.length(); });
        const bool areLong = longest != frontless.end() && longest->runsAlongLength() == (side % 2 == 1);
        lost = takeOut(makeup.sealEdge.segments, edges, side, isUnknown, areLong) +
               takeOut(makeup.edgeMats, edges, side, isUnknown, areLong);
    }
    return lost + changeOutline(makeup, from, to);
}
