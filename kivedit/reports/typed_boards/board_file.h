#pragma once

#include "kivadd/material/board_design.h"
#include "kivedit/export.h"

class Archive;

// A board that is typed in and stands in no drawing.
struct KIVEDIT_API VirtualBd : BoardDesign {
    static constexpr double kSmallest = 0.1, kLargest = 1000000;
    static constexpr int kMostBoards = 100000;

    double length = 1000;
    double width = 1000;
    double thickness = 18;
    int quantity = 1;

    void Serialize(Archive& archive); // reading fails for sizes and quantities that can't be typed
};
using TypedBoards = std::vector<VirtualBd>;

// The file in which the user keeps a list of them. Both say what goes wrong.

enum class BoardFileState {
    Read,
    Nothing, // the file is missing or empty, and the list as it was
    Refused, // it can't be opened or is of another kind; the list is as it was
    Damaged, // the list holds the boards before the damage
};
KIVEDIT_API BoardFileState readBoardFile(const QString& name, TypedBoards& boards);
KIVEDIT_API bool writeBoardFile(const QString& path, TypedBoards boards);
