/*
 * Keeps the products in a database behind one shared connection and gives each new one a number of
 * its own. ReadQuoDataFromDb() and GetQuoClassList() import older product files before they read,
 * while changes go to the table directly. Numbers come from the counter in MaxNum, which
 * AddQuoDataToDb() raises in the same transaction that inserts the rows. Opening resets the state
 * of the import, and ClosedProductDatabase carries the counter over to the file that is opened
 * next. Drawing names are reduced to a block name or a library place, so that products match them
 * across installations.
 */
#include "kivoffice/database/product_database.h"

#include "kivadd/shell/messages.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/database/older_product_files.h"
#include "kivoffice/database/product_rows.h"
#include "kivoffice/database/sample_products.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <QSet>
#include <QUuid>

#include <algorithm>

namespace {

const QString kDatabaseFile = "Quotation.mdb";
// IS also matches NULL: when MaxNumber holds nothing else, the row is still found and can be set,
// where "=" would match none.
const QString kLargestRow = "WHERE MaxNumber IS (SELECT MAX(MaxNumber) FROM MaxNum)";

// An import that failed would complain, or store its products again, at every read.
bool importFailed = false;
FreshLook lookForOlderFiles;

CDatabase& quoDatabase() {
    static CDatabase& shared = *new CDatabase; // never destroyed: at the exit Qt's drivers go first
    return shared;
}

// Makes the first one. Only once: samples in the place of a lost database would take over the numbers that
// drawings hold.
bool findDatabase(QString& path) {
    bool hadOne = false;
    const Remembered installation("QuoDatabase", {{"made", hadOne}});
    installation.read();
    if (!findInstalledFile(kDatabaseFile, path)) {
        path = installRoot() + "/kivdat/" + kDatabaseFile;
        // A database that was there once and is gone isn't made anew; false lets OpenQuoDatabase()
        // tell how to restore it.
        if (hadOne || !createSampleDatabase(path))
            return false;
    }
    // Written once, whether the file was found or has just been made.
    if (!std::exchange(hadOne, true))
        installation.write();
    return true;
}

// Rows that were put in from outside may have overtaken the counter. As the first statement of a transaction
// this also waits until another program has written; a transaction that begins by reading would fail there.
bool catchUpMaxQuoNumber() {
    // A counter of 120 with a largest product number of 135 becomes 135; a counter of 140 stays.
    // The IFNULL calls are needed because SQLite's MAX of two values is NULL when either one is.
    return quoDatabase().execute("UPDATE MaxNum SET MaxNumber = MAX(IFNULL(MaxNumber, 0), "
                                 "(SELECT IFNULL(MAX(CAST([number] AS INTEGER)), 0) FROM ProductInfo)) " +
                                 kLargestRow);
}

// False when MaxNum has no row; number is of no use then.
bool GetMaxQuoNumber(int& number) {
    const CDBRecordset largest(quoDatabase(), "SELECT MaxNumber FROM MaxNum ORDER BY MaxNumber DESC LIMIT 1");
    number = largest.GetField(0).GetAsInt();
    return !largest.IsEOF();
}

bool SetMaxQuoNumber(int number) {
    return quoDatabase().execute("UPDATE MaxNum SET MaxNumber = ? " + kLargestRow, {number});
}

void importOlderFiles() {
    if (importFailed || !quoDatabase().IsOpen() || !lookForOlderFiles.isDue())
        return;
    OlderProductFiles older;
    // Storing comes before renaming, so a file is set aside only once its products are in the
    // database. When the renaming fails they are stored already, and importFailed keeps the next
    // read from adding them again.
    importFailed = !older.products.empty() && !(AddQuoDataToDb(older.products) && older.retire());
}

// Capitals don't count, however the column was declared, and a class without a value is the empty one.
QString isOfClass(const QString& name) {
    return name.isEmpty() ? "WHERE IFNULL([class], '') = ?" : "WHERE [class] COLLATE NOCASE = ?";
}

// Products name it barely or with its path, which begins with another root in each installation.
std::pair<QString, QVariantList> isOfDrawing(const QString& name) {
    QString condition = "WHERE [dwgname] COLLATE NOCASE IN (?, ?)", place = libraryPlaceOf(name);
    QVariantList names{sqlText(name), sqlText(shortDrawingName(name))};
    if (place.endsWith(".DWG"))
        place.chop(4);
    if (!place.isEmpty()) {
        // For "D:\LIB\DESK\A1.DWG" the last 12 characters of the stored name must be
        // "\LIB\DESK\A1". The leading backslash keeps a folder such as "MYLIB" from matching. The
        // value is bound twice, once for its length and once for the comparison.
        condition += " OR substr(replace([dwgname], '/', '\\'), -length(?)) = ? COLLATE NOCASE";
        names << '\\' + place << '\\' + place;
    }
    return {condition, names};
}

// Depending on kind, either text or number counts, or neither. Sorting by number makes the first
// product the one with the lowest number, which callers that take the first rely on.
CDBRecordset selectProducts(QuoQueryKind kind, const QString& text, int number) {
    const auto where = [](const QString& condition, const QVariantList& values) {
        return CDBRecordset(quoDatabase(), "SELECT * FROM ProductInfo " + condition + " ORDER BY [number]",
                            values);
    };
    switch (kind) {
    case QuoQueryKind::OfClass:
        return where(isOfClass(text), {sqlText(text)});
    case QuoQueryKind::OfDrawing: {
        const auto [condition, names] = isOfDrawing(text);
        return where(condition, names);
    }
    case QuoQueryKind::OfType:
        return where("WHERE [type] COLLATE NOCASE = ?", {sqlText(text)});
    case QuoQueryKind::OfNumber:
        return where("WHERE [number] = ?", {number});
    default:
        return where({}, {});
    }
}

} // namespace

