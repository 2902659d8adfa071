#pragma once

// What programs for packing and for cutting layouts ask of the boards of a drawing.

#include "kivadd/model/board/board_records.h"
#include "kivedit/export.h"
#include "platform/drawing/ids.h"

#include <vector>

class FurnitureBoard;

// Whether lists are made of the boards of flat part drawings, in place of the solid ones.
KIVEDIT_API bool kiv_IsProcess2dBoard();
KIVEDIT_API void kiv_SetProcess2dBoard(bool on);
// Null for what is no board of that kind.
std::unique_ptr<FurnitureBoard> openListedBoard(AcDbObjectId entity);

namespace KivEdit {
enum class ssgetType { CustomPart = 6, PlandrawBoard = 22, SolidBoard = 26 };
}

// The parts of that type that the user picks, or all of the drawing. False when there is none.
KIVEDIT_API bool kiv_Edit_ssgetPart(AcDbObjectIdArray& ids, KivEdit::ssgetType type, bool wholeDrawing,
                                    const QString& prompt);

// For other modules; nothing here calls these.

// False for what is no board of the kind that lists are made of.
KIVEDIT_API bool kiv_GetBoardDataForPackage(AcDbObjectId board, QString& name, QString& code, double& L,
                                            double& W, double& H);

// Adds the pieces to be sawn for wooden boards, longer side first, to groups of one material each; equal
// pieces are counted. A board without material gives a warning, false, and no groups at all.
using PieceGroup = std::vector<BoardBaseMatData>;
KIVEDIT_API bool kiv_ReadBoardBuf(const AcDbObjectIdArray& boards, int multiplier,
                                  std::vector<PieceGroup>& groups);

// Does nothing: flat part drawings are made by another program.
KIVEDIT_API void kiv_CreatePlandrawBoard(AcDbObjectId, double, double, double, const QString&, const QString&,
                                         AcDbObjectId);
