#include "kivparam/dialogs/board_wizard.h"

#include "kivadd/boardshape/style_dialogs.h"
#include "kivadd/material/edges/edge_dialogs.h"
#include "kivadd/material/edges/edge_map.h"
#include "kivadd/material/material_dialogs.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivparam/dialogs/expression_builder.h"
#include "kivparam/dialogs/motion_page.h"
#include "kivparam/dialogs/schematic.h"
#include "platform/dialogs/messages.h"
#include "widgets/column_combo_box.h"

#include <QPainter>

namespace {

constexpr int kBoardPicture = 1002;

// What the pages work on.
struct BoardDraft {
    Param_Board board;
    ParamList parameters;
    const Param_Unit& unit;
    std::vector<int> baseBoards; // serials, 0 first
};

int knownOrientation(int orientation) {
    const bool isKnown = orientation == Param_Board::LikeSide || orientation == Param_Board::LikeTop;
    return isKnown ? orientation : Param_Board::LikeFront;
}

void showOrientation(Dialog& page, int orientation) {
    constexpr int kDrawings[] = {139, 140, 141};
    showDrawing(page, kBoardPicture, kDrawings[knownOrientation(orientation)]);
}

// The first empty field gets the keyboard.
bool areFilled(Dialog& page, std::initializer_list<int> fields) {
    const auto empty =
        std::ranges::find_if(fields, [&](int id) { return page.text(id).trimmed().isEmpty(); });
    if (empty != fields.end())
        page.focus(*empty);
    return empty == fields.end();
}

// The board may have got its bands before. What is on its front stays there.
void changeShape(Param_Board& board, const std::function<void()>& change) {
    const BoardOutline former = board.outline();
    change();
    if (const QStringList lost = changeOutline(board, former, board.outline()); !lost.isEmpty())
        messageBox(lost.join('\n') + kNoSuchEdge);
}

struct CParamBdStep1 : Dialog {
    explicit CParamBdStep1(BoardDraft& draft)
        : Dialog(625, "板件設計(共六步) - 第一步: 板件基本屬性設置"), board(draft.board) {
        const Control swatch = picture(kSwatch, 80, 24)
                                   .onPaint([this](QPainter& painter, QSize size) { paint(painter, size); })
                                   .onMouse([this](Mouse button, QPoint) { chooseColour(button); });
        QStringList names = styleNames(kParamBoards);
        names.swapItemsAt(1, 2); // here the rounded rectangle stands next to the plain one
        const Control styles = choice(kStyle, names).onAnyChange([this] {
            enable(kStyleData, hasStyleValues(text(kStyle)));
            setVisible(kPaneNote, hasPane(text(kStyle)));
        });
        columns(
            schematicArea(*this, kBoardPicture),
            column(row(label("板件名稱:"), edit(kName, board.name),
                       button(1001, "選擇...", [this] { chooseName(); })),
                   row(label("板件代號:"), edit(1136, board.partNo)),
                   row(label("板樣式:"), styles, button(kStyleData, "樣式數據...", [this] { editStyle(); })),
                   label(kPaneNote, kPaneText), row(label("板件顏色:"), swatch),
                   label("點擊顏色框可以修改板件顏色")));
    }

    void onInit() override {
        QString style;
        kiv_translateStyle(board.style, style, true);
        setText(kStyle, style);
        showBitmap(*this, kBoardPicture, {kDesignPicture});
    }

    bool onLeave() override {
        changeShape(board, [this] {
            QString style = text(kStyle); // none, and no change, for a style that isn't on offer
            kiv_translateStyle(board.style, style, false);
        });
        return areFilled(*this, {kName}) && updateData();
    }

private:
    static constexpr int kName = 1139, kSwatch = 1010, kStyle = 1006, kStyleData = 1517;

    void paint(QPainter& painter, QSize size) const {
        constexpr int kLastColour = 255;
        const bool isColour = board.colour >= 0 && board.colour <= kLastColour;
        painter.setBrush(isColour ? QColor::fromRgb(drawingColour(board.colour)) : QColor(Qt::black));
        painter.drawRect(0, 0, size.width() - 1, size.height() - 1);
    }

