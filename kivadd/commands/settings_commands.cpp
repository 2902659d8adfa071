/*
 * Puts up a tabbed sheet over a copy of the system parameters and passes that copy to
 * changeSystemParameters only when the sheet ends with OK. The pages bind their controls to fields
 * of this one copy, so they share it, and a cancelled sheet leaves the real parameters as they
 * were. Two commands open the same sheet at different pages. A further command greys menu entries
 * whose names are read from a text file.
 */
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/text_files.h"
#include "platform/dialogs/dialog.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/commands.h"

// The sheet in which the user changes the system parameters. Controls are named by the keys of their values.

namespace {

// The controls keep working on the fields of p after the constructor has returned, so p has to
// outlive the page.
struct CPage1 : Dialog {
    explicit CPage1(tagParamSet& p) : Dialog(1570, "開料余量控制") {
        label("以下余量為某一方向的總余量, 不是單邊余量");
        columns(column(group("中纖板等基材開料余量", row(label("長向:"), edit("BdLtol", p.BdLtol)),
                             row(label("寬向:"), edit("BdWtol", p.BdWtol))),
                       group("木皮等面材開料余量", row(label("長向:"), edit("SkinLtol", p.SkinLtol)),
                             row(label("寬向:"), edit("SkinWtol", p.SkinWtol)))),
                column(group("封邊木方開料余量", row(label("長向:"), edit("CubeLtol", p.CubeLtol)),
                             row(label("寬向(板厚向):"), edit("CubeWtol", p.CubeWtol)),
                             row(label("厚向(板面方向):"), edit("CubeHtol", p.CubeHtol))),
                       group("封邊線條開料余量", row(label("長向:"), edit("LineLtol", p.LineLtol)),
                             row(label("寬向(板厚向):"), edit("LineWtol", p.LineWtol)),
                             row(label("厚向(板面方向):"), edit("LineHtol", p.LineHtol)))));
    }
};

struct CPage2 : Dialog {
    explicit CPage2(tagParamSet& p) : Dialog(119, "其它") {
        group("以下操作時附著物跟隨", check("Move_Follow", "板移動", p.Move_Follow),
              check("Dist_Follow", "改板間距", p.Dist_Follow),
              check("FaceFix_Follow", "任意面定位", p.FaceFix_Follow),
              check("Justify_Follow", "板對齊", p.Justify_Follow));
        group("顯示大小", row(label("板邊號:"), edit("EdgeNo_Size", p.EdgeNo_Size)),
              row(label("板面方向箭頭:"), edit("Arrow_Size", p.Arrow_Size)),
              row(label("拆裝圖拆裝間距:"), edit("Assemble_Ratio", p.Assemble_Ratio).range(0, 3000)));
        check("Dynamic_Select", "動態選板", p.Dynamic_Select);
        check("ShowTip", "對話框中顯示提示信息", p.ShowTip);
        check("Dwg2d", "插入圖庫時,只插入平面圖標", p.Dwg2d);
        check("Fs2d", "生成屏風時,只生成平面圖標", p.Fs2d);
        check(
            "m_bHwSimple",
            "安裝螺釘/偏心件等五金件時采用簡單模型\n(可以提高運行速度,需要時可以用屬性編輯改為真實立體模型)",
            p.m_bHwSimple);
    }
};

struct CPage3 : Dialog {
    explicit CPage3(tagParamSet& p) : Dialog(1572, "櫥柜設置") {
        check("Cabasse_Fix", "智能定位櫥柜配件插入時選擇台面板進行定位", p.Cabasse_Fix);
        check("Cabasse_Autohole", "櫥柜配件插入時自動開孔", p.Cabasse_Autohole);
        check("Cabasse_ModSize", "更換單元/配件時按更換前的尺寸", p.Cabasse_ModSize);
        check("Cab_Group", "系統默認單元編組", p.Cab_Group);
        check("Cab_Simple", "對系統默認單元，只生成簡單框架", p.Cab_Simple);
    }
};

// Keeps the reference to the edited set, unlike the other pages, because onLeave has to compare
// the three sort priorities once the controls have been read back.
struct CPage4 : Dialog {
    tagParamSet& p;

