#include "app/menus.h"

#include "platform/editor/commands.h"

#include <QAction>
#include <QKeySequence>
#include <QMenuBar>

namespace {

struct Entry {
    const char* command = nullptr;
    const char* text = nullptr;
    QKeySequence::StandardKey key = QKeySequence::UnknownKey;
};
struct Section {
    const char* title;
    std::vector<Entry> entries;
};

const std::vector<Section>& drawingSections() {
    static const Entry separator{};
    static const std::vector<Section> sections = {
        {"文件(&F)",
         {{"NEW", "新建", QKeySequence::New},
          {"OPEN", "開啟…", QKeySequence::Open},
          {"SAVE", "保存", QKeySequence::Save},
          {"SAVEAS", "另存新檔…", QKeySequence::SaveAs},
          separator,
          {"INSERT", "插入圖形…"},
          {"WBLOCK", "寫出圖塊…"},
          separator,
          {"QUIT", "結束", QKeySequence::Quit}}},
        {"編輯(&E)",
         {{"U", "復原", QKeySequence::Undo},
          {"REDO", "重做", QKeySequence::Redo},
          separator,
          {"ATTEDIT", "修改板件或家具的屬性"},
          {"CHPROP", "圖層、顏色與線型"},
          {"ERASE", "刪除", QKeySequence::Delete},
          separator,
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
          separator,
          {"TEXT", "文字"},
          {"ATTDEF", "圖塊的屬性文字"}}},
        {"修改(&M)",
         {{"MOVE", "移動"},
          {"COPY", "復制"},
          {"ROTATE", "旋轉"},
          {"MIRROR", "鏡像"},
          {"SCALE", "縮放大小"},
          separator,
          {"OFFSET", "偏移"},
          {"PEDIT", "接合復合線"},
          {"EXPLODE", "分解"}}},
        {"檢視(&V)",
         {{"ZOOM", "縮放視圖"},
          {"PLAN", "平面視圖"},
          {"UCS", "坐標系"},
          separator,
          {"REDRAWALL", "重畫"},
          {"REGENALL", "重畫並取消亮顯"}}},
    };
    return sections;
}

class MenuMaker {
public:
    MenuMaker(QMenuBar& bar, const std::function<void(const QString& command)>& start)
        : bar(bar), start(start) {}

    void addDrawingMenus() {
        for (const Section& section : drawingSections()) {
            QMenu* menu = bar.addMenu(section.title);
            for (const Entry& entry : section.entries) {
                if (entry.command)
                    add(*menu, entry.command, entry.text, entry.key);
                else
                    menu->addSeparator();
            }
        }
        // Both keys are in use for it.
        entries["redo"]->setShortcuts({QKeySequence("Ctrl+Y"), QKeySequence("Ctrl+Shift+Z")});
    }

    void addModuleMenus() {
        for (const Menu& wanted : registeredMenus()) {
            QMenu* menu = bar.addMenu(wanted.title);
            for (const QString& section : wanted.sections)
                addSection(*menu, section, wanted.sections.size() > 1);
            if (menu->isEmpty())
                delete menu;
        }
    }

    QMap<QString, QAction*> entries; // by command

private:
    // A single command needs no menu of its own, and neither does a single section.
    void addSection(QMenu& menu, const QString& title, bool hasOthers) {
        std::vector<Command> commands = registeredCommands();
        std::erase_if(commands, [&](const Command& command) { return command.menu.section != title; });
        QMenu& section = hasOthers && commands.size() > 1 ? *menu.addMenu(title) : menu;
        for (const Command& command : commands)
            add(section, command.name, command.menu.text);
    }

    void add(QMenu& menu, const QString& name, const QString& text,
             QKeySequence::StandardKey key = QKeySequence::UnknownKey) {
        QAction* action = menu.addAction(text);
        if (key != QKeySequence::UnknownKey)
            action->setShortcut(key);
        else
            action->setText(text + '\t' + name); // so that it can be typed the next time
        QObject::connect(action, &QAction::triggered, [start = start, name] { start(name); });
        entries[name.toLower()] = action;
    }

    QMenuBar& bar;
    const std::function<void(const QString& command)>& start;
};

} // namespace

QMap<QString, QAction*> makeMenus(QMenuBar& bar, const std::function<void(const QString& command)>& start) {
    MenuMaker maker(bar, start);
    maker.addDrawingMenus();
    maker.addModuleMenus();
    return maker.entries;
}

void showModuleMenus(QMenuBar& bar, bool shown) {
    for (QAction* menu : bar.actions().mid(drawingSections().size()))
        menu->setVisible(shown);
}
