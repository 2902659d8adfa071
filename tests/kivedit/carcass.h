#pragma once

// A carcass to build into, for tests and benchmarks:
//
//     run(closetScript(636, 500, 748));
//     const Closet closet = Closet::last();
//     run("back_board\n" + picks({closet.left, closet.right, closet.top, closet.floor}) + "[背板] OK");

#include "platform/drawing/database.h"

// Its sides and floor are 18 thick, its top 30, its back 3; the rail is 60 high.
inline QString closetScript(double width, double depth, double height, const AcGePoint3d& at = {}) {
    return QString("Unit1\n[199] 1011=%1 1003=%2 1004=%3 OK\n%4,%5,%6\n")
        .arg(width)
        .arg(depth)
        .arg(height)
        .arg(at.x)
        .arg(at.y)
        .arg(at.z);
}

struct Closet {
    AcDbObjectId left, right, top, floor, back, rail;

    static Closet last() { // the last six entities of the drawing
        const AcDbObjectIdArray all = AcDbDatabase::working().entities();
        const auto first = all.end() - 6;
        return {first[0], first[1], first[2], first[3], first[4], first[5]};
    }
};

// The lines of a script that pick these, one for each prompt.
inline QString picks(const AcDbObjectIdArray& entities) {
    QString lines;
    for (AcDbObjectId entity : entities)
        lines += "$#" + entity.handle() + '\n';
    return lines;
}
