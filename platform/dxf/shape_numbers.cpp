#include "platform/dxf/shape_numbers.h"

#include <Standard_Failure.hxx>

#include <QtGlobal>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <numbers>

namespace {

using Range = ShapeNumbers::Range;
constexpr double kFarthest = ShapeNumbers::kFarthest;

constexpr double kWidest = 1e7; // of what is round: its steps are counted by the size
constexpr double kRoughly = 1e-3;
constexpr double kTurn = 2 * std::numbers::pi + kRoughly;
constexpr int kHighestDegree = 25, kDeepest = 5;

void require(bool makesSense) {
    if (!makesSense)
        throw Standard_Failure();
}

class Walk {
public:
    explicit Walk(std::string_view bytes) : rest(bytes) {}

    void skipLine() {
        const size_t end = rest.find('\n');
        require(end != rest.npos);
        rest.remove_prefix(end + 1);
    }

    // "Curves 12"
    int table(std::string_view title) {
        require(rest.starts_with(title));
        rest.remove_prefix(title.size());
        int count = -1;
        const char* end = std::from_chars(rest.data(), rest.data() + rest.size(), count).ptr;
        rest.remove_prefix(end - rest.data());
        require(count >= 0 && size_t(count) <= rest.size() && rest.starts_with('\n'));
        rest.remove_prefix(1);
        return count;
    }

    void location(int earlier) {
        const int kind = byte();
        if (kind == 1) {
            reals(12);
            return;
        }
        require(kind == 2);
        constexpr int kMostTimes = 1000;
        for (int part; (part = integer()) != 0;) {
            require(part > 0 && part <= earlier);
            require(std::abs(integer()) <= kMostTimes);
        }
    }

    // The same kinds in the plane (2) and in space (3)
    Range curve(int dimensions, int depth = 0) {
        enum Kind { Line = 1, Circle, Ellipse, Parabola, Hyperbola, Bezier, Spline, Trimmed, Offset };
        require(depth < kDeepest);
        const int kind = byte();
        switch (kind) {
        case Line:
            reals(dimensions);
            direction(dimensions);
            return {-kFarthest, kFarthest, kFarthest};
        case Circle:
        case Ellipse: {
            axes(dimensions);
            const double major = radius();
            require(kind == Circle || radius() <= major);
            return {-kTurn, 2 * kTurn, kTurn};
        }
        case Bezier: {
            const int isRational = byte(), degree = shortInteger();
            require(isRational <= 1 && degree >= 1 && degree <= kHighestDegree);
            poles(degree + 1, dimensions, isRational);
            return {-kRoughly, 1 + kRoughly, 2};
        }
        case Spline: {
            const int isRational = byte(), isPeriodic = byte(), degree = shortInteger();
            const int poleCount = integer(), knotCount = integer();
            require(isRational <= 1);
            poles(poleCount, dimensions, isRational);
            return knots(knotCount, poleCount, degree, isPeriodic);
        }
        case Trimmed: {
            const double first = real(), last = real();
            const Range basis = curve(dimensions, depth + 1);
            require(first < last && basis.holds(first, last));
            return {first - kRoughly, last + kRoughly, last - first + kRoughly};
        }
        case Offset:
            size();
            if (dimensions == 3)
                direction(3);
            return curve(dimensions, depth + 1);
        default:
            require(false); // parabolas and hyperbolas are never written
            return {};
        }
    }

