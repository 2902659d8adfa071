/*
 * Asks for the sizes of an office desk on four pages that share one tagDeskData. askForDesk fills
 * it from memory, runs the wizard and stores it again only after OK. The controls and the desk may
 * differ until a page's updateData carries the values over. showStep keeps page, picture, title
 * and buttons in agreement, and the check box on the first page decides whether Next leads to the
 * fourth.
 */
#include "kivedit/carcass/furniture/desk_wizard.h"

#include "kivadd/shell/piece_size.h"
#include "kivedit/carcass/steps/builder_dialog.h"

namespace {

// Each entry is tied to a field of the caller's desk, so read fills that desk and write takes its
// values from there.
Remembered rememberedDesk(tagDeskData& desk) {
    return {"wsdDeskData",
            {{"Style", desk.Style},
             {"Width1", desk.Width1},
             {"Height1", desk.Height1},
             {"Depth1", desk.Depth1},
             {"Width2", desk.Width2},
             {"Height2", desk.Height2},
             {"Depth2", desk.Depth2},
             {"TotalDepth", desk.TotalDepth},
             {"zgbFrontExt", desk.zgbFrontExt},
             {"zgbBackExt", desk.zgbBackExt},
             {"zgbLeftExt", desk.zgbLeftExt},
             {"zgbRightExt", desk.zgbRightExt},
             {"gbThickness", desk.gbThickness},
             {"pbThickness", desk.pbThickness},
             {"bbThickness", desk.bbThickness},
             {"zbbHeight", desk.zbbHeight},
             {"zbbIndent", desk.zbbIndent},
             {"AlignLeft", desk.AlignLeft},
             {"fgbFrontExt", desk.fgbFrontExt},
             {"fgbBackExt", desk.fgbBackExt},
             {"fgbSideExt", desk.fgbSideExt},
             {"fbbWidth", desk.fbbWidth},
             {"fbbHeight", desk.fbbHeight},
             {"fbbIndent", desk.fbbIndent}}};
}

struct DeskWizardStep1 : Dialog {
    DeskWizardStep1(tagDeskData& desk, std::function<void()> returnChanged) : Dialog(102) {
        // offerReturn enables or greys the return's sizes on this page; returnChanged has the
        // wizard renew the picture and the Next button, which depend on the same box.
        row(check(kReturn, "有附台", desk.Style).onChange([this, returnChanged] {
            offerReturn();
            returnChanged();
        }));
        // The total depth runs from the rear of the main top to the free end of the return: with
        // 900 and 2000 the return ends 1100 in front of the main top.
        columns(group("主台外形", row(label("寬(W)"), pieceSize(edit(1008, desk.Width1))),
                      row(label("高(H)"), pieceSize(edit(1009, desk.Height1))),
                      row(label("深(L)"), pieceSize(edit(1010, desk.Depth1)))),
                group("附台外形", row(label("寬(FW)"), edit(1011, desk.Width2)),
                      row(label("高(FH)"), edit(1012, desk.Height2)),
                      row(label("深(FL)"), edit(1013, desk.Depth2)),
                      row(label("總體深度"), edit(1014, desk.TotalDepth))));
    }

    void onEnter() override { offerReturn(); }
    // Asks the box and not desk.Style, which lags behind until updateData.
    bool hasReturn() const { return isChecked(kReturn); }
    void offerReturn() {
        for (int size : {1011, 1012, 1013, 1014})
            enable(size, hasReturn());
    }

