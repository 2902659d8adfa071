#pragma once

#include <QByteArray>
#include <QString>

// The text of a file: UTF-8, or the Traditional Chinese code page where it isn't valid UTF-8.
QString decodeText(const QByteArray& bytes);