    void surface(int depth = 0) {
        enum Kind {
            Plane = 1,
            Cylinder,
            Cone,
            Sphere,
            Torus,
            Extrusion,
            Revolution,
            Bezier,
            Spline,
            Trimmed,
            Offset
        };
        require(depth < kDeepest);
        const int kind = byte();
        switch (kind) {
        case Plane:
        case Cylinder:
        case Cone:
        case Sphere:
        case Torus:
            axes(3);
            if (kind != Plane)
                radius();
            if (kind == Cone)
                require(std::abs(real()) < std::numbers::pi / 2);
            if (kind == Torus)
                radius();
            return;
        case Extrusion:
            direction(3);
            curve(3, depth + 1);
            return;
        case Revolution:
            reals(3);
            direction(3);
            curve(3, depth + 1);
            return;
        case Bezier: {
            const int isRational = byte() | byte(), u = shortInteger(), v = shortInteger();
            require(isRational <= 1 && std::clamp(u, 1, kHighestDegree) == u &&
                    std::clamp(v, 1, kHighestDegree) == v);
            poles((u + 1) * (v + 1), 3, isRational);
            return;
        }
        case Spline: {
            const int isRational = byte() | byte(), uPeriodic = byte(), vPeriodic = byte();
            const int uDegree = shortInteger(), vDegree = shortInteger();
            const int u = integer(), v = integer(), uKnots = integer(), vKnots = integer();
            require(isRational <= 1 && u >= 2 && v >= 2 && size_t(u) <= rest.size() / v);
            poles(u * v, 3, isRational);
            knots(uKnots, u, uDegree, uPeriodic);
            knots(vKnots, v, vDegree, vPeriodic);
            return;
        }
        case Trimmed: {
            const double u1 = real(), u2 = real(), v1 = real(), v2 = real();
            require(u1 < u2 && v1 < v2);
            surface(depth + 1);
            return;
        }
        case Offset:
            size();
            surface(depth + 1);
            return;
        default:
            require(false);
        }
    }

private:
    template <class T> T take() {
        T value;
        require(rest.size() >= sizeof(T));
        std::memcpy(&value, rest.data(), sizeof(T)); // little-endian, as the modeller writes it everywhere
        rest.remove_prefix(sizeof(T));
        return value;
    }
    int byte() { return take<unsigned char>(); }
    int integer() { return take<qint32>(); }
    int shortInteger() { return take<quint16>(); }
    double real() {
        const double value = take<double>();
        require(std::abs(value) <= kFarthest); // no such thing as a NaN is
        return value;
    }
    void reals(int count) {
        for (int i = 0; i < count; ++i)
            real();
    }
    void size() { require(std::abs(real()) <= kWidest); }
    double radius() {
        const double value = real();
        require(value > 0 && value <= kWidest);
        return value;
    }

    struct Direction {
        double x = 0, y = 0, z = 0;
        double dot(const Direction& other) const { return x * other.x + y * other.y + z * other.z; }
    };
    Direction direction(int dimensions) {
        Direction d{real(), real(), dimensions == 3 ? real() : 0};
        require(std::abs(d.dot(d) - 1) < kRoughly);
        return d;
    }
    // An origin and the directions of its axes
    void axes(int dimensions) {
        reals(dimensions);
        const Direction first = direction(dimensions), second = direction(dimensions);
        require(std::abs(first.dot(second)) < kRoughly);
        if (dimensions == 3)
            direction(3);
    }

    void poles(int count, int dimensions, bool haveWeights) {
        require(count >= 2 && size_t(count) <= rest.size() / sizeof(double));
        for (int i = 0; i < count; ++i) {
            reals(dimensions);
            require(!haveWeights || real() > 0);
        }
    }
    Range knots(int count, int poleCount, int degree, int isPeriodic) {
        require(count >= 2 && size_t(count) <= rest.size() / sizeof(double) && isPeriodic <= 1 &&
                degree >= 1 && degree <= kHighestDegree);
        double first = 0, last = 0;
        qint64 sum = 0;
        for (int i = 0; i < count; ++i) {
            const double knot = real();
            const int times = integer();
            const bool isEnd = i == 0 || i == count - 1;
            require(i == 0 || knot > last);
            require(times >= 1 && times <= degree + (isEnd && !isPeriodic));
            first = i == 0 ? knot : first;
            last = knot;
            sum += isPeriodic && i == count - 1 ? 0 : times;
        }
        require(sum == poleCount + (isPeriodic ? 0 : degree + 1));
        const double slack = isPeriodic ? last - first : kRoughly;
        return {first - slack, last + slack, last - first + kRoughly};
    }

    std::string_view rest;
};

} // namespace

ShapeNumbers::ShapeNumbers(std::string_view bytes) {
    Walk walk(bytes);
    walk.skipLine(); // an empty one
    walk.skipLine(); // the form's name
    locations = walk.table("Locations ");
    for (int i = 0; i < locations; ++i)
        walk.location(i);
    for (int left = walk.table("Curve2ds "); left > 0; --left)
        flatCurves.push_back(walk.curve(2));
    for (int left = walk.table("Curves "); left > 0; --left)
        curves.push_back(walk.curve(3));
    require(walk.table("Polygon3D ") == 0 && walk.table("PolygonOnTriangulations ") == 0); // never written
    surfaces = walk.table("Surfaces ");
    for (int i = 0; i < surfaces; ++i)
        walk.surface();
    require(walk.table("Triangulations ") == 0);
}
