#include "kivadd/model/board_api.h"

bool kiv_WriteDocument(const QString&, bool, const QString&, const QString&, QString&) { return false; }

void kiv_AddLineToFile(const QString&, const QString&) {}
