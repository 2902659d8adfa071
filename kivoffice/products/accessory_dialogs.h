#pragma once

// Each of these gives false, and changes nothing, unless the user ends it with OK.

#include "kivoffice/products/accessories.h"

KIVOFFICE_API bool kiv_ModifyQuoAsseDataFromDlg(std::vector<tagQuoAsseData>& accessories);
KIVOFFICE_API bool kiv_QuoAsseDimDlg(int& quantity, QString& width, QString& depth, QString& height);
KIVOFFICE_API bool kiv_SelectDataFromMdb(tagQuoAsseData& accessory); // a product, then its quantity and sizes
