#include "kivadd/commands.h"
#include "kivadd/model/furniture_board.h"

void commands::Primitive_Extrude() {}
void commands::Primitive_Sphere() {}
void commands::Primitive_Box() {}
void commands::Primitive_Cylinder() {}

void commands::BoardBoolUnite() {}
void commands::BoardBoolSubtract() {}
void commands::BoardPrimitiveExtract() {}
