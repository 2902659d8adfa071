#include "kivadd/boardshape/style_dialogs.h"

#include "kivadd/boardshape/style_pictures.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"

namespace {

// Each dialog edits a copy of a style's values. What the user confirms goes through the setters of the style.
template <class Style> struct StyleDlg : Dialog {
    Style values;
    const Style& given; // also the picture of a class that derives from Style

    StyleDlg(int number, const QString& title, const Style& given)
        : Dialog(number, title), values(given), given(given) {}
    virtual void store(Style& style) const { style = values; }

protected:
    Control drawing() {
        return picture(1162, 260, 200).onPaint([this](QPainter& painter, QSize size) {
            paintBoardStyle(painter, size, given);
        });
    }
    Control value(int id, const QString& name, double& number) { return row(label(name), edit(id, number)); }
    Control arcs(int& number) { return row(label("圓弧等份:"), edit(1186, number).range(1, kMostArcSteps)); }
};

struct CBoardStyle0Dlg : StyleDlg<BdSty_Random> {
    explicit CBoardStyle0Dlg(const BdSty_Random& style) : StyleDlg(657, "自定義外形", style) {
        columns(drawing(), column(arcs(values.ArcNum), check(1089, "按外形線實際大小", values.SameSize)));
        buttons(ok(), cancel(), help("CBoardStyle0Dlg"));
    }
};

struct CBoardStyle1Dlg : StyleDlg<BdSty_PillarSide> {
    explicit CBoardStyle1Dlg(const BdSty_PillarSide& style) : StyleDlg(187, "台腳側板", style) {
        columns(drawing(), column(value(1042, "&a:", values.a), value(1043, "&b:", values.b),
                                  value(1044, "&c:", values.c), value(1046, "&r:", values.r)));
        buttons(ok(), cancel(), help("CBoardStyle1Dlg"));
    }
};

struct CBoardStyle2Dlg : StyleDlg<BdSty_RandomSect> {
    explicit CBoardStyle2Dlg(const BdSty_RandomSect& style) : StyleDlg(432, "自定義板截面樣式", style) {
        columns(drawing(),
                column(arcs(values.ArcNum), check(1089, "按截面線實際大小", values.SameSize),
                       check(1000, "位于邊1到邊3方向", values.Edge1).tip("控制截面線是沿板的長向還是寬向"),
                       check(1029, "朝左", values.LeftRight).tip("控制截面線在板面方向的朝向"),
                       check(1028, "朝上", values.UpDown).tip("控制截面線在板厚方向的朝向")));
        buttons(ok(), cancel(), help("CBoardStyle2Dlg"));
    }
};

struct CTopStyle2Dlg : StyleDlg<BdSty_FilletRect> {
    explicit CTopStyle2Dlg(const BdSty_FilletRect& style) : StyleDlg(184, "方形四角倒圓", style) {
        constexpr double kLargest = 1e8;
        columns(drawing(),
                column(row(label("半徑(R1) :"), edit(1512, values.radius1).range(0, kLargest / 10)),
                       row(label("半徑(R2) :"), edit(1513, values.radius2).range(0, kLargest)),
                       row(label("半徑(R3) :"), edit(1514, values.radius3).range(0, kLargest)),
                       row(label("半徑(R4) :"), edit(1515, values.radius4).range(0, kLargest))));
        buttons(ok(), cancel(), help("CTopStyle2Dlg"));
    }
};

struct CTopStyle3Dlg : StyleDlg<BdSty_BossDesk> {
    explicit CTopStyle3Dlg(const BdSty_BossDesk& style) : StyleDlg(186, "大班台頂板", style) {
        columns(drawing(),
                column(value(1042, "&a:", values.a), row(label("a&ng:"), edit(1053, values.ang).range(2, 88)),
                       value(1043, "&b:", values.b), value(1044, "&c:", values.c)));
        buttons(ok(), cancel(), help("CTopStyle3Dlg"));
    }
    void store(BdSty_BossDesk& style) const override {
        style.SetValue(values.a, values.b, values.c, values.ang);
    }
};

// The fields for the values of doors with a handle.
constexpr int kA = 1042, kB = 1043, kC = 1044, kD = 1045, kE = 1040, kF = 1041, kG = 1038, kH = 1004,
              kR = 1046, kI = 1047, kJ = 1050, kK = 1048;

// What both kinds of door ask for. A groove or slot without depth is none, and its other values don't matter.
template <class Door> struct DoorDlg : StyleDlg<Door> {
    using StyleDlg<Door>::values;

    DoorDlg(int number, const QString& title, const Door& door, double L, double W, double H)
        : StyleDlg<Door>(number, title, door), sizes{kiv_FtoS(L, 1), kiv_FtoS(W, 1), kiv_FtoS(H, 1)} {}

    void onOk() override {
        if (!this->updateData())
            return;
        constexpr double kNone = 1e-10;
        if (std::abs(values.h) > kNone) {
            if (values.g <= 0)
                values.g = 20;
            if (values.g < 2 * values.r || values.r <= 0)
                values.r = values.g / 2;
            if (values.f <= 0)
                values.f = 100;
        }
        this->endDialog(Dialog::OK);
    }

protected:
    Control size(int id, const QString& name, QString& text) {
        return this->row(this->label(name), this->edit(id, text).disabled());
    }
    Control sizeGroup() {
        return this->group("外形尺寸", size(1011, "寬", sizes[0]), size(1003, "高", sizes[1]),
                           size(1027, "厚", sizes[2]));
    }
    Control grooveDepth() {
        return this->row(this->label("&h:"), this->edit(kH, values.h).onAnyChange([this] {
            for (int id : {kE, kF, kG, kR})
                this->enable(id, this->number(kH) > 0);
        }));
    }
    Control slotDepth() {
        return this->row(this->label("&k:"), this->edit(kK, values.k).onAnyChange([this] {
            this->enable(kI, this->number(kK) > 0);
        }));
    }
    Control slotWidth() { return this->row(this->label("&j:"), this->edit(kJ, values.j).disabled()); }

private:
    QString sizes[3];
};

struct CRotDoorStyle1Dlg : DoorDlg<HandleDoorStyle> {
    CRotDoorStyle1Dlg(const HandleDoorStyle& door, double L, double W, double H)
        : DoorDlg(141, "帶摳手樣式", door, L, W, H) {
        columns(drawing(), column(sizeGroup(),
                                  group("主要參數",
                                        columns(column(value(kE, "&e:", values.e), value(kF, "&f:", values.f),
                                                       value(kG, "&g:", values.g), grooveDepth()),
                                                column(value(kR, "&r:", values.r), value(kI, "&i:", values.i),
                                                       slotWidth(), slotDepth())))));
        buttons(ok(), cancel(), help("CRotDoorStyle1Dlg"));
    }
    void store(HandleDoorStyle& door) const override {
        const HandleDoorStyle& v = values;
        door.SetValue(v.e, v.f, v.g, v.h, v.r, v.i, v.j, v.k);
    }
};

struct CRotDoorStyle2Dlg : DoorDlg<BdSty_HwithGlass> {
    CRotDoorStyle2Dlg(const BdSty_HwithGlass& door, double L, double W, double H)
        : DoorDlg(201, "帶摳手帶玻璃樣式", door, L, W, H) {
        columns(
            drawing(),
            column(sizeGroup(),
                   group("主要參數",
                         columns(column(value(kA, "&a:", values.a), value(kB, "&b:", values.b),
                                        value(kC, "&c:", values.c), value(kD, "&d:", values.d),
                                        value(kE, "&e:", values.e), value(kF, "&f:", values.f)),
                                 column(value(kG, "&g:", values.g), grooveDepth(), value(kI, "&i:", values.i),
                                        slotWidth(), slotDepth(), value(kR, "&r:", values.r))))));
        buttons(ok(), cancel(), help("CRotDoorStyle2Dlg"));
    }
    void store(BdSty_HwithGlass& door) const override {
        const BdSty_HwithGlass& v = values;
        door.SetValue(v.a, v.b, v.c, v.d, v.e, v.f, v.g, v.h, v.r, v.i, v.j, v.k);
    }
};

template <class Dlg, class Style, class... Sizes> void ask(Style& style, Sizes... sizes) {
    Dlg dialog(style, sizes...);
    if (dialog.exec() != Dialog::OK)
        return;
    dialog.store(style);
    style.WriteDataToFile();
}

} // namespace

