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
