#pragma once

#include <vector>

#include <QString>

#include "kivadd/export.h"
#include "kivadd/material/material_records.h"

// The files that say which materials there are: the library "material.pri", the current materials (the part
// of the library that the dialogs offer) and the paint-and-glue table "GlueUnit.dat".

KIVADD_API void kiv_ReadMatLibData(std::vector<tagBdMaterial>& list);
KIVADD_API void kiv_WriteMatLibData(const std::vector<tagBdMaterial>& list);

KIVADD_API QString kiv_GetCurrentMatFileName();
KIVADD_API void kiv_WriteCurrentMatFileName(const QString& name);
// Only materials that the library still has, each as the library has it now.
KIVADD_API void kiv_ReadCurrentMatData(std::vector<tagBdMaterial>& list);
KIVADD_API void kiv_WriteCurrentMatData(const std::vector<tagBdMaterial>& list);

KIVADD_API void kiv_GetPaintGlueUnit(QString& paint, QString& glue);
KIVADD_API void kiv_ReadPaintGlueUnitDataFile(QString& paint, QString& glue,
                                              std::vector<tagPaintGlueUnitData>& rows);
KIVADD_API void kiv_WritePaintGlueUnitDataFile(const QString& paint, const QString& glue,
                                               const std::vector<tagPaintGlueUnitData>& rows);

// A material as one line of text, eight fields each followed by '^'. toRecord false writes the line; true
// reads it, and gives false with m unchanged when it is no such line.
KIVADD_API bool kiv_BdMat_Str2Struct(QString& line, tagBdMaterial& m, bool toRecord);
// Turns the five words that older boards hold for a material into such a line.
KIVADD_API void kiv_BdMat_StrVerProcess(QString& line);

KIVADD_API QString kiv_BdMat_Label(const tagBdMaterial& m, bool withThickness);
KIVADD_API bool kiv_IsNoSealEdge(const tagBdMaterial& m);
// The unit in which a material of this type is priced, empty for a type that has none.
KIVADD_API QString kiv_BdMat_PriceUnit(const QString& type);
