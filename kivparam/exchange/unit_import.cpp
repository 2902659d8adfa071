// A layout from the renderer: library cabinets, drawings and single boards, then the rows of its quotation.

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/picking/user_moves.h"
#include "kivadd/shell/texts.h"
#include "kivparam/api/renderer_api.h"
#include "kivparam/exchange/exchange_file.h"
#include "kivparam/exchange/quotation_rows.h"
#include "kivparam/units/unit_library.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/prompts.h"

#include <numbers>

namespace {

// Of the lines of cabinets and single boards
enum UnitField {
    // The fields from kSizes up to kIsDrawing are the 15 numbers that giveSizeAndFrame reads in
    // one go, so their order is fixed. kUnitFields comes to 27, the least number of fields such a
    // line must have.
    kKind,
    kItem,
    kFace,
    kSizes,
    kOrigin = 6,
    kAlongWidth = 9,
    kAlongDepth = 12,
    kAlongThickness = 15,
    kIsDrawing = 18,
    kDoorRule,
    kOtherFace,
    kBand,
    kHasHandle,
    kHandleX,
    kHandleY,
    kHandleAngle,
    kHandleCode,
    kUnitFields
};

std::vector<tagBoardMat> facedCore(const QString& faceName, double thickness) {
    const tagBoardMat face{importedMaterial(faceName, "面材", 0.3)};
    return {face, {importedMaterial("中纖板", "纖維板", thickness)}, face};
}

// The sides that are seen, or all boards, get the material of the doors.
bool takesOtherFace(int rule, const QString& board) {
    // Rule 1 stands for the left side, 2 for the right, 3 for both and 4 for every board. With any
    // other number, 0 included, all boards keep the ordinary face.
    const bool left = sameText(board, "左旁板"), right = sameText(board, "右旁板");
    return (rule == 1 && left) || (rule == 2 && right) || (rule == 3 && (left || right)) || rule == 4;
}

void dress(Board& board, const ExchangeRecord& record) {
    // The name must be made readable first, because takesOtherFace compares it with the readable
    // names of the sides.
    board.SetName(readableName(board.name), false);
    const bool other = takesOtherFace(record.integer(kDoorRule), board.name);
    board.boardMats = facedCore(record.text(other ? kOtherFace : kFace), board.H);
    for (tagEdgeMat& band : board.edgeMats)
        band.name = record.text(kBand);
    // Puts the cabinet's item in front: item A1 and part number 03 give A1-03. Dressing a board
    // twice would add it twice.
    board.SetPartNo(record.text(kItem) + '-' + board.partNo, false);
    board.RebuildData();
}

void insertCabinetDrawing(const ExchangeRecord& record) {
    QString path;
    // The length of -1 keeps the whole text, where the default would cut a long file name at 59
    // characters.
    if (!acedFindFile(record.text(kItem, -1) + ".dwg", path))
        return;
    const AcGeVector3d width = record.point(kAlongWidth) - record.point(kOrigin);
    // INSERT takes its point and angle in the current coordinate system, while the record gives
    // them in the world. This must therefore live until the command is done.
    const TemporaryUcs world;
    // The '*' inserts the drawing's single objects instead of one block reference, so that
    // addCabinet finds the boards among them. A width running along the world's y axis gives an
    // angle of 90 degrees.
    acedCommand("INSERT", {'*' + path, record.point(kOrigin), "",
                           std::atan2(width.y, width.x) * 180 / std::numbers::pi});
}

void importSingleBoard(const ExchangeRecord& record) {
    GeneralBoard board;
    if (!record.giveSizeAndFrame(kSizes, board))
        return;
    board.SetName("面板(" + record.text(kFace) + ')', false);
    board.SetPartNo(record.text(kItem), false);
    board.boardMats = facedCore(record.text(kFace), board.H);
    // Has to come before Rebuild, and its answer is kept for the handle below.
    const bool fromOtherEnd = makeRightHanded(board);
    // The board is built in any case; the other conditions only decide about the handle. The range
    // checked covers its x, y and angle, not its code.
    if (!board.Rebuild() || !record.integer(kHasHandle) || !record.areMeasures(kHandleX, kHandleCode))
        return;
    tagHwLabel label;
    FindHandleLabel(record.text(kHandleCode, -1), label);
    AcDbObjectId handle;
    const double x = record.number(kHandleX), degrees = record.number(kHandleAngle);
    // The handle's place is counted along the length, so it turns with the board. On a reversed
    // board 600 long, x = 50 at 30 degrees becomes 550 at 150 degrees.
    MakeDoorHandle(handle, board.id, fromOtherEnd ? board.L - x : x, record.number(kHandleY), label,
                   fromOtherEnd ? 180 - degrees : degrees);
}

void importWorktop(const ExchangeRecord& record) {
    enum Field { Material = 1, Thickness, Outline };
    GeneralBoard board;
    // Length and width are 0 because buildWithOutline works from the outline. The frame lies along
    // the world's axes, so the thickness runs upwards.
    board.SetValue(0, 0, record.number(Thickness), {}, {100, 0, 0}, {0, 100, 0}, {0, 0, 100});
    board.SetName("台面", false);
    board.boardMats = {{importedMaterial(record.text(Material), "其它人造板", board.H)}};
    buildWithOutline(board, record.pointsFrom(Outline));
}

class LayoutImport {
public:
    void add(const ExchangeRecord& record) {
        enum Kind { Cabinet, SingleBoard, Worktop };
        // A line that doesn't begin with a number counts as a cabinet, and the test for 27 fields
        // then drops it if it is blank or short. Worktops have a shorter layout of their own and
        // are spared that test.
        const int kind = record.integer(kKind);
        if (kind == Worktop)
            importWorktop(record);
        else if (kind == Cabinet && record.size() >= kUnitFields)
            addCabinet(record);
        else if (kind == SingleBoard && record.size() >= kUnitFields)
            importSingleBoard(record);
    }

private:
    void addCabinet(const ExchangeRecord& record) {
        // Checks the sizes, the origin and the points along width and depth. The point along the
        // thickness isn't used for cabinets.
        if (!record.areMeasures(kSizes, kAlongThickness))
            return;
        // Whatever comes after this entity belongs to this cabinet, whether it was inserted or
        // built. Without the mark, boards of earlier cabinets would be dressed again.
        const AcDbObjectId last = AcDbDatabase::working().lastEntity();
        if (record.integer(kIsDrawing))
            insertCabinetDrawing(record);
        else
            buildUnit(record);
        for (Board& board : opened<Board>(AcDbDatabase::working().entitiesAfter(last)))
            dress(board, record);
    }

