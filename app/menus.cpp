#include "app/menus.h"

#include "platform/editor/commands.h"

#include <QAction>
#include <QKeySequence>
#include <QMenuBar>

namespace {

struct Entry {
    const char* command;
    const char* text;
    QKeySequence::StandardKey key = QKeySequence::UnknownKey;
};
struct Section {
    const char* title;
    std::vector<Entry> entries;
};

const std::vector<Section>& drawingSections() {
    static const std::vector<Section> sections = {
        {"檔案(&F)",
         {{"NEW", "新建", QKeySequence::New},
          {"OPEN", "開啟…", QKeySequence::Open},
          {"SAVE", "保存", QKeySequence::Save},
          {"SAVEAS", "另存新檔…", QKeySequence::SaveAs},
          {"INSERT", "插入圖形"},
          {"WBLOCK", "寫出圖塊"},
          {"QUIT", "結束", QKeySequence::Quit}}},
        {"編輯(&E)",
         {{"U", "復原", QKeySequence::Undo},
          {"REDO", "重做", QKeySequence::Redo},
          {"ERASE", "刪除"},
          {"CHPROP", "圖層、顏色與線型"},
          {"LAYER", "圖層設定"},
          {"PURGE", "清除未用的圖塊"},
          {"LIST", "列出資料"},
          {"SETVAR", "系統變數"}}},
        {"繪圖(&D)",
         {{"LINE", "直線"},
          {"PLINE", "復合線"},
          {"RECTANG", "矩形"},
          {"CIRCLE", "圓"},
          {"ARC", "圓弧"},
          {"ELLIPSE", "橢圓"},
          {"POINT", "點"},
          {"TEXT", "文字"}}},
        {"修改(&M)",
         {{"MOVE", "移動"},
          {"COPY", "複製"},
          {"ROTATE", "旋轉"},
          {"MIRROR", "鏡像"},
          {"SCALE", "縮放大小"},
          {"OFFSET", "偏移"},
          {"PEDIT", "接合復合線"},
          {"EXPLODE", "分解"}}},
        {"檢視(&V)", {{"ZOOM", "縮放視圖"}, {"PLAN", "平面視圖"}, {"UCS", "坐標系"}, {"REDRAWALL", "重畫"}}},
    };
    return sections;
}

// What stands in the menu of a module, whichever of them registered it.
const std::vector<Section>& moduleSections() {
    static const std::vector<Section> sections = {
        {"板件",
         {{"GeneralBd", "板件"},
          {"CreateCurveBd", "彎板"},
          {"ATTEDIT", "編輯屬性"},
          {"BoardNameCode", "名稱、編號與材料"},
          {"UpdateBd", "更新板件"}}},
        {"板件的位置",
         {{"BdRot", "旋轉板件"},
          {"BdInter", "兩板對角"},
          {"AngAdjust", "調整夾角"},
          {"AngDisplay", "顯示夾角"}}},
        {"挖洞與銑形",
         {{"MakeCave", "挖洞"},
          {"DelCave", "刪除挖洞"},
          {"MillCave", "銑形"},
          {"DelMillCave", "刪除銑形"},
          {"CreateDecoLine", "裝飾線"},
          {"ToEraseDecoLines", "刪除裝飾線"}}},
        {"基本體素",
         {{"Primitive_Box", "長方體"},
          {"Primitive_Cylinder", "圓柱體"},
          {"Primitive_Sphere", "球體"},
          {"Primitive_Extrude", "拉伸體"},
          {"BoardBoolSubtract", "從板件減去"},
          {"BoardBoolUnite", "與板件合併"},
          {"BoardPrimitiveExtract", "從板件取出"}}},
        {"紋理標記",
         {{"TMark", "加紋理標記"},
          {"DelTMark", "刪除紋理標記"},
          {"ViewTMark", "顯示紋理標記"},
          {"HideTMark", "隱藏紋理標記"}}},
        {"群組與線型",
         {{"makegroup", "建立群組"},
          {"DeGroup", "解散群組"},
          {"DeGroupOne", "解散最大的群組"},
          {"SetGroupMode", "群組選取"},
          {"SetDshLine", "改為虛線"},
          {"SetSldLine", "改為實線"}}},
        {"設定與說明",
         {{"SetPara", "系統參數"},
          {"Cab_SetPara", "櫥柜參數"},
          {"MenuCtrl", "更新選單"},
          {"TipofDay", "每日提示"},
          {"KivOnlineHelp", "線上說明"},
          {"KivBook", "使用手冊"}}},
    };
    return sections;
}

QString moduleTitle(const QString& file) {
    static const QMap<QString, const char*> titles = {
        {"kivadd.arx", "板件(&B)"},    {"kivedit.arx", "編輯工具(&T)"}, {"kivhardware.arx", "五金(&H)"},
        {"kivoffice.arx", "辦公(&O)"}, {"kivcabinet.arx", "櫥柜(&C)"},  {"kivparam.arx", "參數(&P)"},
        {"partvault.arx", "五金庫"}};
    const auto title = titles.find(file.toLower());
    return title == titles.end() ? file.section('.', 0, 0) : *title;
}

class MenuMaker {
public:
    MenuMaker(QMenuBar& bar, const std::function<void(const QString& command)>& start)
        : bar(bar), start(start) {
        for (const Command& command : commands)
            modules[command.name.toLower()] = command.module;
    }

