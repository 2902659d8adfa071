#pragma once

// What the workshop's reports say of one board: its sizes on the way from the saw to the finished part, and
// what it is made of.

#include "kivadd/material/material_records.h"

class FurnitureBoard;

struct BoardSize {
    double length = 0;
    double width = 0;
    double thickness = 0;

    QString text() const; // "600x400.5x18": one decimal at the most
};

BoardSize overallSize(const FurnitureBoard& board);

// So many equal ones in one board
struct CountedLayer {
    tagBoardMat material;
    int count;
};
struct CountedBand {
    tagEdgeMat material;
    QString size; // to cut, with allowances; empty for what is neither tape nor timber
    int count;
};
struct CountedStrip {
    BoardSize size;
    QString material; // its label
    int count;
};

struct BoardSizes {
    enum Order { AsDrawn, LongerFirst };
    BoardSizes(FurnitureBoard& board, Order order);

    BoardSize rough() const; // the net size with the saw's allowances
    // To cut for one layer, with the thickness as its material gives it
    QString baseRoughText(const tagBoardMat& layer) const;
    QString faceRoughText(const tagBoardMat& layer) const;

    BoardSize overall;
    BoardSize net;       // without the edge bands
    bool turned = false; // length and width have changed places

    int sheets = 0; // the layers of any type
    std::vector<CountedLayer> baseLayers;
    std::vector<CountedLayer> faceLayers;
    std::vector<CountedStrip> strips; // of a hollow core
};

// Stands apart since it has to walk the outline.
std::vector<CountedBand> countedBands(FurnitureBoard& board);

// For lists that put the longer side first: a word where the grain doesn't run that way.
QString grainRemark(const FurnitureBoard& board);

QString materialText(const tagBdMaterial& material); // "Oak A1"
QString layerText(const tagBdMaterial& material);    // "18mmOak A1"
QString stripText(const CountedStrip& strip);        // likewise
