#include "kivadd/commands.h"

// Handlers whose topic isn't written yet.
namespace commands {

void GeneralBd() {}
void CreateCurveBd() {}
void BoardNameCode() {}
void TMark() {}
void DelTMark() {}
void HideTMark() {}
void ViewTMark() {}
void MakeCave() {}
void DelCave() {}
void MillCave() {}
void DelMillCave() {}
void CreateDecoLine() {}
void ToEraseDecoLines() {}
void BdRot() {}
void AngAdjust() {}
void AngDisplay() {}
void BdInter() {}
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
