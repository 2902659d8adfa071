#include "kivedit/carcass/drawers/drawer_wizard.h"

#include "kivadd/boardshape/style_dialogs.h"
#include "kivedit/carcass/steps/builder_dialog.h"

tagBoardStyleData g_DrawerFaceStyleData;

namespace {

// What all pages work on. A page's controls reach it only when the page is left forwards.
struct DrawerDraft {
    bool fromStore = false;
    DrawerData data;
    tagBoardStyleData styleData;
};

struct DrawerPage : Dialog {
    DrawerPage(int number, const QString& title, DrawerDraft& draft)
        : Dialog(number, title), draft(draft), data(draft.data) {}

    // For the controls that decide which others are of use.
    Control deciding(Control control) {
        return control.onChange([this] { offerControls(); });
    }
    void onEnter() override { offerControls(); }
    virtual void offerControls() = 0;

    DrawerDraft& draft;
    DrawerData& data;
};

struct CDrawerStep1 : DrawerPage {
    enum : int { kCarries = 1035, kSlotDepth = 1053, kDepthPlay = 1125, kWidthPlay = 1127 };

    explicit CDrawerStep1(DrawerDraft& draft) : DrawerPage(118, "抽屜底板", draft) {
        columns(picture(1162, editPicture(237)),
                column(row(deciding(check(kCarries, "底板托底", data.m_floorsupport))),
                       row(label("底板厚"), edit(1055, data.m_Floor_H)),
                       row(label("插槽深"), edit(kSlotDepth, data.m_Slot_Depth)),
                       row(label("槽深單邊余量(L1)"), edit(kDepthPlay, data.m_L_clear)),
                       row(label("槽寬單邊余量(L2)"), edit(kWidthPlay, data.m_H_clear))));
    }

    void offerControls() override {
        for (int groove : {kSlotDepth, kDepthPlay, kWidthPlay})
            enable(groove, !isChecked(kCarries));
    }
};

struct CDrawerStep2 : DrawerPage {
    enum : int {
        kStyle = 1041,
        kOptions = 1046,
        kWidth = 1011,
        kHeight = 1008,
        kThickness = 1010,
        kFloorLabel = 1115,
        kInnerFront = 1036,
        kInnerThickness = 1012
    };

    explicit CDrawerStep2(DrawerDraft& draft) : DrawerPage(120, "抽屜面板", draft) {
        columns(picture(1162, editPicture(210)),
                column(row(label("樣式"),
                           choice(kStyle, data.m_FaceStyle,
                                  QStringList("方形") + styleNames(DrawerData::kHandleFronts)),
                           button(kOptions, "選項...", [this] { editHandleCut(); })),
                       row(label("抽屜面板寬"), edit(kWidth, data.m_Face_L).disabled()),
                       row(label("抽屜面板高"), edit(kHeight, data.m_Face_W)),
                       row(label("抽屜面板厚"), edit(kThickness, data.m_Face_H)),
                       row(label(kFloorLabel, "底與槽邊距(L1)"), edit(1045, data.m_h2)),
                       row(deciding(check(kInnerFront, "有屜前板", data.m_innerface))),
                       row(label("屜前板厚"), edit(kInnerThickness, data.m_Front_H))));
    }

    void offerControls() override {
        setText(kFloorLabel, data.m_floorsupport ? "底與底板距(L1)" : "底與槽邊距(L1)");
        enable(kInnerThickness, isChecked(kInnerFront));
        for (int size : {kHeight, kThickness})
            enable(size, draft.fromStore);
        for (int style : {kStyle, kOptions})
            enable(style, !draft.fromStore);
    }

    void editHandleCut() {
        kiv_GetBdStyleData(text(kStyle), number(kWidth), number(kHeight), number(kThickness),
                           draft.styleData);
    }
};

struct CDrawerStep3 : DrawerPage {
    enum : int { kOutside = 1112, kOffset = 1007 };

