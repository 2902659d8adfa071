#include "kivadd/model/hand_off.h"

#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/text_files.h"
#include "platform/one_line.h"

bool HandOff::write(const QStringList& lines) const {
    return kiv_WriteStringFile(file, lines, true, LineEnd::CrLf);
}

std::optional<QString> HandOff::askForPath() const {
    QStringList lines; // another window may write the same file while the user names his workbook
    if (!kiv_ReadStringFile(file, lines, false, true))
        return {};
    QString path;
    kiv_WriteDocument(kind, true, kind + "Excel文件保存為(不保存請按取消)",
                      standInFor(templateName) ? "xlsx" : "xls", path);
    lines.prepend(path.isEmpty() ? "null" : path);
    return write(lines) ? std::optional(lines.front()) : std::nullopt;
}

void HandOff::openWorkbook(const QString& path) const {
    if (!kiv_InvokeExcel(templateName, false))
        unregisterDocument(path);
}

void HandOff::finish() const {
    if (const std::optional<QString> path = askForPath())
        openWorkbook(*path);
}

QString fieldLine(QStringList fields, char separator) {
    constexpr int kToWideForm = 0xFEE0;
    for (QString& field : fields)
        field = onOneLine(field).replace(separator, QChar(separator + kToWideForm));
    return fields.join(separator);
}
