#include "platform/leading_number.h"

#include "platform/text_encoding.h"

#include <charconv>
#include <cmath>

template <class Number> static Number leading(const QString& text) {
    const QByteArray digits = halfWidth(text).trimmed().toLatin1();
    const char* begin = digits.begin() + digits.startsWith('+');
    Number number{};
    std::from_chars(begin, digits.end(), number);
    return number;
}

double leadingNumber(const QString& text) {
    const double number = leading<double>(text);
    return std::isfinite(number) ? number : 0;
}

int leadingInteger(const QString& text) { return leading<int>(text); }
