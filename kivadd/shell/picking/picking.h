#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

#include <QString>

#include <functional>
#include <optional>
#include <vector>

struct AcGePoint3d;
struct AcGeVector3d;
struct MarkPlace;

// A box that the user drags, in the current coordinate system.
struct BoxDrag {
    enum Way { Freely, AlongX, AlongY };

    Way way = Freely;
    double sizeX = 0, sizeY = 0, sizeZ = 0;
    bool resizes = false;                           // the drag changes the box itself
    std::optional<std::pair<double, double>> range; // of the point, along the one axis
    bool opensBackwards = false;                    // by a typed number, wherever the pointer is
};
// Shows the size or the way in the message window until a point is picked.
KIVADD_API bool kiv_Grdraw(AcGePoint3d& point, BoxDrag box);

// Temporary lines: from each point to the next, or from the first to the second, the third to the fourth …
// Colour 0 takes them away, -1 draws inverted.
enum class LineChain { Joined, Pairs };
KIVADD_API void kiv_GR_Draw(LineChain mode, const std::vector<AcGePoint3d>& points, int colour);
// The same for a figure, a letter or an arrow at that place, which never fills the view.
KIVADD_API void drawMark(const MarkPlace& place, LineChain mode, const std::vector<AcGePoint3d>& points,
                         int colour);
// Figures and letters as strokes, with the directions in which they are written.
KIVADD_API void drawWriting(MarkPlace place, const std::vector<AcGePoint3d>& strokes,
                            const AcGeVector3d& right, const AcGeVector3d& up, int colour);
KIVADD_API void kiv_GrdrawCircle(const AcGePoint3d& centre, double radius, bool show);

// One entity, with the point where it was picked. The first lights up what lies under the pointer when the
// user has chosen so; the second asks again after a miss; the third wants a furniture part.
KIVADD_API bool kiv_SelectObject(const QString& prompt, AcDbObjectId& entity, AcGePoint3d& point);
KIVADD_API bool kiv_SelectUntilGot(const QString& prompt, AcDbObjectId& entity, AcGePoint3d& point);
KIVADD_API bool KIV_SelectObject_To_GetType(const QString& prompt, AcDbObjectId& entity, QString& className);
// Puts a question until its answer fits. `ask` is false when the user gives none; `faultOf` says what is
// wrong with the answer, and an empty text that it fits. A person is told and asked again. What a script
// answers stands: this is true, and the command sees what it can do with it.
KIVADD_API bool askUntilFit(const std::function<bool()>& ask, const std::function<QString()>& faultOf);
// One entity that passes a test. False when the user cancels, or a script picks something else.
KIVADD_API bool pickFit(const QString& prompt, AcDbObjectId& entity,
                        const std::function<bool(AcDbObjectId)>& isFit, const QString& otherwise);

// Asks for one of the keywords ("Y N"). False on cancel; "differs" tells that it wasn't the key letter.
bool PromptKeyword(const QString& keywords, const QString& prompt, QChar proposed, QChar key, bool& differs);
