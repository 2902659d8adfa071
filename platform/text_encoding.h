#pragma once

#include <QByteArray>
#include <QString>

// The text of a file: UTF-8, or the Traditional Chinese code page where it isn't valid UTF-8.
QString decodeText(const QByteArray& bytes);

// Chinese keyboards give wide digits, signs and commas. In a number they stand for the plain ones.
QString halfWidth(QString typed);
