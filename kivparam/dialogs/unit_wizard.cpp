/*
 * Leads through four pages that define a parametric unit: name and picture, parameters, boards,
 * motion. runUnitWizard makes a draft, which the pages hold by reference and change directly, and
 * copies it back only on FINISH. In onLeave the first page wants a free name, the third at least
 * one board and no missing base board, the fourth a complete axis if the unit is a group that
 * moves. Assembly and hardware design go through two registered function pointers; without them
 * their buttons do nothing.
 */
#include "kivparam/dialogs/unit_wizard.h"

#include "kivadd/shell/messages.h"
#include "kivadd/shell/texts.h"
#include "kivparam/dialogs/board_wizard.h"
#include "kivparam/dialogs/motion_page.h"
#include "kivparam/dialogs/parameter_dialog.h"
#include "kivparam/dialogs/schematic.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/paths.h"

#include <QLabel>

namespace {

AssemblyDesigner assemblyDesigner = nullptr;
HardwareDesigner hardwareDesigner = nullptr;

// Gives the row to select afterwards.
template <class Item> int removeAfterAsking(std::vector<Item>& items, int row) {
    // Without a selection nothing is asked. The row comes back unchanged then, as it does on a
    // refusal. After row 3 is deleted, row 2 is selected; after row 0, row 0 again.
    if (row < 0 || !kiv_ToDeleteIt())
        return row;
    items.erase(items.begin() + row);
    return std::max(row - 1, 0);
}

struct CParamUnitStep1 : Dialog {
    CParamUnitStep1(Param_Unit& unit, const QStringList& otherNames)
        : Dialog(1545, "部件設計(共四步) - 第一步: 部件名稱以及其示意圖"), unit(unit),
          otherNames(otherNames) {
        columns(schematicArea(*this, kPicture),
                column(row(label("部件類型"), edit(kType, unit.type).readOnly()),
                       row(label("部件名稱"), edit(kName, unit.name)),
                       button(1002, "點擊此處選擇或更換示意圖片...", [this] { choosePicture(); }),
                       label("示意圖文件為:"), label(kPictureFile, {})));
        widget(kType)->setFocusPolicy(Qt::NoFocus);
        static_cast<QLabel*>(widget(kPictureFile))->setWordWrap(true);
    }

    void onInit() override { showPicture(); }

    bool onLeave() override {
        // The draft takes the name even when it is refused; the page then stays until another one
        // is typed.
        unit.name = text(kName).trimmed();
        if (!unit.name.isEmpty() && !otherNames.contains(unit.name, Qt::CaseInsensitive))
            return true;
        messageBox(unit.name.isEmpty() ? "部件名不能為空!" : "已經有相同名稱的部件存在!");
        focus(kName);
        return false;
    }

private:
    static constexpr int kType = 1131, kName = 1139, kPictureFile = 1658, kPicture = 1162;

    void showPicture() {
        setText(kPictureFile, unit.picture);
        showBitmap(*this, kPicture, {unit.picture, kDesignPicture});
    }

    void choosePicture() {
        QString file = unit.picture;
        acedFindFile(unit.picture, file); // the window opens where the picture is
        if (!chooseFileToOpen(file, "24位真彩色BMP文件 (*.bmp)"))
            return;
        unit.picture = file;
        showPicture();
    }

    Param_Unit& unit;
    // Only a reference, so the caller's list must live as long as the sheet.
    const QStringList& otherNames;
};

struct CParamUnitStep2 : Dialog {
    explicit CParamUnitStep2(Param_Unit& unit)
        : Dialog(1546, "部件設計(共四步) - 第二步: 部件的驅動參數"), unit(unit) {
        report(kList, {{"參數名", 120}, {"參數值", 90}, {"描述", 380}}).onDoubleClick([this] { change(); });
        // this->unit names the member: a plain `unit` would be the constructor's parameter, which
        // the lambda doesn't capture.
        row(button(1006, "增加", [this] { add(); }),
            button(1325, "刪除",
                   [this] { showRows(removeAfterAsking(this->unit.parameters, index(kList))); }),
            button(1248, "修改", [this] { change(); }), button(1249, "配件", [this] { designAssembly(); }));
        label("請將可能需要變動的尺寸定義為參數,也可以在后面的步驟中的添加參數");
    }

