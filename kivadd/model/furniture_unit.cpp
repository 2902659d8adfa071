#include "kivadd/model/furniture_unit.h"

bool FurnitureUnit::SetShift(double) { return false; }

bool FurnitureUnit::highlight() const { return false; }

bool FurnitureUnit::unhighlight() const { return false; }
