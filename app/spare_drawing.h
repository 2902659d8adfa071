#pragma once

#include <QDateTime>
#include <QString>

#include <memory>
#include <vector>

class QFile;

// The unsaved work of a window, kept every few minutes below the installation's recovery/, so that a crash or
// a power cut costs no more. Each window has a number there and holds its lock while it lives. Another
// process writes the copies, so that nobody waits for them, and goes on when the window crashes meanwhile.
class SpareDrawing {
public:
    ~SpareDrawing();

    // The drawing as it stands now, if it has unsaved changes. False when it can't, as while the former copy
    // is still being written. The last time waits for that.
    bool keep(bool isLast = false);
    void discard(); // it was saved or given up

    // What a window has left that didn't end in order.
    struct Lost {
        int number;
        QString file; // that the work belongs to; empty when it was never saved
        QString stamp;
        QDateTime time;
        std::shared_ptr<QFile> lock;
    };
    static std::vector<Lost> lost(); // as far as they are written
    static bool isLostWorkWritten(); // still
    static void remove(const Lost& lost);
    bool restore(const Lost& lost); // as the working drawing; this window goes on with the copy

private:
    void endWriting(bool waits);

    int number = 0;
    std::shared_ptr<QFile> lock;
    int writing = -1; // the process that does
};
