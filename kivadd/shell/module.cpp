#include "kivadd/shell/module.h"

#include "kivadd/commands.h"
#include "kivadd/shell/help.h"
#include "kivadd/shell/part_factory.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/text_files.h"
#include "platform/dialogs/dialog.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/modules.h"
#include "platform/editor/paths.h"
#include "platform/host/host.h"
#include "widgets/icon_button.h"

#include <QFile>
#include <QFileInfo>

#include <dlfcn.h>

// The core module's start: it loads the other modules and registers the commands of all.

static const QString commandGroup = "KivCommand";

static std::vector<func_entry>& commandTable() {
    static std::vector<func_entry> table;
    return table;
}

#define COMMAND(name)                                                                                        \
    { #name, commands::name }

static const std::vector<func_entry>& ownCommands() {
    static const std::vector<func_entry> own = {
        COMMAND(SetPara),
        COMMAND(KivBook),
        COMMAND(TipofDay),
        COMMAND(HideTMark),
        COMMAND(ViewTMark),
        COMMAND(GeneralBd),
        COMMAND(CreateCurveBd),
        COMMAND(MakeCave),
        COMMAND(DelCave),
        COMMAND(MillCave),
        COMMAND(DelMillCave),
        COMMAND(UpdateBd),
        COMMAND(BdRot),
        COMMAND(AngAdjust),
        COMMAND(BdInter),
        COMMAND(AngDisplay),
        COMMAND(DeGroup),
        COMMAND(makegroup),
        COMMAND(Cab_SetPara),
        COMMAND(BoardNameCode),
        COMMAND(TMark),
        COMMAND(DelTMark),
        COMMAND(MenuCtrl),
        COMMAND(KivOnlineHelp),
        COMMAND(SetGroupMode),
        COMMAND(SetDshLine),
        COMMAND(SetSldLine),
        COMMAND(Primitive_Box),
        COMMAND(Primitive_Cylinder),
        COMMAND(Primitive_Extrude),
        COMMAND(Primitive_Sphere),
        COMMAND(BoardBoolSubtract),
        COMMAND(BoardBoolUnite),
        COMMAND(BoardPrimitiveExtract),
        COMMAND(ToEraseDecoLines),
        COMMAND(CreateDecoLine),
        COMMAND(DeGroupOne),
    };
    return own;
}

#undef COMMAND

// A function's code is its place here.
static constexpr struct {
    const char* name;
    void (*handler)();
} lispFunctions[] = {
    {"C:SetUvByEnt", commands::SetUvByEnt}, {"C:MatByEnt", commands::MatByEnt},
    {"C:AutoMapUV", commands::AutoMapUV},   {"C:RrMat", commands::RrMat},
    {"C:KivDebug", commands::KivDebug},
};

void kiv_RegistryCmds(const std::vector<func_entry>& commands) {
    commandTable().insert(commandTable().end(), commands.begin(), commands.end());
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

// The file of the module that a handler belongs to, for the menu.
static QString moduleOf(void (*handler)()) {
    Dl_info info{};
    dladdr(reinterpret_cast<const void*>(handler), &info);
    return QFileInfo(QFile::decodeName(info.dli_fname)).fileName();
}

static void start() {
    Dialog::setHelpHandler(kiv_KivOnlineHelp);
    Dialog::setHelpButton(makeHelpButton);
    lendCells();
    commandTable() = ownCommands();
    QString root;
    QStringList modules;
    if (kiv_GetKivPath(root)) // not the search path: beside a drawing may lie a list from anywhere
        kiv_ReadStringFile(root + "kivdat/UserArx.dat", modules);
    for (const QString& module : modules)
        acedArxLoad(module); // which appends the module's commands
    for (const func_entry& command : commandTable())
        addCommand(commandGroup, command.name, command.handler, moduleOf(command.handler));
}

static void prepareDrawing() {
    for (const char* application : {"KIV_FURPART", "BOARD_EDGE", "BOARD_MATERIAL", "NEW_KIV_FRAME",
                                    "BOARD_FRAME", "BOARD_CAVE", "BOARD_TMARK", "BOARD_MILLCAVE", "ASSEMBLE",
                                    "HidePartData", "KIV_FRAME", "BdsNormalInter", "KIV_GROUP"})
        AcDbDatabase::working().registerApplication(application);
    readSystemParameters();
    for (int code = int(std::size(lispFunctions)) - 1; code >= 0; --code)
        acedDefun(lispFunctions[code].name, code);
}

static void leaveDrawing() {
    for (int code = int(std::size(lispFunctions)) - 1; code >= 0; --code)
        acedUndef(lispFunctions[code].name, code);
}

extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code) {
    switch (message) {
    case AcRx::kInitAppMsg:
        start();
        break;
    case AcRx::kUnloadAppMsg:
        removeGroup(commandGroup);
        break;
    case AcRx::kLoadDwgMsg:
        prepareDrawing();
        break;
    case AcRx::kUnloadDwgMsg:
        leaveDrawing();
        break;
    case AcRx::kInvkSubrMsg:
        if (code >= 0 && code < int(std::size(lispFunctions)))
            lispFunctions[code].handler();
        break;
    }
    return AcRx::kRetOK;
}

// Greys the entries of the menu "Room" that the file names.
void commands::MenuCtrl() {
    QStringList ids;
    kiv_ReadStringFile("menuid.txt", ids);
    for (const QString& id : ids) {
        if (!id.trimmed().isEmpty())
            acedMenuCmd("GRoom." + id.trimmed() + "=~");
    }
}
