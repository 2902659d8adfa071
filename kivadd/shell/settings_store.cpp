#include "kivadd/shell/settings_store.h"

void kiv_W(const QString&, const QString&, const QString&) {}
void kiv_W(const QString&, const QString&, int) {}
void kiv_W(const QString&, const QString&, double) {}
void kiv_W(const QString&, const QString&, const tagHwLabel&) {}
bool kiv_R(const QString&, const QString&, QString&) { return false; }
bool kiv_R(const QString&, const QString&, int&) { return false; }
bool kiv_R(const QString&, const QString&, bool&) { return false; }
bool kiv_R(const QString&, const QString&, double&) { return false; }
bool kiv_R(const QString&, const QString&, tagHwLabel&) { return false; }
