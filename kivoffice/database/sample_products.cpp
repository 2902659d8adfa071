/*
 * Makes the database that a new installation starts with, and finds the samples that an existing
 * one hasn't been given yet. The script is the one source: it creates databases, and its note
 * tells the number of the last sample. samplesNewTo() compares a freshly made database with the
 * existing one; noteAllSamples() belongs after its result has been stored, as the note ends the
 * search.
 */
#include "kivoffice/database/sample_products.h"

#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/database/product_rows.h"
#include "platform/leading_number.h"
#include "platform/sql/sql_script.h"

#include <QTemporaryDir>

#include <algorithm>

namespace {

// Serves to read the note, to find it in the script and, with a value added, to write it.
const QString kNote = "PRAGMA user_version", kAllProducts = "SELECT * FROM ProductInfo ORDER BY [number]";

QStringList sampleScript() {
    QStringList script;
    kiv_ReadStringFile("Quotation.sql", script);
    return script;
}

int lastSample() {
    const QStringList notes = sampleScript().filter(kNote);
    return notes.isEmpty() ? 0 : leadingInteger(notes.last().section('=', 1).trimmed());
}

int notedIn(CDatabase& database) { return CDBRecordset(database, kNote).GetField(0).GetAsInt(); }

std::vector<QuotationData> allSamples() {
    // Declared before the database, so it is destroyed after it and the folder goes last.
    const QTemporaryDir folder;
    const QString path = folder.filePath("samples.mdb");
    CDatabase samples;
    if (!createSampleDatabase(path) || !OpenOdbcDatabase(path, samples))
        return {};
    return productsIn(CDBRecordset(samples, kAllProducts));
}

// Earlier releases ended with these and didn't note it. The user's own products went on from there, so the
// first of them tells which it was, unless that is a sample he has changed.
int lastSampleOfOlder(CDatabase& database, const std::vector<QuotationData>& samples,
                      const std::vector<QuotationData>& products) {
    // With a counter of 60, samples up to 20 and a user's product 21, last falls to 20. Had the
    // user changed sample 18, last would fall to 17, but seen stays 20 and the result is still 20.
    int last = CDBRecordset(database, "SELECT MAX(MaxNumber) FROM MaxNum").GetField(0).GetAsInt(), seen = 0;
    for (const QuotationData& product : products) {
        const auto sample = std::ranges::find(samples, product.number, &QuotationData::number);
        if (sample != samples.end() &&
            (sameText(sample->cpbm, product.cpbm) || sameText(sample->name, product.name)))
            seen = std::max(seen, product.number);
        else
            last = std::min(last, product.number - 1);
    }
    for (const int end : {25, 20, 18, 15}) {
        if (std::max(last, seen) >= end)
            return end;
    }
    // Too few for any of these ends: the database counts as complete and gets no samples.
    return lastSample();
}

} // namespace

bool createSampleDatabase(const QString& path) { return createDatabaseFromScript(path, sampleScript()); }

bool mayLackSamples(CDatabase& database) { return database.IsOpen() && notedIn(database) < lastSample(); }

std::vector<QuotationData> samplesNewTo(CDatabase& database) {
    std::vector<QuotationData> samples = allSamples();
    const std::vector<QuotationData> products = productsIn(CDBRecordset(database, kAllProducts));
    const int noted = notedIn(database);
    const int known = noted > 0 ? noted : lastSampleOfOlder(database, samples, products);
    std::erase_if(samples, [&](const QuotationData& sample) {
        return sample.number <= known || std::ranges::any_of(products, [&](const QuotationData& product) {
                   return sameText(product.cpbm, sample.cpbm) ||
                          (!sample.dwgname.isEmpty() &&
                           sameText(shortDrawingName(product.dwgname), sample.dwgname));
               });
    });
    return samples;
}

bool noteAllSamples(CDatabase& database) {
    return database.execute(kNote + " = " + QString::number(lastSample()));
}
