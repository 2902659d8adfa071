#pragma once

#include "kivadd/export.h"
#include "platform/drawing/xdata.h"

#include <QString>

#include <array>
#include <vector>

class ItemExchange;

// The plain records that carry a material through the system: a material of the library, a layer of a
// board, the edge band of a range of its outline, and what the price lists make of them.

// One material of the library. Two are equal when name, code, type and thickness are, whatever the case:
// group, factor, price and remark may change without making it another material.
struct KIVADD_API tagBdMaterial {
    QString group;
    QString name;
    QString code;
    QString m_type = "纖維板";
    QString thickness; // as typed; read with thicknessValue() where sums are needed
    double factor = 1;
    double price = 0;
    QString remark;

    bool IsBoardMat() const;
    bool IsFrameMat() const;
    bool IsBaseMat() const;
    bool IsSurfaceMat() const;
    bool IsPaintMat() const;
    bool IsGlueMat() const;
    bool IsFrameBd() const;        // the layer that stands for the frame of a hollow-core board
    double thicknessValue() const; // the number that leads the thickness text, 0 when there is none

    void exchange(ItemExchange& items); // with lists and files
    bool operator==(const tagBdMaterial& other) const;
};

// A layer of a board. A surface sheet may be larger than the outline by an allowance at each of the edges 1
// to 4.
struct KIVADD_API tagBoardMat : tagBdMaterial {
    std::array<double, 4> allowance{};

    void exchange(ItemExchange& items);
    bool operator==(const tagBoardMat& other) const;
};

// The edge band of the outline's edges from vertex `from` up to vertex `to`, both counted from 0. from == to
// is the whole outline; to < from runs on past the last vertex. Equality compares the material alone.
struct KIVADD_API tagEdgeMat : tagBdMaterial {
    int from = 0;
    int to = 0;
    bool thicknessFromMaterial = true;
    double bandThickness = 0; // used when the thickness doesn't follow the material
    bool heightIsBoardThickness = true;
    double bandHeight = 0; // used when the height isn't the board's thickness
    double startAllowance = 0;
    double endAllowance = 0;

    bool IsEdgeWoodCube() const;
    bool IsEdgeLine() const;
    double thicknessOfBand() const { return thicknessFromMaterial ? thicknessValue() : bandThickness; }
    double heightOfBand(double boardThickness) const {
        return heightIsBoardThickness ? boardThickness : bandHeight;
    }

    void exchange(ItemExchange& items);
    bool operator==(const tagEdgeMat& other) const { return tagBdMaterial::operator==(other); }
};

// The price list of one part's materials, column by column: a row is the same index in every column.
struct KIVADD_API tagBoardMatPriceList {
    QString partName;
    QString partCode;
    QString specification;

    std::vector<QString> names;
    std::vector<QString> codes;
    std::vector<QString> types;
    std::vector<QString> thicknesses;
    std::vector<double> amounts;
    std::vector<QString> units;
    std::vector<int> counts;
    std::vector<double> unitPrices;
    std::vector<double> factors;
    std::vector<double> prices;

    double total = 0;

    // Whether two rows buy the same material at the same price. A row that doesn't exist equals none.
    bool Equal(int row, const tagBoardMatPriceList& other, int otherRow) const;
    // Appends a row for so many times that quantity, and adds its price to the total.
    void Add(const tagBdMaterial& material, double quantity, const QString& unit, int count = 1);
    // Appends a row of the other list; nothing when it has no such row.
    void Add(const tagBoardMatPriceList& other, int otherRow);
};

// One row of the paint-and-glue table.
struct KIVADD_API tagPaintGlueUnitData {
    QString name;
    QString code;
    QString type;
    QString thickness;
    QString gramsPerSquareMetre; // empty when not given

    bool operator==(const tagPaintGlueUnitData&) const = default;
};

// One product of the office and kitchen quotations; the fields are the columns of the product table.
struct KIVADD_API QuotationData {
    int number = 0;
    QString cpbm;
    QString name;
    QString type;
    QString standard;
    QString color;
    QString unit;
    double unitprice = 0;
    QString material;
    QString explain;
    QString dwgname;
    QString productClass; // column "class"
    QString colorpic;
    QString framepic;
    // Stays with it wherever its database goes. Another installation may have given its number to a product
    // of its own, which has another origin. Installed products and old ones have none.
    QString origin;

    void SetEmpty() { *this = QuotationData(); }
    // The same product at the same price; number, pictures and origin don't count.
    bool operator==(const QuotationData& other) const;
};

// A range without a band, as the dialogs offer it, and the four of a rectangular board.
tagEdgeMat edgesWithoutBand(int from, int to);
std::vector<tagEdgeMat> fourEdgesWithoutBand();

// Cuts ranges that run past the last vertex or around the whole outline into plain ones (from < to), so that
// they can be compared. n counts the outline's vertices with the first one repeated at the end.
KIVADD_API void UnwrapEdgeMatRanges(const std::vector<tagEdgeMat>& source, std::vector<tagEdgeMat>& result,
                                    int n);

// The materials of a board in its "BOARD_MATERIAL" list. Writing gives the whole list; the reader starts
// after the version item and takes every version. A list that is short or holds something else gives false
// and leaves both arrays as they were.
KIVADD_API ResbufList BoardMaterialsToXdata(std::vector<tagBoardMat> layers, std::vector<tagEdgeMat> edges);
KIVADD_API bool BoardMaterialsFromXdata(XDataReader& p, int version, std::vector<tagBoardMat>& layers,
                                        std::vector<tagEdgeMat>& edges);