    void buildUnit(const ExchangeRecord& record) {
        constexpr double kDoorRoom = 20; // the renderer's depth counts the doors
        if (!library)
            library.emplace().ReadData();
        Param_Unit unit;
        if (!library->GetParamUnitByTypeName("Cabinet", record.text(kItem, -1), unit))
            return;
        // A depth of 580 in the file becomes 560 for the unit.
        const double depth = record.number(kSizes + 1) - kDoorRoom;
        setParam(unit.parameters, "W", record.number(kSizes));
        setParam(unit.parameters, "D", depth);
        setParam(unit.parameters, "H", record.number(kSizes + 2));
        const AcGePoint3d corner = record.point(kOrigin);
        const AcGeVector3d across = (record.point(kAlongWidth) - corner).normal(),
                           back = (record.point(kAlongDepth) - corner).normal();
        // Parallel directions have a zero cross product and can't place a unit.
        if (across.crossProduct(back).isZeroLength())
            return;
        // The start lies one unit depth before the corner, against the depth direction. With depth
        // 560 along y and the corner at the origin, it is at y = -560.
        unit.PlaceAt(corner - back * depth, across, back);
        unit.Rebuild();
    }

    std::optional<ParamUnitLib> library; // read for the first cabinet that needs it
};

// Gives the rows of the quotation.
QStringList importLayout(const QStringList& lines) {
    LayoutImport layout;
    QStringList quotation;
    bool inQuotation = false;
    for (const QString& line : metered("正在導入，請稍候", lines)) {
        // The marker itself is dropped. Every later line is kept as written, as quotation rows are
        // split only when they are exported.
        if (sameText(line, "%start qtdata%"))
            inQuotation = true;
        else if (inQuotation)
            quotation << line;
        else
            layout.add(ExchangeRecord(line));
    }
    return quotation;
}

} // namespace

void cmd_ImportUnitFromZel() {
    const std::optional<QStringList> lines =
        openExchangeFile("廚柜與家具系統交換文件 (*ktf);;All Files (*)", "%ZelUnitToKiv02%");
    if (!lines)
        return;
    // Taken before anything is imported, so that entitiesAfter gives just what this run adds.
    const AcDbObjectId last = AcDbDatabase::working().lastEntity();
    const QStringList quotation = importLayout(*lines);
    const AcDbObjectIdArray imported = AcDbDatabase::working().entitiesAfter(last);
    // The rows are stored on the imported entities, so without any there is nowhere to keep a
    // quotation.
    if (imported.empty())
        return;
    WriteZelQuotationRows(imported, quotation);
    acutPrintf("\n請給定生成位置:");
    // Places in the file count from the world's origin, so that point, given in user coordinates,
    // goes along with the entities to be moved.
    letUserMove(imported, worldToUcs(AcGePoint3d()));
}
