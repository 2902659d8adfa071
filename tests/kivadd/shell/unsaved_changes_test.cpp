// A dialog that would lose changes asks before it closes, and asks nothing when there are none any more.

#include "tests/support/full_disk.h"
#include "tests/support/test_root.h"

namespace {

// The change and the step that takes it back are answers for the dialog with this number. They may
// go on into further dialogs, whose lines bring their own numbers.
struct Editor {
    QString command, number, change, takenBack;
    bool isOfFile = false; // which OK writes
};

class UnsavedChanges : public Installed {
protected:
    static bool asks(const Editor& editor, const QStringList& steps) {
        QString script = editor.command + '\n';
        // Cancel is added as the last step, so every script ends by trying to leave without
        // saving.
        for (const QString& step : steps + QStringList{"Cancel"})
            script += editor.number + ' ' + step + '\n';
        // The yes gives up the changes, so the files stay as they were and the next call starts
        // from the same state. Whether there was a question is read from the output.
        return run(script + "[message?] yes").contains("還沒有保存");
    }
};

TEST_F(UnsavedChanges, AreAskedForOnlyWhileThereAreAny) {
    const QString areas = "[file] " + path("areas.txt"), boards = "[file] " + path("boards.dat");
    // The second floor gives the quotation dialog something to move the first one past.
    write("areas.txt", "QuotationData Version=1\r\n1F^A^1^\r\n2F^A^1^\r\n1F^B^1^\r\n");
    run("ReportNoDwg\n[166] 增加\n[167] 名稱=前 OK\n[166] OK\n" + boards);
    run("GeneralBd\n[162] OK\n0,0\nBoardMat\n$-1\n<enter>\n[152] 增加\n"
        "[154] 1060=纖維板 1141:7 OK\n[152] Next\n[153] Finish");
    const QString remove = "刪除\n[message] yes";
    const Editor editors[] = {
        {"MatPrice", "[530]", "入庫\n[535] 名稱=新 類型=膠合板 厚度(mm)=18 OK", remove, true},
        {"CurrentMat", "[626]", "從原材料庫中選擇\n[530] 材料:1 OK", remove + "\n[626] 材料^價格", true},
        {"PaintGlueUnit", "[678]", "單位=#2", "單位=#1", true},
        {"PriceList\n$-1\n<enter>", "[621]", "選擇油漆\n[626] 材料=聚氨酯底漆 OK", "刪除油漆\n[message] yes"},
        {"DetailTable\n[明細表生成] OK\n$-1", "[617]",
         "種類=#2 附加=on 選擇\n[外購件庫] 1131=包裝與輔料 1054=防撞膠粒 OK\n[外購件數量] 數量=24 OK",
         "刪除\n[message] yes"},
        {"ReportNoDwg\n[166] 打開\n" + boards, "[166]", "增加\n[167] 名稱=新 OK", remove, true},
        {"BoardNameCode\n$-1", "[1591]", "代號修改\n[180] 1136=7 OK", "代號修改\n[180] 1136=\"\" OK"},
        {"ParamUnit", "[605]", "復制\n[復制參數化部件] 新名稱=新 OK", remove, true},
        {"ParamUnit\n[605] 類型管理", "[690]", "新增類型\n[參數化部件類型] 類型=新 OK", remove},
        {"CreateQuoReport1\n[388] 瀏覽\n" + areas + "\n[388] 樓層=1F 區域=C OK", "[135]",
         "選擇\n[539] 產品類型=配件 產品:1 OK\n[產品數量] 數量=2 OK", remove},
        {"OutputQuoData\n[129] 瀏覽\n" + areas, "[129]", "樓層=1F 樓層下移", "樓層上移", true},
    };
    for (const Editor& editor : editors) {
        SCOPED_TRACE((editor.command + editor.number).toStdString());
        EXPECT_FALSE(asks(editor, {}));
        EXPECT_TRUE(asks(editor, {editor.change}));
        // Undoing a change by hand must count as no change, so a mere flag set at the first edit
        // wouldn't pass.
        EXPECT_FALSE(asks(editor, {editor.change, editor.takenBack}));
        if (!editor.isOfFile)
            continue;
        // The OK fails to save and the dialog stays open with its changes, so the Cancel after it
        // still has to ask. The disk is full until the end of this round only, and the next editor
        // can write again.
        const FullDisk full(10);
        EXPECT_TRUE(asks(editor, {editor.change, "OK"})) << "it couldn't be saved";
    }
}

} // namespace
