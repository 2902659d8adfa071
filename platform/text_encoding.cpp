#include "platform/text_encoding.h"

#include <QStringDecoder>

QString decodeText(const QByteArray& bytes) {
    QStringDecoder utf8(QStringDecoder::Utf8);
    QString text = utf8.decode(bytes);
    if (!utf8.hasError())
        return text;
    QStringDecoder codePage("windows-950");
    return codePage.isValid() ? codePage.decode(bytes) : text;
}

QString halfWidth(QString typed) {
    for (QChar& sign : typed) {
        if (sign >= u'！' && sign <= u'～')
            sign = QChar(sign.unicode() - u'！' + u'!');
        else if (sign == u'。') // what the key of the decimal point gives
            sign = u'.';
    }
    return typed;
}
