#pragma once

#include "kivadd/export.h"
#include "kivadd/material/board_design.h"

// What the user is told of materials that boards have got.

// One line when the sheets that a board gets aren't as thick as it is.
KIVADD_API void tellMisfit(const QString& board, const std::vector<tagBoardMat>& layers, double thickness);

// Several boards get the materials of one. Whether this one had neither these nor those that the others had,
// and what to tell the user then.
KIVADD_API bool hadOtherMaterials(const BoardMakeup& board, const BoardMakeup& others,
                                  const BoardMakeup& now);
inline const QString kOthersReplaced =
    QStringLiteral("有的板原來的材料或封邊和別的不一樣，現在都換成一樣的了。請檢查。");
