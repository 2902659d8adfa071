/*
 * Reads the renderer's files and turns their records into boards. openExchangeFile takes off the
 * header, and an ExchangeRecord made from a later line gives its fields by number. A field beyond
 * the end of the line reads as empty, so callers check size() or areMeasures() where that matters.
 * makeRightHanded and buildWithOutline then bring a board read this way into the form the program
 * works with.
 */
#include "kivparam/exchange/exchange_file.h"

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/board/other_hand.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

std::optional<QStringList> openExchangeFile(const QString& filter, const QString& header) {
    QString chosen, path;
    if (!chooseFileToOpen(chosen, filter))
        return {};
    QStringList lines;
    kiv_ReadStringFile(acedFindFile(chosen, path) ? path : chosen, lines, false, true);
    // The empty test must come first, as takeFirst needs a line. It also removes the header, so
    // callers get records only.
    if (lines.isEmpty() || !sameText(lines.takeFirst(), header)) {
        acedAlert("文件格式不對!");
        return {};
    }
    return lines;
}

QString readableName(QString name) {
    constexpr std::pair<const char*, const char*> kNames[] = {
        {"酘籥啣", "左旁板"}, {"衵籥啣", "右旁板"}, {"笢玹啣", "中纖板"},
        {"怢醱", "台面"},     {"醱啣", "面板"},     {"猾晚湍", "封邊帶"},
    };
    for (const auto& [written, meant] : kNames)
        name.replace(written, meant);
    return name;
}

ExchangeRecord::ExchangeRecord(const QString& line) { kiv_StringDivide(line, '^', fields); }

double ExchangeRecord::number(int field) const { return leadingNumber(fields.value(field)); }

int ExchangeRecord::integer(int field) const { return leadingInteger(fields.value(field)); }

std::vector<AcGePoint3d> ExchangeRecord::pointsFrom(int first) const {
    if (!areMeasures(first, size()))
        return {};
    std::vector<AcGePoint3d> points;
    // An incomplete point at the end is dropped: fields 22 to 28 give two points, and field 28 is
    // left over.
    for (int field = first; field + 2 < size(); field += 3)
        points.push_back(point(field));
    return points;
}

bool ExchangeRecord::areMeasures(int first, int end) const {
    constexpr double kFarthest = 1e10;
    for (int field = first; field < end; ++field) {
        if (std::abs(number(field)) > kFarthest)
            return false;
    }
    return true;
}

bool ExchangeRecord::giveSizeAndFrame(int first, GeneralBoard& board) const {
    // The board is filled before the check, so after a false answer it holds unusable values and
    // must not be built.
    board.SetValue(number(first), number(first + 1), number(first + 2), point(first + 3), point(first + 6),
                   point(first + 9), point(first + 12));
    return areMeasures(first, first + 15) && std::abs(board.handedness()) > 1e-6;
}

// After a true answer, a caller must also turn round whatever else it counts along the length, as
// importSingleBoard does for the handle.
bool makeRightHanded(GeneralBoard& board) {
    if (board.handedness() > 0)
        return false;
    mirrorEdgesLengthwise(board);
    board.setFrame(board.withLengthReversed());
    return true;
}

tagBdMaterial importedMaterial(const QString& name, const QString& type, double thickness) {
    return {.name = name, .m_type = type, .thickness = kiv_FtoS(thickness, 2)};
}

bool buildWithOutline(GeneralBoard& board, const std::vector<AcGePoint3d>& outline) {
    if (outline.size() < 2)
        return false;
    makeRightHanded(board);
    // Must follow makeRightHanded, which may have replaced the frame.
    const AcGeMatrix3d toWorld = board.toWorld(), toBoard = toWorld.inverse();
    std::vector<AcGePoint2d> points;
    for (const AcGePoint3d& point : outline)
        points.push_back(kiv_Point3dTo2d(toBoard * point));

    // A board begins at the lower left corner of its outline.
    const AcGeVector3d toCorner = toWorld * AcGeVector3d(std::ranges::min(points, {}, &AcGePoint2d::x).x,
                                                         std::ranges::min(points, {}, &AcGePoint2d::y).y, 0);
    // The smallest x and the smallest y may come from different points, so the corner need not lie
    // on the outline. With 50 and 20 the frame moves 50 along the length and 20 along the width.
    board.setFrame(board.movedBy(toCorner));
    board.SetDimension(0, 0, board.H);

    board.takeOutline({polygonThrough(points, true)});
    return board.Rebuild();
}