    void onEnter() override { showRows(0); } // later pages add parameters too

private:
    static constexpr int kList = 1000;

    void showRows(int selected) {
        clearRows(kList);
        for (const tagParamData& parameter : unit.parameters)
            addRow(kList, {parameter.name, kiv_FtoS(parameter.value, 2), parameter.description});
        setIndex(kList, selected);
    }

    // The row of another parameter with that name, or -1.
    int namesake(const QString& name, int ownRow) const {
        // ownRow is left out, so that a parameter may keep its name; add passes -1, which leaves
        // out none.
        for (int row = 0; row < int(unit.parameters.size()); ++row) {
            if (row != ownRow && sameText(unit.parameters[row].name, name))
                return row;
        }
        return -1;
    }

    void add() {
        CParamUnitParamDlg dialog;
        if (dialog.exec() != OK)
            return;
        // Parameters are found by name, so a second one of that name isn't added; the present one
        // is selected and the input dropped.
        if (const int taken = namesake(dialog.parameter.name, -1); taken >= 0)
            return setIndex(kList, taken);
        unit.parameters.push_back(dialog.parameter);
        showRows(int(unit.parameters.size()) - 1);
    }

    void change() {
        const int row = index(kList);
        if (row < 0)
            return;
        CParamUnitParamDlg dialog;
        dialog.parameter = unit.parameters[row];
        if (dialog.exec() != OK)
            return;
        // A taken name drops the whole change, value and description included.
        if (const int taken = namesake(dialog.parameter.name, row); taken >= 0)
            return setIndex(kList, taken);
        unit.parameters[row] = dialog.parameter;
        showRows(row);
    }

    void designAssembly() {
        if (assemblyDesigner)
            assemblyDesigner(namesOf(unit.parameters), unit.assemblyCases);
    }

    Param_Unit& unit;
};

struct CParamUnitStep3 : Dialog {
    explicit CParamUnitStep3(Param_Unit& unit)
        : Dialog(1547, "部件設計(共四步) - 第三步: 組成部件的所有板件"), unit(unit) {
        group("構成部件的所有板序列", report(kList, {{"序號", 50, Column::Centre},
                                                     {"板名稱", 160},
                                                     {"板代號", 100},
                                                     {"基准板號", 80, Column::Centre},
                                                     {"板基點相對坐標系", 200}})
                                          .onDoubleClick([this] { change(); }));
        row(button(1010, "新建板", [this] { add(); }),
            button(1065, "刪除", [this] { showRows(removeAfterAsking(this->unit.boards, index(kList))); }),
            button(1247, "修改", [this] { change(); }), button(1057, "復制", [this] { copy(); }),
            button(1096, "五金安裝", [this] { designHardware(); }));
    }

    void onInit() override { showRows(0); }

    bool onLeave() override {
        if (unit.boards.empty()) {
            messageBox("必須至少有一塊板!");
            return false;
        }
        // removeAfterAsking takes out a board without looking at those based on it, so a base can
        // be missing here. The first such board is selected for the user to correct.
        const auto orphan = std::ranges::find_if(unit.boards, [this](const Param_Board& board) {
            QString name, code;
            return !Param_Unit::GetBoardNameBySerial(unit, board.baseBoard, name, code);
        });
        if (orphan == unit.boards.end())
            return true;
        setIndex(kList, int(orphan - unit.boards.begin()));
        messageBox("有的板的基准板不存在!");
        return false;
    }

private:
    static constexpr int kList = 1141;

    void showRows(int selected) {
        clearRows(kList);
        for (const Param_Board& board : unit.boards) {
            QString baseName, baseCode;
            Param_Unit::GetBoardNameBySerial(unit, board.baseBoard, baseName, baseCode);
            addRow(kList, {QString::number(board.serial), board.name, board.partNo,
                           QString::number(board.baseBoard), baseName + "坐標系"});
        }
        setIndex(kList, selected);
    }

    // The serial number is one more than what GetMaxSerial puts into board.serial: 5 gives 6.
    // Boards name their base by serial number and not by row, so deleting a row doesn't shift
    // these links.
    void append(Param_Board board) {
        unit.GetMaxSerial(board.serial);
        ++board.serial;
        unit.boards.push_back(board);
        showRows(int(unit.boards.size()) - 1);
    }

