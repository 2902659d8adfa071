#include "kivadd/module.h"

#include "kivadd/model/own_group.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/part_class_name.h"
#include "kivadd/shell/help.h"
#include "kivadd/shell/message_windows.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/text_files.h"
#include "platform/dialogs/dialog.h"
#include "platform/dialogs/help_key.h"
#include "platform/drawing/database.h"
#include "platform/drawing/part_hooks.h"
#include "platform/host/host.h"
#include "widgets/icon_button.h"

#include <QDebug>

// The core module's start: it loads the other modules and registers the commands of all.

static const QString commandGroup = "KivCommand";

static std::vector<func_entry>& commandTable() {
    static std::vector<func_entry> table;
    return table;
}

static const std::vector<func_entry> ownCommands = {
    KIV_COMMAND(GeneralBd, "板件", "畫板件"),
    KIV_COMMAND(CreateCurveBd, "板件", "畫彎板"),
    KIV_COMMAND(BoardNameCode, "板件", "名稱、代號與材料"),
    KIV_COMMAND(UpdateBd, "板件", "鏡像後更新板件"),
    KIV_COMMAND(BdRot, "板件的位置", "旋轉板件"),
    KIV_COMMAND(BdInter, "板件的位置", "兩板對角相接"),
    KIV_COMMAND(AngAdjust, "板件的位置", "調整兩板夾角"),
    KIV_COMMAND(AngDisplay, "板件的位置", "顯示兩板夾角"),
    KIV_COMMAND(MakeCave, "挖洞與銑形", "挖洞"),
    KIV_COMMAND(DelCave, "挖洞與銑形", "刪除挖洞"),
    KIV_COMMAND(MillCave, "挖洞與銑形", "銑形"),
    KIV_COMMAND(DelMillCave, "挖洞與銑形", "刪除銑形"),
    KIV_COMMAND(CreateDecoLine, "挖洞與銑形", "加裝飾線"),
    KIV_COMMAND(ToEraseDecoLines, "挖洞與銑形", "刪除裝飾線"),
    KIV_COMMAND(Primitive_Box, "基本體素", "長方體"),
    KIV_COMMAND(Primitive_Cylinder, "基本體素", "圓柱體"),
    KIV_COMMAND(Primitive_Sphere, "基本體素", "球體"),
    KIV_COMMAND(Primitive_Extrude, "基本體素", "拉伸體"),
    KIV_COMMAND(BoardBoolSubtract, "基本體素", "從板件減去體素"),
    KIV_COMMAND(BoardBoolUnite, "基本體素", "把體素併入板件"),
    KIV_COMMAND(BoardPrimitiveExtract, "基本體素", "從板件取出體素"),
    KIV_COMMAND(TMark, "紋理標記", "加紋理標記"),
    KIV_COMMAND(DelTMark, "紋理標記", "刪除紋理標記"),
    KIV_COMMAND(HideTMark, "紋理標記", "隱藏紋理標記"),
    KIV_COMMAND(ViewTMark, "紋理標記", "顯示紋理標記"),
    KIV_COMMAND(makegroup, "群組與線型", "建立群組"),
    KIV_COMMAND(DeGroup, "群組與線型", "解散群組"),
    KIV_COMMAND(DeGroupOne, "群組與線型", "解散最大的群組"),
    KIV_COMMAND(SetGroupMode, "群組與線型", "打開群組選取"),
    KIV_COMMAND(SetDshLine, "群組與線型", "改為虛線"),
    KIV_COMMAND(SetSldLine, "群組與線型", "改為實線"),
    KIV_COMMAND(SetPara, "設定", "系統參數"),
    KIV_COMMAND(Cab_SetPara, "設定", "櫥柜參數"),
    KIV_COMMAND(TipofDay, "設定", "每日提示"),
    KIV_COMMAND(KivOnlineHelp, "幫助", "入門", true),
    KIV_COMMAND(KivBook, "幫助", "使用手冊", true),
    KIV_COMMAND(MenuCtrl, "", "按 menuid.txt 禁用菜單項"),
};

static const std::vector<func_entry> lispFunctions = {
    KIV_COMMAND(SetUvByEnt), KIV_COMMAND(MatByEnt), KIV_COMMAND(AutoMapUV),
    KIV_COMMAND(RrMat),      KIV_COMMAND(KivDebug),
};

void kiv_RegistryCmds(const std::vector<func_entry>& commands) {
    commandTable().insert(commandTable().end(), commands.begin(), commands.end());
}

