#include "kivedit/processes/schemes.h"
#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

class Schemes : public Installed {
protected:
    // "a:1" is a step 1 of scheme a.
    void install(const QStringList& steps) const {
        QString text = "any header\n";
        for (QString step : steps)
            text += step.replace(':', '^') + "^自定義^^規格尺寸^^^^無條件^\n";
        write("kivdat/ProcMode.Dat", text.toUtf8());
    }
    static QString stored() {
        std::vector<tagProcData> schemes;
        ReadProcModes(schemes);
        QStringList texts;
        for (const tagProcData& scheme : schemes) {
            texts << scheme.name + ':';
            for (const tagOneProcData& step : scheme.steps)
                texts.last() += step.name;
        }
        return texts.join(' ');
    }
};

TEST_F(Schemes, LinesOfOneNameMustFollowEachOther) {
    install({"a:1", "A:2", "too:many:fields", "a:3", "b:4", "a:5", "few"});
    EXPECT_EQ(stored(), "a:123 b:4 a:5");
}

TEST_F(Schemes, StepsAreAddedMovedAndDeletedAsTheListShowsThem) {
    const std::pair<QString, QString> cases[] = {
        {"方案=b 增加工序\n[739] 工序名稱=x OK", "a:12 b:3x a:4"},
        {"方案=b 增加工序\n[739] 工序名稱=x 工序號=1 OK", "a:12 b:x3 a:4"},
        {"方案=a 工序:3 修改工序\n[739] 工序號=1 OK", "a:412 b:3"},
        {"方案=a 工序:3 刪除工序\n[message] yes", "a:12 b:3"},
        {"方案=b 工序:1 刪除工序\n[message] yes", "a:124"},
        {"方案=b 工序:1 刪除工序\n[message] yes\n[724] 增加工序\n[739] 工序名稱=x OK\n"
         "[724] 增加工序\n[739] 工序名稱=y OK",
         "a:12 b:xy a:4"},
        {"方案=b 修改工序 刪除工序", "a:12 b:3 a:4"},
    };
    for (const auto& [answers, schemes] : cases) {
        install({"a:1", "a:2", "b:3", "a:4"});
        run("ProcessMode\n[724] " + answers + "\n[724] OK");
        EXPECT_EQ(stored(), schemes) << answers.toStdString();
    }
}

TEST_F(Schemes, TheManagerCopiesRenamesAndDeletes) {
    const QString longName(40, 'n');
    const std::pair<QString, QString> cases[] = {
        {"復制\n[工藝編制方案] 方案=c OK\n[741] OK\n[724] 增加工序\n[739] 工序名稱=x OK", "a:1 b:2 c:1x"},
        {"修改\n[工藝編制方案] 方案=z OK\n[741] OK", "z:1 b:2"},
        {"修改\n[工藝編制方案] 方案=B OK\n[741] OK", "a:1 b:2"},
        {"刪除\n[message] yes\n[741] OK", "b:2"},
        {"刪除\n[message] yes\n[741] Cancel", "a:1 b:2"},
        {"新方案\n[工藝編制方案] 方案=c OK\n[741] OK", "a:1 b:2"},
        {"新方案\n[工藝編制方案] 方案=" + longName + " OK\n[741] OK\n[724] 增加工序\n[739] 工序名稱=x OK",
         "a:1 b:2 " + longName.left(29) + ":x"},
    };
    for (const auto& [answers, schemes] : cases) {
        install({"a:1", "b:2"});
        run("ProcessMode\n[724] 方案=a 方案管理\n[741] " + answers + "\n[724] OK");
        EXPECT_EQ(stored(), schemes) << answers.toStdString();
    }
    EXPECT_TRUE(run("ProcessMode\n[724] 方案? OK").contains("方案=" + longName.left(29)));
    install({"a:1"});
    EXPECT_TRUE(run("ProcessMode\n[724] 方案? OK").contains("方案=標准方案"));
}

TEST_F(Schemes, AfterTheManagerTheOneThatItMadeIsChosenOrStays) {
    const std::pair<QString, QString> cases[] = {
        {"刪除\n[message] yes", "標准方案"},
        {"修改\n[工藝編制方案] 方案=z OK", "標准方案"},
        {"復制\n[工藝編制方案] 方案=c OK", "c"},
        {"新方案\n[工藝編制方案] 方案=c OK", "c"},
        {"1054=b", "a"},
        {"1054=b 刪除\n[message] no", "b"},
    };
    for (const auto& [answers, chosen] : cases) {
        install({"a:1", "b:2"});
        EXPECT_TRUE(
            run("ProcessMode\n[724] 方案=a 方案管理\n[741] " + answers + "\n[741] OK\n[724] 方案? Cancel")
                .contains("方案=" + chosen))
            << answers.toStdString();
    }
}

TEST_F(Schemes, AFileThatCannotBeWrittenHoldsUpOnlyChanges) {
    install({"a:1", "b:2"});
    const FullDisk disk(10);
    EXPECT_TRUE(run("ProcessMode\n[724] OK").contains("無法生成文件"));
    EXPECT_TRUE(run("ProcessMode\n[724] 方案=a 工序:1 刪除工序\n[message] yes\n[724] OK\n[724] Cancel")
                    .contains("無法生成文件"));
    EXPECT_EQ(stored(), "a:1 b:2");
}

TEST_F(Schemes, AStepStoresOnlyWhatItsTypeAndFormUse) {
    const std::pair<QString, QString> cases[] = {
        {"長=20 寬=10.04 材料=膠 工藝要求=平", "自定義^^公式尺寸^20*10*0^膠^平^無條件^"},
        {"長=20 1485=直接給定尺寸 1260=2x3 1009=有銑槽", "自定義^^直接給定尺寸^2x3^^^有銑槽^"},
        {"1485=直接給定尺寸 1260=2x3 1485=規格尺寸", "自定義^^規格尺寸^^^^無條件^"},
        {"長=20 1009=有面材 標准工序", "標准^開料^自動計算^^^^無條件^"},
        {"工藝要求=a^b OK\n[739] 工藝要求=b", "自定義^^公式尺寸^0*0*0^^b^無條件^"},
    };
    for (const auto& [answers, fields] : cases) {
        install({"a:1"});
        run("ProcessMode\n[724] 方案=a 增加工序\n[739] 工序名稱=x " + answers + " OK\n[724] OK");
        const QByteArray written = read("kivdat/ProcMode.Dat");
        EXPECT_TRUE(written.startsWith("Processs Mode DataVersion = 1\n"));
        EXPECT_EQ(QString(written).section('\n', 2), "a^x^" + fields + '\n');
        run("ProcessMode\n[724] 工序:2 修改工序\n[739] OK\n[724] OK");
        EXPECT_EQ(read("kivdat/ProcMode.Dat"), written) << "opening a step changes it";
    }
}

TEST_F(Schemes, CancelDropsAllChanges) {
    install({"a:1"});
    EXPECT_TRUE(run("ProcessMode\n[724] 方案=a 工序:1 刪除工序\n[message] yes\n[724] Cancel\n"
                    "ProcessMode\n[724] 方案? Cancel")
                    .contains("方案=標准方案"));
    EXPECT_EQ(stored(), "a:1");
}
