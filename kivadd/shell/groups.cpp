#include "kivadd/shell/groups.h"

AcDbObjectId kiv_MakeAGroup(const AcDbObjectIdArray&) { return {}; }
AcDbObjectId kiv_MakeKivGroup(const AcDbObjectIdArray&, const QString&, bool) { return {}; }
bool kiv_IsKivGroup(AcDbObjectId, QString&, bool&) { return false; }
bool kiv_GetGroupUnitClassName(AcDbObjectId, QString&) { return false; }
void kiv_MakeOneGroupSlectable(AcDbObjectId, bool) {}
void kiv_AllGroupSelectable(bool) {}
void kiv_GetAllGroups(AcDbObjectIdArray&) {}
void kiv_GetOneObject_AllGroups(AcDbObjectId, AcDbObjectIdArray&) {}
void kiv_AddToObjectGroup(AcDbObjectId, AcDbObjectId, bool) {}
bool HasPersistentReactors(AcDbObjectId) { return false; }
