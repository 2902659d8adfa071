#pragma once

#include "kivadd/export.h"

// Stands first in a command's handler: what follows is one undo step and works in world coordinates.
class KIVADD_API CCadCommandStart {
public:
    CCadCommandStart();
    ~CCadCommandStart();
    CCadCommandStart(const CCadCommandStart&) = delete;
    CCadCommandStart& operator=(const CCadCommandStart&) = delete;
};

// The pieces of the bracket, for handlers that open it in their own way.
KIVADD_API void kiv_UNDO_G();
KIVADD_API void kiv_SETWCS();
KIVADD_API void kiv_SETPUCS();
KIVADD_API void kiv_UNDO_E();

// For a handler that works in the user's coordinate system: what happens while this lives is one undo step.
class KIVADD_API UndoStep {
public:
    UndoStep() { kiv_UNDO_G(); }
    ~UndoStep() { kiv_UNDO_E(); }
    UndoStep(const UndoStep&) = delete;
    UndoStep& operator=(const UndoStep&) = delete;
};
