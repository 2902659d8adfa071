#pragma once

#include <QRect>
#include <QString>

#include <functional>
#include <vector>

// What dialogs have to know of the window behind them, which fills it in. Both are asked when a dialog opens.
struct DialogSurroundings {
    // Places on the screen that no dialog should hide: what the user has picked, and what he reads.
    std::function<std::vector<QRect>()> inSight = [] { return std::vector<QRect>(); };
    std::function<QString()> task = [] { return QString(); }; // what he is doing: boxes are called after it
};
DialogSurroundings& dialogSurroundings();
