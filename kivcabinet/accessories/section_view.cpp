#include "kivadd/shell/drawing/command_bracket.h"
#include "platform/host/other_programs.h"

void cmd_CutawayView() {
    const CCadCommandStart command;
    GGenSectNew();
}
