/*
 * Connects the editing module to the core when AutoCAD loads it. The entry point gets each message
 * of the host; on the load message it runs start(), which hands over the part creator, the finders
 * of handles kept as text, the menus, the command table and a row of callbacks. After that the
 * core reaches this module through what was registered, so a new command, part class or hook has
 * an effect once it is entered here. The tables are static constants and stay in place while the
 * module is loaded.
 */
#include "kivadd/module.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/hooks.h"
#include "kivedit/carcass/backs/back_board.h"
#include "kivedit/carcass/backs/back_strips.h"
#include "kivedit/carcass/doors/door_hooks.h"
#include "kivedit/carcass/doors/frame_door.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "kivedit/carcass/doors/sliding_door.h"
#include "kivedit/carcass/drawers/drawer.h"
#include "kivedit/carcass/panels/partitions.h"
#include "kivedit/carcass/panels/rail.h"
#include "kivedit/carcass/panels/side_boards.h"
#include "kivedit/carcass/panels/tops_and_floors.h"
#include "kivedit/custom_parts/custom_part.h"
#include "kivedit/materials/current_materials.h"
#include "kivedit/materials/paint_glue_units.h"
#include "kivedit/part_drawings/plandraw_board.h"
#include "kivedit/processes/process_sheet.h"
#include "kivedit/reports/bill/detail_output.h"
#include "kivedit/reports/feeding/customer_list.h"
#include "kivedit/reports/feeding/feeding_detail.h"
#include "kivedit/reports/prices/price_list.h"
#include "kivedit/tools/motion/opened_parts.h"
#include "kivedit/tools/motion/random_unit.h"
#include "platform/drawing/cloning.h"

// The editing module's start: it gives the core its commands, its classes and the hooks for doors, drawers,
// units and materials.

