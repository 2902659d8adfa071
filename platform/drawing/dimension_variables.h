#pragma once

// What a dimension style sets, with the number that stands for it in files and in a dimension's own data.
struct DimensionVariable {
    const char* name;
    int code;
};
inline constexpr DimensionVariable dimensionVariables[] = {
    {"DIMSCALE", 40},  {"DIMASZ", 41},    {"DIMEXO", 42},    {"DIMDLI", 43},   {"DIMEXE", 44},
    {"DIMRND", 45},    {"DIMDLE", 46},    {"DIMTP", 47},     {"DIMTM", 48},    {"DIMTOL", 71},
    {"DIMLIM", 72},    {"DIMTIH", 73},    {"DIMTOH", 74},    {"DIMSE1", 75},   {"DIMSE2", 76},
    {"DIMTAD", 77},    {"DIMZIN", 78},    {"DIMTXT", 140},   {"DIMCEN", 141},  {"DIMTSZ", 142},
    {"DIMLFAC", 144},  {"DIMTVP", 145},   {"DIMTFAC", 146},  {"DIMGAP", 147},  {"DIMTOFL", 172},
    {"DIMSAH", 173},   {"DIMTIX", 174},   {"DIMSOXD", 175},  {"DIMCLRD", 176}, {"DIMCLRE", 177},
    {"DIMCLRT", 178},  {"DIMADEC", 179},  {"DIMDEC", 271},   {"DIMTDEC", 272}, {"DIMAUNIT", 275},
    {"DIMLUNIT", 277}, {"DIMTMOVE", 279}, {"DIMJUST", 280},  {"DIMSD1", 281},  {"DIMSD2", 282},
    {"DIMFIT", 287},   {"DIMUPT", 288},   {"DIMATFIT", 289},
};