    explicit CPage4(tagParamSet& p) : Dialog(763, "板件統計報表"), p(p) {
        // The position in this list is the number that gets stored, and onLeave relies on the
        // first entry, 0, meaning "not sorted". Reordering the texts would change the meaning of
        // stored parameters.
        const QStringList priorities = {"不排序", "優先級最高", "優先級居中", "優先級最低"};
        group("板件排序", row(label("代號:"), choice("BdCodeSort", p.BdCodeSort, priorities)),
              row(label("名稱:"), choice("BdNameSort", p.BdNameSort, priorities)),
              row(label("規格:"), choice("BdSpecsSort", p.BdSpecsSort, priorities)));
        group("以下各項相同的板件合并", check("BdCodeUnion", "代號相同", p.BdCodeUnion),
              check("BdNameUnion", "名稱相同", p.BdNameUnion),
              check("BdSpecsUnion", "規格相同", p.BdSpecsUnion));
        check("AskForSelect2D", "統計時提示選擇二維平面板件", p.AskForSelect2D);
    }

    bool onLeave() override {
        // Zero is exempt, since several columns may stay unsorted together. Priorities 0, 0, 1
        // pass, while 2, 2, 0 are refused.
        const auto equal = [](int a, int b) { return a > 0 && a == b; };
        // The comparison below looks at p and not at the controls, so what the user typed must be
        // brought into p first.
        if (!updateData())
            return false;
        if (!equal(p.BdCodeSort, p.BdNameSort) && !equal(p.BdNameSort, p.BdSpecsSort) &&
            !equal(p.BdSpecsSort, p.BdCodeSort))
            return true;
        messageBox("板件統計排序優先級不能相同,\n否則得不到正確的排序結果,請修改!");
        return false;
    }
};

struct CPage5 : Dialog {
    explicit CPage5(tagParamSet& p) : Dialog(151, "板件規格模式") {
        const char* ways[] = {"各塊板采用自己特有的規格計算方式(用屬性編輯來設定)",
                              "所有板件采用<系統默認(LxWxH)>方式",
                              "所有板件采用<木紋x非木紋x厚>方式",
                              "所有板件采用<非木紋x木紋x厚>方式",
                              "所有板件采用<較大x較小x厚>方式",
                              "所有板件采用<較小x較大x厚>方式"};
        // Each button gets its own id, AllBdSpecsType0 to AllBdSpecsType5, but all six share one
        // field. The order of the texts therefore has to stay in step with the stored number.
        for (int i = 0; i < int(std::size(ways)); ++i)
            radio("AllBdSpecsType" + QString::number(i), ways[i], p.AllBdSpecsType);
    }
};

struct CSetSheet : Sheet {
    // Must stay declared before the pages: members are built in the order of declaration, and each
    // page takes references into this set.
    tagParamSet values = systemParameters();
    CPage1 allowances{values};
    CPage3 kitchen{values};
    CPage4 statistics{values};
    CPage5 specification{values};
    CPage2 others{values};

    explicit CSetSheet(int page) : Sheet("系統參數設定") {
        // The order of these calls gives the pages their numbers, counted from 0, which the
        // commands pass to editParameters. A page inserted before the kitchen page would shift the
        // number that cmd_Cab_SetPara needs.
        addPage(allowances);
        addPage(kitchen);
        addPage(statistics);
        addPage(specification);
        addPage(others);
        setActivePage(page);
    }
};

} // namespace

static void editParameters(int page) {
    CSetSheet sheet(page);
    if (sheet.exec() == Dialog::OK)
        changeSystemParameters(sheet.values);
}

void cmd_SetPara() { editParameters(0); }
// Page 1 is the kitchen page, the second one that CSetSheet adds.
void cmd_Cab_SetPara() { editParameters(1); }

// Greys the entries of the menu "Room" that the file names.
void cmd_MenuCtrl() {
    QStringList ids;
    kiv_ReadStringFile("menuid.txt", ids);
    for (const QString& id : ids) {
        // Blank lines are passed over, because they would give a menu command without an entry
        // name. A line " ABC " becomes "GRoom.ABC=~", where "=~" greys the entry.
        if (!id.trimmed().isEmpty())
            acedMenuCmd("GRoom." + id.trimmed() + "=~");
    }
}
