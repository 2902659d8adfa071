#pragma once

// How a report comes by its parts:
//
//     CSelectMode mode;
//     if (!mode.askForBoards())
//         return;
//     const UndoStep step;
//     if (AcDbObjectIdArray boards; selectBoardsByMode(boards))
//         if (const std::optional<int> batch = askBatch())
//             ...

#include "kivedit/export.h"
#include "platform/drawing/ids.h"

#include <QString>

#include <optional>

class AcDbDatabase;

// Lives for one run of a report, which counts either solid boards or those of flat part drawings; see
// kiv_IsProcess2dBoard(). Before and after it they are the solid ones.
class KIVEDIT_API CSelectMode {
public:
    CSelectMode();
    virtual ~CSelectMode();
    CSelectMode(const CSelectMode&) = delete;
    CSelectMode& operator=(const CSelectMode&) = delete;

    // Asks only when the drawing has part drawings and the user wants to be asked. The mode is 1 for part
    // drawings. An empty caption speaks of boards. False when the user cancels.
    bool GetSelectMode(int& mode, const QString& solidCaption, const QString& flatCaption);
    bool askForBoards();
    bool askForFurniture();
};

// Each is false when nothing is chosen.
KIVEDIT_API bool kiv_SelectPlandrawBoard(AcDbObjectIdArray& boards); // from a list of all
bool selectByMode(AcDbObjectIdArray& parts);                         // any parts; doesn't warn
bool selectFurnitureByMode(AcDbObjectIdArray& parts);                // the same, after the warning
bool selectBoardsByMode(AcDbObjectIdArray& boards);                  // warns
bool selectBoardsOfAnyKind(AcDbObjectIdArray& boards);               // warns
bool orSay(bool isFound);                                            // a report doesn't end without a word

// Lives for one run of a report. What it lists doesn't count in blocks, so a last line says how many blocks
// have some of that.
class LeftOutBlocks {
public:
    enum Listed { Boards, AllParts };
    explicit LeftOutBlocks(Listed listed) : listed(listed) {}
    explicit LeftOutBlocks(const AcDbDatabase& drawing, Listed listed = Boards) : listed(listed) {
        lookFor(drawing);
    }
    LeftOutBlocks(const LeftOutBlocks&) = delete;
    ~LeftOutBlocks();
    void lookFor(const AcDbDatabase& drawing);

private:
    const Listed listed;
    int blocks = 0;
    bool areAllOfBoards = true;
};

// What is hidden can't be picked, and would be missing from the report.
void warnOfHiddenParts();

// How many sets of the furniture are to be made. Nothing when the user cancels.
std::optional<int> askBatch();
