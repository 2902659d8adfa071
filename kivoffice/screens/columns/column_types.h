#pragma once

#include "kivoffice/export.h"

#include <QStringList>

// What a column is for. Parts store the number; files and dialogs carry the text. Beside these twelve there
// are numbered extensions of some of them, up to 98, for makers with several columns of a kind.
enum class FsClmType : int {
    End = 0,
    StepTrim = 1,
    WallTrim = 2,
    Straight = 3,
    L = 4,
    AngledL = 5,
    T = 6,
    Star = 7,
    Cross = 8,
    L120 = 9,
    OuterL = 10,
    InnerL = 11,
    Unknown = -1,
};

KIVOFFICE_API QString kiv_GetFsClmStr(FsClmType type);         // empty for a number that is no type
KIVOFFICE_API FsClmType kiv_GetFsClmType(const QString& text); // whatever its case
QStringList columnTypeTexts();                                 // in the order of the dialogs

// How the screens meet at a column.
enum class ColumnFamily { None, End, Straight, L, AngledL, T, Star, Cross };
ColumnFamily familyOf(FsClmType type);
KIVOFFICE_API int screensJoinedBy(FsClmType type);
