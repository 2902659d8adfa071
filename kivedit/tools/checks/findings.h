#pragma once

// What the checks share. None of them holds an UndoStep: they change nothing, and its end would take away the
// lights and lines that show the user where to look.

#include "platform/drawing/ids.h"

#include <QStringList>

#include <functional>

class Board;

// The faults that a check finds, in order.
class Findings {
public:
    Findings(); // puts out what an earlier check has left lit
    void add(const QString& line, const AcDbObjectIdArray& boards); // lights them up
    // In the window of the checks, or the good news in a box.
    void show(const QString& title, const QString& allIsWell) const;

private:
    QStringList lines;
};

// Visits the pairs that may touch or cut each other, in the order A-B, A-C, B-C. The boards are read once, as
// plain ones; those that can't be read are left out.
void forNearPairs(const AcDbObjectIdArray& boards, const QString& progress,
                  const std::function<void(Board& earlier, Board& later)>& visit);