bool OpenQuoDatabase() {
    // A reopened database gets a new try at the import, even if one failed before.
    importFailed = false;
    lookForOlderFiles = {};
    if (QString path; findDatabase(path))
        return OpenOdbcDatabase(path, quoDatabase());
    kiv_CannotFindFile(kDatabaseFile);
    acutPrintf(QString("\n可用 BackUp 命令恢復產品資料庫. 若要從範例產品重新開始,請刪除 "
                       "%1/user/QuoDatabase.tdd 後重新啟動.\n")
                   .arg(installRoot()));
    return false;
}

static void goOnFrom(int lastNumber) {
    // The counter is only ever raised: with 240 from before and 180 in the file it becomes 240,
    // and the next product gets 241. Zero means that no earlier number is known.
    if (int stored = 0; lastNumber > 0 && GetMaxQuoNumber(stored) && stored < lastNumber)
        SetMaxQuoNumber(lastNumber);
}

void addNewSamples(int lastNumber) {
    if (!mayLackSamples(quoDatabase()))
        return goOnFrom(lastNumber);
    const WritingTurn turn; // or two windows would bring them twice
    std::vector<QuotationData> samples = samplesNewTo(quoDatabase());
    goOnFrom(lastNumber); // not before, as the largest number tells what is missing
    // Noted when nothing is missing or the missing ones have been stored. After a failure the old
    // note stays, and a later call tries again.
    if (samples.empty() || AddQuoDataToDb(samples))
        noteAllSamples(quoDatabase());
}

bool NeedQuoDatabase() { return quoDatabase().IsOpen() || OpenQuoDatabase(); }

void CloseQuoDatabase() { quoDatabase().Close(); }

ClosedProductDatabase::ClosedProductDatabase() {
    // Has to be read before closing. It stays 0 when the database wasn't open.
    if (quoDatabase().IsOpen())
        GetMaxQuoNumber(lastNumber);
    CloseQuoDatabase();
}

ClosedProductDatabase::~ClosedProductDatabase() {
    if (OpenQuoDatabase())
        addNewSamples(lastNumber);
}

bool kiv_ExtractBlknameFromPathName(const QString& path, QString& blockName) {
    const qsizetype slash = std::max(path.lastIndexOf('\\'), path.lastIndexOf('/'));
    // A slash at the very start or at the end is refused as well. blockName is left alone then,
    // which shortDrawingName() relies on to give back the name as it is.
    if (slash < 1 || slash == path.size() - 1)
        return false;
    blockName = path.mid(slash + 1).toUpper();
    if (const qsizetype extension = blockName.indexOf(".DWG"); extension > 0)
        blockName.truncate(extension);
    return true;
}

// The way to an install root may pass a folder "lib" too, and a library may hold one.
QString libraryPlaceOf(const QString& name) {
    const auto written = [](QString path) { return path.replace('/', '\\').toUpper(); };
    const QString folder = "\\LIB\\", path = written(name);
    // A name under a known root is judged by what follows the root. With the root "C:\LIB\KIV",
    // "C:\LIB\KIV\PIC\A.DWG" gives an empty text; the search below would wrongly find the "LIB" of
    // the root. "$:\LIB\DESK\A1.DWG" gives "LIB\DESK\A1.DWG".
    for (const QString& root : {QString("$:"), written(installRoot())}) {
        if (path.startsWith(root + '\\'))
            return path.startsWith(root + folder) ? path.mid(root.size() + 1) : QString();
    }
    const qsizetype at = path.lastIndexOf(folder);
    return at > 0 ? path.mid(at + 1) : QString();
}

QString shortDrawingName(const QString& name) {
    QString block = name;
    kiv_ExtractBlknameFromPathName(name, block);
    return block;
}

void ReadQuoDataFromDb(QuoQueryKind kind, const QString& text, int number, std::vector<QuotationData>& rows) {
    importOlderFiles();
    rows = productsIn(selectProducts(kind, text, number));
}

void GetQuoClassList(QStringList& classes) {
    importOlderFiles();
    classes = {kCabinetClass, kScreenClass};
    // Names are compared case-folded, so "Desk" and "DESK" are listed once, in the spelling that
    // has the lowest number. The built-in names can go in unfolded, as their characters have no
    // case.
    QSet<QString> listed(classes.begin(), classes.end());
    CDBRecordset rows(quoDatabase(),
                      "SELECT [class] FROM ProductInfo GROUP BY [class] ORDER BY MIN([number])");
    for (; !rows.IsEOF(); rows.MoveNext()) {
        const QString name = rows.GetField(0).GetAsString();
        if (!listed.contains(name.toCaseFolded()))
            classes << name;
        listed << name.toCaseFolded();
    }
}