    void addDrawingSections() {
        for (const Section& section : drawingSections()) {
            QMenu* menu = bar.addMenu(section.title);
            for (const Entry& entry : section.entries) {
                if (modules.contains(QString(entry.command).toLower()))
                    add(*menu, entry, entry.command);
            }
        }
        if (QAction* redo = entries.value("redo")) // both keys are in use for it
            redo->setShortcuts({QKeySequence("Ctrl+Y"), QKeySequence("Ctrl+Shift+Z")});
    }

    void addModuleSections() {
        for (const Section& section : moduleSections()) {
            QMap<QString, QMenu*> parts; // by module
            for (const Entry& entry : section.entries) {
                const auto module = modules.find(QString(entry.command).toLower());
                if (module == modules.end())
                    continue;
                QMenu*& part = parts[*module];
                part = part ? part : menuOf(*module)->addMenu(section.title);
                add(*part, entry, entry.command);
            }
        }
    }

    // What a module registered beyond the sections stands below them under its own name.
    void addOtherCommands() {
        for (const Command& command : commands) {
            if (!command.module.isEmpty() && !entries.contains(command.name.toLower()))
                add(*menuOf(command.module), {nullptr, nullptr}, command.name);
        }
    }

    QMap<QString, QAction*> entries; // by command

private:
    void add(QMenu& menu, const Entry& entry, const QString& name) {
        QAction* action = menu.addAction(entry.text ? entry.text : name);
        if (entry.key != QKeySequence::UnknownKey)
            action->setShortcut(entry.key);
        else if (entry.text)
            action->setText(QString(entry.text) + '\t' + name); // so that it can be typed the next time
        QObject::connect(action, &QAction::triggered, [start = start, name] { start(name); });
        entries[name.toLower()] = action;
    }

    QMenu* menuOf(const QString& module) {
        QMenu*& menu = menus[module];
        return menu = menu ? menu : bar.addMenu(moduleTitle(module));
    }

    QMenuBar& bar;
    const std::function<void(const QString& command)>& start;
    const std::vector<Command> commands = registeredCommands();
    QMap<QString, QString> modules; // by command
    QMap<QString, QMenu*> menus;    // by module
};

} // namespace

QMap<QString, QAction*> makeMenus(QMenuBar& bar, const std::function<void(const QString& command)>& start) {
    MenuMaker maker(bar, start);
    maker.addDrawingSections();
    maker.addModuleSections();
    maker.addOtherCommands();
    return maker.entries;
}
