#include "kivadd/model/hand_off.h"

#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/text_files.h"
#include "platform/one_line.h"

bool HandOff::write(const QStringList& lines) const {
    return kiv_WriteStringFile(file, lines, true, LineEnd::CrLf);
}

bool HandOff::askForPath() const {
    QString path;
    const bool chosen = kiv_WriteDocument(kind, true, kind + "Excel文件保存為(不保存請按取消)",
                                          standInFor(templateName) ? "xlsx" : "xls", path);
    return kiv_AddLineToFile(file, chosen ? path : "null");
}

void HandOff::finish() const {
    if (askForPath())
        kiv_InvokeExcel(templateName, false);
}

QString fieldLine(QStringList fields, char separator) {
    constexpr int kToWideForm = 0xFEE0;
    for (QString& field : fields)
        field = onOneLine(field).replace(separator, QChar(separator + kToWideForm));
    return fields.join(separator);
}
