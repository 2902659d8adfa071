#include "kivadd/shell/texts.h"

QString kiv_FtoS(double, int) { return {}; }
double leadingNumber(const QString&) { return {}; }
int leadingInteger(const QString&) { return 0; }
void kiv_StringDivide(const QString&, QChar, QStringList&) {}
void kiv_StringSepreate(const QString&, const QString&, QStringList&) {}
void kiv_StrTrimSpace(QString&) {}
bool kiv_HaveAttribCopyItem(const QStringList&, const QStringList&) { return false; }
