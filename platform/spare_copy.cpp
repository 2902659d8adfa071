#include "platform/spare_copy.h"

#include <QFile>

bool keepSpareCopy(const QString& path, QString& copy, const QString& ending) {
    copy = path + ending;
    for (int number = 2; QFile::exists(copy); ++number)
        copy = path + ending + QString::number(number);
    return QFile::copy(path, copy);
}
