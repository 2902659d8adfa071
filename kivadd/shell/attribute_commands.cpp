/*
 * Does nothing on any call: the commands have empty bodies and pickLayer reports that no layer was
 * chosen.
 */
#include "kivadd/shell/attribute_commands.h"

void kiv_SelectGetInsertObj(AcDbObjectIdArray&) {}
void kiv_GetAllInsertObj(AcDbObjectIdArray&) {}
void kiv_HideAttdef() {}
void kiv_ShowAttdef() {}
void kiv_UpdateAttDisp() {}
void kiv_ModifyAttTextHeight() {}
void kiv_ModifyAttTextStyle() {}
bool pickLayer(QString&) { return false; }
