#include "kivoffice/screens/design/design_questions.h"

#include "kivadd/shell/field_range.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivoffice/screens/design/elevation.h"
#include "platform/leading_number.h"
#include "platform/plain_number.h"

namespace {

Control panelKinds(Dialog& dialog, int& kind) {
    return dialog.columns(dialog.radio(1662, "普通", kind), dialog.radio(1663, "玻璃", kind),
                          dialog.radio(1664, "木紋", kind));
}

struct CSegDataDlg : Dialog {
    QString m_strWidth, m_strHeight;

    CSegDataDlg() : Dialog(385, "插入分塊") {
        row(label("寬"), choice(1128, m_strWidth,
                                {"450", "600", "700", "800", "900", "1000", "1100", "1200", "1300", "1400",
                                 "1500", "1600"})
                             .editable());
        row(label("高"), edit(1005, m_strHeight));
        buttons(ok(), cancel());
    }
    void onInit() override { focus(1128); }
};

struct CEditLayDlg : Dialog {
    double m_height = 300;
    int m_kind = ScrLay::Plain;

    CEditLayDlg() : Dialog(387, "屏風分層(級)") {
        row(label("面板高:"), choice(1009, m_height, {"200", "300", "400"}));
        row(label("面板類型:"), panelKinds(*this, m_kind));
        buttons(ok(), cancel(), help("CEditLayDlg"));
    }

    std::optional<ScrLay> ask() {
        const int kindBefore = m_kind; // an empty panel has no button
        if (exec() != OK || m_height <= 0)
            return {};
        return ScrLay(m_height, m_kind < 0 ? kindBefore : m_kind);
    }
};

struct CFsElvaDlg : RememberingDialog {
    int m_mode = 0; // 1: two heights in turn
    double m_h1 = 300, m_h11 = 200, m_h22 = 300;
    int m_num = 3;
    int m_glass = ScrLay::Plain;

    CFsElvaDlg() : RememberingDialog(770, "立面配置") {
        const auto height = [this](int id, double& value) { return edit(id, value).range(10, 10000); };
        row(radio(1003, "方式1: ", m_mode), label("每層高"), height(1027, m_h1));
        row(radio(1004, "方式2: ", m_mode), label("下層高"), height(1031, m_h11), label("上層高"),
            height(1006, m_h22));
        row(label("疊加次數:"), edit(1118, m_num).range(1, 100).width(80));
        row(label("面板類型:"), panelKinds(*this, m_glass));
        buttons(ok(), cancel(), help("CFsElvaDlg"));
    }

    Remembered remembered() override {
        return {"CFsElvaDlg",
                {{"m_h1", m_h1},
                 {"m_h11", m_h11},
                 {"m_h22", m_h22},
                 {"m_num", m_num},
                 {"m_mode", m_mode},
                 {"m_glass", m_glass}}};
    }

    ScrSide layers() const {
        ScrSide stack;
        for (int i = 0; i < m_num; ++i)
            for (const double height : m_mode == 1 ? std::vector{m_h11, m_h22} : std::vector{m_h1})
                stack.emplace_back(height, m_glass);
        return stack;
    }
};

struct CFsUnitArcDlg : Dialog {
    bool m_arc = false;
    double m_radius = 0;

    CFsUnitArcDlg() : Dialog(773, "圓弧屏風") {
        row(check(1294, "圓弧", m_arc).onAnyChange([this] { enable(1046, isChecked(1294)); }));
        row(label("內半徑:"), edit(1046, m_radius).range(12, 10000));
        buttons(ok(), cancel());
    }
};

struct CLayerCopyDlg : RememberingDialog {
    bool m_copyall = false;
    int m_segno1 = 0, m_segno2 = 0;

    explicit CLayerCopyDlg(int layerNo) : RememberingDialog(383, "屏風分層信息復制") {
        row(check(1145, QString("復制到所有塊的第%1層").arg(layerNo), m_copyall).onAnyChange([this] {
            for (const int number : {1146, 1147})
                enable(number, !isChecked(1145));
        }));
        row(label("復制到 第"), edit(1146, m_segno1).width(50), label("至"), edit(1147, m_segno2).width(50),
            label(1150, QString("塊的第%1層").arg(layerNo)));
        buttons(ok(), cancel(), help("CLayerCopyDlg"));
    }

    Remembered remembered() override {
        return {"CLayerCopyDlg", {{"m_copyall", m_copyall}, {"m_segno1", m_segno1}, {"m_segno2", m_segno2}}};
    }
};

} // namespace

std::optional<QSizeF> askSegmentSize(QSizeF present) {
    CSegDataDlg dialog;
    dialog.m_strWidth = wholeMillimetres(present.width());
    dialog.m_strHeight = wholeMillimetres(present.height());
    if (dialog.exec() != Dialog::OK)
        return {};
    const auto size = [](const QString& typed) {
        return isNumberOrEmpty(typed) ? leadingNumber(plainNumber(typed)) : 0;
    };
    return QSizeF(size(dialog.m_strWidth), size(dialog.m_strHeight));
}

std::optional<ScrLay> askLayer() { return CEditLayDlg().ask(); }

std::optional<ScrLay> askLayer(const ScrLay& present) {
    CEditLayDlg dialog;
    dialog.m_height = present.height;
    dialog.m_kind = present.kind;
    return dialog.ask();
}

std::optional<ScrSide> askLayerStack() {
    CFsElvaDlg dialog;
    if (dialog.exec() != Dialog::OK)
        return {};
    return dialog.layers();
}

std::optional<UnitShape> askUnitShape(UnitShape present) {
    CFsUnitArcDlg dialog;
    dialog.m_arc = present.isArc;
    dialog.m_radius = present.innerRadius;
    if (dialog.exec() != Dialog::OK)
        return {};
    return UnitShape{dialog.m_arc, dialog.m_radius};
}

std::optional<ScreenRange> askLayerCopyRange(int layerNumber) {
    CLayerCopyDlg dialog(layerNumber);
    if (dialog.exec() != Dialog::OK)
        return {};
    return ScreenRange{dialog.m_copyall, dialog.m_segno1, dialog.m_segno2};
}
