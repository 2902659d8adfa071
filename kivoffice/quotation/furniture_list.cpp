#include "kivoffice/quotation/furniture_list.h"

#include "kivadd/shell/messages.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "kivoffice/quotation/quotation_workbook.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <QHash>

// The list doesn't tell whether there are no pictures because the user wanted none.
static bool leavesRoomForDescriptions = false;

const HandOff kQuotationSheet{
    {"quoto.xls", "c:\\furnlist.txt",
     [](const QStringList& lines) { return quotationWorkbook(lines, leavesRoomForDescriptions); }},
    "產品報價單"};

namespace {

QString optionLine(const QuotationOptions& options) {
    const auto word = [](bool yes) { return yes ? "yes" : "no"; };
    return caretLine({word(!options.m_nHideDiscount), kiv_FtoS(options.m_dDiscount, 3),
                      kiv_FtoS(options.m_dPicx, 0), kiv_FtoS(options.m_dPicy, 0),
                      word(!options.m_NotShowVoid), word(options.m_bShowCode)});
}

// A statistics file may come from another installation: its pictures are then looked for in our library.
QString findPicture(const QString& stored, bool wireframe) {
    const QString extension = ".jpg";
    QString inLibrary, path;
    if (acedFindFile(stored, path))
        return stored;
    if (!stored.endsWith(extension, Qt::CaseInsensitive))
        return {};
    if (GetQuoPicturePath(stored.chopped(extension.size()), wireframe, inLibrary) &&
        acedFindFile(inLibrary, path))
        return path;
    path = stored; // a wireframe picture has another name than its drawing
    return kiv_GetActualDwgNameWithPath(path) ? path : QString();
}

QStringList itemLines(const QuotationStatistics& statistics, const QuotationOptions& options) {
    QHash<QString, QString> pictures;
    const auto pictureOf = [&](const QuotationData& product) {
        const bool wireframe = options.m_isXk == 1;
        const QString& stored = wireframe ? product.framepic : product.colorpic;
        if (options.m_nShowpic && !pictures.contains(stored))
            pictures[stored] = findPicture(stored, wireframe);
        return pictures.value(stored);
    };

    QStringList lines;
    for (const QuotationStatistics::Area& area : statistics.listedAreas()) {
        for (const StatisticsLine* line : area.lines) {
            const auto item = line->item();
            if (!item)
                continue;
            const QuotationData& p = item->product;
            lines << caretLine({area.floor, area.name, QString::number(item->quantity), p.cpbm, p.name,
                                p.type, p.standard, p.color, p.material, kiv_FtoS(p.unitprice, 2), p.explain,
                                pictureOf(p), p.unit});
        }
    }
    return lines;
}

// One customer has a sheet of his own.
void openCustomersSheet(QStringList lines) {
    QString sheetTemplate;
    if (!findInstalledFile("quoto_vtrl.xlt", sheetTemplate) || lines.size() < 2)
        return;
    lines[1] = sheetTemplate;
    if (kQuotationSheet.write(lines))
        kiv_InvokeExcel("quoto_vtrl.xls", false);
}

} // namespace

bool FindQuotationTemplate(const QuotationOptions& options, QString& path) {
    const QString name = options.m_nHideDiscount ? "quoto2.xlt" : "quoto1.xlt";
    if (findInstalledFile(name, path))
        return true;
    path = standInFor(kQuotationSheet.templateName) ? name : QString();
    if (path.isEmpty())
        kiv_CannotFindFile(name);
    return !path.isEmpty();
}

bool WriteFurnList(const QuotationStatistics& statistics, const QuotationOptions& options) {
    QStringList items;
    leavesRoomForDescriptions = !options.m_nShowpic && !options.m_NotShowVoid;
    if (QString sheetTemplate; FindQuotationTemplate(options, sheetTemplate)) {
        items = itemLines(statistics, options);
        if (!kQuotationSheet.write(QStringList{sheetTemplate, optionLine(options)} + items))
            return false;
    }
    if (items.isEmpty())
        acedAlert("無數據!");
    return !items.isEmpty();
}

void openQuotationSheet() {
    const std::optional<QString> path = kQuotationSheet.askForPath();
    if (!path)
        return;
    QString marker;
    QStringList lines; // another window may write the same file during the question
    if (findInstalledFile("vantrel.ver", marker) && kiv_ReadStringFile(kQuotationSheet.file, lines)) {
        if (askYesNo("是否輸出崇禾專用報價單?"))
            return openCustomersSheet(lines);
        kQuotationSheet.write(lines);
    }
    kQuotationSheet.openWorkbook(*path);
}

std::vector<QStringList> furnListItems(const QStringList& lines) {
    std::vector<QStringList> items;
    for (const QString& line : lines.mid(FurnList::FirstItem)) {
        QStringList fields;
        kiv_StringDivide(line, '^', fields);
        if (fields.isEmpty())
            continue;
        fields.resize(FurnList::Unit + 1);
        items.push_back(fields);
    }
    return items;
}

QString areaTitle(const QStringList& item) {
    return (item[FurnList::Floor] + ' ' + item[FurnList::Area]).trimmed();
}