    void chooseColour(Mouse button) {
        if (button == Mouse::Left && acedSetColorDialog(board.colour, true))
            repaint(kSwatch);
    }

    void chooseName() {
        if (QString name; kiv_SelectPartName(name))
            setText(kName, name);
    }

    void editStyle() {
        changeShape(board, [this] { kiv_GetBdStyleData(text(kStyle), 0, 0, 0, board.styleData); });
    }

    Param_Board& board;
};

struct CParamBdStep2 : Dialog {
    explicit CParamBdStep2(BoardDraft& draft)
        : Dialog(609, "板件設計(共六步) - 第二步: 板件的方位確定"), board(draft.board) {
        const auto option = [&](int id, const QString& text) {
            return radio(id, text, orientation).onAnyChange([this] {
                updateData();
                showOrientation(*this, orientation);
            });
        };
        columns(schematicArea(*this, kBoardPicture),
                column(group("請選擇板的位置方式:", option(1473, "旁板式"), option(1053, "頂板式"),
                             option(1189, "望板式")),
                       label("1:  旁板式指位置與旁板平行的板, 比如:左右旁板,立隔板等"),
                       label("2:  頂板式指位置與頂板平行的板, 比如:頂板,底板,橫擱板等"),
                       label("3:  望板式指位置與望板平行的板, 比如:門板,望板,背板等")));
    }

    bool onLeave() override {
        changeShape(board, [this] { board.orientation = orientation; });
        return true;
    }

private:
    Param_Board& board;
    int orientation = knownOrientation(board.orientation);
};

struct CParamBdStep3 : Dialog {
    explicit CParamBdStep3(BoardDraft& draft)
        : Dialog(620, "板件設計(共六步) - 第三步: 板件的外形尺寸給定"), board(draft.board) {
        columns(
            schematicArea(*this, kBoardPicture),
            column(expressionRow(*this, "長(x 向)", {kLength, 1532}, board.length, draft.parameters),
                   expressionRow(*this, "寬(y 向)", {kWidth, 1527}, board.width, draft.parameters),
                   expressionRow(*this, "厚(z 向)", {kThickness, 1528}, board.thickness, draft.parameters),
                   label("請用參數表達式的形式來給定板件的外形尺寸,\n可用運算符 + - * / ( )")));
    }

    void onEnter() override { showOrientation(*this, board.orientation); }

    bool onLeave() override {
        return areFilled(*this, {kLength, kWidth, kThickness}) &&
               areComplete(*this, board.name,
                           {{kLength, board.length}, {kWidth, board.width}, {kThickness, board.thickness}}) &&
               updateData();
    }

private:
    static constexpr int kLength = 1128, kWidth = 1004, kThickness = 1135;

    Param_Board& board;
};

struct CParamBdStep4 : Dialog {
    explicit CParamBdStep4(BoardDraft& draft)
        : Dialog(613, "板件設計(共六步) - 第四步: 板基點的相對坐標系選擇"), draft(draft) {
        PointExpression& point = draft.board.basePoint;
        columns(
            schematicArea(*this, kBoardPicture),
            column(row(label("基准板:"), custom(kBase, makeBaseList()).onAnyChange([this] { showBase(); })),
                   label(kSystem, {}), expressionRow(*this, "x", {kX, 1529}, point.x, draft.parameters),
                   expressionRow(*this, "y", {kY, 1530}, point.y, draft.parameters),
                   expressionRow(*this, "z", {kZ, 1531}, point.z, draft.parameters),
                   label("請用參數表達式的形式來給定板件的基點坐標,\n可用運算符 + - * / ( )")));
    }

    void onInit() override {
        const auto base = std::ranges::find(draft.baseBoards, draft.board.baseBoard);
        setIndex(kBase, base == draft.baseBoards.end() ? 0 : int(base - draft.baseBoards.begin()));
    }

    bool onLeave() override {
        const auto& [x, y, z] = draft.board.basePoint;
        if (!areFilled(*this, {kBase, kX, kY, kZ}) ||
            !areComplete(*this, draft.board.name, {{kX, x}, {kY, y}, {kZ, z}}))
            return false;
        draft.board.baseBoard = draft.baseBoards[index(kBase)];
        return updateData();
    }

private:
    static constexpr int kBase = 1513, kSystem = 1150, kX = 1152, kY = 1018, kZ = 1474;

