#include "platform/host/workbook.h"

#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/text_encoding.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryFile>

#include <map>

void Workbook::setColumns(const QStringList& titles, const std::vector<Content>& contents) {
    columns.assign(std::max<size_t>(titles.size(), contents.size()), {});
    for (size_t i = 0; i < columns.size(); i++)
        columns[i] = {titles.value(i), i < contents.size() ? contents[i] : Text};
}

void Workbook::addSum(const QString& label, int column, double amount) {
    QStringList cells(column + 1);
    cells.first() = label;
    cells.last() = QString::number(amount, 'f', 2);
    rows.push_back({cells, Row::Sum});
}

static std::map<QString, TemplateStandIn>& standIns() {
    static std::map<QString, TemplateStandIn> all;
    return all;
}

void registerStandIn(const TemplateStandIn& standIn) { standIns()[standIn.templateName.toLower()] = standIn; }

const TemplateStandIn* standInFor(const QString& templateName) {
    const auto found = standIns().find(templateName.toLower());
    QString installed;
    return found == standIns().end() || findInstalledFile(templateName, installed) ? nullptr : &found->second;
}

// A new one each time: the last may still be open.
static QString newTemporaryWorkbook(const QString& templateName) {
    QTemporaryFile file(QDir::temp().filePath(templateName.section('.', 0, 0) + "-XXXXXX.xlsx"));
    file.setAutoRemove(false);
    return file.open() ? file.fileName() : QString();
}

static QString subjectOfLists;

ListSubject::ListSubject(const QString& name) { subjectOfLists = name; }
ListSubject::~ListSubject() { subjectOfLists.clear(); }

static QString refuse(const QString& message) {
    acedAlert(message);
    return {};
}

QString runStandIn(const TemplateStandIn& standIn) {
    QStringList lines;
    if (!readLines(nativePath(standIn.file), lines))
        return refuse("找不到文件 " + standIn.file);
    const QString first = standIn.beginsWithPath ? lines.value(0).trimmed() : "null";
    const bool isKept = !sameText(first, "null");
    if (isKept && !QDir::isAbsolutePath(nativePath(first)))
        return refuse(standIn.file + " 的第一行不是保存的位置,無法生成Excel文件。");
    const QString path = isKept ? nativePath(first) : newTemporaryWorkbook(standIn.templateName);
    Workbook book = standIn.read(lines.mid(standIn.beginsWithPath));
    book.subject = subjectOfLists.isEmpty() ? QFileInfo(AcDbDatabase::working().fileName()).completeBaseName()
                                            : subjectOfLists;
    if (!writeWorkbook(book, path)) {
        if (!isKept)
            QFile::remove(path); // the empty one that held the name
        return refuse("無法生成文件 " + (path.isEmpty() ? QDir::tempPath() : path));
    }
    acutPrintf("\n已生成 " + path);
    return path;
}
