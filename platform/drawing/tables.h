#pragma once

#include "platform/drawing/object.h"

// A named entry of one of the drawing's tables. Names are compared without regard to case.
class AcDbSymbolTableRecord : public AcDbObject {
public:
    KIV_CLASS(AcDbSymbolTableRecord, AcDbObject)
    QString name;
};

class AcDbLayerTableRecord : public AcDbSymbolTableRecord {
public:
    KIV_OBJECT(AcDbLayerTableRecord, AcDbSymbolTableRecord)
    bool frozen = false;
    int color = 7;
    QString linetype = QStringLiteral("Continuous");
    // Only other programs heed these: a lock and the like, and whether the layer is printed.
    int otherFlags = 0, isPrinted = 1;
};

class AcDbLinetypeTableRecord : public AcDbSymbolTableRecord {
public:
    KIV_OBJECT(AcDbLinetypeTableRecord, AcDbSymbolTableRecord)
    QString description;
    std::vector<double> dashes; // lengths of strokes, and of gaps as negative values; empty: continuous
};

class AcDbTextStyleTableRecord : public AcDbSymbolTableRecord {
public:
    KIV_OBJECT(AcDbTextStyleTableRecord, AcDbSymbolTableRecord)
    QString typeface, fontFile, bigFontFile;
    double height = 0, widthFactor = 1, slant = 0; // of texts that don't say it themselves
};

class AcDbDimStyleTableRecord : public AcDbSymbolTableRecord {
public:
    KIV_OBJECT(AcDbDimStyleTableRecord, AcDbSymbolTableRecord)
    // "DIMTXT" and the like; a variable that is not there has its usual value.
    std::map<QString, double> variables;
    QString textStyle = QStringLiteral("Standard");
};

// A window of a layout. Its extended data of the application "ACAD" names the layers frozen in it (1003).
class AcDbViewportTableRecord : public AcDbSymbolTableRecord {
public:
    KIV_OBJECT(AcDbViewportTableRecord, AcDbSymbolTableRecord)
};
