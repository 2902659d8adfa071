// Reading and converting the hardware catalogue, against the same statements sent to Qt directly.
//     bench/catalogue_bench

#include "partvault/catalogue/catalogue.h"
#include "partvault/catalogue/readers.h"
#include "partvault/conversion/conversion.h"
#include "partvault/item_list/item_list.h"
#include "platform/dialogs/driver.h"
#include "platform/editor/installation.h"
#include "platform/editor/modules.h"
#include "tests/support/built_files.h"

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QFile>
#include <QSqlQuery>
#include <QTemporaryDir>

namespace {

constexpr int kItems = 1000, kOldRecordSize = 1072;

struct AlwaysYes : DialogDriver {
    std::optional<QString> nextAnswer() override { return "[message] yes"; }
    void tell(const QString&) override {}
    void fail(const QString& reason) override { qFatal("%s", qPrintable(reason)); }
};

tagHwLabel labelOf(int item) { return {"偏心件", {}, QString("15x%1").arg(item)}; }

void refillBare(int count) {
    QSqlDatabase::database().transaction();
    QSqlQuery query("DELETE FROM BiasConnector");
    query.prepare("INSERT INTO BiasConnector ([名稱], [代號], [規格], [價格], [來源], [生產廠家], [說明], "
                  "d1, h1, d2, h2, d3, h3, [of]) VALUES (?,?,?,?,?,?,?,?,?,?,?,?,?,?)");
    for (int item = 0; item < count; ++item) {
        const tagHwLabel label = labelOf(item);
        for (const QVariant& value :
             QVariantList{label.m_partname, "", label.m_styleno, 0., 0, "", "", 0., 0., 0., 0., 0., 0., 0.})
            query.addBindValue(value);
        query.exec();
    }
    QSqlDatabase::database().commit();
}

void readAllBare(benchmark::State& state) {
    refillBare(kItems);
    for (auto _ : state) {
        QSqlQuery query;
        query.setForwardOnly(true);
        query.exec("SELECT [名稱], [代號], [規格], [生產廠家], [說明], [模型名], [來源], [價格], "
                   "d1, h1, d2, h2, d3, h3, [of] FROM BiasConnector");
        std::vector<BiasConnectorData> items;
        while (query.next()) {
            BiasConnectorData& item = items.emplace_back();
            int column = 0;
            for (QString* text :
                 {&item.name, &item.code, &item.specification, &item.maker, &item.description, &item.model})
                *text = query.value(column++).toString();
            item.source = query.value(column++).toInt();
            for (double* size :
                 {&item.price, &item.d1, &item.h1, &item.d2, &item.h2, &item.d3, &item.h3, &item.of})
                *size = query.value(column++).toDouble();
        }
        benchmark::DoNotOptimize(items);
    }
}

void readAll(benchmark::State& state) {
    refillBare(kItems);
    for (auto _ : state) {
        std::vector<BiasConnectorData> items;
        ReadHwLibData(items);
        if (items.size() != kItems)
            state.SkipWithError("items are missing");
    }
}

// The form without sizes remembers nothing: each call asks the database.
void findByLabel(benchmark::State& state) {
    const int count = int(state.range(0));
    refillBare(count);
    HwCommonData item;
    for (auto _ : state) {
        if (!ReadHwLibData("BiasConnector", labelOf(count - 1), item))
            state.SkipWithError("not found");
    }
}

// What a fitting does at every rebuild.
void findAgain(benchmark::State& state) {
    refillBare(kItems);
    BiasConnectorData item;
    for (auto _ : state) {
        if (!ReadHwLibData(labelOf(1), item))
            state.SkipWithError("not found");
    }
}

// Reading a table into the manager's list, and its first picture.
void showTable(benchmark::State& state) {
    refillBare(int(state.range(0)));
    ItemList list(hwDatabase(), {"Id"});
    list.resize(900, 400);
    for (auto _ : state) {
        list.bind({"BiasConnector"});
        benchmark::DoNotOptimize(list.grab());
    }
}

void convertBare(benchmark::State& state) {
    for (auto _ : state)
        refillBare(kItems);
}

void convert(benchmark::State& state) {
    QByteArray records(kItems * kOldRecordSize, 0);
    for (int item = 0; item < kItems; ++item) {
        const tagHwLabel label = labelOf(item);
        auto* texts = reinterpret_cast<QChar*>(records.data() + item * kOldRecordSize);
        std::ranges::copy(label.m_partname, texts);
        std::ranges::copy(label.m_styleno, texts + 200);
    }
    QFile file(GetModuleFolder() + "kivdat/BiasData.lib");
    for (auto _ : state) {
        state.PauseTiming();
        file.open(QIODevice::WriteOnly);
        file.write(records);
        file.close();
        state.ResumeTiming();
        if (!ConvertLegacyHardwareLibrary() || file.exists())
            state.SkipWithError("not converted");
    }
}

} // namespace

BENCHMARK(readAllBare)->Unit(benchmark::kMillisecond);
BENCHMARK(readAll)->Unit(benchmark::kMillisecond);
BENCHMARK(findByLabel)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(findAgain)->Unit(benchmark::kMicrosecond);
BENCHMARK(showTable)->Arg(100)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(convertBare)->Unit(benchmark::kMillisecond);
BENCHMARK(convert)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    const QTemporaryDir root;
    AlwaysYes user;
    setDialogDriver(&user);
    if (!prepareRoot(root.path(), dataFolder(), moduleFolder()) || !acedArxLoad("kivadd.arx"))
        return 1;
    QSqlDatabase::addDatabase("QSQLITE").setDatabaseName(catalogueName());
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    unloadModules();
}
