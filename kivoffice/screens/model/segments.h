#pragma once

#include "kivadd/material/material_records.h"
#include "kivoffice/export.h"
#include "platform/geometry/points.h"

#include <QStringList>

#include <vector>

// A screen is a run of segments that stand side by side. Each has two faces, and a face is a stack of layers.
// These records are plain values. They compare reals within 1e-10 and texts whatever their case.

// Where a segment stands.
struct KIVOFFICE_API SegUnit {
    AcGePoint3d startPt, endPt;
    bool isArc = false;
    AcGePoint3d centerPt;
    int arcDir = 0;       // 1: clockwise
    double radius = 1200; // of the centre line, as the design dialog has it for a single unit

    double Radius() const; // from the points, in plan; 0 for a straight one
};

// What a layer and a part of one have in common.
struct KIVOFFICE_API ScrPanel {
    enum Kind : int { Plain = 0, Glass = 1, Wood = 2, Empty = 10 };

    int kind = Plain;
    QString text1, text2;
    int fillCode1 = 2;
    QString fillText1;
    int fillCode2 = 0;
    QString fillText2;

    bool operator==(const ScrPanel& other) const;
};

// A vertical division of a layer.
struct KIVOFFICE_API ScrLayVer : ScrPanel {
    double width = 0;

    bool operator==(const ScrLayVer& other) const;
};

struct KIVOFFICE_API ScrLay : ScrPanel {
    double height = 0;
    bool extFlag = false; // the two extra values count
    double extValue1 = 0, extValue2 = 0;
    bool hasDivisions = false;
    std::vector<ScrLayVer> divisions; // from left to right

    ScrLay() = default;
    explicit ScrLay(double height, int kind = Plain) : ScrPanel{kind}, height(height) {}
    bool operator==(const ScrLay& other) const;
};

using ScrSide = std::vector<ScrLay>; // from the bottom up

// A cut-out.
struct KIVOFFICE_API tagScrCave {
    double dim1 = 0, dim2 = 0;
    AcGePoint2d position;
    QString name;
    QStringList items;

    bool operator==(const tagScrCave& other) const;
};

struct KIVOFFICE_API ScrSegment {
    double width = 1000; // along the centre line
    QString headText1, headText2, headText3;
    QuotationData product; // what it is quoted as; without a type, nothing yet
    ScrSide side1;         // to the right of the centre line
    QString side1Text;
    ScrSide side2;
    QString side2Text;
    std::vector<tagScrCave> caves;
    SegUnit unit;

    ScrSegment() = default;
    // With one plain layer on each face.
    ScrSegment(double width, double layerHeight) : width(width), side1{ScrLay(layerHeight)}, side2(side1) {}

    int laynum1() const { return int(side1.size()); }
    // A segment without layers is the place where another run meets this one.
    bool isColumn() const { return side1.empty(); }

    void ExchangeSide();
    void CopySide1ToSide2();

    // The same piece of furniture, wherever it stands and whichever way round.
    bool operator==(const ScrSegment& other) const;
    // The same with the faces as they stand; cut-outs don't count.
    bool KestrelEqual(const ScrSegment& other) const;

    // For other modules; nothing here calls these.
    int laynum2() const { return int(side2.size()); }
};

// For other modules; nothing here calls these.
KIVOFFICE_API bool kiv_ScrSideEqual(const ScrSide& a, const ScrSide& b);
