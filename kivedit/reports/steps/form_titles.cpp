#include "kivedit/reports/steps/form_titles.h"

#include "kivadd/model/hand_off.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/texts.h"

namespace {

// By Form
const QStringList kFormKeys = {"price", "procedure", "matlist", "cabprice"};
const QStringList kDefaultTitles = {
    "序號,零件名稱,零件代號,規格,板件數,材料,代號,厚度,類型,用量,單位,數量,單價,折算系數,價格,總價",
    "序號,零件名稱,零件代號,工序名稱,產品規格,數量,材料,工藝要求,操作者,計件分,要求時間,轉序時間,合格數,"
    "實得分,簽名",
    "序號,部件名稱,部件代號,材料,毛料尺寸,精截尺寸,封邊尺寸,單件,批量,備注",
    "類別,型號,編碼,規格,功能,單位,數量,單價,金額",
};

FormTitles titlesIn(const QStringList& lines) {
    FormTitles titles;
    for (const QString& line : lines) {
        QStringList parts;
        kiv_StringDivide(line, ',', parts);
        if (const auto form = kFormKeys.indexOf(parts.value(0).toLower()); form >= 0) // or another release's
            titles[form] += parts.mid(1);
    }
    for (int form = 0; form < kFormKeys.size(); form++)
        if (titles[form].isEmpty())
            titles[form] = GetDefaultFormTitles(Form(form));
    return titles;
}

QStringList linesOf(const FormTitles& titles) {
    QStringList lines;
    for (int form = 0; form < kFormKeys.size(); form++)
        lines << (titles[form].isEmpty() ? QString() : kFormKeys[form] + ',' + commaLine(titles[form]));
    return lines;
}

// A form without titles is only its key.
const RecordFile kTitleFile{.name = "formtitle1.dat",
                            .isRecord =
                                [](const QString& line) {
                                    return line.contains(',') || kFormKeys.contains(line.trimmed().toLower());
                                },
                            .keyOf = [](const QString& line) { return line.section(',', 0, 0); },
                            .tidied = [](const QStringList& lines) { return linesOf(titlesIn(lines)); }};

} // namespace

QString GetFormTitleLine(Form form) { return ReadFormTitleFile()[int(form)].join(','); }

QString kiv_ReadExcelFormTitle(int form) {
    return form >= 0 && form < kFormKeys.size() ? GetFormTitleLine(Form(form)) : QString();
}

QStringList GetDefaultFormTitles(Form form) { return kDefaultTitles[int(form)].split(','); }

FormTitles ReadFormTitleFile() { return titlesIn(kTitleFile.read()); }

bool WriteFormTitleFile(const FormTitles& titles, const FormTitles& atStart) {
    return kTitleFile.write(linesOf(titles), linesOf(atStart));
}