void BoardStyle::edit(double, double, double) {}
void BdSty_FilletRect::edit(double, double, double) { ask<CTopStyle2Dlg>(*this); }
void BdSty_BossDesk::edit(double, double, double) { ask<CTopStyle3Dlg>(*this); }
void BdSty_PillarSide::edit(double, double, double) { ask<CBoardStyle1Dlg>(*this); }
void BdSty_Random::edit(double, double, double) { ask<CBoardStyle0Dlg>(*this); }
void BdSty_RandomSect::edit(double, double, double) { ask<CBoardStyle2Dlg>(*this); }
void HandleDoorStyle::edit(double L, double W, double H) { ask<CRotDoorStyle1Dlg>(*this, L, W, H); }
void BdSty_HwithGlass::edit(double L, double W, double H) { ask<CRotDoorStyle2Dlg>(*this, L, W, H); }

// A rectangle, which has no values, for a name that isn't known.
static BoardStyle& styleNamed(QString name, tagBoardStyleData& data) {
    auto style = Kiv::Board_Style::Rectangle;
    kiv_translateStyle(style, name, false);
    return *data.Object(style);
}

void kiv_GetBdStyleData(const QString& name, double L, double W, double H, tagBoardStyleData& data) {
    styleNamed(name, data).edit(L, W, H);
}

bool hasStyleValues(const QString& name) {
    tagBoardStyleData data;
    return styleNamed(name, data).hasValues();
}

enum PickerId { kStyles = 1063, kStyleData = 1001 };

bool hasPane(const QString& styleName) {
    tagBoardStyleData data;
    return &styleNamed(styleName, data) == &data.hwithGlass;
}

CSelStyleDlg::CSelStyleDlg() : Dialog(163, "樣式") {
    row(list(kStyles)
            .lines(11)
            .onAnyChange([this] {
                chosen = text(kStyles);
                enable(kStyleData, hasStyleValues(chosen));
                setVisible(kPaneNote, hasPane(chosen));
            })
            .onDoubleClick([this] { onOk(); }));
    row(button(kStyleData, "樣式數據...", [this] { kiv_GetBdStyleData(chosen, L, W, H, data); }));
    label(kPaneNote, kPaneText);
    buttons(ok(), cancel(), help("CSelStyleDlg"));
}

void CSelStyleDlg::onInit() {
    const QString given = chosen;
    setRows(kStyles, names);
    setIndex(kStyles, std::max(0, int(names.indexOf(given))));
}
