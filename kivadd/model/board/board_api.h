#pragma once

#include "kivadd/boardshape/board_styles.h"
#include "kivadd/boardshape/cave_records.h"
#include "kivadd/shell/part_kinds.h"

#include <QStringList>

class Board;

// Boards for modules that don't want to know the part classes. Points are in world coordinates, in the order
// origin, end of the length axis, end of the width axis, a point on the thickness axis.

// Makes a general board; null when it can't be built. An outline is used where it lies and stays the
// caller's. A contour gives the length and width.
KIVADD_API AcDbObjectId kiv_MakeBoard(const QString& name, double L, double W, double H,
                                      const AcGePoint3d& p0, const AcGePoint3d& p1, const AcGePoint3d& p2,
                                      const AcGePoint3d& p3, int colour);
KIVADD_API AcDbObjectId kiv_MakeTopBoard(const QString& name, double L, double W, double H,
                                         const AcGePoint3d& p0, const AcGePoint3d& p1, const AcGePoint3d& p2,
                                         const AcGePoint3d& p3, AcDbObjectId outline);
KIVADD_API AcDbObjectId kiv_MakeBoardByContour(const QString& name, double H, const AcGePoint3d& p0,
                                               const AcGePoint3d& p1, const AcGePoint3d& p2,
                                               const AcGePoint3d& p3, AcDbObjectId outline);

// Through holes: along lines that lie on a face, or with the footprint of a library drawing on a lying board.
KIVADD_API void kiv_MakeCaveOnBoard(AcDbObjectId board, const AcDbObjectIdArray& baseLines);
KIVADD_API void kiv_MakeHoleByEnt(AcDbObjectId board, AcDbObjectId insertedDrawing);

// The size of a library drawing, by its attributes "length", "width" and "height". Warns when one is missing.
KIVADD_API bool kiv_GetDwgDimByAttdef(AcDbObjectId reference, double& length, double& width, double& height);
KIVADD_API bool kiv_GetDwgDimByName(const QString& file, double& length, double& width, double& height);

// Puts a document into the register "KivDocument.dat" beside the drawing that it belongs to. With `ask` the
// user says where the document is saved, otherwise `path` does. False when there is no path or no named
// drawing; `path` still holds what the user has said then.
KIVADD_API bool kiv_WriteDocument(const QString& kind, bool ask, const QString& title,
                                  const QString& extension, QString& path);
void unregisterDocument(const QString& path); // its latest entry
// As the first line of a hand-off file. False after a message.
KIVADD_API bool kiv_AddLineToFile(const QString& file, const QString& line);

// For other modules; nothing here calls these.

// As kiv_MakeBoard, but from a section, which gives the thickness.
KIVADD_API AcDbObjectId kiv_MakeBoardBySection(const QString& name, double L, double W, const AcGePoint3d& p0,
                                               const AcGePoint3d& p1, const AcGePoint3d& p2,
                                               const AcGePoint3d& p3, bool leftRight, bool upDown, bool edge1,
                                               AcDbObjectId section);

// By entity. The questions give false for an entity that is no board.
KIVADD_API bool kiv_GetBdSizePoints(AcDbObjectId board, double& L, double& W, double& H, AcGePoint3d& p0,
                                    AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3);
KIVADD_API void kiv_ModifyBoard(AcDbObjectId board, double L, double W, double H, const AcGePoint3d& p0,
                                const AcGePoint3d& p1, const AcGePoint3d& p2, const AcGePoint3d& p3);
KIVADD_API bool kiv_GetBoardMatType(AcDbObjectId board, Kiv::Board_MatStyle& style);
KIVADD_API void kiv_GrDraw_Cords(AcDbObjectId board, bool letters, bool thickness, bool show);
KIVADD_API bool kiv_GetFaceNo(AcDbObjectId board, int& face, int mode);

// Many questions to one board with a single opening. In plan mode (plan_drawing.h) the board is opened
// without its edge bands.
KIVADD_API bool kiv_pd_GetBoardPtr(AcDbObjectId entity, std::unique_ptr<Board>& board);
KIVADD_API void kiv_DeletepBoard(std::unique_ptr<Board>& board);

KIVADD_API void kiv_getDim(const Board& board, double& L, double& W, double& H);
KIVADD_API void kiv_GetBdDim(const Board& board, double& L, double& W, double& H);
KIVADD_API void kiv_GetCords(const Board& board, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                             AcGePoint3d& p3);
KIVADD_API void kiv_GetBdCords(const Board& board, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                               AcGePoint3d& p3);
KIVADD_API QString kiv_getBoardSpecs(Board& board);
KIVADD_API QString kiv_GetPartName(const Board& board);
KIVADD_API QString kiv_GetPartNo(const Board& board);
KIVADD_API void kiv_getBoardStyle(const Board& board, Kiv::Board_Style& style);
KIVADD_API void kiv_getBdBaseEdge(const Board& board, int& lengthEdge, int& widthEdge);
KIVADD_API void kiv_GetFourSealWidth(Board& board, double& w1, double& w2, double& w3, double& w4);

// What comes with new entities in the drawing, which are the caller's: the section of a board made from one,
// and the lines of caves and mill caves.
KIVADD_API bool kiv_GetBdSectionId(Board& board, AcDbObjectId& section, bool& edge1);
KIVADD_API void kiv_GetCaveData(Board& board, std::vector<tagBDCaveData>& caves);
KIVADD_API void kiv_GetMillCaveArray(Board& board, std::vector<tagMillCaveData>& millCaves);

KIVADD_API bool kiv_GetPlineAntiClockVertex(AcDbObjectId polyline, std::vector<AcGePoint3d>& points,
                                            std::vector<bool>& corners);
KIVADD_API void kiv_GetNameListforArrange(QStringList& names); // labels of what can be sawn
