/*
 * Opens and closes the undo group and the world coordinate system round a command. The destructor
 * undoes the constructor's steps in reverse order, and the library curves are erased before the
 * group ends. Dynamic_Select, shared through the system parameters, decides whether highlights are
 * put out.
 */
#include "kivadd/shell/drawing/command_bracket.h"

#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/system_parameters.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/marks.h"

CCadCommandStart::CCadCommandStart() {
    kiv_UNDO_G();
    kiv_SETWCS();
}

CCadCommandStart::~CCadCommandStart() {
    kiv_SETPUCS();
    kiv_UNDO_E();
}

void kiv_UNDO_G() {
    acedCommand("UNDO", {"G"});
    beginLibraryCurves();
    if (AcDbDatabase::working().holdsAny(AcDbText::GetThisClass()))
        systemParameters().Dynamic_Select = false;
}

void kiv_SETWCS() { acedCommand("UCS", {""}); }
void kiv_SETPUCS() { acedCommand("UCS", {"P"}); }

void kiv_UNDO_E() {
    eraseLibraryCurves();
    if (systemParameters().Dynamic_Select)
        putOutLights(); // not only of parts: a line picked by mistake lit up too
    acedCommand("redrawall");
    acedCommand("UNDO", {"E"});
}
