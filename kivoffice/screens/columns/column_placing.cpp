/*
 * Fetches a column from its drawing, checks it, stands it against a screen's end and derives its
 * height from the screens beside it. insertColumn does the fetching for each entry point, and
 * standColumnAt adds the move onto the screen. A placed column keeps its drawn height until fitTo
 * is called; PlaceColoumAtEnd does that, while kiv_FsFix_AutoL leaves it to the caller.
 */
#include "kivoffice/screens/columns/column_placing.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/screens/columns/assembly.h"
#include "kivoffice/screens/columns/column_file.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

namespace {

// What is wrong with the column that a drawing holds; empty when it is the wanted one.
QString faultOfColumn(const FsColoum* column, const WantedColumn& wanted) {
    // The null test must come first, as the later ones read the column.
    if (!column)
        return "圖形不是柱!";
    if (column->type != wanted.type || !sameText(column->style, wanted.style))
        return QString("柱的類型不是%1,或款式不是%2!").arg(kiv_GetFsClmStr(wanted.type), wanted.style);
    return column->sockets.size() < wanted.sockets ? "柱的裝配點不足!" : "";
}

std::optional<StandingColumn> insertColumn(const WantedColumn& wanted) {
    StandingColumn column;
    QString drawing, path;
    if (!kiv_GetColoumDwgNameAndDeltaH(wanted.style, wanted.type, drawing, column.heightRef, column.deltaH)) {
        if (wanted.warnUndefined)
            acedAlert(QString("%1款屏風 %2沒有定義!").arg(wanted.style, kiv_GetFsClmStr(wanted.type)));
        return {};
    }
    if (!findModelDrawing(drawing, path)) {
        acedAlert("找不到柱的圖形文件!");
        return {};
    }
    const TemporaryUcs world;
    // The returns below leave the attempt without keep(), so a column that is refused doesn't stay
    // in the drawing.
    DrawingAttempt attempt;
    AcDbObjectId entity;
    if (!InsertBlockExploded(path, {}, entity))
        return {};
    // Mirroring comes before the column is opened, so that the sockets read from it are the
    // mirrored ones.
    if (wanted.mirror)
        kiv_TransformById(entity, AcGeMatrix3d::mirroring({}, AcGeVector3d::kYAxis));
    column.part = openAs<FsColoum>(entity);
    if (const QString fault = faultOfColumn(column.part.get(), wanted); !fault.isEmpty()) {
        acedAlert(fault);
        return {};
    }
    attempt.keep();
    return column;
}

} // namespace

bool kiv_InsertColoumAndGetData(const QString& style, FsClmType type, bool mirror, QString& heightRef,
                                double& deltaH, AcDbObjectId& column, bool warnUndefined) {
    // The 0 asks for no sockets, so a column without any is accepted here.
    const auto inserted = insertColumn({style, type, mirror, 0, warnUndefined});
    if (!inserted)
        return false;
    heightRef = inserted->heightRef;
    deltaH = inserted->deltaH;
    column = inserted->part->id;
    return true;
}

double StandingColumn::heightBeside(std::vector<double> screenHeights) const {
    std::ranges::sort(screenHeights, std::greater());
    // Heights of 1200 and 1500 sort to 1500, 1200; with "h2" and a deltaH of 50 the result is 1200
    // + 50 = 1250. A reference that names none of the screens leaves 0, and the result is deltaH
    // alone.
    double named = 0;
    for (int place = 0; place < std::ssize(screenHeights); ++place) {
        if (sameText(heightRef, heightReference(place)))
            named = screenHeights[place];
    }
    return named + deltaH;
}

std::optional<StandingColumn> standColumnAt(const ScreenEnd& screen, const WantedColumn& wanted) {
    auto column = insertColumn(wanted);
    if (!column)
        return {};
    FsColoum& part = *column->part;
    // front() needs a socket, so `wanted` must ask for at least one; insertColumn refuses a column
    // with fewer.
    const auto [point, direction] = part.sockets.front();
    // The socket's direction is turned to run along the screen, from its end inward. For an end at
    // (1000, 0) and inward at (0, 0), p4 is (1000, -100), and a socket drawn facing east turns by
    // 270 - 90 - 0 = 180 degrees.
    kiv_FsAssemble(part.id, direction, point, screen.end,
                   pointLeftOf(screen.end, screen.inward - screen.end));
    // The move changed the entity but not the fields. Without this reading, `next` would come from
    // the old sockets, and ModifyColoum would store them.
    part.FromObjectId(part.id);
    return column;
}

bool PlaceColoumAtEnd(const AcGePoint3d& inward, const AcGePoint3d& end, const QString& style, FsClmType type,
                      bool mirror, double h1, double h2, AcGePoint3d& next, bool warnUndefined) {
    // Two sockets are demanded because sockets[1] is read below: the first takes this screen, the
    // second gives the start of the next.
    const auto column =
        standColumnAt({.end = end, .inward = inward}, {style, type, mirror, 2, warnUndefined});
    if (!column)
        return false;
    column->fitTo({h1, h2});
    next = column->part->sockets[1].point;
    return true;
}

// The two heights are accepted but not used: the column keeps its drawn height, and its layer and
// colour aren't set here either.
bool kiv_FsFix_AutoL(const AcGePoint3d& inward, const AcGePoint3d& end, const QString& style, FsClmType type,
                     bool mirror, double, double, AcGePoint3d& next, AcDbObjectId& column) {
    const auto standing = standColumnAt({.end = end, .inward = inward}, {style, type, mirror, 2});
    if (!standing)
        return false;
    next = standing->part->sockets[1].point;
    column = standing->part->id;
    return true;
}
