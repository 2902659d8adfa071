#include "kivadd/module.h"

#include "kivcabinet/accessories/placing.h"
#include "kivcabinet/output/cabinet_quotation.h"
#include "kivoffice/products/product_browser.h"

// The kitchen module's start: its commands, and what the library of drawings calls for a sink or a hob.

static const std::vector<func_entry> commands = {
    KIV_COMMAND(MakeKit, "項目", "設計櫥柜"),
    KIV_COMMAND(RebuildCab, "項目", "修改與重新生成"),
    KIV_COMMAND(ModCabStyle, "項目", "修改單元的型號"),
    KIV_COMMAND(DelCab, "項目", "刪除項目或櫥柜"),
    KIV_COMMAND(CabAsseFix, "單元與配件", "放置水槽、爐具等配件"),
    KIV_COMMAND(CabAsseHole, "單元與配件", "為配件開孔"),
    KIV_COMMAND(CabPillar, "單元與配件", "台面遇柱"),
    KIV_COMMAND(ChangeCabUnit, "單元與配件", "更換單元"),
    KIV_COMMAND(ModCabDim, "單元與配件", "修改單元或配件的尺寸"),
    KIV_COMMAND(CabinetDrawing, "圖與報價", "畫平面圖"),
    KIV_COMMAND(CabQuo, "圖與報價", "櫥柜報價"),
    KIV_COMMAND(CutawayView, "", "剖視圖"),
    {"KitUnitData", kiv_KitUnitData, {"資料", "櫥柜單元的產品資料"}},
    KIV_COMMAND(CabAsseDlg, "資料", "櫥柜配件庫"),
    KIV_COMMAND(AttdefForCab, "資料", "給單元或配件的圖形加尺寸"),
};

extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int) {
    if (message == AcRx::kInitAppMsg) {
        addMenu("櫥柜(&K)", {"項目", "單元與配件", "圖與報價", "資料"});
        kiv_RegistryCmds(commands);
        ZQ_registerPluginLibrary(kAccessoryPlugin);
        registerStandIn(kCabinetQuotation);
    }
    return AcRx::kRetOK;
}
