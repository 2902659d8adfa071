#include "kivadd/commands.h"

void commands::BdRot() {}
