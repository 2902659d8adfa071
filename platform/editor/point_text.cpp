/*
 * Reads typed numbers and points and writes them back as short text. The readers pass the text
 * through halfWidth() first and write the caller's variable only when all of it fits.
 */
#include "platform/editor/point_text.h"

#include "platform/text_encoding.h"

#include <QStringList>

bool numberFromText(const QString& text, double& number) {
    bool ok;
    const double value = halfWidth(text).trimmed().toDouble(&ok);
    constexpr double kLargest = 1e15; // beyond it a drawing loses its millimetres
    if (!ok || !(std::abs(value) <= kLargest))
        return false;
    number = value;
    return true;
}

bool pointFromText(const QString& text, AcGePoint3d& point) {
    const QStringList parts = halfWidth(text).split(QLatin1Char(','));
    AcGePoint3d typed;
    if (parts.size() < 2 || parts.size() > 3 || !numberFromText(parts[0], typed.x) ||
        !numberFromText(parts[1], typed.y) || (parts.size() == 3 && !numberFromText(parts[2], typed.z)))
        return false;
    point = typed;
    return true;
}

QString numberText(double value) {
    QString text = QString::number(value, 'f', 6);
    // Six decimals always bring a point, where this stops: "100.000000" becomes "100." and then
    // "100".
    while (text.endsWith(QLatin1Char('0')))
        text.chop(1);
    if (text.endsWith(QLatin1Char('.')))
        text.chop(1);
    // A value such as -0.0000001 is rounded to "-0.000000" and would be shown as "-0".
    return text == QLatin1String("-0") ? "0" : text;
}

QString pointText(const AcGePoint3d& p) {
    return numberText(p.x) + QLatin1Char(',') + numberText(p.y) + QLatin1Char(',') + numberText(p.z);
}
