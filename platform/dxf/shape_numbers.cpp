/*
 * Reads the bytes of a shape in the modeller's binary form from front to back, without building
 * anything, and tells whether the numbers in them keep within bounds. A Walk takes the tables in
 * the order in which they stand: locations, flat curves, curves, surfaces, then the parts of the
 * shape. It keeps what later entries need of the earlier ones, since they name them by number and
 * a parameter must lie in the range of its curve. The first check that fails throws
 * Standard_Failure out of all nested calls, and hasSoundNumbers turns that into false.
 */
#include "platform/dxf/shape_numbers.h"

#include <Standard_Failure.hxx>
#include <TopAbs_Orientation.hxx>
#include <TopAbs_ShapeEnum.hxx>

#include <QtGlobal>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <numbers>
#include <span>
#include <vector>

namespace {

constexpr double kFarthest = 1e20; // copies may stand as far away as the user likes
constexpr double kWidest = 1e7;    // of what is curved: its steps are counted by the size
constexpr double kRoughly = 1e-3;
constexpr double kTurn = 2 * std::numbers::pi + kRoughly;
constexpr int kHighestDegree = 25, kDeepestGeometry = 5;

void require(bool makesSense) {
    if (!makesSense)
        throw Standard_Failure();
}

// Where the parameter of a curve may run, and for how long at most.
struct Range {
    double from, to, longest;
    bool holds(double first, double last) const {
        return first >= from && last <= to && first <= last && last - first <= longest;
    }
};
Range upTo(double end) { return {-end, end, 2 * end}; }

class Walk {
public:
    explicit Walk(std::string_view bytes) : rest(bytes), mostParts(bytes.size()) {}

    void whole() {
        // Where another line stands, the modeller looks for this one further down.
        skip("\nOpen CASCADE Topology V4, (c) Open Cascade\n");
        // An entry joins its table only after it has been read, so a location can name only those
        // before it.
        for (int left = table("Locations "); left > 0; --left)
            isOneStep.push_back(location());
        for (int left = table("Curve2ds "); left > 0; --left)
            flatCurves.push_back(curve(2));
        for (int left = table("Curves "); left > 0; --left)
            curves.push_back(curve(3));
        // Meshes are never written.
        require(table("Polygon3D ") == 0 && table("PolygonOnTriangulations ") == 0);
        // The count is enough here: faces and edges name a surface by number, and no parameter is
        // compared with its range.
        surfaces = table("Surfaces ");
        for (int i = 0; i < surfaces; ++i)
            surface();
        require(table("Triangulations ") == 0);
        skip("\n");
        const int count = table("TShapes ");
        while (int(parts.size()) < count)
            parts.push_back(part(count));
        // The shape itself comes last, as a use of one of the parts. Bytes left over after it are
        // refused.
        use(byte(), count);
        require(rest.empty());
    }

private:
    // What has not been read yet. Each read takes its bytes off the front, so the order of the
    // calls is the order of the format, and a value of no interest must still be read.
    std::string_view rest;

    void skip(std::string_view text) {
        require(rest.starts_with(text));
        rest.remove_prefix(text.size());
    }

    // "Curves 12"
    int table(std::string_view title) {
        skip(title);
        // Stays -1 where no digits follow or the number doesn't fit an int, and is then refused
        // below. Each entry takes at least one byte, so a count beyond the bytes left is refused
        // before a loop runs on it.
        int count = -1;
        const char* end = std::from_chars(rest.data(), rest.data() + rest.size(), count).ptr;
        rest.remove_prefix(end - rest.data());
        require(count >= 0 && size_t(count) <= rest.size());
        skip("\n");
        return count;
    }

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
        // Braces make the reads happen from left to right, which the arguments of an ordinary call
        // would not.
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

    // Either one step, or a row of those that stand before it, each so many times. Says which.
    bool location() {
        constexpr int kMostTimes = 1000;
        const int kind = byte();
        if (kind == 1) {
            reals(12);
            return true;
        }
        require(kind == 2);
        // Pairs of a location's number and its times, until a number 0. Each must be a single
        // step, so a row can't be built of other rows and multiply their times.
        while (const int step = integer())
            require(entry(isOneStep, step) && std::abs(integer()) <= kMostTimes);
        return false;
    }

