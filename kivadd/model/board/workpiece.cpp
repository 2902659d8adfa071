#include "kivadd/model/board/workpiece.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/board/line_steps.h"

#include <QCryptographicHash>

#include <algorithm>
#include <climits>

namespace {

constexpr int kMiddle = INT_MAX;
constexpr std::array kAtNoEnd{kMiddle, kMiddle, kMiddle};

// Lengths are told from the nearer end of the board, so that those of other sizes can be compared: twice the
// tenths of a millimetre, and 1 more at the far end. What lies in the middle is at neither.
int measured(double at, double size) {
    constexpr double kNearMiddle = 0.07;
    if (std::abs(2 * at - size) < kNearMiddle)
        return kMiddle;
    const bool far = 2 * at > size;
    return 2 * inTenths(far ? size - at : at) + far;
}

int fromOtherEnd(int measure) { return measure == kMiddle ? measure : measure ^ 1; }

// The end of an axis towards which something looks
int endTowards(double way) {
    constexpr double kNowhere = 0.01;
    return std::abs(way) < kNowhere ? kMiddle : way > 0;
}

} // namespace

int inTenths(double size) {
    constexpr double kRounding = 0.47; // no size that people type lies on the border
    return int(std::floor(10 * size + kRounding));
}

// A way to lay the board down: seen from the other end of some of its axes, with length and width exchanged.
struct Workpiece::View {
    bool length, width, thickness, exchanged;

    Line of(Line line) const {
        for (auto& [x, y, z] : line) {
            if (length)
                x = fromOtherEnd(x);
            if (width)
                y = fromOtherEnd(y);
            if (thickness)
                z = fromOtherEnd(z);
            if (exchanged)
                std::swap(x, y);
        }
        if (line[1] < line[0])
            std::swap(line[0], line[1]);
        return line;
    }
};

Workpiece::Workpiece(const BoardFrame& frame)
    : frame(frame), fromWorld(AcGeMatrix3d()
                                  .setCoordSystem(frame.p0, frame.length(), frame.width(), frame.thickness())
                                  .inverse()) {}

void Workpiece::add(const QString& what) { details[what].push_back({kAtNoEnd, kAtNoEnd, kAtNoEnd}); }

void Workpiece::add(const QString& what, const AcGePoint3d& from, const AcGePoint3d& to,
                    const AcGeVector3d& outwards) {
    const auto place = [this](const AcGePoint3d& point) {
        return Place{measured(point.x, frame.L), measured(point.y, frame.W), measured(point.z, frame.H)};
    };
    const auto& [x, y, z] = outwards;
    details[what].push_back({place(from), place(to), {endTowards(x), endTowards(y), endTowards(z)}});
}

void Workpiece::addSteps(const QString& what, const std::vector<LineStep>& steps) {
    QString label = what;
    double radiusOfLabel = 0;
    for (const auto& [from, to, radius, outwards] : steps) {
        if (radius != radiusOfLabel)
            label = radius > 0 ? what + ' ' + QString::number(inTenths(radius)) : what;
        radiusOfLabel = radius;
        add(label, from, to, outwards);
    }
}

void Workpiece::addLine(const QString& what, const Curve& line) {
    addSteps(what, stepsOfLine(line, farCorner()));
}

void Workpiece::addLayer(const QString& what, int place, int layers, const AcGeVector3d& way) {
    const int fromBack = layers - 1 - place;
    const int z = place == fromBack ? kMiddle : place < fromBack ? 2 * place + 1 : 2 * fromBack;
    const auto end = [](double part, int end) { return part == 0 ? kMiddle : end; };
    const Place from{end(way.x, 0), end(way.y, 0), z}, to{end(way.x, 1), end(way.y, 1), z};
    details[what].push_back({from, to, kAtNoEnd});
}

void Workpiece::addBody(const QString& what, const Curve& line, const AcGeVector3d& way) {
    addLine(what, line);
    addLine(what, placed(line, AcGeMatrix3d::translation(way)));
}

void Workpiece::addCutOut(const QString& what, const Curve& line, const AcGeVector3d& way) {
    addSteps(what, edgesOfCut(line, way, farCorner()));
}

// The longer side becomes the length, and the frame right-handed: no way to lie makes a mirror image.
std::vector<Workpiece::View> Workpiece::views() const {
    constexpr double kSquare = 0.05;
    const double longer = frame.L - frame.W;
    const int leftHanded = frame.handedness() < 0;
    std::vector<View> views;
    for (bool exchanged : {false, true}) {
        if (exchanged ? longer > kSquare : longer < -kSquare)
            continue;
        for (bool length : {false, true})
            for (bool width : {false, true})
                views.push_back(
                    {length, width, (length + width + exchanged + leftHanded) % 2 == 1, exchanged});
    }
    return views;
}

QString Workpiece::text() {
    QString text;
    size_t all = 0;
    for (const auto& [what, lines] : details) {
        all += lines.size();
        text += what + ' ' + QString::number(all) + '\n';
    }
    std::vector<Line> seen, first;
    for (const View& view : views()) {
        seen.clear();
        seen.reserve(all);
        for (const auto& [what, lines] : details) {
            const size_t count = seen.size();
            for (const Line& line : lines)
                seen.push_back(view.of(line));
            std::sort(seen.begin() + count, seen.end());
        }
        if (first.empty() || seen < first)
            first.swap(seen);
    }
    QCryptographicHash hash(QCryptographicHash::Sha1); // 10,000 boards with many holes take little room
    hash.addData(text.toUtf8());
    hash.addData({reinterpret_cast<const char*>(first.data()), qsizetype(first.size() * sizeof(first[0]))});
    return QString::fromLatin1(hash.result());
}

QString workpieceOf(FurnitureBoard& board) {
    board.takeTapeOffGluedEnds();
    Workpiece piece(board);
    board.describe(piece);
    return piece.text();
}
