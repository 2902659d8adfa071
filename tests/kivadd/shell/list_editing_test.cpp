/*
 * Asks five management dialogs to delete a name and checks that the question beforehand counts the
 * records that would go too.
 */
#include "tests/support/test_root.h"

TEST_F(Installed, DeletingANameTellsHowManyRecordsGoWithIt) {
    const struct {
        QString manager;
        int records;
    } cases[] = {
        {"QuoDataLib\n[539] 產品類型=沙發 類型管理\n[622]", 4},
        {"MatPrice\n[530] 1193=人造板 庫名管理\n[622]", 29},
        {"ToBuyPartsLib\n[616] 類型管理\n[619]", 4},
        {"ParamUnit\n[605] 部件類型=Cabinet 類型管理\n[690]", 2},
        {"ProcessMode\n[724] 方案管理\n[741] 名稱=板式家具", 11},
    };
    for (const auto& [manager, records] : cases) {
        const QString question = QString("其中的 %1 項會一起刪除。\n是否真要刪除?").arg(records);
        // Answering no ends the script at the question, which is what matters here.
        const QString printed = run(manager + " 刪除\n[message] no");
        EXPECT_TRUE(printed.contains(question)) << printed.toStdString();
    }
}
