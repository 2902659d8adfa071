#include "kivadd/module.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/hooks.h"
#include "kivhardware/accessories/assembly_fitting.h"
#include "kivhardware/accessories/handle.h"
#include "kivhardware/accessories/hinge.h"
#include "kivhardware/accessories/shelf_dowel.h"
#include "kivhardware/accessories/unplaced_fittings.h"
#include "kivhardware/connectors/angled_connectors.h"
#include "kivhardware/connectors/bias_connector.h"
#include "kivhardware/connectors/bias_line.h"
#include "kivhardware/connectors/dowel.h"
#include "kivhardware/drilling/free_hole.h"
#include "kivhardware/model/drawing_fittings.h"
#include "partvault/manager/hand_off.h"
#include "platform/drawing/part_hooks.h"
#include "platform/editor/output.h"

// The fitting module's start: it gives the core its commands, its classes and the hooks for boards.

static const std::vector<func_entry> commands = {
    KIV_COMMAND(BiasDowelFix, "偏心件與圓榫", "布置偏心件與圓榫"),
    KIV_COMMAND(BiasDowelFix_edge, "偏心件與圓榫", "布置偏心件與圓榫(任意邊)"),
    KIV_COMMAND(cpDiasDowel, "偏心件與圓榫", "復制到其它板"),
    KIV_COMMAND(biasDowel_CF, "偏心件與圓榫", "翻到板的另一面"),
    KIV_COMMAND(BiasDef, "偏心件與圓榫", "定義布置方案"),
    KIV_COMMAND(DefBiasDowelFix, "偏心件與圓榫", "按方案布置"),
    KIV_COMMAND(DefBDFix_edge, "偏心件與圓榫", "按方案布置(任意邊)"),
    KIV_COMMAND(BAFix1, "角度偏心件", "角度單頭偏心件"),
    KIV_COMMAND(BAFix1_edge, "角度偏心件", "角度單頭偏心件(任意邊)"),
    KIV_COMMAND(BAFix2, "角度偏心件", "角度雙頭偏心件"),
    KIV_COMMAND(BAFix2_edge, "角度偏心件", "角度雙頭偏心件(任意邊)"),
    KIV_COMMAND(HingeFix, "配件與鑽孔", "鉸鏈"),
    KIV_COMMAND(HandleFix, "配件與鑽孔", "拉手"),
    KIV_COMMAND(ShelfFix, "配件與鑽孔", "擱板銷"),
    KIV_COMMAND(AsseHwFix, "配件與鑽孔", "五金配件"),
    KIV_COMMAND(RandomHole, "配件與鑽孔", "自由鑽孔"),
    KIV_COMMAND(UpdateHw, "五金件工具", "更新五金件"),
    KIV_COMMAND(HideHw, "五金件工具", "隱藏五金件"),
    KIV_COMMAND(DisplayHw, "五金件工具", "顯示五金件"),
    KIV_COMMAND(EraseHW, "五金件工具", "刪除五金件"),
    KIV_COMMAND(Erase1BdHW, "五金件工具", "刪除一塊板的五金件"),
    KIV_COMMAND(Erase2BdHW, "五金件工具", "刪除兩板之間的五金件"),
    {"HardwareLib", HardwareLib},
};

// The catalogue starts a command for every kind of hardware, also for those that can't be placed.
static const QStringList unavailableCommands = {
    "BL2Fix",     "BL2Fix_edge",    "BiasPzFix",       "FourInOneFix",   "Deg90Fix",
    "EasyAsmFix", "EasyScrewFix",   "PurgeHW",         "HardwareMove",   "AddToolForHw",
    "HandleFix1", "MthingeFix",     "ButtHingeFix",    "ShftSldfix",     "ShftWhlFix",
    "LockFix",    "DrawerSlideFix", "DrwSldFixByFace", "HideDrSlideFix", "OutLetFix",
    "RH_Fix",     "WheelFix",       "ScrewFix",        "UnderlayFix",    "LampFix"};

static const std::vector<func_entry> lispFunctions = {KIV_COMMAND(HwCords)};

constexpr PartCreator CreateHardwarePart =
    createPartOf<BiasConnector, Dowel, BiasAng1, BiasAng2, BiasLine2, HoleHardWare, AsseHw, FURHandle, Hinge,
                 ShelfDowel, DrawerSlide, Mthinge, DoorSlideWheel, ClothesRodHolder>;

static void start() {
    kiv_RegPartPtrFunction(CreateHardwarePart);
    addMenu("五金(&H)", {"偏心件與圓榫", "角度偏心件", "配件與鑽孔", "五金件工具"});
    kiv_RegistryCmds(commands);
    for (const QString& name : unavailableCommands)
        kiv_RegistryCmds({{name, [] { reportFault("\n本系統沒有提供此命令。"); }}});
    kiv_cbrGetHardWareHolePoints(GetHardwareHolesOnBoard);
    kiv_cbrGetAllHardware(CollectAllHardware);
    partHooks().linkAgain = HardWare::JoinBoardsOf;
}

extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code) {
    if (message == AcRx::kInitAppMsg)
        start();
    serveLispFunctions(lispFunctions, message, code);
    return AcRx::kRetOK;
}
