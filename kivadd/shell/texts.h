#pragma once

#include "kivadd/export.h"
#include "platform/leading_number.h"
#include "platform/text_encoding.h"

#include <QStringList>

// A number with at most so many decimals (six at the most), rounded, without needless zeros.
KIVADD_API QString kiv_FtoS(double value, int decimals);
KIVADD_API double asShown(double value, int decimals = 1); // the number that this text gives

// The trimmed pieces between delimiters. Empty pieces count, but for the last.
KIVADD_API void kiv_StringDivide(const QString& text, QChar delimiter, QStringList& parts);

// The trimmed pieces between runs of any of the delimiters.
KIVADD_API void kiv_StringSepreate(const QString& text, const QString& delimiters, QStringList& parts);

KIVADD_API void kiv_StrTrimSpace(QString& text);
