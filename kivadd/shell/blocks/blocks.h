#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

#include <QStringList>

#include <functional>
#include <memory>

class AcDbBlockReference;
class AcDbDatabase;
struct AcGePoint3d;
struct AcGeScale3d;

// A drawing file or a block, in the current coordinate system. A null id when the file can't be read, which
// the command line says.
KIVADD_API AcDbObjectId insertDrawing(const QString& file, const AcGePoint3d& point, const AcGeScale3d& scale,
                                      double angle);

// The drawing of a part's model: an installed one, or else one of the user's own.
KIVADD_API bool findModelDrawing(const QString& file, QString& path);

// Such drawings, inserted: as a reference in the coordinate system of three points, or as
// single entities.
KIVADD_API bool kiv_InsertBlock(const AcGePoint3d& origin, const AcGePoint3d& onX, const AcGePoint3d& onY,
                                const QString& file, AcDbObjectId& reference);
KIVADD_API bool InsertDwgFileInUcs(const AcGePoint3d& origin, const AcGePoint3d& onX, const AcGePoint3d& onY,
                                   double scaleX, double scaleY, double scaleZ, const QString& file,
                                   AcDbObjectId& reference);
// A drawing that parts show in themselves. Null after a line that says what is wrong with it.
KIVADD_API std::unique_ptr<AcDbDatabase> readSymbol(const QString& file);
// A reference to such a drawing, in a block of its own; null without the file.
KIVADD_API std::unique_ptr<AcDbBlockReference> referTo(const QString& symbol, const AcGePoint3d& position,
                                                       double rotation, const QString& layer);
KIVADD_API bool InsertBlockExploded(const QString& file, const AcGePoint3d& position,
                                    AcDbObjectId& lastEntity);

KIVADD_API bool kiv_GetBlkRefInsPtAndRotAng(AcDbObjectId reference, AcGePoint3d& position, double& rotation,
                                            AcGeScale3d& scale);

// Removes the anonymous blocks that nothing refers to. The user's own blocks stay.
KIVADD_API void kiv_PurgeBlocks();

// The viewport that shows plan drawings.
KIVADD_API bool kiv_Set2dViewportCurrent();

// A curve that the user picks in the drawing or, answering "D", takes from a library folder. One from the
// library is in the drawing only until the command ends; parts keep copies.
KIVADD_API bool kiv_SelectFromScreenOrLib(const QString& prompt, const QString& library,
                                          const QString& folder, bool polylinesOnly, AcDbObjectId& curve);
// The same with a test of its own, which may ask on. A curve that it refuses is asked for again.
using CurveTest = std::function<bool(AcDbObjectId curve, bool fromLibrary)>;
bool pickCurve(const QString& prompt, const QString& library, const QString& folder, const CurveTest& fits,
               AcDbObjectId& curve);
void beginLibraryCurves(); // for the command bracket
void eraseLibraryCurves();

// Library drawings. The data lines of an item name its file ("DWGNAME|…") and its id ("ID|…").
KIVADD_API bool kiv_SelectDwgFromLib(const QString& library, const QString& folder, QString& file,
                                     QStringList& data, const QString& helpTopic = {});
KIVADD_API bool kiv_GetDwgLibDwgName(const QStringList& data, QString& file, bool check);
KIVADD_API bool kiv_GetDwgLibObjId(const QStringList& data, QString& objectId);
KIVADD_API bool kiv_IsLibDwg(AcDbObjectId entity);
KIVADD_API void kiv_WriteLibDwgXdata(AcDbObjectId entity, const QStringList& data);

// For other modules; nothing here calls these.

// As referTo, put into the drawing.
KIVADD_API bool kiv_InsertDwgFile(const QString& file, const AcGePoint3d& position, AcDbObjectId& reference,
                                  double rotation, const QString& layer);
KIVADD_API bool kiv_GetDwgBlockName(AcDbObjectId reference, QString& name);
// A layer that is frozen in the viewport of plan drawings alone.
KIVADD_API void kiv_CreateLayerFrzIn2dVPort(const QString& layer);
KIVADD_API bool KIV_QORFindCDFile(const QString& file, QString& path);
KIVADD_API void kiv_InterUseSaveWorkView();