    static constexpr int kReturn = 1006;
};

struct DeskWizardStep2 : Dialog {
    explicit DeskWizardStep2(tagDeskData& desk) : Dialog(103) {
        row(label("主台各部分的相對位置"));
        group("頂板",
              row(label("前伸出(F)"), edit(1015, desk.zgbFrontExt), label("后伸出(B)"),
                  edit(1016, desk.zgbBackExt)),
              row(label("左伸出(L)"), edit(1017, desk.zgbLeftExt), label("右伸出(R)"),
                  edit(1018, desk.zgbRightExt)));
        group("背板", row(label("背板縮進(S)"), edit(1019, desk.zbbIndent)));
    }
};

struct DeskWizardStep3 : Dialog {
    explicit DeskWizardStep3(tagDeskData& desk) : Dialog(104) {
        // The return is built with these three thicknesses too; only the back's height belongs to
        // the main desk alone.
        group("主台的其它尺寸", row(label("頂板厚"), edit(1020, desk.gbThickness)),
              row(label("旁板厚"), edit(1021, desk.pbThickness)),
              row(label("背板厚"), edit(1022, desk.bbThickness)),
              row(label("背板高"), edit(1023, desk.zbbHeight)));
    }
};

struct DeskWizardStep4 : Dialog {
    // The radio buttons count the left as 0, while AlignLeft has 1 for it, so the value is turned
    // round here and back again in onOk.
    explicit DeskWizardStep4(tagDeskData& desk) : Dialog(105), side(desk.AlignLeft != 1) {
        row(label("附台相關信息"));
        group("附台位置", row(radio(1007, "左側", side), radio(1020, "右側", side)));
        columns(group("頂板", row(label("前伸出(F)"), edit(1015, desk.fgbFrontExt)),
                      row(label("后伸出(B)"), edit(1016, desk.fgbBackExt)),
                      row(label("側伸出(C)"), edit(1004, desk.fgbSideExt))),
                group("背板", row(label("背板寬度"), edit(1025, desk.fbbWidth)),
                      row(label("背板高度"), edit(1023, desk.fbbHeight)),
                      row(label("背板縮進"), edit(1019, desk.fbbIndent))));
    }

    int side; // 0 left, 1 right
};

// Unlike other wizards it can be finished on every page, and its last page is there only for a return.
class DeskWizard : public Dialog {
public:
    explicit DeskWizard(tagDeskData& desk)
        : Dialog(101, "辦公桌設計向導"), desk(desk), outline(desk, [this] { showStep(0); }), overhangs(desk),
          thicknesses(desk), returnDesk(desk) {
        columns(picture(kPicture, editPicture(115)), pages(kPages, steps));
        buttons(button(kPrevious, "上一步(&P)", [this] { showStep(index(kPages) - 1); }),
                button(kNext, "下一步(&N)", [this] { goOn(); }), ok("完成"), cancel("取消"),
                help("DeskWizard"));
    }

    void onInit() override {
        // The pages must be loaded before showStep, which reads the check box to choose the
        // picture and to enable Next.
        for (Dialog* step : steps)
            step->updateData(false);
        showStep(0);
    }

    void onOk() override {
        // Reads every page, even one that was never opened, since the user may finish anywhere.
        // The first page that refuses its input is shown, and the wizard stays open.
        for (int step = 0; step < int(steps.size()); ++step) {
            if (!steps[step]->updateData())
                return showStep(step);
        }
        desk.AlignLeft = returnDesk.side == 0;
        endDialog(OK);
    }

private:
    static constexpr int kPicture = 1162, kPrevious = 1002, kNext = 1003;
    static constexpr const char* kPages = "pages";

    void goOn() {
        if (steps[index(kPages)]->updateData())
            showStep(index(kPages) + 1);
    }

    void showStep(int step) {
        const int pictures[] = {outline.hasReturn() ? 114 : 115, 111, 112, 113};
        setIndex(kPages, step);
        setPixmap(kPicture, editPicture(pictures[step]));
        setTitle(QString("辦公桌設計向導 -- 第%1步").arg(step + 1));
        enable(kPrevious, step > 0);
        // Without a return the page with index 2 is the last, as 2 < 2 fails; with one, 2 < 3
        // still leads on to index 3.
        enable(kNext, step < (outline.hasReturn() ? 3 : 2));
    }

    tagDeskData& desk;
    DeskWizardStep1 outline;
    DeskWizardStep2 overhangs;
    DeskWizardStep3 thicknesses;
    DeskWizardStep4 returnDesk;
    const std::vector<Dialog*> steps{&outline, &overhangs, &thicknesses, &returnDesk};
};

} // namespace

bool askForDesk(tagDeskData& desk) {
    rememberedDesk(desk).read();
    // After a cancel the desk may already hold remembered sizes and those of pages passed with
    // Next, so the caller has to go by the result.
    if (DeskWizard(desk).exec() != Dialog::OK)
        return false;
    rememberedDesk(desk).write();
    return true;
}
