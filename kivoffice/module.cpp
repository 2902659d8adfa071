/*
 * Connects the module to the host through one entry point. Loading the module adds the menu,
 * registers commands and parts and opens the product database; unloading closes that again.
 * Loading a drawing prepares the drawing itself, which can happen many times in between. The two
 * tables feed different paths: commands are registered once, while the LISP functions are served
 * from the messages.
 */
#include "kivadd/module.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/attribute_commands.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/placing/library_plugins.h"
#include "kivoffice/quotation/furniture_list.h"
#include "kivoffice/quotation/statistics_pass.h"
#include "kivoffice/screens/columns/column.h"
#include "kivoffice/screens/runs/fold_screen.h"
#include "kivoffice/screens/units/single_unit.h"
#include "platform/drawing/database.h"
#include "platform/host/host.h"

// The office module's start: its commands, the product database, and what the library of drawings calls.

static const std::vector<func_entry> commands = {
    KIV_COMMAND(FoldScr2, "屏風", "屏風設計與布置"),
    KIV_COMMAND(FsDeskBdFix, "屏風", "桌板布置"),
    KIV_COMMAND(ModifyFs2, "屏風", "同時修改多塊屏風"),
    KIV_COMMAND(FsStyleno, "屏風", "屏風款式管理"),
    KIV_COMMAND(FsStyCol, "屏風", "連接柱管理"),
    KIV_COMMAND(FsColoumDef, "屏風", "定義連接柱"),
    KIV_COMMAND(Line_FixFs2, "屏風的裝配", "直線連接"),
    KIV_COMMAND(LineFix_NoClm, "屏風的裝配", "直線連接(無柱)"),
    KIV_COMMAND(L_FixFs2, "屏風的裝配", "L形連接"),
    KIV_COMMAND(Lnot90_Fs2, "屏風的裝配", "非90度L形連接"),
    KIV_COMMAND(T_FixFs2, "屏風的裝配", "T形連接"),
    KIV_COMMAND(Cross_FixFs2, "屏風的裝配", "十字連接"),
    KIV_COMMAND(Star_FixFs2, "屏風的裝配", "星形連接"),
    KIV_COMMAND(AddEndColoum, "屏風的裝配", "加端柱"),
    KIV_COMMAND(FsFix, "屏風的裝配", "整排屏風:一端接到空位"),
    KIV_COMMAND(Cross_FsFix, "屏風的裝配", "整排屏風:在空位十字相交"),
    KIV_COMMAND(FsBuild2d3d, "屏風的顯示", "生成立體與平面"),
    KIV_COMMAND(FsBuild2d, "屏風的顯示", "只生成平面"),
    KIV_COMMAND(ShowFsFace1Face2, "屏風的顯示", "顯示面1與面2"),
    KIV_COMMAND(FsTransToPlan, "", "在平面視窗中隱藏屏風的立體"),
    KIV_COMMAND(Product2dTo3d, "", "平面轉立體"),
    KIV_COMMAND(Product3dTo2d, "", "立體轉平面"),
    KIV_COMMAND(QuoDataLib, "報價", "產品資料庫"),
    KIV_COMMAND(fsdata, "報價", "屏風單元的產品資料"),
    KIV_COMMAND(CreateQuoReport, "報價", "統計圖中的家具"),
    KIV_COMMAND(CreateQuoReport1, "報價", "手工報價"),
    KIV_COMMAND(ModifyQuoData, "報價", "修改產品的報價數據"),
    KIV_COMMAND(OutputQuoData, "報價", "報價數據輸出"),
    {"ShowAttdef", kiv_ShowAttdef, {"屬性文字與標注", "顯示屬性文字"}},
    {"HideAttdef", kiv_HideAttdef, {"屬性文字與標注", "隱藏屬性文字"}},
    {"UpdateAttDisp", kiv_UpdateAttDisp, {"屬性文字與標注", "更新屬性文字"}},
    {"ModifyAttTextHeight", kiv_ModifyAttTextHeight, {"屬性文字與標注", "屬性文字高度"}},
    {"ModifyAttTextStyle", kiv_ModifyAttTextStyle, {"屬性文字與標注", "屬性文字字型"}},
    KIV_COMMAND(ShowLeader, "屬性文字與標注", "顯示標注與引線"),
    KIV_COMMAND(HideLeader, "屬性文字與標注", "隱藏標注與引線"),
    KIV_COMMAND(BackUp, "設定", "數據備份與恢復"),
    KIV_COMMAND(hExport, "", "輸出到虛擬現實"),
};

static const std::vector<func_entry> lispFunctions = {
    KIV_COMMAND(ColoumClass),
    KIV_COMMAND(Kiv),
    KIV_COMMAND(ToAcad, "設定", "只顯示繪圖菜單"),
};

// One function covers the four classes; start() hands it to the part factory.
static const PartCreator CreateOfficePart = createPartOf<FoldScreen, FoldScreen1, FoldScreen2, FsColoum>;

static void start() {
    // Apart from 圖庫, these titles are also group names in the command table above, letter for
    // letter, so a group renamed there has to be renamed here too.
    addMenu("辦公(&O)", {"屏風", "屏風的裝配", "屏風的顯示", "圖庫", "報價", "屬性文字與標注"});
    kiv_RegistryCmds(commands);
    kiv_RegPartPtrFunction(CreateOfficePart);
    registerStandIn(kQuotationSheet);
    ZQ_setFurnitureAttribDataEditor(EditProductQuotation);
    // Stays open across drawings until the unload message closes it.
    OpenQuoDatabase();
    addNewSamples();
}

static void prepareDrawing() {
    // Application names are kept in a drawing's own table, and extended data can't be attached
    // under a name missing there. So they are registered per drawing, not once at start.
    for (const char* application : {"FS_QUODATA", kProductNumberApp})
        AcDbDatabase::working().registerApplication(application);
    RegisterLibraryPlugins();
    forgetUnnamedDrawing();
}

// The host looks this function up by its plain name, hence the C linkage and the export.
extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code) {
    if (message == AcRx::kInitAppMsg)
        start();
    else if (message == AcRx::kUnloadAppMsg)
        CloseQuoDatabase();
    else if (message == AcRx::kLoadDwgMsg)
        prepareDrawing();
    // Stands outside the chain because it needs the messages handled above too: defining the
    // functions for a drawing and calling them arrive as separate messages, with `code` telling
    // which function is meant.
    serveLispFunctions(lispFunctions, message, code);
    return AcRx::kRetOK;
}
