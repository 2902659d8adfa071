#include "kivadd/model/board_api.h"

bool kiv_GetDwgDimByAttdef(AcDbObjectId, double&, double&, double&) { return false; }

bool kiv_GetDwgDimByName(const QString&, double&, double&, double&) { return false; }
