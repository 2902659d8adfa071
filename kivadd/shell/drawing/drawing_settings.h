#pragma once

#include "kivadd/export.h"

#include <QString>

KIVADD_API short kiv_GetOsMode();
KIVADD_API void kiv_SetOsMode(short mode);

// Switch object snap off around code that places points. The pair may be nested.
KIVADD_API void kiv_OSNAP_OFF();
KIVADD_API void kiv_OSNAP_ON();

// No object snap while this lives.
class KIVADD_API SnapOff {
public:
    SnapOff() { kiv_OSNAP_OFF(); }
    ~SnapOff() { kiv_OSNAP_ON(); }
    SnapOff(const SnapOff&) = delete;
    SnapOff& operator=(const SnapOff&) = delete;
};

KIVADD_API bool kiv_GetOrthomode();
KIVADD_API void kiv_SetOrthomode(bool on);

// While this lives the pointer keeps to the axes, or moves freely, whatever the user has chosen.
class KIVADD_API TemporaryOrtho {
public:
    explicit TemporaryOrtho(bool on) { kiv_SetOrthomode(on); }
    ~TemporaryOrtho() { kiv_SetOrthomode(before); }
    TemporaryOrtho(const TemporaryOrtho&) = delete;
    TemporaryOrtho& operator=(const TemporaryOrtho&) = delete;

private:
    const bool before = kiv_GetOrthomode();
};

KIVADD_API void kiv_ICON_ON();
KIVADD_API void kiv_ICON_OFF();

// The icon of the coordinate system is hidden while this lives, and shown afterwards.
class KIVADD_API IconOff {
public:
    IconOff() { kiv_ICON_OFF(); }
    ~IconOff() { kiv_ICON_ON(); }
    IconOff(const IconOff&) = delete;
    IconOff& operator=(const IconOff&) = delete;
};

// The drawing's name in capitals without extension, its folder, and whether it was ever saved.
KIVADD_API void kiv_GetCurrentDwgName(QString& name, QString& folder, bool& saved);

KIVADD_API void kiv_LoadRender();
