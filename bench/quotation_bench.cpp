// Counting placed products and writing their quotation: 10,000 against 2,500.
//     bench/quotation_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/settings_store.h"
#include "kivoffice/quotation/statistics_file.h"
#include "platform/editor/paths.h"

#include <QFile>

namespace {

// Four drawings; every third reference carries its product's number.
void furnish(int count) {
    const std::pair<QString, int> kinds[] = {
        {"辦公桌\\辦公桌1600", 3}, {"辦公椅\\職員椅", 7}, {"文件柜\\文件柜900", 8}, {"文件柜\\活動柜400", 9}};
    run("NEW");
    for (const auto& kind : kinds)
        run("LIBINSERT\n辦公家具\\" + kind.first + "\n0,0\n0");
    const AcDbObjectIdArray first = AcDbDatabase::working().entities();
    for (int i = int(first.size()); i < count; ++i) {
        const AcDbObjectId copy = kiv_ARX_CloneEntity(
            first[i % 4], AcGeMatrix3d::translation({i % 100 * 2000.0, i / 100 * 2000.0, 0}));
        if (i % 3 == 0)
            kiv_WriteQuoXdata(copy, kinds[i % 4].second);
    }
    run("SAVEAS\n" + installRoot() + "/office.dxf");
}

double costOfPass(int products) {
    furnish(products);
    return costOf([] {
        QFile::remove(installRoot() + "/OFFICE.txt");
        run("CreateQuoReport\nall\n[388] 樓層=1F 區域=A OK\n[135] OK\n[1605] 退出");
    });
}

// Twenty lines to an area, ten areas to a floor; no two lines of an area follow each other.
double costOfOutput(int lines, const QString& answers) {
    QuotationStatistics statistics;
    for (int i = 0; i < lines; ++i) {
        const int area = i % (lines / 20);
        const QuotationData product{.cpbm = QString::number(i),
                                    .name = "職員椅",
                                    .unitprice = 100 + i * 0.01,
                                    .explain = "氣壓升降",
                                    .colorpic = "D:\\KIV\\LIB\\辦公家具\\辦公椅\\職員椅.jpg"};
        statistics.addItems(QString::number(area / 10), QString::number(area), {{product, 2}});
    }
    const QString file = installRoot() + "/project.txt";
    WriteLinesToFile(statistics.allLines(), file);
    kiv_W("CQuoOutPutDlg", "m_sFileName", file);
    return costOf([&] { run("NEW\nOutputQuoData\n[129] " + answers); });
}

void addOutput(const char* name, const QString& answers) {
    addTarget(name, 5, [=] { return Costs{costOfOutput(10000, answers), costOfOutput(2500, answers)}; });
}

} // namespace

void addTargets() {
    addTarget("StatisticsPass", 5, [] { return Costs{costOfPass(10000), costOfPass(2500)}; });
    addOutput("Saving", "OK");
    addOutput("Workbook", "1008\n[file] cancel\n[129] Cancel");
    addOutput("WorkbookWithoutPictures", "顯示圖片=off 1008\n[file] cancel\n[129] Cancel");
    addOutput("DrawnTables", "1009\n[message] no\n[1606] OK\n0,0");
}
