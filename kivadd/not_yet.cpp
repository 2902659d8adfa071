#include "kivadd/commands.h"

// Handlers whose topic isn't written yet.
namespace commands {

void GeneralBd() {}
void CreateCurveBd() {}
void Primitive_Box() {}
void Primitive_Cylinder() {}
void Primitive_Extrude() {}
void Primitive_Sphere() {}
void BoardBoolSubtract() {}
void BoardBoolUnite() {}
void BoardPrimitiveExtract() {}
void SetUvByEnt() {}
void MatByEnt() {}
void AutoMapUV() {}
void RrMat() {}

} // namespace commands
