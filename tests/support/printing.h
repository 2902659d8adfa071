#pragma once

#include <QByteArray>
#include <QString>

#include <ostream>

// Every test is compiled with these, so that a failed one shows texts as they read and not as bytes.
inline void PrintTo(const QString& text, std::ostream* out) { *out << '"' << text.toStdString() << '"'; }
inline void PrintTo(const QByteArray& text, std::ostream* out) { *out << '"' << text.toStdString() << '"'; }