    explicit CDrawerStep3(DrawerDraft& draft) : DrawerPage(121, "抽屜背板", draft) {
        columns(picture(1162, editPicture(215)),
                column(row(label("抽屜背板厚"), edit(1051, data.m_Back_H)),
                       row(deciding(check(kOutside, "抽屜背板外掩", data.m_outback))),
                       row(label("相對旁板縮進"), edit(kOffset, data.m_Back_Offset))));
    }

    void offerControls() override { enable(kOffset, !isChecked(kOutside)); }
};

struct CDrawerStep4 : DrawerPage {
    enum : int { kDepth = 1042, kToGroove = 1027 };

    explicit CDrawerStep4(DrawerDraft& draft) : DrawerPage(122, "抽屜旁板", draft) {
        columns(picture(1162, editPicture(221)),
                column(row(label("抽屜旁板深"), edit(kDepth, data.m_Left_L)),
                       row(label("抽屜旁板高"), edit(1043, data.m_Left_W)),
                       row(label("抽屜旁板厚"), edit(1044, data.m_Left_H)),
                       row(label("底與槽邊距(L&2)"), edit(kToGroove, data.m_h1))));
    }

    void offerControls() override {
        enable(kToGroove, !data.m_floorsupport);
        enable(kDepth, !draft.fromStore);
    }
};

struct CDrawerStep5 : DrawerPage {
    enum : int {
        kPicture = 1002,
        kCount = 1118,
        kAcross = 1004,
        kLengthwise = 1005,
        kEven = 1088,
        kD1 = 1086,
        kD2 = 1003,
        kD3 = 1006,
        kWidth = 1009,
        kThickness = 1087
    };

    explicit CDrawerStep5(DrawerDraft& draft) : DrawerPage(123, "抽屜拖底加強條", draft) {
        columns(
            picture(kPicture, editPicture(199)),
            column(row(label("加強條數量"), deciding(choice(kCount, data.m_JQT_num, {"0", "1", "2", "3"}))),
                   row(deciding(radio(kAcross, "橫向", data.m_JQT_Ydir)),
                       deciding(radio(kLengthwise, "縱向", data.m_JQT_Ydir))),
                   row(deciding(check(kEven, "加強條均布", data.m_JQT_Jb))),
                   row(label("D1"), edit(kD1, data.m_JQT_D1)), row(label("D2"), edit(kD2, data.m_JQT_D2)),
                   row(label("D3"), edit(kD3, data.m_JQT_D3)),
                   row(label("加強條寬"), edit(kWidth, data.m_JQT_W)),
                   row(label("加強條厚"), edit(kThickness, data.m_JQT_H))));
    }

    void offerControls() override {
        if (data.m_floorsupport) // there is no room under such a floor
            setIndex(kCount, 0);
        enable(kCount, !data.m_floorsupport);
        const int count = index(kCount);
        for (int control : {kAcross, kLengthwise, kEven, kWidth, kThickness})
            enable(control, count > 0);
        for (int strip = 0; int distance : {kD1, kD2, kD3})
            enable(distance, strip++ < count && !isChecked(kEven));
        setPixmap(kPicture, editPicture(isChecked(kLengthwise) ? 225 : 199));
    }
};

struct CDrawerDataDlg : Sheet {
    CDrawerDataDlg() : Sheet("Wizard", Wizard) {
        for (Dialog* page : std::initializer_list<Dialog*>{&floor, &front, &back, &sides, &strips})
            addPage(*page);
    }

    DrawerDraft draft;
    CDrawerStep1 floor{draft};
    CDrawerStep2 front{draft};
    CDrawerStep3 back{draft};
    CDrawerStep4 sides{draft};
    CDrawerStep5 strips{draft};
};

} // namespace

bool kiv_GetDrawerData(bool fromStore, DrawerData& data) {
    CDrawerDataDlg wizard;
    DrawerDraft& draft = wizard.draft;
    draft = {fromStore, fromStore ? DrawerData() : data, g_DrawerFaceStyleData};
    if (fromStore)
        draft.data.ReadDataFromFile();
    if (wizard.exec() != Dialog::FINISH)
        return false;
    data = draft.data;
    data.WriteDataToFile();
    g_DrawerFaceStyleData = draft.styleData;
    return true;
}
