/*
 * Reads and changes editor settings through system variables, commands and the working drawing.
 * The two snap switches share a nesting count and one remembered mode, so only the outermost pair
 * touches osmode.
 */
#include "kivadd/shell/drawing/drawing_settings.h"

#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/modules.h"
#include "platform/editor/paths.h"
#include "platform/editor/variables.h"

namespace {

short rememberedMode = 0;
int switchedOff = 0; // how often, without a matching switching on

} // namespace

short kiv_GetOsMode() { return short(acedGetVar("osmode").toInt()); }
void kiv_SetOsMode(short mode) { acedSetVar("osmode", int(mode)); }

void kiv_OSNAP_OFF() {
    // A nested call must not store the mode: it would remember 0 and lose the user's.
    if (switchedOff++ > 0)
        return;
    rememberedMode = kiv_GetOsMode();
    kiv_SetOsMode(0);
}

void kiv_OSNAP_ON() {
    // A call without a matching kiv_OSNAP_OFF is ignored. After two of those, the first call here
    // leaves the count at 1 and snap off; the second reaches 0 and restores the mode.
    if (switchedOff == 0 || --switchedOff > 0)
        return;
    kiv_SetOsMode(rememberedMode);
}

bool kiv_GetOrthomode() { return AcDbDatabase::working().orthomode(); }
void kiv_SetOrthomode(bool on) { AcDbDatabase::working().setOrthomode(on); }

void kiv_ICON_ON() { acedCommand("UCSICON", {"ALL", "ON"}); }
void kiv_ICON_OFF() { acedCommand("UCSICON", {"ALL", "OFF"}); }

void kiv_GetCurrentDwgName(QString& name, QString& folder, bool& saved) {
    // The capitals let the case-sensitive search below find an extension in any spelling.
    name = acedGetVar("DWGNAME").toString().toUpper();
    for (const char* extension : {".DWG", ".DXF"}) {
        if (const qsizetype place = name.indexOf(extension); place > 0)
            name.truncate(place);
    }
    folder = acedGetVar("DWGPREFIX").toString();
    saved = acedGetVar("DWGTITLED").toInt() != 0;
}

void kiv_LoadRender() {
    // Where there is no render module the materials are assigned all the same.
    if (QString path; findInstalledFile("acrender.arx", path))
        acedArxLoad("acrender.arx");
}
