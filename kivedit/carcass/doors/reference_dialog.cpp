#include "kivedit/carcass/doors/reference_dialog.h"

#include "kivedit/carcass/steps/builder_dialog.h"

CDrawerRefDataDlg::CDrawerRefDataDlg(const QStringList& texts) : Dialog(241, "參考數據") {
    const auto size = [&](const QString& caption, int index) {
        constexpr int kFirstText = 1028;
        return row(label(caption), label(kFirstText + index, texts.value(index)));
    };
    columns(picture(1162, editPicture(240)),
            column(size("上下板間距:", 0), size("左右板間距:", 1), size("上  板  厚:", 2),
                   size("下  板  厚:", 3), size("左  板  厚:", 4), size("右  板  厚:", 5)));
    buttons(ok("確認"));
}
