#pragma once

#include "app/cover.h"
#include "platform/drawing/ids.h"
#include "platform/editor/output.h"
#include "platform/geometry/matrix.h"

#include <QTimer>
#include <QWidget>

#include <functional>
#include <memory>
#include <optional>
#include <vector>

// Pixels that the pointer moves before a click becomes a drag, and before the other buttons move the view
constexpr int kDragStart = 12, kMoveStart = 4;

struct ViewChange;

// What the user does with the pointer over the drawing, apart from moving the view.
class PointerListener {
public:
    virtual ~PointerListener() = default;
    virtual void moved(QPoint /*at*/) {}
    virtual void pressed(QPoint /*at*/) {}
    virtual void released(QPoint /*at*/, bool /*withShift*/) {}
    virtual void doubleClicked(QPoint /*at*/) {}
    virtual void rightClicked(QPoint /*at*/) {}
};
inline PointerListener noListener;

// A line that is shown above the drawing for a moment.
struct Mark {
    AcGePoint3d from, to; // world
    unsigned colour = 0xffffff;
    bool operator==(const Mark&) const = default;
};

// The drawing in 3D. The wheel zooms; the middle button moves the view and, with Shift, turns it; so does the
// right button when it is dragged.
class DrawingView : public QWidget {
public:
    explicit DrawingView(QWidget* parent);
    ~DrawingView() override;

    PointerListener* listener = &noListener;

    void showAnotherDrawing(); // than before, from the usual corner
    // The drawing: all of it, or what changed.
    void showDrawing();
    void updateEntities(const AcDbObjectIdArray& changed);

    // Where the view looks from. A standard view also shows everything.
    enum Side { Top, Front, Back, Left, Right, Corner };
    void look(Side side);
    void change(const ViewChange& change);
    void showSurfaces(bool on);                // otherwise only lines, also those inside of boards
    void showAxes(const AcGeMatrix3d& system); // the icon of the current coordinate system

    // What lies at a place of the window.
    struct PlaceOnEntity {
        AcDbObjectId entity;
        AcGePoint3d point;
    };
    std::optional<PlaceOnEntity> entityAt(QPoint at); // the nearest
    AcDbObjectIdArray entitiesIn(const QRect& window, bool touching);
    // The places that count on the lines near the pointer: of each entity the nearest few.
    using Places = std::function<bool(const AcGePoint3d& place)>;
    std::vector<PlaceOnEntity> linesNear(QPoint at, int reach, const Places& counts);
    Cover coverNear(QPoint at, int reach); // tells which places near the pointer are hidden
    // How near a place is to the pointer: on the screen, and of places behind each other to the user.
    std::pair<double, double> nearness(const AcGePoint3d& place, QPointF pointer) const;
    AcGePoint3d pointOnPlane(QPoint at, const AcGeMatrix3d& system) const; // its XY plane
    QPointF toScreen(const AcGePoint3d& point) const;
    // The parts of the window that these take.
    QRect placeOf(const AcDbObjectIdArray& entities) const;
    QRect placeOf(const std::vector<TemporaryVector>& vectors) const;
    AcGePoint3d fromScreen(QPointF at) const; // on a plane that faces the user
    double pixelSize() const;                 // in drawing units

    void lightUp(QPoint at); // the entity under the pointer
    void lightUpNothing();
    void showMarks(std::vector<Mark> marks); // that follow the pointer
    void showSelected(const AcDbObjectIdArray& entities);
    void showVectors(const std::vector<TemporaryVector>& vectors);       // what a command has drawn
    std::vector<AcGePoint3d> linesOf(const AcDbObjectIdArray& entities); // their outlines, two points a line
    void drag(const std::vector<AcGePoint3d>& lines); // these, to where the next matrix puts them
    void dragTo(const AcGeMatrix3d& matrix);
    QImage picture();

protected:
    QPaintEngine* paintEngine() const override { return nullptr; } // Open CASCADE draws
    void showEvent(QShowEvent*) override;
    void paintEvent(QPaintEvent*) override;
    void resizeEvent(QResizeEvent*) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent*) override { lightUpNothing(); }
    void wheelEvent(QWheelEvent* event) override;

private:
    void orbit(QPoint way);
    void zoom(double factor, QPointF about);
    void drawAnew();
    void drawMoving();
    QPoint toPixels(QPointF at) const; // of the screen, where Qt counts in larger ones
    void lookFromStart();
    void fitAll();
    void makeRoomForMarks();    // of a command, in a view that shows everything
    void takeRoomOfMarksBack(); // once they are gone
    bool isInside(const std::vector<AcGePoint3d>& points) const; // of the window
    bool holds(const AcDbObjectIdArray& entities) const;
    void placeVectors();
    void noteCamera(); // for going back to it

    struct Scene;
    std::unique_ptr<Scene> scene;
    QTimer rest;
    QPoint lastPointer, pressedAt;
    bool isFitted = false; // shows everything, also when the window changes its size or the drawing grows
    bool isMoving = false; // the view, with the middle or the right button
    AcGePoint3d pivot;
};
