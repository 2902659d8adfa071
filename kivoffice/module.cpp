#include "kivadd/module.h"

#include "kivadd/shell/drawing/attribute_commands.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/placing/library_plugins.h"
#include "kivoffice/quotation/furniture_list.h"
#include "platform/drawing/database.h"
#include "platform/host/host.h"

// The office module's start: its commands, the product database, and what the library of drawings calls.

static const std::vector<func_entry> commands = {
    KIV_COMMAND(Product2dTo3d, "產品", "平面轉立體"),
    KIV_COMMAND(Product3dTo2d, "產品", "立體轉平面"),
    KIV_COMMAND(QuoDataLib, "報價", "產品資料庫"),
    KIV_COMMAND(CreateQuoReport, "報價", "統計圖中的家具"),
    KIV_COMMAND(ModifyQuoData, "報價", "修改產品的報價數據"),
    KIV_COMMAND(OutputQuoData, "報價", "報價數據輸出"),
    KIV_COMMAND(CreateQuoReport1, "報價", "手工報價"),
    {"ShowAttdef", kiv_ShowAttdef, {"屬性文字與標注", "顯示屬性文字"}},
    {"HideAttdef", kiv_HideAttdef, {"屬性文字與標注", "隱藏屬性文字"}},
    {"UpdateAttDisp", kiv_UpdateAttDisp, {"屬性文字與標注", "更新屬性文字"}},
    {"ModifyAttTextHeight", kiv_ModifyAttTextHeight, {"屬性文字與標注", "屬性文字高度"}},
    {"ModifyAttTextStyle", kiv_ModifyAttTextStyle, {"屬性文字與標注", "屬性文字字型"}},
    KIV_COMMAND(BackUp, "系統", "數據備份與恢復"),
    KIV_COMMAND(HideLeader, "屬性文字與標注", "隱藏標注與引線"),
    KIV_COMMAND(ShowLeader, "屬性文字與標注", "顯示標注與引線"),
    KIV_COMMAND(hExport, "系統", "輸出到虛擬現實"),
};

static const std::vector<func_entry> lispFunctions = {
    KIV_COMMAND(Kiv),
    KIV_COMMAND(ToAcad, "系統", "只顯示繪圖菜單"),
};

static void start() {
    addMenu("辦公(&O)", {"圖庫", "產品", "報價", "屬性文字與標注", "系統"});
    kiv_RegistryCmds(commands);
    registerStandIn(kQuotationSheet);
    ZQ_setFurnitureAttribDataEditor(EditProductQuotation);
    OpenQuoDatabase();
}

static void prepareDrawing() {
    for (const char* application : {"FS_QUODATA", kProductNumberApp})
        AcDbDatabase::working().registerApplication(application);
    RegisterLibraryPlugins();
}

extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code) {
    if (message == AcRx::kInitAppMsg)
        start();
    else if (message == AcRx::kUnloadAppMsg)
        CloseQuoDatabase();
    else if (message == AcRx::kLoadDwgMsg)
        prepareDrawing();
    serveLispFunctions(lispFunctions, message, code);
    return AcRx::kRetOK;
}
