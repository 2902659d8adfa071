/*
 * Collects the products from two files of older releases into one list. The constructor reads the
 * lines divided by '^' first, then the cabinet units, and finishes both kinds alike with a name
 * and cut texts. The path of each file that was read is kept in paths, from which retire() renames
 * it, so retire() belongs after the products have been stored.
 */
#include "kivoffice/database/older_product_files.h"

#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_fields.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/paths.h"
#include "platform/text_encoding.h"

#include <QBuffer>
#include <QFile>

namespace {

std::optional<QuotationData> productOfOlderLine(const QString& line) {
    QStringList parts;
    kiv_StringDivide(line, '^', parts);
    // Eleven parts are required though ten are taken; a line with another count gives no product
    // and is passed over.
    if (parts.size() != 11)
        return {};
    for (QString& part : parts) {
        if (sameText(part, kEmptyMarker))
            part.clear();
    }
    QuotationData p;
    takeFields(parts, std::tie(p.name, p.type, p.standard, p.color, p.unit, p.unitprice, p.material,
                               p.explain, p.dwgname, p.productClass));
    return p;
}

QString nextUnitField(QIODevice& file) {
    QString field;
    kiv_ReadString(file, field, '^');
    return field;
}

bool unitFieldFollows(QIODevice& file) {
    // Skips white space but leaves the '^' unread, so that nextUnitField() starts on it. At the
    // end of the file the result is false, whatever next still holds.
    char next = 0;
    while (file.peek(&next, 1) == 1 && QChar::isSpace(uchar(next)))
        file.skip(1);
    return !file.atEnd() && next == '^';
}

// "type" ^name^ ^size^ ^price^ ^remark^ ^remark^ ...
std::optional<QuotationData> nextCabinetUnit(QIODevice& file) {
    QuotationData unit{.productClass = kCabinetClass};
    if (!kiv_ReadString(file, unit.type, '"') || file.atEnd())
        return {};
    unit.name = nextUnitField(file).trimmed();
    unit.standard = nextUnitField(file);
    unit.unitprice = leadingNumber(nextUnitField(file));
    const qint64 afterPrice = file.pos();
    QStringList remarks;
    while (unitFieldFollows(file))
        remarks << nextUnitField(file);
    unit.explain = remarks.join(',');
    // Back to just after the price: the search for the next quoted type starts there, not behind
    // the remarks.
    file.seek(afterPrice);
    return unit;
}

} // namespace

OlderProductFiles::OlderProductFiles() {
    readProducts();
    readCabinetUnits();
    for (QuotationData& product : products) {
        if (product.name.trimmed().isEmpty())
            product.name = product.productClass;
        cutToFieldWidths(product);
    }
}

void OlderProductFiles::readProducts() {
    QString path;
    QStringList lines;
    if (!findInstalledFile("FsQuoDat.lib", path) || !kiv_ReadStringFile(path, lines))
        return;
    paths << path;
    for (const QString& line : lines) {
        if (const auto product = productOfOlderLine(line))
            products.push_back(*product);
    }
}

void OlderProductFiles::readCabinetUnits() {
    QString path;
    if (!findInstalledFile("kitUnitData.lib", path))
        return;
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return;
    QByteArray content = decodeText(file.readAll()).toUtf8(); // a single field may not show its code page
    if (file.error() != QFile::NoError)
        return;
    paths << path;
    QBuffer units(&content);
    for (units.open(QIODevice::ReadOnly); !units.atEnd();) {
        // A unit that can't be read doesn't end the loop; the end of the buffer does.
        if (const auto unit = nextCabinetUnit(units))
            products.push_back(*unit);
    }
}

bool OlderProductFiles::retire() const {
    bool all = true;
    for (const QString& path : paths) {
        // QFile::rename() doesn't overwrite, so a ".bak" from an earlier time has to go first.
        QFile::remove(path + ".bak");
        if (QFile::rename(path, path + ".bak"))
            continue;
        messageBox(QString("%1 的產品已存入產品資料庫,但此文件無法改名.\n請移走它,以免再次導入!").arg(path));
        all = false;
    }
    return all;
}
