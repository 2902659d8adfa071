/*
 * Reads a number off the front of a text, ignoring what follows it, and writes one with fixed
 * decimals.
 */
#include "platform/leading_number.h"

#include "platform/text_encoding.h"

#include <charconv>
#include <cmath>
#include <cstdio>

template <class Number> static Number leading(const QString& text) {
    const QByteArray digits = halfWidth(text).trimmed().toLatin1();
    // from_chars accepts a minus but no plus, so a plus is stepped over.
    const char* begin = digits.begin() + digits.startsWith('+');
    // from_chars leaves this at 0 on overflow too: "99999999999" read as an int gives 0.
    Number number{};
    std::from_chars(begin, digits.end(), number);
    return number;
}

double leadingNumber(const QString& text) {
    const double number = leading<double>(text);
    return std::isfinite(number) ? number : 0;
}

int leadingInteger(const QString& text) { return leading<int>(text); }

QString fixedText(double value, int decimals) {
    char text[400]; // the largest number has 309 digits
    std::snprintf(text, sizeof text, "%.*f", decimals, value);
    return text;
}
