#include "kivedit/reports/feeding/customer_list.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivadd/shell/texts.h"
#include "kivedit/reports/steps/board_rows.h"
#include "kivedit/reports/steps/board_sizes.h"
#include "kivedit/reports/steps/report_selection.h"
#include "platform/drawing/database.h"
#include "platform/editor/paths.h"
#include "platform/editor/warnings.h"

namespace {

const QStringList kSheetSizes{"1830,1220", "2440,1220"};
const QString kNothing = "NULL";
const QStringList kNoFace(3, kNothing); // ends the line of a strip or a band

struct CClMatlistDlg : RememberingDialog {
    int m_largeBd = 0;
    double m_ratio = 1; // Hong Kong dollars for one renminbi

    CClMatlistDlg() : RememberingDialog(240, "澄嶺材料統計") {
        row(label("大板尺寸:"), radio(1003, "1830x1220", m_largeBd), radio(1004, "2440x1220", m_largeBd));
        constexpr double kLeastRate = 1e-6; // as the file writes it
        row(label("1圓人民幣 = "), edit(1002, m_ratio).name("rate").range(kLeastRate, 1e9), label("港元"));
        buttons(ok(), cancel());
    }
    Remembered remembered() override {
        return {"CClMatlistDlg", {{"m_largeBd", m_largeBd}, {"m_ratio", m_ratio}}};
    }
};

QString priceText(double price) { return fixedText(price, 2); }
QString priceOf(const tagBdMaterial& material) { return priceText(material.price); }

// Their number, and which is the last of them
QStringList faceFields(const std::vector<CountedLayer>& faces) {
    if (faces.empty())
        return {{}, "0", priceText(0)};
    int count = 0;
    for (const CountedLayer& face : faces)
        count += face.count;
    const tagBoardMat& last = faces.back().material;
    return {layerText(last), QString::number(count), priceText(last.price)};
}

QStringList lengthAndWidth(const BoardSize& size) {
    return {kiv_FtoS(size.length, 1), kiv_FtoS(size.width, 1)};
}

QStringList lengthAndHeight(const QString& bandSize) {
    QStringList parts;
    kiv_StringDivide(bandSize.toLower(), 'x', parts);
    return parts.size() == 3 ? parts.first(2) : QStringList{"0", "0"};
}

double stripPrice(const CountedStrip& strip) {
    bool isTimber;
    tagBdMaterial material;
    return kiv_GetFrameMatInfo(strip.material, strip.size.thickness, isTimber, material) ? material.price : 0;
}

QStringList customerLines(FurnitureBoard& board, int count) {
    QStringList lines;
    const auto add = [&](const QString& label, const QString& material, const QStringList& size, int each,
                         double price, const QStringList& face = kNoFace) {
        lines << commaLine(QStringList{label, board.GetName(), board.GetPartNo(), material} + size +
                           QStringList{QString::number(count * each), "1", {}, priceText(price)} + face);
    };
    const BoardSizes sizes(board, BoardSizes::LongerFirst);
    for (const CountedLayer& layer : sizes.baseLayers)
        add(board.IsFrameBoard() ? "空心板料" : "實心板料", layerText(layer.material),
            lengthAndWidth(sizes.net), layer.count, layer.material.price, faceFields(sizes.faceLayers));
    for (const CountedStrip& strip : sizes.strips)
        add("骨料", stripText(strip), lengthAndWidth(strip.size), strip.count, stripPrice(strip));

    std::vector<tagEdgeMat> bands;
    QStringList bandSizes;
    board.GetEdgeMatList(bands, bandSizes);
    for (size_t i = 0; i < bands.size(); ++i)
        add("封邊", materialText(bands[i]), lengthAndHeight(bandSizes[i]), 1, bands[i].price);
    return lines;
}

Workbook customerWorkbook(const QStringList& lines) {
    using enum Workbook::Content;
    const int first = kSheetSizes.contains(lines.value(0)) ? 0 : 1; // or the template's path is above it
    Workbook book{.title = "澄嶺材料統計表",
                  .notes = {"大板尺寸: " + lines.value(first).replace(',', 'x'),
                            "1圓人民幣 = " + kiv_FtoS(lines.value(first + 1).toDouble(), 6) + " 港元"},
                  .columns = {{"類別"},
                              {"零件名稱"},
                              {"零件代號"},
                              {"材料"},
                              {"長 (mm)", Number},
                              {"寬 (mm)", Number},
                              {"數量", Number},
                              {"批量", Number},
                              {"備注"},
                              {"單價", Money},
                              {"面材"},
                              {"面材數", Number},
                              {"面材單價", Money}}};
    for (const QString& line : lines.mid(first + 2)) {
        QStringList cells = line.split(',');
        if (cells.endsWith(kNothing))
            cells = cells.mid(0, cells.size() - kNoFace.size());
        book.rows.push_back({cells});
    }
    return book;
}

} // namespace

const HandOff kCustomerList{{"cl_matlist.xls", "c:\\cl_matlist.dat", customerWorkbook}, "澄嶺材料統計表"};

bool WriteClMatListFile(const AcDbObjectIdArray& boards) {
    std::vector<tagDifBoard> rows;
    CClMatlistDlg dialog;
    if (!UnionDifBoards(boards, rows, true, priceOf) || dialog.exec() != Dialog::OK)
        return false;
    const MaterialFiles readOnce;
    QStringList lines;
    if (QString path; findInstalledFile("cl_matlist.xlt", path))
        lines << path;
    lines << kSheetSizes[dialog.m_largeBd == 1] << fixedText(dialog.m_ratio, 6);
    const auto tellOfNewPrice = [&](const tagBdMaterial& listed) {
        const tagBdMaterial* newest = readOnce.inLibrary(listed);
        if (newest && priceOf(*newest) != priceOf(listed))
            tellOnce(QString("\n%1: 按以前的單價 %2 算，原材料庫現在是 %3。要改就重新選材料。")
                         .arg(kiv_BdMat_Label(listed, true).trimmed(), priceOf(listed), priceOf(*newest)));
    };
    forEachBoardRow(rows, "正在統計，請稍候", [&](FurnitureBoard& board, int, int count) {
        lines += customerLines(board, count);
        std::ranges::for_each(board.boardMats, tellOfNewPrice);
        std::ranges::for_each(board.edgeMats, tellOfNewPrice);
    });
    return kCustomerList.write(lines);
}

void cmd_CL_MatList() {
    const LeftOutBlocks leftOut(AcDbDatabase::working());
    const UndoStep step;
    if (AcDbObjectIdArray boards; selectBoardsOfAnyKind(boards) && WriteClMatListFile(boards))
        kCustomerList.finish();
}
