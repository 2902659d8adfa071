// Four times the products cost at most five times as much.
//     bench/products_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/shell/text_files.h"
#include "kivoffice/database/product_database.h"

namespace {

constexpr int kMany = 10000, kFew = 2500;

// Leaves the class "量產" with so many products in no order.
double importProducts(int count) {
    QStringList lines;
    for (int i = 0; i < count; ++i)
        lines << QString("桌%1^T%2^1400x700^白^張^%2^木^^^量產^0^").arg(qHash(i)).arg(qHash(i) % 9973);
    double least = std::numeric_limits<double>::max();
    for (int attempt = 0; attempt < 3; ++attempt) {
        DeleteQuoClassInDb("量產");
        kiv_WriteStringFile("FsQuoDat.lib", lines);
        QStringList classes;
        least = std::min(least, costOf([&] { GetQuoClassList(classes); }, 1));
        if (!classes.contains("量產"))
            qFatal("nothing was imported");
    }
    return least;
}

double openAndSort(int count) {
    importProducts(count);
    return costOf([] { run("QuoDataLib\n[539] 產品類型=量產 產品^名稱 產品^單價 產品^單價 Cancel"); });
}

} // namespace

void addTargets() {
    addTarget("importing", 5, [] { return Costs{importProducts(kMany), importProducts(kFew)}; });
    addTarget("openingAndSorting", 5, [] { return Costs{openAndSort(kMany), openAndSort(kFew)}; });
}
