#include "kivoffice/quotation/statistics_file.h"
#include "tests/kivoffice/quotation/statistics.h"

using StatisticsFile = Statistics;

TEST_F(StatisticsFile, OlderLinesEndEarly) {
    const QString start = "1F^A^3^15.9^ desk ^T^S^C^個^12.5^M^E^D^K";
    store({start, start + "^c.jpg", start + "^c.jpg^f.jpg", start + "^c.jpg^f.jpg^N1",
           start + "^c.jpg^f.jpg^N1^more"});
    QStringList seen;
    for (const auto& [p, quantity] : ReadQuotationStatistics(file).LoadAreaItems("1f", "a"))
        seen << QString("%1 %2 %3 %4|%5|%6")
                    .arg(quantity)
                    .arg(p.number)
                    .arg(p.name, p.colorpic, p.framepic, p.cpbm);
    EXPECT_EQ(seen, (QStringList{"3 15 desk c.jpg||", "3 15 desk c.jpg|f.jpg|", "3 15 desk c.jpg|f.jpg|N1",
                                 "3 15 desk c.jpg|f.jpg|"}));
}

TEST_F(StatisticsFile, FloorsAndAreasComeInTheOrderOfTheirFirstLine) {
    store({line("2F^Hall^1", "a"), line("1F^Hall^1", "b"), "stray^text", line("2f^Office^1", "c"),
           line("2f^HALL^1", "d")});
    const QuotationStatistics statistics = ReadQuotationStatistics(file);
    ASSERT_EQ(statistics.floors.size(), 2u);
    EXPECT_EQ(statistics.floors[0].floor, "2F");
    EXPECT_EQ(statistics.floors[0].areas, (QStringList{"Hall", "Office"}));
    EXPECT_EQ(statistics.floors[1].areas, QStringList{"Hall"});
    EXPECT_EQ(statistics.BuildStatisticsLines(),
              (QStringList{kHeader, line("2F^Hall^1", "a"), line("2f^HALL^1", "d"), line("2f^Office^1", "c"),
                           line("1F^Hall^1", "b")}));
}

TEST_F(StatisticsFile, NoTextOfAProductShiftsTheFieldsOfItsLine) {
    QuotationStatistics statistics;
    statistics.addItems("1F", "A",
                        {{{.cpbm = "N1", .name = "a^b", .unitprice = 2.345, .explain = "one\r\ntwo"}, 3}});
    ASSERT_TRUE(WriteLinesToFile(statistics.allLines(), file));
    EXPECT_EQ(linesOf(file), (QStringList{kHeader, "1F^A^3^0^a＾b^^^^^2.35^^one two^^^^^N1"}));
}