bool kiv_ReadQuoDatabyId(int number, std::unique_ptr<QuotationData>& record) {
    std::vector<QuotationData> rows;
    ReadQuoDataFromDb(QuoQueryKind::OfNumber, {}, number, rows);
    // Two rows with the same number count as not found, since nothing tells which one is meant.
    record = rows.size() == 1 ? std::make_unique<QuotationData>(rows.front()) : nullptr;
    return record != nullptr;
}

// Earlier releases gave the user's products numbers that samples of another class have by now.
bool readStoredProduct(const QuotationData& copy, std::unique_ptr<QuotationData>& current) {
    // Two products without an origin agree on it, so the class decides then.
    if (kiv_ReadQuoDatabyId(copy.number, current) &&
        (current->origin != copy.origin || !sameText(current->productClass, copy.productClass)))
        current.reset();
    return current != nullptr;
}

std::vector<QuotationData> cabinetProducts(const QString& code, const QString& type) {
    std::vector<QuotationData> cabinets;
    ReadQuoDataFromDb(QuoQueryKind::OfClass, kCabinetClass, 0, cabinets);
    std::erase_if(cabinets, [&](const QuotationData& cabinet) {
        return !sameText(cabinet.type, type) || !sameText(cabinet.cpbm, code);
    });
    return cabinets;
}

bool kiv_ReadCabDataFromDB(const QString& code, const QString& type, QuotationData& record) {
    const std::vector<QuotationData> found = cabinetProducts(code, type);
    // Without a match, record keeps what it held.
    if (!found.empty())
        record = found.front();
    return !found.empty();
}

bool AddQuoDataToDb(std::vector<QuotationData>& records) {
    SqlTransaction whole(quoDatabase());
    int last = 0;
    // The counter is caught up before it is read, or numbers that are in the table already could
    // be given again. An empty list counts as a failure.
    if (records.empty() || !whole.hasBegun() || !catchUpMaxQuoNumber() || !GetMaxQuoNumber(last))
        return false;
    // Fetches no rows, just the columns, which rowOfProduct() needs.
    const CDBRecordset table(quoDatabase(), "SELECT * FROM ProductInfo LIMIT 0");
    // An older table may lack this column. rowOfProduct() doesn't fill it, so table needn't be
    // read again after the change.
    if (table.IsOpen() && table.GetFieldIndex(kOriginColumn) < 0)
        quoDatabase().execute("ALTER TABLE ProductInfo ADD COLUMN " + kOriginColumn + " TEXT");
    std::vector<SqlRow> rows;
    int number = last;
    for (const QuotationData& record : records) {
        rows.push_back(rowOfProduct(record, table));
        rows.back().emplace_back("number", ++number);
        // Must stay the last value of its row, as back() is taken for the origin below.
        rows.back().emplace_back(kOriginColumn, QUuid::createUuid().toString(QUuid::WithoutBraces));
    }
    if (!table.IsOpen() || !quoDatabase().insertRows("ProductInfo", rows) || !SetMaxQuoNumber(number) ||
        !whole.commit())
        return false;
    // Done after the commit, so a failure leaves the records as they were. It counts in the same
    // order as above: from a counter of 135, two records get 136 and 137.
    for (size_t i = 0; i < records.size(); ++i) {
        records[i].number = ++last;
        records[i].origin = rows[i].back().second.toString();
    }
    return true;
}

bool AddOneQuoDataToDb(QuotationData& record) {
    std::vector records{record};
    const bool stored = AddQuoDataToDb(records);
    record = records.front();
    return stored;
}

bool UpdateQuoDataInDb(const QuotationData& record) {
    // The stored row tells that the number exists and which columns can be written.
    const CDBRecordset stored = selectProducts(QuoQueryKind::OfNumber, {}, record.number);
    return !stored.IsEOF() &&
           quoDatabase().updateRows("ProductInfo", "number", record.number, rowOfProduct(record, stored));
}

bool DeleteQuoDataInDb(int number) {
    // A DELETE that matches no row is no error in SQL, so the number is looked up first.
    return !selectProducts(QuoQueryKind::OfNumber, {}, number).IsEOF() &&
           quoDatabase().execute("DELETE FROM ProductInfo WHERE [number] = ?", {number});
}

bool DeleteQuoClassInDb(const QString& className) {
    return quoDatabase().execute("DELETE FROM ProductInfo " + isOfClass(className), {sqlText(className)});
}

bool RenameQuoClassInDb(const QString& oldName, const QString& newName) {
    // The new name belongs to the first "?", the old one to the "?" in isOfClass().
    return quoDatabase().execute("UPDATE ProductInfo SET [class] = ? " + isOfClass(oldName),
                                 {sqlText(newName), sqlText(oldName)});
}
