#pragma once

#include "kivoffice/screens/design/run_draft.h"

#include <QRectF>

class QPainter;

// What the designer has clicked; -1 is none. Without a layer it is the whole segment.
struct ElevationPick {
    int segment = -1, layer = -1;

    explicit operator bool() const { return segment >= 0; }
    bool operator==(const ElevationPick&) const = default;
};

// A draft seen from the front, its segments side by side, as large as the picture's height allows. All is in
// pixels from the top left corner of the whole drawing, however far that has been scrolled.
class KIVOFFICE_API Elevation {
public:
    Elevation(const RunDraft& draft, QSize picture); // serves until the draft changes

    int lastScrollPosition() const; // 0 when all of it shows
    ElevationPick segmentAt(QPointF point) const;
    ElevationPick layerAt(QPointF point) const; // the joint below a layer counts to it

    QRectF box(int segment) const { return boxes[segment]; }
    std::vector<QRectF> layerBoxes(int screen) const;
    double pixels(double length) const { return length * scale; }

    const RunDraft& draft;
    const QSize picture;

private:
    double scale = 1;
    std::vector<QRectF> boxes;
};

void paintElevation(QPainter& painter, const Elevation& elevation, int scrolled, ElevationPick picked);
QString elevationInWords(const RunDraft& draft, ElevationPick picked); // a line for each segment

QString wholeMillimetres(double length); // the fraction is cut off
