#include "tests/support/workbooks.h"

#include "platform/editor/commands.h"

#include <QProcess>
#include <QRegularExpression>
#include <QXmlStreamReader>

QByteArray partOfWorkbook(const QString& path, const QString& part) {
    QProcess unzip;
    unzip.start("unzip", {"-p", path, part});
    unzip.waitForFinished();
    return unzip.readAllStandardOutput();
}

QStringList rowsOfWorkbook(const QString& path) {
    QStringList texts, rows;
    for (QXmlStreamReader xml(partOfWorkbook(path, "xl/sharedStrings.xml")); !xml.atEnd();)
        if (xml.readNext() == QXmlStreamReader::StartElement && xml.name() == u"t")
            texts << xml.readElementText();
    bool isText = false;
    for (QXmlStreamReader xml(partOfWorkbook(path)); !xml.atEnd();) {
        if (xml.readNext() != QXmlStreamReader::StartElement)
            continue;
        if (xml.name() == u"row") {
            rows << QString();
        } else if (xml.name() == u"c") {
            isText = xml.attributes().value("t") == u"s";
            rows.last() += '|';
        } else if (xml.name() == u"v") {
            const QString value = xml.readElementText(); // 0.07 stands there as 0.07000000000000001
            rows.last() +=
                isText ? texts.value(value.toInt()) : '#' + QString::number(value.toDouble(), 'g', 15);
        }
    }
    return rows.replaceInStrings(QRegularExpression(R"(^\||\|+$)"), {});
}

QString lastOpenedFile() {
    QString opened;
    for (const QString& call : recordedCalls())
        if (call.startsWith("open "))
            opened = call.section(' ', 1);
    return opened;
}
