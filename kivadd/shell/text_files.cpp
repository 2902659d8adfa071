#include "kivadd/shell/text_files.h"

bool kiv_GetKivPath(QString&) { return false; }
bool kiv_ReadStringFile(const QString&, QStringList&, bool, bool) { return false; }
bool kiv_WriteStringFile(const QString&, const QStringList&, bool) { return false; }
bool kiv_ReadString(QIODevice&, QString&, QChar) { return false; }
