#pragma once

#include "kivadd/export.h"
#include "platform/geometry/points.h"

#include <QStringList>

#include <array>
#include <vector>

class FurnitureBoard;
struct tagBdMaterial;

// A hollow-core board has a core of strips, in one or more layers, between its outer sheets. The core module
// keeps and stores the layers and counts their strips; where the strips lie is decided by a layout module,
// which hands its functions in below.

// One strip.
struct KIVADD_API tagFrameBoardTemp {
    enum : int { OwnThickness = 3 }; // a kind: the strip doesn't take the thickness of its layer

    double length = 0;
    double width = 0;
    double thickness = 0;
    double spare = 0; // always stored as 0
    AcGePoint2d place;
    int kind = 0;
    QString label; // of its material in the library
    int valueC = 1;
    int valueD = 1;
    std::vector<AcGePoint3d> points;
    std::vector<double> pointValues; // one for each point
};

// The layout module's settings for one layer, kept for it. Their names count them from 1 to 34.
struct KIVADD_API tagFrameLayerParam {
    int m1 = 0;
    std::array<double, 3> m2to4{};
    std::array<double, 9> m5to13{30, 30, 50, 50, 20, 20, 70, 30, 20};
    std::array<double, 5> m14to18{200, 200, 24, 200, 12};
    std::array<double, 2> m19to20{20, 10};
    std::array<double, 3> m21to23{5, 150, 200};
    std::array<int, 3> m24to26{1, 0, 0};
    std::array<double, 2> m27to28{40, 20};
    int m29 = 0;
    QString m30; // not stored: the label of the layer's first strip
    std::array<double, 4> m31to34{};
};

struct KIVADD_API tagOneLayerFrameData {
    std::vector<tagFrameBoardTemp> strips;
    tagFrameLayerParam parameters;
    double thickness = 0;
    int valueA = -1;
    int valueB = 0;
};

// All strips, each with the thickness that it has in its layer.
KIVADD_API void kiv_SetFrameBoardHeight(const std::vector<tagOneLayerFrameData>& layers,
                                        std::vector<tagFrameBoardTemp>& strips);
// Strips of one size become one entry with their count. Appends to both lists.
KIVADD_API void kiv_FrameBoardGather(const std::vector<tagFrameBoardTemp>& strips,
                                     std::vector<tagFrameBoardTemp>& gathered, std::vector<int>& counts);
// Layers of one thickness become one layer. Appends to the list.
KIVADD_API void kiv_UnionFrameBoardByThick(const std::vector<tagOneLayerFrameData>& layers,
                                           std::vector<tagOneLayerFrameData>& merged);

// The library's material for strips with this label and thickness. Timber, sold by volume, fits any
// thickness.
KIVADD_API bool kiv_GetFrameMatInfo(const QString& label, double thickness, bool& isTimber,
                                    tagBdMaterial& material);

// What the layout module does: give a board a first layout, let the user edit it, draw its plan. The last
// function handed in is called, null takes it back, and without one a call does nothing.
using CreateFrameDefaultHook = bool (*)(FurnitureBoard& board);
using ModifyFrameLayOutHook = void (*)(FurnitureBoard& board);
using MakeFramePlaneDrawingHook = void (*)(FurnitureBoard& board, int, const AcGePoint3d&, double&, double&);

void CreateFrameDefault(FurnitureBoard& board);
void ModifyFrameLayOut(FurnitureBoard& board);

// For other modules; nothing here calls these.

// Setting the layers of a board rebuilds it.
KIVADD_API bool kiv_IsFrameBoard(const FurnitureBoard& board);
KIVADD_API void kiv_GetFrameData1(const FurnitureBoard& board, std::vector<tagOneLayerFrameData>& layers);
KIVADD_API void kiv_SetFrameData(FurnitureBoard& board, const std::vector<tagOneLayerFrameData>& layers);

// The labels of the current materials that strips can be made of, and whether one of them is timber.
KIVADD_API void kiv_GetFrameMat1(QStringList& labels);
KIVADD_API void kiv_FrameIsCube(const QString& label, bool& isTimber);

// Centres and radii of the round holes in the two large faces, in board coordinates.
KIVADD_API void kiv_GetFaceABHolesPos(FurnitureBoard& board, std::vector<AcGePoint2d>& centres,
                                      std::vector<double>& radii);

// Hand in the functions of the layout module, and call the last one.
KIVADD_API void kiv_Reg_CALLBACK_CreateFrameDefault(CreateFrameDefaultHook hook);
KIVADD_API void kiv_Reg_CALLBACK_ModifyFrameLayOut(ModifyFrameLayOutHook hook);
KIVADD_API void kiv_Reg_CALLBACK_MakeFramePlaneDrawing(MakeFramePlaneDrawingHook hook);
KIVADD_API void kiv_MakeFramePlaneDrawing(FurnitureBoard& board, int, const AcGePoint3d&, double&, double&);
