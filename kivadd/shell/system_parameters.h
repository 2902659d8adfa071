#pragma once

#include "kivadd/export.h"

// The switches and numbers that govern the whole system, kept in "KivParaSet.dat" under the names given here.
// Allowances are the total over both ends.
struct tagParamSet {
    double BdLtol = 20; // base boards: length, width
    double CubeHtol = 0;
    double BdWtol = 20;
    double CubeLtol = 40; // edge-banding wood strips
    double CubeWtol = 4;
    double LineHtol = 0; // edge-banding mouldings
    double LineLtol = 40;
    double LineWtol = 4;
    double SkinLtol = 20; // face materials
    double SkinWtol = 10;

    double Assemble_Ratio = 200; // spacing of the parts in exploded drawings
    bool Dist_Follow = true;     // what lies on a board follows it
    double EdgeNo_Size = 300;
    bool FaceFix_Follow = true;
    bool Justify_Follow = true;
    bool Move_Follow = true;
    double Arrow_Size = 300;
    bool Dynamic_Select = false; // the part under the pointer lights up while picking
    bool ShowTip = true;
    bool Dwg2d = false; // library drawings come as plan symbols only
    bool Fs2d = false;  // screens likewise
    bool m_bHwSimple = true;

    bool Cab_Group = false;
    bool Cab_Simple = false;
    bool Cabasse_Fix = true;
    bool Cabasse_Autohole = true;
    bool Cabasse_ModSize = true;

    int BdCodeSort = 0; // board statistics: 0 not sorted by it, 1 to 3 first to last key
    bool BdCodeUnion = true;
    int BdNameSort = 0;
    bool BdNameUnion = true;
    int BdSpecsSort = 0;
    bool BdSpecsUnion = true;
    bool AskForSelect2D = true;

    int AllBdSpecsType = 0; // 0 each board its own way of writing sizes, 1 to 5 one way for all
};

KIVADD_API void kiv_GetParamSetData(tagParamSet& parameters);

// The live values, for the core module itself.
KIVADD_API tagParamSet& systemParameters();

// Reads the file over the live values; what it doesn't name stays.
KIVADD_API void readSystemParameters();
// Takes over what the user confirmed, and writes the file.
void changeSystemParameters(const tagParamSet& parameters);
