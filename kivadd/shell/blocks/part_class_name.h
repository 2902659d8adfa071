#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

#include <QString>

// A part's class name may be stored in scrambled form: "00" and groups of four hexadecimal digits, one for
// each letter and three for the key.
KIVADD_API QString UnscrambleClassName(const QString& text); // a text in clear comes back as it is

// The class name that the entity stores, in capitals.
KIVADD_API bool kiv_GetPartClassName(AcDbObjectId entity, QString& className);