void serveLispFunctions(const std::vector<func_entry>& functions, AcRx::AppMsgCode message, int code) {
    for (int place = int(functions.size()) - 1; place >= 0; --place) {
        if (message == AcRx::kLoadDwgMsg)
            acedDefun("C:" + functions[place].name, place, functions[place].menu);
        else if (message == AcRx::kUnloadDwgMsg)
            acedUndef("C:" + functions[place].name, place);
        else if (message == AcRx::kInvkSubrMsg && place == code)
            functions[place].handler();
    }
}

void kiv_GetUserName(QString& name) { name = ZQ_mtu(); }

// What the furniture framework keeps here between its calls.
static void lendCells() {
    static AcDbObjectId entity;
    static QString text;
    ZQ_setPrimitive1([](AcDbObjectId id) { entity = id; }, [] { return entity; });
    ZQ_setPrimitive2([](const QString& value) { text = value; }, [] { return text; });
    ZQ_setPrimitive3(editPartAttributes);
}

// They stand in the order of a designer's work, whatever the order in which the modules are loaded.
static void orderMenus() {
    addMenu("板件(&B)", {"板件", "板件的位置", "挖洞與銑形", "基本體素", "紋理標記", "群組與線型"});
    for (const char* laterModules : {"柜體(&C)", "工具(&T)", "五金(&H)", "工料(&L)", "辦公(&O)", "櫥柜(&K)"})
        addMenu(laterModules, {});
    addMenu("設定(&S)", {"設定"});
    addMenu("幫助(&P)", {"幫助"});
}

// A part whose solids were damaged in the file is built anew from its data. False when there is none.
static bool repairParts() {
    AcDbDatabase& drawing = AcDbDatabase::working();
    const auto damaged = drawing.takeBlocksWithMeshes();
    if (damaged.empty())
        return false;
    for (AcDbObjectId space : drawing.blocks()) {
        const AcDbObjectPointer<AcDbBlockTableRecord> block(space);
        for (AcDbObjectId id : block ? block->entities() : AcDbObjectIdArray()) {
            const AcDbObjectPointer<AcDbBlockReference> reference(id);
            if (!reference || !damaged.contains(reference->block))
                continue;
            if (const auto part = openAs<FurniturePart>(id))
                part->Rebuild();
        }
    }
    return true;
}

// The drawing of a library has a name. Custom parts and the columns of screens may show any block.
static bool isBuilt(const AcDbBlockReference& reference) {
    QString kind;
    return kiv_GetPartClassName(reference.objectId(), kind) && kind != "KIV_CUSTOMOBJ" &&
           kind != "FSCOLOUM" && AcDbObjectPointer<AcDbBlockTableRecord>(reference.block)->isAnonymous();
}

static void start() {
    Dialog::setHelpHandler(kiv_KivOnlineHelp);
    setHelpKey(helpOnWhatIsDone);
    Dialog::setHelpButton(makeHelpButton);
    partHooks() = {.application = "KIV_FURPART",
                   .unseenLayer = "Hidden",
                   .isBuilt = isBuilt,
                   .countedData = kImportedQuotationData,
                   .spareData = kSpareQuotationData,
                   .headOfGroup = headOfGroup,
                   .findings = missingFromLists,
                   .repair = [] { repairParts(); }};
    lendCells();
    orderMenus();
    commandTable() = ownCommands;
    QString root;
    QStringList modules;
    if (kiv_GetKivPath(root)) // not the search path: beside a drawing may lie a list from anywhere
        modules = RecordFile{.name = root + "kivdat/UserArx.dat"}.read();
    for (const QString& module : modules)
        acedArxLoad(module); // which appends the module's commands
    for (const func_entry& command : commandTable()) {
        if (!addCommand(commandGroup, command.name, command.handler, command.menu))
            qWarning().noquote() << "There is already a command" << command.name;
    }
}

static void prepareDrawing() {
    kiv_CheckMsgDlg_ShowWindow(false); // its findings were about the drawing before
    for (const char* application : {"KIV_FURPART", "BOARD_EDGE", "BOARD_MATERIAL", "NEW_KIV_FRAME",
                                    "BOARD_FRAME", "BOARD_CAVE", "BOARD_TMARK", "BOARD_MILLCAVE", "ASSEMBLE",
                                    "HidePartData", "KIV_FRAME", "BdsNormalInter", "KIV_GROUP"})
        AcDbDatabase::working().registerApplication(application);
    readSystemParameters();
    AcDbDatabase& drawing = AcDbDatabase::working();
    if (repairParts())
        drawing.standFor(drawing.fileName(), drawing.fileStamp()); // undo would bring the damage back
}

extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code) {
    if (message == AcRx::kInitAppMsg)
        start();
    else if (message == AcRx::kUnloadAppMsg)
        removeGroup(commandGroup);
    else if (message == AcRx::kLoadDwgMsg)
        prepareDrawing();
    serveLispFunctions(lispFunctions, message, code);
    return AcRx::kRetOK;
}