static const std::vector<func_entry> commands = {
    KIV_COMMAND(leftright, "旁板與頂底板", "左右旁板"),
    KIV_COMMAND(LS_Board, "旁板與頂底板", "左旁板"),
    KIV_COMMAND(rs_board, "旁板與頂底板", "右旁板"),
    KIV_COMMAND(pt_top, "旁板與頂底板", "平頭頂板"),
    KIV_COMMAND(ct_top, "旁板與頂底板", "出頭頂板"),
    KIV_COMMAND(in_top, "旁板與頂底板", "兩邊夾頂板"),
    KIV_COMMAND(pt_floor, "旁板與頂底板", "平頭底板"),
    KIV_COMMAND(Ct_floor, "旁板與頂底板", "出頭底板"),
    KIV_COMMAND(in_floor, "旁板與頂底板", "兩邊夾底板"),
    KIV_COMMAND(back_board, "背板", "背板"),
    KIV_COMMAND(backbelt, "背板", "背板條"),
    KIV_COMMAND(Tableback, "背板", "桌子背板"),
    KIV_COMMAND(VerBoard, "隔板與望板", "立隔板"),
    KIV_COMMAND(shelf, "隔板與望板", "橫擱板"),
    KIV_COMMAND(LookBoard, "隔板與望板", "望板"),
    KIV_COMMAND(inlay_door, "門與抽屜", "旋轉門"),
    KIV_COMMAND(shift_door, "門與抽屜", "滑動門"),
    KIV_COMMAND(drawer, "門與抽屜", "抽屜"),
    KIV_COMMAND(Unit1, "整件家具", "柜體框架"),
    KIV_COMMAND(OffDesk1, "整件家具", "辦公桌"),
    KIV_COMMAND(PillarMake, "整件家具", "台腳"),
    KIV_COMMAND(openBd, "開與關", "開門"),
    KIV_COMMAND(closeBd, "開與關", "關門"),
    KIV_COMMAND(OpenDrawer, "開與關", "拉開抽屜或部件"),
    KIV_COMMAND(CloseDrawer, "開與關", "關上抽屜或部件"),
    KIV_COMMAND(ResotreAll, "開與關", "全部關上"),
    KIV_COMMAND(MakeRandom_Unit, "開與關", "生成自定義部件"),
    KIV_COMMAND(SetUnitMobile, "開與關", "設定部件的運動方式"),

    KIV_COMMAND(LR_Mirror, "復制與排列", "左右鏡像"),
    KIV_COMMAND(LayMid, "復制與排列", "置於兩板正中"),
    KIV_COMMAND(arrayBoard1, "復制與排列", "在兩板之間均分"),
    KIV_COMMAND(arrayBoard, "復制與排列", "按間距陣列"),
    KIV_COMMAND(Adjust_InnerDist, "移動與對齊", "調整內距"),
    KIV_COMMAND(Adjust_CenDist, "移動與對齊", "調整中心距"),
    KIV_COMMAND(Adjust_OutDist, "移動與對齊", "調整外距"),
    KIV_COMMAND(Par_Justify1, "移動與對齊", "平行板齊正面"),
    KIV_COMMAND(Par_Justify2, "移動與對齊", "平行板對中"),
    KIV_COMMAND(Par_Justify3, "移動與對齊", "平行板齊背面"),
    KIV_COMMAND(Per_Justify1, "移動與對齊", "垂直板靠正面"),
    KIV_COMMAND(Per_Justify2, "移動與對齊", "垂直板靠背面"),
    KIV_COMMAND(FaceFix, "移動與對齊", "面對面定位"),
    KIV_COMMAND(EdgeFaceFix, "移動與對齊", "邊面定位"),
    KIV_COMMAND(ThickDrag, "移動與對齊", "沿厚度拖動"),
    KIV_COMMAND(DragXY, "移動與對齊", "沿板面拖動"),
    KIV_COMMAND(AttachToBd, "移動與對齊", "物體附著到板"),
    KIV_COMMAND(DetachFromBd, "移動與對齊", "物體與板分離"),
    KIV_COMMAND(ScaleXY, "改變大小", "拉伸長寬"),
    KIV_COMMAND(ScaleH, "改變大小", "拉伸厚度"),
    KIV_COMMAND(MoveFace, "改變大小", "移動板的一面"),
    KIV_COMMAND(BoardTrim, "改變大小", "修剪板件"),
    KIV_COMMAND(BoardExtend, "改變大小", "延伸板件"),
    KIV_COMMAND(BoardBreak, "改變大小", "打斷板件"),
    KIV_COMMAND(Board_dim, "測量", "板件規格"),
    KIV_COMMAND(BdArea, "測量", "面積"),
    KIV_COMMAND(BdCircum, "測量", "周長"),
    KIV_COMMAND(dist_in, "測量", "兩板內距"),
    KIV_COMMAND(dist_center, "測量", "兩板中心距"),
    KIV_COMMAND(dist_out, "測量", "兩板外距"),
    KIV_COMMAND(facedist, "測量", "兩面距離"),
    KIV_COMMAND(FacesAngle, "測量", "兩面夾角"),
    KIV_COMMAND(GetPosFace, "測量", "顯示板的正面"),
    KIV_COMMAND(GetEdge, "測量", "顯示板邊的編號"),
    KIV_COMMAND(SearchBd, "隱藏與顯示", "查找板件"),
    KIV_COMMAND(HideBoard, "隱藏與顯示", "隱藏板件"),
    KIV_COMMAND(RevHideBoard, "隱藏與顯示", "只顯示選擇的板件"),
    KIV_COMMAND(HideBdByName, "隱藏與顯示", "按名稱隱藏"),
    KIV_COMMAND(RevHideBdByName, "隱藏與顯示", "按名稱只顯示"),
    KIV_COMMAND(DisplayBdPart, "隱藏與顯示", "顯示部分板件"),
    KIV_COMMAND(DisplayBdAll, "隱藏與顯示", "顯示全部板件"),
    KIV_COMMAND(HideGlass, "隱藏與顯示", "隱藏玻璃"),
    KIV_COMMAND(ShowGlass, "隱藏與顯示", "顯示玻璃"),
    KIV_COMMAND(BdMarkOff, "隱藏與顯示", "關閉板件標記"),
    KIV_COMMAND(BdMarkOn, "隱藏與顯示", "打開板件標記"),
    KIV_COMMAND(HideFur, "隱藏與顯示", "隱藏玻璃與板件標記"),
    KIV_COMMAND(Assemble, "視圖與標注", "拆裝圖"),
    KIV_COMMAND(AsmRestore, "視圖與標注", "拆裝圖復原"),
    KIV_COMMAND(BoardUcs, "視圖與標注", "正視板的邊面"),
    KIV_COMMAND(UniteDim, "視圖與標注", "合併尺寸"),
    KIV_COMMAND(OneVpShow, "", "標注只在本視窗顯示"),

    KIV_COMMAND(ShowHwHoles, "五金件工具", "標出孔位"),
    KIV_COMMAND(RemoveHwHoles, "五金件工具", "刪除孔位標記"),

    KIV_COMMAND(MatPrice, "材料與外購件", "原材料庫"),
    KIV_COMMAND(CurrentMat, "材料與外購件", "當前使用材料庫"),
    KIV_COMMAND(PaintGlueUnit, "材料與外購件", "油漆膠水單位"),
    KIV_COMMAND(ToBuyPartsLib, "材料與外購件", "外購件庫"),
    KIV_COMMAND(BoardMat, "給零件指定", "板件材料"),
    KIV_COMMAND(CtmPropAssign, "給零件指定", "自定義零件屬性"),
    KIV_COMMAND(CHK_interfere, "檢查與編號", "干涉檢查"),
    KIV_COMMAND(SetNInterBds, "檢查與編號", "設定正常干涉"),
    KIV_COMMAND(DelNInterBds, "檢查與編號", "取消正常干涉"),
    KIV_COMMAND(DisNInterBds, "檢查與編號", "顯示正常干涉"),
    KIV_COMMAND(CheckFix, "檢查與編號", "漏裝五金件檢查"),
    KIV_COMMAND(CheckMat, "檢查與編號", "漏指定板材料檢查"),
    KIV_COMMAND(AutoNo, "檢查與編號", "自動編號"),
    KIV_COMMAND(DetailTable, "報表", "零件明細表"),
    KIV_COMMAND(PriceList, "報表", "原材料統計表"),
    KIV_COMMAND(MatList, "報表", "投料明細表"),
    KIV_COMMAND(BdProcedure, "報表", "工藝流程表"),
    KIV_COMMAND(CL_MatList, "報表", "澄嶺材料統計表"),
    KIV_COMMAND(ReportNoDwg, "報表", "無圖報表生成器"),
    KIV_COMMAND(DetailDef, "報表的定制", "明細表定制"),
    KIV_COMMAND(ExcelFormDef, "報表的定制", "Excel表格標題欄定制"),
    KIV_COMMAND(ProcessMode, "報表的定制", "工藝編制方案"),
    KIV_COMMAND(ProcessTerm, "報表的定制", "常用朮語庫"),
};

