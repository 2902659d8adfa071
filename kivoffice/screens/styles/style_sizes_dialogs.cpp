#include "kivoffice/screens/styles/style_sizes_dialogs.h"

#include "kivadd/shell/piece_size.h"
#include "widgets/diagram.h"

namespace {

const QStringList kCoverSections = {"系統默認", "自定義"};
const QString kStackPicture = ":/kivoffice/161.svg";

// Of a part of a screen. Some styles do without one.
Control partSize(Control edit) { return edit.range(0, kLargestPiece); }

struct CFs01DataDlg : Dialog {
    tagFS_RegStyleData style;

    CFs01DataDlg() : Dialog(537, "常規系列屏風參數(多單元同時設計)") {
        row(label("頂封邊厚:"), partSize(edit(1140, style.topEdgeThick)), label("頂封邊截面樣式:"),
            choice(1003, style.topEdgeStyle, kCoverSections));
        row(label("連接件厚:"), partSize(edit(1001, style.connectorThick)), label("屏風厚:"),
            pieceSize(edit(1006, style.thick)));
        row(label("踢腳板高:"), partSize(edit(1016, style.kickH)), label("玻璃框厚:"),
            partSize(edit(1002, style.glassFrameThick)));
        row(label("膠腳高:"), partSize(edit(1250, style.footH)).disabled(), label("圓弧等分:"),
            edit(1024, style.arcDiv).range(2, 100));
        row(check(1019, "加裝飾條", style.stripFlag));
        columns(picture(161, diagram(kStackPicture)),
                label("屏風高度 = \n     頂封邊厚+連接件厚+各分級布板高度\n    +踢腳板高+膠腳高"));
        buttons(ok("確認"), cancel(), help("CFs01DataDlg"));
    }
};

struct CFs61907DataDlg : Dialog {
    tagFS_StyleData style;

    CFs61907DataDlg() : Dialog(516, "單個單元設計(柱式)或多單元設計(框架式)屏風參數") {
        row(label("頂封邊厚:"), partSize(edit(1140, style.topEdgeThick)), label("頂封邊截面樣式:"),
            choice(1006, style.topEdgeStyle, kCoverSections));
        row(label("頂鋁厚:"), partSize(edit(1291, style.topAlThick)), label("屏風厚:"),
            pieceSize(edit(1007, style.thick)));
        row(label("布板間距:"), partSize(edit(1003, style.panelGap)), label("玻璃框厚:"),
            partSize(edit(1002, style.glassFrameThick)).disabled());
        row(label("踢腳板高:"), partSize(edit(1016, style.kickH)), label("玻璃槽:"),
            partSize(edit(1004, style.glassGroove)).disabled());
        row(label("膠腳高:"), partSize(edit(1250, style.footH)), label("每級玻璃塊數:"),
            edit(1025, style.glassPerLevel).range(1, 10).disabled());
        row(label("圓弧等分:"), edit(1024, style.arcDiv).range(2, 100),
            check(1292, "雙面板", style.twoSided));
        columns(label("側邊預留尺寸(注意:非特殊需求,此項必須為0)"),
                edit(1092, style.sideAllow).name("側邊預留尺寸"));
        columns(picture(161, diagram(kStackPicture)),
                label("屏風高度 = \n  頂封邊厚 + 頂鋁厚 + 各分級布板高度\n+ 踢腳板高 + 膠腳高 + "
                      "(分級數-1)*布板間距")
                    .width(330));
        buttons(ok("確認"), cancel(), help("CFs61907DataDlg"));
    }
};

template <class SizesDialog, class Style> bool editIn(Style& style) {
    SizesDialog dialog;
    dialog.style = style;
    if (dialog.exec() != Dialog::OK)
        return false;
    style = dialog.style;
    return true;
}

} // namespace

bool editStyleSizes(tagFS_RegStyleData& style) { return editIn<CFs01DataDlg>(style); }
bool editStyleSizes(tagFS_StyleData& style) { return editIn<CFs61907DataDlg>(style); }