    // The same kinds in the plane (2) and in space (3)
    Range curve(int dimensions, int depth = 0) {
        enum Kind { Line = 1, Circle, Ellipse, Parabola, Hyperbola, Bezier, Spline, Trimmed, Offset };
        // Trimmed and offset curves hold another curve, read by recursion. Depths 0 to 4 pass,
        // which bounds the stack. A surface hands its depth on to its curve, so both share the
        // limit.
        require(depth < kDeepestGeometry);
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
            // A circle has one radius, so the second is read for an ellipse only.
            require(kind == Circle || radius() <= major);
            // An arc may begin up to a turn before 0 and end up to two turns after it, but be no
            // longer than one. From 6 to 7 passes; from 0 to 12 lies within the ends but is too
            // long.
            return {-kTurn, 2 * kTurn, kTurn};
        }
        case Parabola:
            axes(dimensions);
            // At parameter u a parabola has gone u sideways and u² / 4f along its axis, f being
            // the focal length. With f = 1 the end is 2 * sqrt(1e7), about 6325, where the second
            // reaches kWidest.
            return upTo(std::min(kWidest, 2 * std::sqrt(radius() * kWidest)));
        case Hyperbola: {
            axes(dimensions);
            const double one = radius(), other = radius();
            // The points grow with sinh and cosh, so even small parameters lead far out: with both
            // radii 1 the end is about 16.8.
            return upTo(std::asinh(kWidest / std::max(one, other)));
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
            // The ends stand before the curve they cut, so they wait until its range is known. The
            // range given back is that of the piece, with a little slack for rounding.
            const double first = real(), last = real();
            const Range basis = curve(dimensions, depth + 1);
            require(first < last && basis.holds(first, last));
            return {first - kRoughly, last + kRoughly, last - first + kRoughly};
        }
        default:
            require(kind == Offset);
            size();
            if (dimensions == 3)
                direction(3);
            return curve(dimensions, depth + 1);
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
        require(depth < kDeepestGeometry);
        const int kind = byte();
        switch (kind) {
        case Plane:
            return axes(3);
        case Cylinder:
        case Sphere:
            axes(3);
            radius();
            return;
        case Cone:
            axes(3);
            require(real() >= 0); // 0 at its tip
            require(std::abs(real()) < std::numbers::pi / 2);
            return;
        case Torus:
            axes(3);
            radius();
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
            // One flag for each direction; the weights are there if either is set.
            const int isRational = byte() | byte(), u = shortInteger(), v = shortInteger();
            require(isRational <= 1 && std::clamp(u, 1, kHighestDegree) == u &&
                    std::clamp(v, 1, kHighestDegree) == v);
            return poles((u + 1) * (v + 1), 3, isRational);
        }
        case Spline: {
            const int isRational = byte() | byte(), uPeriodic = byte(), vPeriodic = byte();
            const int uDegree = shortInteger(), vDegree = shortInteger();
            const int u = integer(), v = integer(), uKnots = integer(), vKnots = integer();
            // Dividing the bytes left by v, instead of multiplying u by v, keeps the check itself
            // from overflowing.
            require(isRational <= 1 && u >= 2 && v >= 2 && size_t(u) <= rest.size() / v);
            poles(u * v, 3, isRational);
            knots(uKnots, u, uDegree, uPeriodic);
            knots(vKnots, v, vDegree, vPeriodic);
            return;
        }
        case Trimmed: {
            const double u1 = real(), u2 = real(), v1 = real(), v2 = real();
            require(u1 < u2 && v1 < v2);
            return surface(depth + 1);
        }
        default:
            require(kind == Offset);
            size();
            return surface(depth + 1);
        }
    }

    void poles(int count, int dimensions, bool haveWeights) {
        // Each pole takes more than one double, so a count beyond the doubles left is refused
        // before the loop.
        require(count >= 2 && size_t(count) <= rest.size() / sizeof(double));
        constexpr double kHeaviest = 1e6; // the mesher never ends where one pole outweighs all others
        double first[3];
        for (int i = 0; i < count; ++i) {
            for (int axis = 0; axis < dimensions; ++axis) {
                const double place = real();
                // The spread is measured from the first pole, axis by axis: a curve may lie far
                // from the origin, but not reach far from its own beginning.
                first[axis] = i == 0 ? place : first[axis];
                require(std::abs(place - first[axis]) <= kWidest);
            }
            if (haveWeights) {
                const double weight = real();
                require(weight > 1 / kHeaviest && weight < kHeaviest);
            }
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
            // A knot may count as often as the degree says, and once more at the ends of a curve
            // that isn't periodic.
            require(times >= 1 && times <= degree + (isEnd && !isPeriodic));
            first = i == 0 ? knot : first;
            last = knot;
            sum += isPeriodic && i == count - 1 ? 0 : times;
        }
        // A cubic with 5 poles may have knots that count 4, 1 and 4 times: 9 = 5 + 3 + 1. In a
        // periodic one the last knot is the first again, so it is left out and the sum is the
        // number of poles.
        require(sum == poleCount + (isPeriodic ? 0 : degree + 1));
        // A periodic curve goes on past its knots, so its parameter may begin or end a whole
        // period outside them.
        const double slack = isPeriodic ? last - first : kRoughly;
        return {first - slack, last + slack, last - first + kRoughly};
    }

    std::vector<char> isOneStep; // of the locations
    std::vector<Range> flatCurves, curves;
    int surfaces = 0;

    // Things are counted from 1.
    template <class T> static const T& entry(const std::vector<T>& table, int index) {
        require(index >= 1 && index <= int(table.size()));
        return table[index - 1];
    }

    // A letter for each field: a real, a tolerance, a byte, the number of a curve, a flat curve, a surface or
    // a location, and "p" for both ends of what the curve before has of its parameter.
    void fields(std::string_view letters) {
        constexpr double kCoarsest = 10;
        // Holds the curve named last, so "p" must come after "c" or "f"; in "ffbslp" it is checked
        // against the second flat curve.
        Range range{};
        for (char letter : letters) {
            switch (letter) {
            case 'b':
                byte();
                break;
            case 'r':
                real();
                break;
            case 't':
                require(std::abs(real()) < kCoarsest);
                break;
            case 'p': {
                const double first = real();
                require(range.holds(first, real()));
                break;
            }
            case 'c':
                range = entry(curves, integer());
                break;
            case 'f':
                range = entry(flatCurves, integer());
                break;
            case 's': {
                const int index = integer();
                require(index >= 1 && index <= surfaces);
                break;
            }
            case 'l':
                // 0 means no location and is allowed.
                if (const int index = integer())
                    entry(isOneStep, index);
            }
        }
    }

    // A head, then entries that each begin with their kind, up to a kind 0.
    void geometry(const char* head, std::span<const char* const> kinds) {
        fields(head);
        while (const size_t kind = byte()) {
            // With no kinds given, as for a face, only the closing 0 is accepted.
            require(kind <= kinds.size());
            fields(kinds[kind - 1]);
        }
    }

    // Like blocks, shapes could nest or multiply without measure.
    static constexpr size_t kDeepest = 100;
    struct Unfolded {
        // How many parts there are when each use counts anew, and how many levels lie below. If
        // each part used the one before it twice, the counts would run 1, 3, 7, 15 and pass a
        // thousand million after 30 parts.
        size_t parts = 1, depth = 0;
    };
    const size_t mostParts;
    std::vector<Unfolded> parts;

    // Parts stand before what they belong to, and are counted from the end.
    const Unfolded& use(int orientation, int count) {
        require(orientation <= TopAbs_EXTERNAL);
        const int fromEnd = integer();
        fields("l");
        require(fromEnd >= 1 && fromEnd <= count);
        // Of 5 parts, 5 from the end is entry 1 and 1 from the end is entry 5. One that has not
        // been read yet isn't in the table and is refused, so no part can contain itself.
        return entry(parts, count - fromEnd + 1);
    }

    Unfolded part(int count) {
        // The strings stand in the order of the kinds, so the first belongs to kind 1. Moving one
        // would make the walk read the wrong fields.
        static constexpr const char* ofVertex[] = {"rcl", "rfsl", "rrsl"};
        static constexpr const char* ofEdge[] = {"clp", "fslp", "ffbslp", "bslsl"};
        const int kind = byte();
        require(kind <= TopAbs_VERTEX);
        if (kind == TopAbs_VERTEX)
            geometry("trrr", ofVertex);
        else if (kind == TopAbs_EDGE)
            geometry("tbbb", ofEdge);
        else if (kind == TopAbs_FACE)
            geometry("btsl", {});
        fields("bbbbbbb");
        // Greater than any orientation, so the two can't be confused.
        constexpr int kNoMore = '*';
        bool begins = false, ends = false;
        Unfolded whole;
        for (int orientation; (orientation = byte()) != kNoMore;) {
            const Unfolded& inner = use(orientation, count);
            whole = {whole.parts + inner.parts, std::max(whole.depth, inner.depth + 1)};
            // Checked after each use, not at the end, so the sum is stopped long before it could
            // overflow.
            require(whole.parts <= mostParts && whole.depth <= kDeepest);
            begins = begins || orientation == TopAbs_FORWARD;
            ends = ends || orientation == TopAbs_REVERSED;
        }
        require(kind != TopAbs_EDGE || (begins && ends)); // whoever follows an outline expects both
        return whole;
    }
};

} // namespace

bool hasSoundNumbers(std::string_view bytes) {
    try {
        Walk(bytes).whole();
        return true;
    } catch (const Standard_Failure&) {
        return false;
    }
}
