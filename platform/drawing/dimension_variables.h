#pragma once

#include "platform/drawing/tables.h"

// What a dimension style sets, with the number that stands for it in files and in a dimension's own data.
struct DimensionVariable {
    const char* name;
    int code;
    double usual = 0; // where a style doesn't say it
};
inline constexpr DimensionVariable dimensionVariables[] = {
    {"DIMSCALE", 40, 1},  {"DIMASZ", 41, 2.5},  {"DIMEXO", 42, 0.625}, {"DIMDLI", 43, 0.38},
    {"DIMEXE", 44, 1.25}, {"DIMRND", 45},       {"DIMDLE", 46},        {"DIMTP", 47},
    {"DIMTM", 48},        {"DIMTOL", 71},       {"DIMLIM", 72},        {"DIMTIH", 73, 1},
    {"DIMTOH", 74, 1},    {"DIMSE1", 75},       {"DIMSE2", 76},        {"DIMTAD", 77, 1},
    {"DIMZIN", 78},       {"DIMTXT", 140, 2.5}, {"DIMCEN", 141, 0.09}, {"DIMTSZ", 142},
    {"DIMLFAC", 144, 1},  {"DIMTVP", 145},      {"DIMTFAC", 146, 1},   {"DIMGAP", 147, 0.625},
    {"DIMTOFL", 172},     {"DIMSAH", 173},      {"DIMTIX", 174},       {"DIMSOXD", 175},
    {"DIMCLRD", 176},     {"DIMCLRE", 177},     {"DIMCLRT", 178},      {"DIMADEC", 179},
    {"DIMDEC", 271, 2},   {"DIMTDEC", 272, 4},  {"DIMAUNIT", 275},     {"DIMLUNIT", 277, 2},
    {"DIMTMOVE", 279},    {"DIMJUST", 280},     {"DIMSD1", 281},       {"DIMSD2", 282},
    {"DIMFIT", 287, 3},   {"DIMUPT", 288},      {"DIMATFIT", 289, 3},
};

// The same text for styles with the same values, whatever they are called.
QString lookOf(const AcDbDimStyleTableRecord& style);
