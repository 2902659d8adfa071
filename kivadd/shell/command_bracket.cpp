#include "kivadd/shell/command_bracket.h"

CCadCommandStart::CCadCommandStart() {
    kiv_UNDO_G();
    kiv_SETWCS();
}

CCadCommandStart::~CCadCommandStart() {
    kiv_SETPUCS();
    kiv_UNDO_E();
}

void kiv_UNDO_G() {}
void kiv_SETWCS() {}
void kiv_SETPUCS() {}
void kiv_UNDO_E() {}
bool kiv_ssgetPart(AcDbObjectIdArray&, Kiv::ssgetType, bool, const QString&) { return false; }
void kiv_GetAllObjByAppName(const QString&, AcDbObjectIdArray&) {}
