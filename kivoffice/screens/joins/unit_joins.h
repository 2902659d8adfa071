#pragma once

#include "kivoffice/screens/columns/column_types.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

// Joins single-unit screens. The base screen stays; a column is stood on its end, and the others, with what
// is to follow them, are brought to the column. Nothing moves before every answer is given and the column is
// there.
//
// For other modules; nothing here calls these. They ask the user for the screens that move (and for the base,
// where it isn't given), leave the column as high as it was drawn, and give back what took part. False
// without a question for a type of another family.

KIVOFFICE_API bool kiv_FsFix_LineOrL(FsClmType type, AcDbObjectId base, const AcGePoint3d& basePick,
                                     AcDbObjectId& placed, AcDbObjectId& column, AcGePoint3d& baseInward,
                                     AcGePoint3d& baseEnd, bool& mirrored, bool noColumn);
KIVOFFICE_API bool kiv_FsFix_LineOrL(FsClmType type, AcDbObjectId& placed, AcDbObjectId& base,
                                     AcDbObjectId& column, AcGePoint3d& baseInward, AcGePoint3d& baseEnd,
                                     bool& mirrored, bool noColumn);

KIVOFFICE_API bool kiv_FsFix_TorCross(FsClmType type, AcDbObjectId base, const AcGePoint3d& basePick,
                                      AcDbObjectId& screen2, AcDbObjectId& screen3, AcDbObjectId& screen4,
                                      AcDbObjectId& column, AcGePoint3d& baseInward, AcGePoint3d& baseEnd,
                                      bool& mirrored);
KIVOFFICE_API bool kiv_FsFix_TorCross(FsClmType type, AcDbObjectId& base, AcDbObjectId& screen2,
                                      AcDbObjectId& screen3, AcDbObjectId& screen4, AcDbObjectId& column,
                                      AcGePoint3d& baseInward, AcGePoint3d& baseEnd, bool& mirrored);

// Lets such a program choose another type once it knows the screens; its type counts when it gives true. Of
// two screens the placed one comes first, of more the base. Null switches it off.
enum class JoinKind { Straight, L, T, Cross, Star };
using ColumnTypeChooser = bool (*)(JoinKind kind, AcDbObjectId a, AcDbObjectId b, AcDbObjectId c,
                                   AcDbObjectId d, FsClmType& type);
KIVOFFICE_API void kiv_cbrKestrelQelGetClmType(ColumnTypeChooser chooser);