    CJComboBox* makeBaseList() const {
        auto* box = new CJComboBox;
        box->InitColumns(3);
        box->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        for (const int serial : draft.baseBoards) {
            QString name, code;
            Param_Unit::GetBoardNameBySerial(draft.unit, serial, name, code);
            box->AddColumnString(QString::number(serial).leftJustified(3), 0);
            box->AddColumnString((name + "坐標系").leftJustified(20), 1);
            box->AddColumnString(code.isEmpty() ? "  " : code, 2);
        }
        return box;
    }

    void showBase() {
        constexpr int kUnitSystem = 138, kBoardSystems[] = {147, 146, 148};
        const int serial = draft.baseBoards[std::max(index(kBase), 0)];
        setText(kSystem, serial == 0 ? QString("基點在部件坐標系(見左圖)中的位置如下:")
                                     : QString("基點在%1號板坐標系(見左圖)中的位置如下:").arg(serial));
        if (serial == 0)
            showDrawing(*this, kBoardPicture, kUnitSystem);
        else if (int orientation = 0;
                 Param_Unit::GetBoardOrientBySerial(draft.unit.boards, serial, orientation))
            showDrawing(*this, kBoardPicture, kBoardSystems[knownOrientation(orientation)]);
    }

    BoardDraft& draft;
};

struct CParamBdStep6 : Dialog {
    explicit CParamBdStep6(BoardDraft& draft)
        : Dialog(628, "板件設計(共六步) - 第五步: 板件的材料與封邊指定"), board(draft.board) {
        columns(schematicArea(*this, kBoardPicture),
                column(button(1014, "點擊此處指定材料 >>", [this] { assignMaterials(); }),
                       button(1017, "點擊此處指定封邊 >>", [this] { designEdges(); })));
    }

    void onInit() override { showBitmap(*this, kBoardPicture, {kDesignPicture}); }

private:
    static constexpr double kAnyThickness = 18; // the board has no sizes before it is built

    void assignMaterials() { askForMaterials(board.outline(), 0, board.boardMats, board.edgeMats); }

    // A custom profile is a curve of one drawing, and the library serves all.
    void designEdges() {
        askForBands(board.sealEdge, board.outline(), kAnyThickness);
        for (tagOneSegEdgeData& segment : board.sealEdge.segments) {
            if (segment.kind == kSealCustom)
                segment.kind = kSealNone;
        }
    }

    Param_Board& board;
};

struct CParamBdStep7 : MotionPage {
    explicit CParamBdStep7(BoardDraft& draft)
        : MotionPage(635, "板件設計(共六步) - 第六步: 板件的運動特性", draft.board.motion),
          board(draft.board) {
        columns(schematicArea(*this, kBoardPicture),
                motionControls("當前板", board.axis1, board.axis2, draft.parameters));
    }

    void onEnter() override { showOrientation(*this, board.orientation); }
    bool onLeave() override { return isAxisGiven(board.name) && updateData(); }

private:
    Param_Board& board;
};

struct CParamBdSheet : Sheet {
    explicit CParamBdSheet(BoardDraft& draft)
        : Sheet("Wizrad", Wizard), name(draft), orientation(draft), sizes(draft), basePoint(draft),
          materials(draft), motion(draft) {
        for (Dialog* page :
             std::initializer_list<Dialog*>{&name, &orientation, &sizes, &basePoint, &materials, &motion})
            addPage(*page);
    }

    CParamBdStep1 name;
    CParamBdStep2 orientation;
    CParamBdStep3 sizes;
    CParamBdStep4 basePoint;
    CParamBdStep6 materials;
    CParamBdStep7 motion;
};

} // namespace

bool runBoardWizard(Param_Board& board, Param_Unit& unit, int place) {
    BoardDraft draft{board, unit.parameters, unit};
    unit.GetSerialNoArray(place, draft.baseBoards);
    if (CParamBdSheet(draft).exec() != Dialog::FINISH)
        return false;
    board = draft.board;
    unit.parameters = draft.parameters;
    return true;
}
