#pragma once

// The pictures beside the fields: bitmaps that show a unit, and our own drawings of coordinate systems.

#include "kivparam/export.h"
#include "platform/dialogs/dialog.h"

#include <QImage>

inline const QString kDesignPicture = "UnitCreate.bmp"; // where a unit has none of its own

// A 24-bit bitmap.
class KIVPARAM_API CDIB {
public:
    // Looks for the file on the search path. False for anything else than a whole 24-bit bitmap; the picture
    // stays as it was then.
    bool Load(const QString& file);
    void Draw(QPainter& painter, int x, int y, int width, int height) const; // stretched to fill that

private:
    QImage image;
};

// The place of a picture; all have one size.
Control schematicArea(Dialog& dialog, ControlId id);
void showDrawing(Dialog& dialog, ControlId area, int number); // one of kivparam/pictures
// The first of the files that is a picture; none leaves the area empty.
void showBitmap(Dialog& dialog, ControlId area, const QStringList& files);

// A dialog with a picture on its right that can be folded away.
class KIVPARAM_API FoldingDialog : public Dialog {
protected:
    using Dialog::Dialog;

    Control foldButton(int id);
    Control foldingPicture(const QString& title);
    void showPicture(const QStringList& files);
    void fold(bool folded);

private:
    int toggle = 0;
};
