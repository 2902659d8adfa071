#pragma once

#include "kivadd/export.h"
#include "kivadd/material/material_records.h"

#include <QStringList>

#include <memory>
#include <vector>

// The files that say which materials there are: the library "material.pri", the current materials (the part
// of the library that the dialogs offer) and the paint-and-glue table "GlueUnit.dat". A writer gives false
// after a message; the file is then as it was. One that is told what the user had before him at the start
// leaves what another window has written since then.

KIVADD_API void kiv_ReadMatLibData(std::vector<tagBdMaterial>& list);
KIVADD_API bool kiv_WriteMatLibData(const std::vector<tagBdMaterial>& list,
                                    const std::vector<tagBdMaterial>* atStart = nullptr);

KIVADD_API QString kiv_GetCurrentMatFileName();
KIVADD_API bool kiv_WriteCurrentMatFileName(const QString& name);
// Only materials that the library still has, each as the library has it now.
KIVADD_API void kiv_ReadCurrentMatData(std::vector<tagBdMaterial>& list);
KIVADD_API bool kiv_WriteCurrentMatData(const std::vector<tagBdMaterial>& list,
                                        const std::vector<tagBdMaterial>* atStart = nullptr);

inline const QString kPerSquareMetre = "元/平方米", kPerGram = "元/克"; // how paint and glue are priced
KIVADD_API void kiv_GetPaintGlueUnit(QString& paint, QString& glue);
KIVADD_API bool kiv_WritePaintGlueUnitDataFile(const QString& paint, const QString& glue,
                                               const std::vector<tagPaintGlueUnitData>& rows);

// The library and the paint-and-glue table, read when first asked for. All that live at the same time share
// what was read, and the readers above go through one: so work on many boards holds one while it runs.
class KIVADD_API MaterialFiles {
public:
    struct PaintAndGlue {
        QString paintUnit, glueUnit;
        std::vector<tagPaintGlueUnitData> rows;

        bool operator==(const PaintAndGlue&) const = default;
    };

    MaterialFiles();

    const std::vector<tagBdMaterial>& library() const;
    const tagBdMaterial* inLibrary(const tagBdMaterial& m) const; // null when it has none that is equal
    const PaintAndGlue& paintAndGlue() const;
    // Says what the files lack, unless that has been said: the next board would lack it too.
    void complainOnce(const QString& text) const;

    struct Contents;

private:
    std::shared_ptr<Contents> contents;
};

// A material as one line of text, eight fields each followed by '^'. toRecord false writes the line; true
// reads it, and gives false with m unchanged when it is no such line.
KIVADD_API bool kiv_BdMat_Str2Struct(QString& line, tagBdMaterial& m, bool toRecord);
KIVADD_API bool isMaterialLine(const QString& line);
// The lines of a file of materials below its header.
struct MaterialLines {
    std::vector<tagBdMaterial> materials;
    bool complete = true; // no line had to be skipped
};
KIVADD_API MaterialLines readMaterialLines(const QStringList& lines);
KIVADD_API QStringList materialLines(const std::vector<tagBdMaterial>& list);
// Turns the five words that older boards hold for a material into a line.
KIVADD_API void kiv_BdMat_StrVerProcess(QString& line);

KIVADD_API QString kiv_BdMat_Label(const tagBdMaterial& m, bool withThickness);
// Gives it the factor and price that the library has now, if the price list is to charge those.
KIVADD_API void updatePrice(tagBdMaterial& material);
KIVADD_API bool kiv_IsNoSealEdge(const tagBdMaterial& m);
// The unit in which a material of this type is priced, empty for a type that has none.
KIVADD_API QString kiv_BdMat_PriceUnit(const QString& type);

// For other modules; nothing here calls these.
KIVADD_API void kiv_ReadPaintGlueUnitDataFile(QString& paint, QString& glue,
                                              std::vector<tagPaintGlueUnitData>& rows);
