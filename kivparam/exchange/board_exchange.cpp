// Plain boards to and from the renderer. The two directions have formats of their own.

#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/text_files.h"
#include "kivparam/exchange/exchange_file.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"

namespace {

const QString kBoardFiles = "txt (*txt);;All Files (*)";

// Name, sizes, frame, shape, outline; a '^' follows every field.
QString exportLine(FurnitureBoard& board) {
    // The number itself goes into the file: 0 for a rectangle, 1 for another outline, 2 for a
    // curved board. importBoard reads its shape field by a different rule.
    enum Shape { Rectangular, Other, Curved } shape = Curved;
    std::vector<AcGePoint3d> outline;
    if (board.kivIsKindOf(CurveBoard::GetThisClass())) {
        static_cast<CurveBoard&>(board).GetCurveLinePointArray(1, outline);
    } else {
        std::vector<bool> corners;
        board.GetRandomContourVertex(outline, corners);
        shape = board.IsRectangleStyle() ? Rectangular : Other;
    }

    // A '^' in the name would shift all numbers by one field.
    QString line = board.GetName().replace('^', ' ') + '^';
    const auto add = [&](const AcGePoint3d& three) {
        line += QString::asprintf("%f^%f^%f^", three.x, three.y, three.z);
    };
    // Fifteen numbers: three sizes, then the four frame points. With the name before them, the
    // shape is always field 16 and the outline starts at 17.
    for (const AcGePoint3d& three : {{board.L, board.W, board.H}, board.p0, board.p1, board.p2, board.p3})
        add(three);
    line += QString::number(shape) + '^';
    std::ranges::for_each(outline, add);
    return line;
}

void importBoard(const ExchangeRecord& record) {
    // Sizes covers the 15 numbers of sizes and frame, 2 to 16, so the four band thicknesses are 17
    // to 20.
    enum Field { Name, Material, Sizes, Bands = 17, Shape = 21, Outline };
    GeneralBoard board;
    // Blank and short lines end here. giveSizeAndFrame also fills the board, so it must come
    // before anything that uses board.H.
    if (record.size() <= Shape || !record.giveSizeAndFrame(Sizes, board))
        return;
    board.SetName(record.text(Name), false);
    board.boardMats = {{importedMaterial(record.text(Material), "纖維板", board.H)}};
    // A shape field without a number also reads as 0. buildWithOutline then builds nothing if
    // fewer than two points follow.
    if (record.integer(Shape) == 0) {
        buildWithOutline(board, record.pointsFrom(Outline));
        return;
    }
    // Band 0 joins 0 and 1, band 3 joins 3 and 0. The bands must be on the board before
    // makeRightHanded, which mirrors them together with the frame.
    for (int edge = 0; edge < 4; ++edge) {
        if (const double band = record.number(Bands + edge); band > 0)
            board.edgeMats.push_back({importedMaterial("封邊帶", "封邊帶", band), edge, (edge + 1) % 4});
    }
    makeRightHanded(board);
    board.Rebuild();
}

} // namespace

void cmd_ExportBdToZel() {
    AcDbObjectIdArray picked;
    if (!kiv_ssgetPart(picked, Kiv::ssgetType::BoardOrCurveBoard, false, "\n選擇物體:"))
        return;
    QStringList lines{"%KivToZel01%"};
    for (FurnitureBoard& board : opened<FurnitureBoard>(picked))
        lines << exportLine(board);
    QString path;
    // The header is already in the list, so a size of 1 means that no board was written.
    if (lines.size() > 1 && chooseFileToSave(path, kBoardFiles, "txt"))
        kiv_WriteStringFile(path, lines, true);
}

void cmd_ImportFromZel() {
    const std::optional<QStringList> lines = openExchangeFile(kBoardFiles, "%ZelToKiv01%");
    if (!lines)
        return;
    for (const QString& line : metered("正在導入，請稍候", *lines))
        importBoard(ExchangeRecord(line));
}
