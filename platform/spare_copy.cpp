#include "platform/spare_copy.h"

#include <QFile>

bool keepSpareCopy(const QString& path, QString& copy) {
    copy = path + ".bak";
    for (int number = 2; QFile::exists(copy); ++number)
        copy = path + ".bak" + QString::number(number);
    return QFile::copy(path, copy);
}
