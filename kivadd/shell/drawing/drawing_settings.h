#pragma once

#include "kivadd/export.h"
#include "platform/editor/commands.h"

KIVADD_API short kiv_GetOsMode();
KIVADD_API void kiv_SetOsMode(short mode);

// Switch object snap off around code that places points. The pair may be nested.
KIVADD_API void kiv_OSNAP_OFF();
KIVADD_API void kiv_OSNAP_ON();
// Runs a drawing command with the points that it is given, not with what lies near them.
KIVADD_API bool commandWithoutSnap(const QString& name, const std::vector<CommandArgument>& answers);

KIVADD_API bool kiv_GetOrthomode();
KIVADD_API void kiv_SetOrthomode(bool on);
KIVADD_API void kiv_ICON_ON();
KIVADD_API void kiv_ICON_OFF();

// The drawing's name in capitals without extension, its folder, and whether it was ever saved.
KIVADD_API void kiv_GetCurrentDwgName(QString& name, QString& folder, bool& saved);

KIVADD_API void kiv_LoadRender();
