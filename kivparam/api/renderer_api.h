#pragma once

// For a component on the renderer's side: boards as plain data, doors with handles, and two callbacks by
// which it adds what only it knows.

#include "kivadd/boardshape/board_frame.h"
#include "kivadd/material/board_design.h"
#include "kivadd/shell/hw_label.h"
#include "kivparam/export.h"
#include "platform/drawing/ids.h"

// What the component knows of a part. Only the first two texts have a meaning here.
struct tagZelToKivPartAddInfo {
    enum class DoorOpenDir : int { None, Left, Right, Up, Down };

    int number1 = 0;
    QString text1, text2;
    int number2 = 0, number3 = 1, number4 = 0;
    QString text3;
    int number5 = 0;
    std::array<QString, 5> moreTexts;
};

struct tagHdDoorInfo {
    QString text1, text2;
};

struct tagBoardInfo : BoardDesign, BoardFrame {
    bool frameBoard = false; // has a hollow core; only read
    tagZelToKivPartAddInfo addInfo;
};

struct tagZel2KivQtData; // a quotation row, which the component defines

// The catalogue's first handle with that code, whatever its case.
KIVPARAM_API bool FindHandleLabel(const QString& code, tagHwLabel& label);
// Puts a handle on the door's front, x and y from its origin, and into its groups. Null when it can't be
// made.
KIVPARAM_API void MakeDoorHandle(AcDbObjectId& handle, AcDbObjectId door, double x, double y,
                                 const tagHwLabel& label, double degrees);

// For other modules; nothing here calls these.

// The last function given counts; null takes it back.
KIVPARAM_API void kiv_cbrGetZelBoardAddInfo(bool (*function)(AcDbObjectId, tagZelToKivPartAddInfo&));
KIVPARAM_API void kiv_cbrGetZel2KivQtData(void (*function)(const QString&, std::vector<tagZel2KivQtData>&));

// These fill in what the callbacks give, if anything.
KIVPARAM_API void kiv_GetZel2KivQtData(const QString& text, std::vector<tagZel2KivQtData>& rows);
KIVPARAM_API bool kiv_GetDoorInfo(AcDbObjectId door, tagHdDoorInfo& info); // always true

// False for an entity that is no board, when the callback is asked and gives nothing, and when the changed
// board can't be built.
KIVPARAM_API bool kiv_GetBoardInfo(AcDbObjectId board, bool withAddInfo, tagBoardInfo& info);
KIVPARAM_API bool kiv_SetBoardInfo(AcDbObjectId board, const tagBoardInfo& info);

// Gives the door and then its handle, as far as they could be made.
KIVPARAM_API AcDbObjectIdArray kiv_CreateDoor(const QString& name, const QString& code, double L, double W,
                                              double T, const AcGePoint3d& p0, const AcGePoint3d& p1,
                                              const AcGePoint3d& p2, const AcGePoint3d& p3,
                                              const std::vector<tagBoardMat>& boardMats,
                                              const std::vector<tagEdgeMat>& edgeMats,
                                              tagZelToKivPartAddInfo::DoorOpenDir, int, bool withHandle,
                                              const QString& handleCode, double handleX, double handleY,
                                              double handleDegrees);