// The Lisp functions of this module, a name with its handler. The single entry has an empty body,
// so calling it from Lisp changes nothing in the drawing. The table is passed on with each host
// message, not just at the start.
static const std::vector<func_entry> lispFunctions = {{"testoffice", [] {}}};

// The classes this module can make from a stored entity. The list is expanded at compile time, so
// each class has to be complete here, which is why the part headers are included above. A new part
// class of this module must be added to the list, or this creator cannot make it when a drawing is
// read.
constexpr PartCreator NewEditPartFromEntity =
    createPartOf<LeftSideBoard, RightSideBoard, TopBoard, FloorBoard, PT_TopBoard, PT_FloorBoard, IN_TopBoard,
                 IN_FloorBoard, CT_TopBoard, CT_FloorBoard, LookBoard, ShelfBoard, VerDivideBoard, BackBoard,
                 BackBelt, DoorBoard, Shift_DoorBoard, Rotate_DoorBoard, FrameDoorBoard, FrameDoor,
                 DrawerFaceBoard, Drawer, Random_Unit, KIV_CustomObj, PlandrawBoard>;

// Called from the entry point for the load message. It just registers things and opens no drawing,
// so nothing in it may count on a current document.
static void start() {
    kiv_RegPartPtrFunction(NewEditPartFromEntity);
    // A handle in a plain text item is not translated by the drawing database when entities are
    // cloned, unlike one stored under a handle code. The function given here finds that item in a
    // list, so the copying code can put the handle of the copied board in its place.
    registerTextHandle(PlandrawBoard::sourceItem);
    registerTextHandle(Rotate_DoorBoard::carrierItem);
    // The names in the braces are the group texts that stand second in the command entries. A
    // group that is renamed in the table has to be renamed here too, letter for letter, or its
    // commands no longer match the menu. The letter after & is the key that opens the menu.
    addMenu("柜體(&C)", {"旁板與頂底板", "背板", "隔板與望板", "門與抽屜", "整件家具", "參數化單元", "開與關",
                         "交換文件"});
    addMenu("工具(&T)", {"復制與排列", "移動與對齊", "改變大小", "測量", "隱藏與顯示", "視圖與標注"});
    addMenu("工料(&L)", {"材料與外購件", "給零件指定", "檢查與編號", "報表", "報表的定制"});
    kiv_RegistryCmds(commands);
    registerStandIn(kPriceList);
    registerStandIn(kDetailTable);
    registerStandIn(kFeedingDetail);
    registerStandIn(kCustomerList);
    registerStandIn(kProcessSheet);
    // From here to the end each call gives the core one function of this module. Core code can
    // then ask about doors, drawers, moving units and materials without including the headers of
    // this module. The signatures have to fit the callback types of the core.
    kiv_cbrCheckDoor(CheckDoorPart);
    kiv_cbrGetRotateDoorOpenDir(GetRotateDoorOpenStyle);
    kiv_cbrIsDrawer(IsDrawerPart);
    kiv_cbrGetDrawerLeftRightBoard(GetDrawerSideBoards);
    kiv_cbrMakeUnit(MakeMobileUnit);
    kiv_cbrOpenApart(openApart);
    kiv_cbrShowMatCurrentDlg(ShowMatCurrentDialog);
    // The core gets the grams through the reference and has to look at the returned bool first,
    // because a material may have no row in the table.
    kiv_cbrGetPaintGlueEqualValue(LookUpPaintGlueEqualValue);
    kiv_cbrUpdateMaterialByMatlib(LookUpMatlibPrice);
}

// The host looks this function up by its plain name, hence extern "C" and the export. It is called
// for loading and unloading the module, for opening and closing drawings and for Lisp calls, so it
// must cope with any message. A return value of kRetOK at load time tells the host to keep the
// module.
extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code) {
    // Other messages, such as the one for each opened drawing, come many times in a session.
    // Without this test they would register the menus, commands and hooks again.
    if (message == AcRx::kInitAppMsg)
        start();
    // Not tied to the load message: ObjectARX defines Lisp functions per drawing and calls them by
    // a message of their own, with the number of the function in code.
    serveLispFunctions(lispFunctions, message, code);
    return AcRx::kRetOK;
}
