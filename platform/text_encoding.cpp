/*
 * Decodes the bytes of text files, splits them into lines, and turns wide signs into plain ones.
 */
#include "platform/text_encoding.h"

#include <QFile>
#include <QStringDecoder>

QString decodeText(const QByteArray& bytes) {
    QStringDecoder utf8(QStringDecoder::Utf8);
    QString text = utf8.decode(bytes);
    if (!utf8.hasError())
        return text;
    // Without a decoder for this code page the UTF-8 attempt is returned, with replacement
    // characters in it.
    QStringDecoder codePage("windows-950");
    return codePage.isValid() ? codePage.decode(bytes) : text;
}

QString halfWidth(QString typed) {
    for (QChar& sign : typed) {
        // Both ranges have the same order: '５' comes 20 after '！', as '5' does after '!'.
        if (sign >= u'！' && sign <= u'～')
            sign = QChar(sign.unicode() - u'！' + u'!');
        else if (sign == u'。') // what the key of the decimal point gives
            sign = u'.';
        else if (sign == u'−')
            sign = u'-';
    }
    return typed;
}

bool readLines(const QString& path, QStringList& lines) {
    lines.clear();
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Text))
        return false;
    const QString text = decodeText(file.readAll());
    if (file.error() != QFile::NoError)
        return false;
    lines = text.split('\n');
    // "a\nb\n" splits into three pieces, the last one empty; an empty file gives no lines.
    if (lines.last().isEmpty())
        lines.removeLast();
    return true;
}
