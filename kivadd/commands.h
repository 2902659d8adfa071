#pragma once

// The handlers of the core module's commands and LISP functions. Each is named after its command and lives
// in the file of its topic.
namespace commands {

void SetPara();
void Cab_SetPara();
void MenuCtrl();

void KivOnlineHelp();
void KivBook();
void TipofDay();

void SetGroupMode();
void makegroup();
void DeGroup();
void DeGroupOne();
void UpdateBd();

void SetDshLine();
void SetSldLine();

void GeneralBd();
void CreateCurveBd();
void BoardNameCode();

void TMark();
void DelTMark();
void HideTMark();
void ViewTMark();

void MakeCave();
void DelCave();
void MillCave();
void DelMillCave();
void CreateDecoLine();
void ToEraseDecoLines();

void BdRot();
void AngAdjust();
void AngDisplay();
void BdInter();

void Primitive_Box();
void Primitive_Cylinder();
void Primitive_Extrude();
void Primitive_Sphere();
void BoardBoolSubtract();
void BoardBoolUnite();
void BoardPrimitiveExtract();

// LISP functions ("C:" before the name)
void KivDebug();
void SetUvByEnt();
void MatByEnt();
void AutoMapUV();
void RrMat();

} // namespace commands
