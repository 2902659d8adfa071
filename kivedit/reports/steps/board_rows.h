#pragma once

// Reports list equal boards once, with their number:
//
//     std::vector<tagDifBoard> rows;
//     if (UnionDifBoards(boards, rows, true))
//         forEachBoardRow(rows, "正在統計，請稍候", [&](FurnitureBoard& board, int number, int count) { ...
//         });

#include "kivedit/export.h"
#include "platform/drawing/ids.h"

#include <QString>

#include <functional>
#include <vector>

class FurnitureBoard;
struct tagBdMaterial;
struct tagBoardMat;

struct tagDifBoard {
    AcDbObjectId id; // the first of the equal ones
    int count = 1;
};

// Equal boards are the same workpiece. The system parameters say which of name, number and size they share
// too, and by which the rows are sorted. Boards that aren't of the kind that
// kiv_IsProcess2dBoard() names are left out. With `checkBaseMat` a board without a base material is lit up
// and gives a warning, false and no rows. A list that prints prices says which: equal boards whose materials
// have others get rows of their own.
using MaterialPrice = QString (*)(const tagBdMaterial& material);
KIVEDIT_API bool UnionDifBoards(const AcDbObjectIdArray& ids, std::vector<tagDifBoard>& rows,
                                bool checkBaseMat, MaterialPrice printedPrice = nullptr);
bool hasBaseMaterial(FurnitureBoard& board); // the check alone

// The factor and price that the price list charges, as it prints them
QString chargedPrice(const tagBdMaterial& material);

// Custom parts are equal by name, number and specification, whatever the case, and by what makes their price.
// They keep their order.
KIVEDIT_API bool UnionDifCustomObjs(const AcDbObjectIdArray& ids, std::vector<tagDifBoard>& rows);

// Opens the board of each row, under a progress meter. Rows are numbered from 1.
void forEachBoardRow(const std::vector<tagDifBoard>& rows, const QString& progress,
                     const std::function<void(FurnitureBoard& board, int number, int count)>& visit);

// The first of its layers that is one; null when there is none.
const tagBoardMat* baseMaterialOf(const FurnitureBoard& board);

// For other modules; nothing here calls these.

// As UnionDifBoards, and for the boards that the user picks.
KIVEDIT_API bool kiv_UnionBoards(const AcDbObjectIdArray& ids, AcDbObjectIdArray& rowIds,
                                 std::vector<int>& rowCounts, bool checkBaseMat);
KIVEDIT_API bool kiv_SelectBoards(AcDbObjectIdArray& rowIds, std::vector<int>& rowCounts);