    void add() {
        Param_Board board;
        board.styleData.ReadDataFromFile();
        // The board isn't in the unit yet, so the wizard gets the row that it will have: 2 when
        // there are two boards already.
        if (runBoardWizard(board, unit, int(unit.boards.size())))
            append(board);
    }

    void change() {
        // The wizard gets the unit's own board, not a copy. All rows are filled again, because the
        // name of a changed board also stands in the rows of those based on it.
        if (const int row = index(kList); row >= 0 && runBoardWizard(unit.boards[row], unit, row))
            showRows(row);
    }

    void copy() {
        if (index(kList) < 0)
            return;
        // The copy keeps its base board and the other data; append gives it a serial number of its
        // own.
        Param_Board board = unit.boards[index(kList)];
        board.name += "的復件";
        append(board);
    }

    void designHardware() {
        if (!hardwareDesigner)
            return;
        // A closed outline of 100 by 100, its last point equal to the first. Every board is passed
        // with this one, whatever its size.
        const std::vector<AcGePoint3d> square{{0, 0, 0}, {100, 0, 0}, {100, 100, 0}, {0, 100, 0}, {0, 0, 0}};
        std::vector<tagParamBd> boards;
        for (const Param_Board& board : unit.boards)
            boards.push_back({board.serial, board.name, board.partNo, board.orientation, square});
        // namesOf gives a new list, so FixL reaches the designer without becoming a parameter of
        // the unit.
        hardwareDesigner(namesOf(unit.parameters) << "FixL", boards, unit.hardwareSchemes);
    }

    Param_Unit& unit;
};

struct CParamUnitStep4 : MotionPage {
    explicit CParamUnitStep4(Param_Unit& unit)
        : MotionPage(1548, "部件設計(共四步) - 第四步: 部件運動特性", unit.motion), name(unit.name) {
        const Control grouping = check(kGrouping, "部件編組 (如果希望部件為一整體,請選擇此項)", unit.grouping)
                                     .name("部件編組")
                                     .onChange([this] { followGrouping(); });
        columns(schematicArea(*this, kPicture),
                column(grouping, motionControls("部件", unit.axis1, unit.axis2, unit.parameters)));
    }

    void onInit() override {
        constexpr int kUnitSystem = 138;
        MotionPage::onInit();
        followGrouping();
        showDrawing(*this, kPicture, kUnitSystem);
    }

    // Without grouping the axis isn't checked. isAxisGiven must come before updateData: an
    // expression that equals the stored one may stay, and updateData stores what was typed.
    bool onLeave() override { return (!isChecked(kGrouping) || isAxisGiven(name)) && updateData(); }

private:
    static constexpr int kGrouping = 1471, kPicture = 1002;

    // Only a group moves as a whole.
    void followGrouping() {
        enableKinds(isChecked(kGrouping));
        enableAxis(isChecked(kGrouping));
    }

    // Refers to the draft, so a message shows the name as the first page left it.
    const QString& name;
};

struct CParamUnitSheet : Sheet {
    CParamUnitSheet(Param_Unit& unit, const QStringList& otherNames)
        : Sheet("Wizard", Wizard), name(unit, otherNames), parameters(unit), boards(unit), motion(unit) {
        // The order here must match the step numbers in the captions of the pages.
        for (Dialog* page : std::initializer_list<Dialog*>{&name, &parameters, &boards, &motion})
            addPage(*page);
    }

    CParamUnitStep1 name;
    CParamUnitStep2 parameters;
    CParamUnitStep3 boards;
    CParamUnitStep4 motion;
};

} // namespace

bool runUnitWizard(Param_Unit& unit, const QStringList& otherNames) {
    Param_Unit draft = unit;
    if (CParamUnitSheet(draft, otherNames).exec() != Dialog::FINISH)
        return false;
    unit = draft;
    return true;
}

// A later call replaces the designer, and null switches the button off.
void kiv_cbrGetParamUnitAsse(AssemblyDesigner designer) { assemblyDesigner = designer; }

void kiv_cbrGetParamUnitHw(HardwareDesigner designer) { hardwareDesigner = designer; }
