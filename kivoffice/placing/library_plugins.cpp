/*
 * Places library drawings as marked block references, in one of three ways that depend on the
 * item's type. The registered functions all go through insertOfType, which checks the type, finds
 * the file and opens the command bracket before the placing function asks the user anything.
 * Previews and final references are both made by insertMarked. The result tells the caller whether
 * the type belongs elsewhere, nothing was inserted, or the item was dealt with.
 */
#include "kivoffice/placing/library_plugins.h"

#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/system_parameters.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "kivoffice/placing/placement.h"
#include "kivoffice/placing/plan_blocks.h"
#include "platform/drawing/database.h"
#include "platform/editor/answers.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/preview.h"

namespace {

const char kFreeType[] = "INSERT2D", kTableType[] = "ROUND_TABLE1", kSofaType[] = "SOFAINS1";

// The new reference, with the item's mark. Null when the file can't be read, which the command says.
AcDbObjectId insertMarked(const ZqStringArray& item, const QString& fileOrBlock, const Placement& place) {
    // Mirroring is kept as a negative X scale. getLibraryPlacement() reads it back from that sign,
    // so a mirrored sofa section can be continued later.
    const AcGeScale3d scale{place.isMirrored ? -1.0 : 1.0, 1, 1};
    const AcDbObjectId made = insertDrawing(fileOrBlock, place.point, scale, place.angle);
    // Sofa sections and mirrorable tables are recognised later through this mark; a reference
    // without it has no library name.
    if (!made.isNull())
        kiv_WriteLibDwgXdata(made, item);
    return made;
}

void markAsPlanForm(AcDbObjectId entity) {
    // An entity without this data stays as it is; otherwise the flag alone changes and the rest is
    // written back as read.
    if (Normal_Data mark; ZQ_getNormalData(entity, mark)) {
        mark.flag = false;
        ZQ_setNormalData(entity, mark);
    }
}

// Does the work at each space bar. True when Enter ends that, false after a click or Escape.
bool repeatOnSpace(const QString& prompt, const std::function<void()>& work) {
    acutPrintf(prompt);
    GrEvent event;
    // Mouse moves and other keys just keep the loop going. A click, or a failed read, leaves it
    // and gives false.
    while (acedGrRead(event) && (event.type == GrEvent::Key || event.type == GrEvent::Move)) {
        if (event.type == GrEvent::Key && event.key == kEnterKey)
            return true;
        if (event.type == GrEvent::Key && event.key == kSpaceKey)
            work();
    }
    return false;
}

bool placeFreely(const ZqStringArray& item, const QString& file) {
    const KeepingLevel onFloor;
    Placement place;
    const auto insert = [&] {
        // With Dwg2d set the plan form is tried first. If the file has none, or its block name is
        // taken by another drawing, the whole drawing goes in instead.
        if (QString block; systemParameters().Dwg2d && Make2dBlockFromLibDwg(file, block))
            markAsPlanForm(insertMarked(item, block, place));
        else
            insertMarked(item, file, place);
    };
    const Preview shown(insert);
    // The point must be given, but the angle may be skipped: any answer except a cancel goes on
    // with the angle that `place` holds, 0 at first.
    if (shown.askPoint("\n插入點:", place.point) != RTNORM ||
        shown.askAngle("\n旋轉角:", place.angle, place.point) == RTCAN)
        return false;
    insert();
    return true;
}

void offerMirroring(AcDbObjectId table, const Placement& place) {
    constexpr double kHalfAxis = 10000;
    repeatOnSpace("\n空格鍵轉換，回車確定", [&] {
        // The axis runs through the insertion point along the outward angle, so the table stays at
        // its edge and swaps left and right. "Y" erases the source, leaving one table; mirroring
        // again on the same axis brings back the first form.
        acedCommand("mirror", {table, "", acutPolar(place.point, place.angle, -kHalfAxis),
                               acutPolar(place.point, place.angle, kHalfAxis), "Y"});
    });
}

bool placeTableEnd(const ZqStringArray& item, const QString& file) {
    const Preview shown([&] { insertMarked(item, file, {}); });
    const std::optional<LocatingEdge> edge = PickEdgePoint(shown);
    if (!edge)
        return false;
    const AcGePoint3d& point = edge->middle.point;
    // On open floor the user has to point out the direction. At a block it follows from the
    // block's extents.
    if (edge->block.isNull()) {
        AcGePoint3d towards;
        if (shown.askDirection("\n點選方向:", towards, point) != RTNORM)
            return false;
        insertMarked(item, file, {point, acutAngle(point, towards)});
    } else if (const std::optional<double> outward = GetOutwardAngle(*edge)) {
        const Placement place{point, *outward};
        // Begun before the insertion so that it covers the table and its mirroring; keep() is
        // reached only without a cancel.
        DrawingAttempt inserted;
        if (const AcDbObjectId table = insertMarked(item, file, place); isMirrorableTable(table))
            offerMirroring(table, place);
        // The result of repeatOnSpace() isn't used: a click ends the mirroring just as Enter does
        // and keeps the table. A cancel has to be asked for separately.
        if (isCancelled())
            return false;
        inserted.keep();
    }
    return true;
}

bool askStartOfRow(const Preview& section, Placement& start) {
    const std::optional<LocatingEdge> edge = PickEdgePoint(section);
    if (!edge)
        return false;
    // Replaces the whole placement, including what GetNextSofaPosition() may have left there from
    // another library drawing.
    start = edge->middle;
    if (edge->block.isNull())
        return section.askAngle("\n方向:", start.angle, start.point) == RTNORM;
    // Without extents there is no outward side, and the row follows the edge's own direction.
    start.angle = GetOutwardAngle(*edge).value_or(start.angle);
    return true;
}

bool placeSofaRow(const ZqStringArray& item, const QString& file) {
    Placement next;
    // If the drawing's last entity is a known sofa section, the row goes on from it without a
    // question. Otherwise the user picks a start.
    if (!GetNextSofaPosition(AcDbDatabase::working().lastEntity(), next) &&
        !askStartOfRow(Preview([&] { insertMarked(item, file, {}); }), next))
        return false;
    const auto addSection = [&] {
        const AcDbObjectId section = insertMarked(item, file, next);
        // Taken from the reference just made, so that the next space bar joins a section on there.
        GetNextSofaPosition(section, next);
        return !section.isNull();
    };
    // The first section goes in at once, and its success decides whether more are offered.
    return addSection() && repeatOnSpace("\n空格鍵插入下一圖塊，回車退出", addSection);
}

// `place` gives false when the user cancels.
LibraryInsert insertOfType(const char* type, const ZqStringArray& item,
                           bool (*place)(const ZqStringArray& item, const QString& file)) {
    // Comes first, so that an item of another type is turned down before any file search or
    // command bracket.
    if (!kiv_IsDwgLibObjType(item, type))
        return LibraryInsert::OtherType;
    QString file;
    if (!kiv_GetDwgLibDwgName(item, file, true))
        return LibraryInsert::NothingInserted;
    const CCadCommandStart command;
    return place(item, file) ? LibraryInsert::Handled : LibraryInsert::NothingInserted;
}

} // namespace

LibraryInsert Insert2dBlockFromLib(const ZqStringArray& item) {
    return insertOfType(kFreeType, item, placeFreely);
}

LibraryInsert InsertRoundTableFromLib(const ZqStringArray& item) {
    return insertOfType(kTableType, item, placeTableEnd);
}

LibraryInsert InsertSofaFromLib(const ZqStringArray& item) {
    return insertOfType(kSofaType, item, placeSofaRow);
}

void RegisterLibraryPlugins() {
    ZQ_registerPluginLibrary({kFreeType, Insert2dBlockFromLib});
    ZQ_registerPluginLibrary({kTableType, InsertRoundTableFromLib});
    ZQ_registerPluginLibrary({kSofaType, InsertSofaFromLib});
}
