/*
 * Reads the lines of the column file and finds the drawing and height rule for a style and type.
 */
#include "kivoffice/screens/columns/column_file.h"

#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/plain_number.h"

std::optional<ColumnLine> ColumnLine::parse(const QString& line) {
    const QStringList fields = tabbedFields(line);
    if (fields.size() != 5)
        return {};
    return ColumnLine{fields[0], fields[1], fields[2], fields[3], fields[4]};
}

QString ColumnLine::text() const { return QStringList{style, type, drawing, heightRef, deltaH}.join('\t'); }

bool kiv_GetColoumDwgNameAndDeltaH(const QString& style, FsClmType type, QString& dwgName, QString& heightRef,
                                   double& deltaH) {
    QStringList lines;
    kiv_ReadStringFile(kColumnFile.name, lines);
    // Lines without exactly five fields are passed over. When nothing matches, the three results
    // keep the values that the caller gave them.
    for (const QString& text : lines) {
        const auto line = ColumnLine::parse(text);
        if (!line || line->style != style.trimmed() || !sameText(line->type, kiv_GetFsClmStr(type)))
            continue;
        dwgName = line->drawing;
        heightRef = line->heightRef;
        deltaH = leadingNumber(plainNumber(line->deltaH));
        return true;
    }
    return false;
}

// Places count from 0 and references from 1: place 0 is "h1", place 1 is "h2".
QString heightReference(int place) { return QString("h%1").arg(place + 1); }
