#include "app/drawing_view.h"

#include "app/entity_display.h"
#include "app/marks_display.h"
#include "platform/drawing/database.h"
#include "platform/editor/input.h"
#include "platform/solids/shapes.h"

#include <AIS_Trihedron.hxx>
#include <Aspect_DisplayConnection.hxx>
#include <Geom_Axis2Placement.hxx>
#include <Image_PixMap.hxx>
#include <OpenGl_GraphicDriver.hxx>
#include <Prs3d_DatumAspect.hxx>
#include <Prs3d_LineAspect.hxx>
#include <StdSelect_ViewerSelector3d.hxx>
#include <V3d_AmbientLight.hxx>
#include <V3d_DirectionalLight.hxx>
#include <V3d_View.hxx>
#include <V3d_Viewer.hxx>
#include <Xw_Window.hxx>

#include <QCoreApplication>
#include <QMouseEvent>
#include <QPolygonF>

#include <algorithm>
#include <map>
#include <ranges>

namespace {

constexpr int kPickTolerance = 4;       // pixels
constexpr double kTurnPerPixel = 0.008; // radians
constexpr double kWheelStep = 1.2;
constexpr double kMargin = 0.08;      // free room around everything that is shown
constexpr double kFirstHeight = 2000; // that an empty drawing shows: a piece of furniture fits in
constexpr double kMarkPart = 0.095;   // of the view, that a figure or an arrow may take
constexpr size_t kCamerasKept = 30;
constexpr int kSamplesAtRest = 4; // for smooth edges
constexpr int kRestAfter = 250;   // milliseconds

const Quantity_Color kSky(0.235, 0.262, 0.302, Quantity_TOC_sRGB),
    kGround(0.145, 0.161, 0.188, Quantity_TOC_sRGB);

// What decides how marks are shown.
struct Sight {
    double largestMark = 0;
    AcGeVector3d right, up; // of the view
    bool operator==(const Sight&) const = default;
};

// Where a line is shown. A mark that is too large shrinks towards its place, and writing faces the user.
Mark placed(const TemporaryVector& vector, const Sight& sight) {
    const auto& [place, size, middle, right, up] = vector.place;
    const double scale = size > sight.largestMark ? sight.largestMark / size : 1;
    const auto moved = [&](const AcGePoint3d& end) {
        if (up.isZeroLength())
            return place + (end - place) * scale;
        const AcGeVector3d stroke = end - middle;
        return place +
               (middle - place + sight.right * stroke.dotProduct(right) + sight.up * stroke.dotProduct(up)) *
                   scale;
    };
    return {moved(vector.from), moved(vector.to), readableColour(std::max(vector.colour, 0))};
}

Handle(V3d_Viewer) makeViewer() {
    const Handle(Aspect_DisplayConnection) display = new Aspect_DisplayConnection;
    const Handle(V3d_Viewer) viewer = new V3d_Viewer(new OpenGl_GraphicDriver(display));
    // Light comes over the user's left shoulder, so that the sides of a board differ.
    const Handle(V3d_DirectionalLight) sun =
        new V3d_DirectionalLight(gp_Dir(0.3, -0.4, -1), Quantity_NOC_WHITE);
    sun->SetHeadlight(true);
    sun->SetIntensity(0.66f);
    const Handle(V3d_AmbientLight) sky =
        new V3d_AmbientLight(Quantity_Color(0.36, 0.36, 0.36, Quantity_TOC_RGB));
    for (const Handle(V3d_Light) & light : {Handle(V3d_Light)(sun), Handle(V3d_Light)(sky)}) {
        viewer->AddLight(light);
        viewer->SetLightOn(light);
    }
    // What follows the pointer is drawn without drawing everything anew.
    Graphic3d_ZLayerSettings layer = viewer->ZLayerSettings(Graphic3d_ZLayerId_Topmost);
    layer.SetImmediate(true);
    viewer->SetZLayerSettings(Graphic3d_ZLayerId_Topmost, layer);
    return viewer;
}

// Above everything else, in the order in which they are drawn: a lit edge doesn't hide the arrow along it.
Graphic3d_ZLayerId layerOfMarks(V3d_Viewer& viewer) {
    Graphic3d_ZLayerSettings settings = viewer.ZLayerSettings(Graphic3d_ZLayerId_Topmost);
    settings.SetEnableDepthTest(false);
    Graphic3d_ZLayerId layer = Graphic3d_ZLayerId_Topmost;
    viewer.InsertLayerAfter(layer, settings, Graphic3d_ZLayerId_Topmost);
    return layer;
}

} // namespace

struct DrawingView::Scene {
    explicit Scene(WId window)
        : viewer(makeViewer()), context(new AIS_InteractiveContext(viewer)), view(viewer->CreateView()),
          entities(context), marks(new MarksObject), dragged(new MarksObject), drawn(new MarksObject) {
        view->SetImmediateUpdate(false);
        view->SetAutoZFitMode(false); // fitDepths() does that
        view->SetWindow(new Xw_Window(viewer->Driver()->GetDisplayConnection(), Aspect_Drawable(window)));
        view->SetBgGradientColors(kSky, kGround, Aspect_GFM_VER);
        view->ChangeRenderingParams().NbMsaaSamples = kSamplesAtRest;
        dragged->hasRim = false; // whole cabinets
        const Graphic3d_ZLayerId layer = layerOfMarks(*viewer);
        for (const Handle(MarksObject) & object : {drawn, dragged, marks}) {
            object->SetZLayer(layer);
            context->Display(object, 0, -1, false);
        }
    }

    Sight sight() const {
        const Handle(Graphic3d_Camera)& camera = view->Camera();
        const gp_XYZ size = camera->ViewDimensions();
        const gp_Dir up = camera->OrthogonalizedUp(), right = camera->Direction().Crossed(up);
        return {kMarkPart * std::min(size.X(), size.Y()),
                {right.X(), right.Y(), right.Z()},
                {up.X(), up.Y(), up.Z()}};
    }

    // The depths of the view hold the drawing. Where that is too deep for the graphics card, as when one part
    // stands at the origin and another on a surveyor's plan, they hold what lies in the window.
    void fitDepths() {
        constexpr double kDeepest = 1e6;
        view->ZFitAll();
        const Handle(Graphic3d_Camera)& camera = view->Camera();
        if (camera->ZFar() - camera->ZNear() > kDeepest) {
            if (const Bnd_Box seen = entities.boxIn(*camera); !seen.IsVoid()) {
                const gp_Vec look = camera->Direction(), middle(seen.CornerMin(), seen.CornerMax());
                gp_Trsf there;
                there.SetTranslation(look *
                                     look.Dot(gp_Vec(camera->Center(), seen.CornerMin()) + middle / 2));
                camera->Transform(there);
                camera->SetDistance(kDeepest);
                camera->ZFitAll(1, seen, seen);
            }
        }
        countFrom(originNear(toPoint(camera->Center())));
    }

    void countFrom(const AcGePoint3d& place) {
        if (place == origin)
            return;
        origin = place;
        TColStd_SequenceOfInteger layers;
        viewer->GetAllZLayers(layers);
        for (int layer : layers) {
            Graphic3d_ZLayerSettings settings = viewer->ZLayerSettings(layer);
            settings.SetOrigin(pnt(origin).XYZ());
            viewer->SetZLayerSettings(layer, settings);
        }
        entities.countFrom(origin);
        for (const Handle(MarksObject) & object : {drawn, dragged, marks})
            show(object);
    }

    // Marks that have changed, or where they are dragged to.
    void show(const Handle(MarksObject) & object) {
        object->origin = origin;
        const AcGeMatrix3d place = AcGeMatrix3d::translation(origin - AcGePoint3d());
        object->SetLocalTransformation(trsf(object == dragged ? draggedTo * place : place));
        context->Redisplay(object, false);
    }

    // It meets nothing outside of the depths of the view, which painting would fit to the drawing.
    const Handle(StdSelect_ViewerSelector3d) & selector() {
        if (isStale)
            fitDepths();
        return context->MainSelector();
    }

    const Handle(V3d_Viewer) viewer;
    const Handle(AIS_InteractiveContext) context;
    const Handle(V3d_View) view;
    EntityDisplay entities;
    const Handle(MarksObject) marks, dragged, drawn;
    AcGePoint3d origin; // that the graphics card counts from
    AcGeMatrix3d draggedTo;
    std::vector<TemporaryVector> vectors;  // that `drawn` shows
    Sight shownFor;                        // at that time
    Handle(Graphic3d_Camera) withoutMarks; // where the view goes back to; null when it made them no room
    Handle(AIS_Trihedron) axes;
    AcGeVector3d axesX, axesZ; // that it shows
    std::vector<Handle(Graphic3d_Camera)> earlierCameras;
    bool isStale = true; // more than the marks has to be drawn
};

DrawingView::DrawingView(QWidget* parent) : QWidget(parent) {
    setAttribute(Qt::WA_DontCreateNativeAncestors);
    setAttribute(Qt::WA_NativeWindow);
    setAttribute(Qt::WA_PaintOnScreen);
    setAttribute(Qt::WA_NoSystemBackground);
    setMouseTracking(true);
    setMinimumSize(200, 150);
    scene = std::make_unique<Scene>(winId());
    constexpr double kUsualDensity = 72; // that widths of lines are given for
    scene->view->ChangeRenderingParams().Resolution = unsigned(kUsualDensity * devicePixelRatioF());
    rest.setSingleShot(true);
    rest.callOnTimeout([this] {
        scene->view->ChangeRenderingParams().NbMsaaSamples = kSamplesAtRest;
        drawAnew();
    });
    lookFromStart();
}

DrawingView::~DrawingView() = default;

void DrawingView::showAnotherDrawing() {
    showVectors({});
    lookFromStart();
    showDrawing();
}

void DrawingView::showDrawing() {
    scene->entities.showDrawing();
    fitAll();
}

void DrawingView::updateEntities(const AcDbObjectIdArray& changed) {
    if (!scene->entities.update(changed))
        return update();
    if (isFitted && !holds(changed))
        fitAll();
    drawAnew();
}

// The view.

void DrawingView::noteCamera() {
    std::vector<Handle(Graphic3d_Camera)>& earlier = scene->earlierCameras;
    earlier.push_back(new Graphic3d_Camera(scene->view->Camera()));
    if (earlier.size() > kCamerasKept)
        earlier.erase(earlier.begin());
}

// Furniture is drawn from the origin on: the first piece then stands in the middle.
void DrawingView::lookFromStart() {
    look(Corner);
    const Handle(Graphic3d_Camera)& camera = scene->view->Camera();
    constexpr double kMiddle = kFirstHeight / 5;
    gp_Trsf aside;
    aside.SetTranslation(camera->Center(), {kMiddle, kMiddle, kMiddle});
    camera->Transform(aside);
    camera->SetScale(kFirstHeight);
    scene->earlierCameras.clear();
}

void DrawingView::fitAll() {
    isFitted = true;
    scene->view->FitAll(scene->view->View()->MinMaxValues(), kMargin, false);
    scene->withoutMarks.Nullify();
    makeRoomForMarks();
    drawAnew();
}

void DrawingView::makeRoomForMarks() {
    const auto isSeen = [this](const TemporaryVector& vector) {
        const Mark line = placed(vector, scene->sight());
        return vector.followsPointer || isInside({line.from, line.to});
    };
    if (std::ranges::all_of(scene->vectors, isSeen))
        return;
    if (scene->withoutMarks.IsNull())
        scene->withoutMarks = new Graphic3d_Camera(scene->view->Camera());
    // The nearer the view comes, the smaller are the marks, and the nearer it may come.
    constexpr int kRounds = 4;
    const Bnd_Box drawing = scene->view->View()->MinMaxValues();
    for (int round = 0; round < kRounds; ++round) {
        Bnd_Box all = drawing;
        for (const TemporaryVector& vector : scene->vectors) {
            const Mark line = placed(vector, scene->sight());
            if (!vector.followsPointer)
                all.Add(pnt(line.from)), all.Add(pnt(line.to));
        }
        scene->view->FitAll(all, kMargin, false);
    }
    drawAnew();
}

// The command may have made something that the former view doesn't hold.
void DrawingView::takeRoomOfMarksBack() {
    if (scene->withoutMarks.IsNull())
        return;
    scene->view->Camera()->Copy(scene->withoutMarks);
    scene->withoutMarks.Nullify();
    if (!holds(AcDbDatabase::working().entities()))
        fitAll();
    drawAnew();
}

bool DrawingView::isInside(const std::vector<AcGePoint3d>& points) const {
    const QRectF window = rect();
    return std::ranges::all_of(points,
                               [&](const AcGePoint3d& point) { return window.contains(toScreen(point)); });
}

bool DrawingView::holds(const AcDbObjectIdArray& entities) const {
    return std::ranges::all_of(
        entities, [this](AcDbObjectId id) { return isInside(scene->entities.lookOf(id).corners()); });
}

void DrawingView::look(Side side) {
    static const struct {
        gp_Dir from, up;
    } sides[] = {{{0, 0, 1}, {0, 1, 0}},  {{0, -1, 0}, {0, 0, 1}}, {{0, 1, 0}, {0, 0, 1}},
                 {{-1, 0, 0}, {0, 0, 1}}, {{1, 0, 0}, {0, 0, 1}},  {{1, -1.4, 0.9}, {0, 0, 1}}};
    noteCamera();
    const Handle(Graphic3d_Camera)& camera = scene->view->Camera();
    camera->SetUp(sides[side].up);
    camera->SetDirectionFromEye(sides[side].from.Reversed());
    camera->SetUp(sides[side].up);
    camera->OrthogonalizeUp();
    fitAll();
}

void DrawingView::change(const ViewChange& change) {
    const Handle(V3d_View)& view = scene->view;
    if (change.kind == ViewChange::Previous) {
        if (scene->earlierCameras.empty())
            return;
        isFitted = false;
        view->Camera()->Copy(scene->earlierCameras.back());
        scene->earlierCameras.pop_back();
    } else {
        noteCamera();
    }
    switch (change.kind) {
    case ViewChange::Plan:
        view->Camera()->SetUp(dir(change.system.axis(1)));
        view->Camera()->SetDirectionFromEye(dir(-change.system.axis(2)));
        view->Camera()->SetUp(dir(change.system.axis(1)));
        [[fallthrough]];
    case ViewChange::Extents:
        return fitAll();
    case ViewChange::Window: {
        const QRectF window = QRectF(toScreen(change.first), toScreen(change.last)).normalized();
        const double part = std::max(window.width() / width(), window.height() / height());
        isFitted = false;
        if (part > 0) {
            gp_Trsf aside;
            aside.SetTranslation(view->Camera()->Center(), pnt(fromScreen(window.center())));
            view->Camera()->Transform(aside);
            view->Camera()->SetScale(view->Camera()->Scale() * part);
        }
        break;
    }
    case ViewChange::Scale:
        zoom(change.factor, rect().center());
        break;
    case ViewChange::Previous:
        break;
    }
    drawAnew();
}

void DrawingView::zoom(double factor, QPointF about) {
    const Handle(Graphic3d_Camera)& camera = scene->view->Camera();
    const gp_Vec toPointer(camera->Center(), pnt(fromScreen(about)));
    camera->SetScale(camera->Scale() / factor);
    gp_Trsf move;
    move.SetTranslation(toPointer * (1 - 1 / factor));
    camera->Transform(move);
    drawMoving();
}

// Turns about the upright through the pivot, and up or down as far as the floor stays below.
void DrawingView::orbit(QPoint way) {
    const Handle(Graphic3d_Camera)& camera = scene->view->Camera();
    const gp_Dir right = camera->Direction().Crossed(camera->Up());
    gp_Trsf aside, up;
    aside.SetRotation(gp_Ax1(pnt(pivot), gp::DZ()), -way.x() * kTurnPerPixel);
    up.SetRotation(gp_Ax1(pnt(pivot), right), -way.y() * kTurnPerPixel);
    const bool staysUpright = camera->Up().Transformed(up).Z() > 0;
    camera->Transform(staysUpright ? aside * up : aside);
    drawMoving();
}

void DrawingView::drawAnew() {
    scene->isStale = true;
    update();
}

// Without a graphics card smooth edges take most of the time, so they wait until the view rests.
void DrawingView::drawMoving() {
    isFitted = false;
    scene->view->ChangeRenderingParams().NbMsaaSamples = 0;
    rest.start(kRestAfter);
    drawAnew();
}

void DrawingView::showSurfaces(bool on) {
    scene->entities.setStyle(on ? ViewStyle::Shaded : ViewStyle::Wireframe);
    drawAnew();
}

void DrawingView::showAxes(const AcGeMatrix3d& system) {
    const int kSize = toPixels({46, 0}).x(), kFromCorner = toPixels({62, 0}).x();
    if (!scene->axes.IsNull()) {
        if (scene->axesX == system.axis(0) && scene->axesZ == system.axis(2))
            return;
        scene->context->Remove(scene->axes, false);
    }
    scene->axesX = system.axis(0);
    scene->axesZ = system.axis(2);
    scene->axes =
        new AIS_Trihedron(new Geom_Axis2Placement(gp::Origin(), dir(system.axis(2)), dir(system.axis(0))));
    scene->axes->SetDatumDisplayMode(Prs3d_DM_WireFrame);
    scene->axes->SetDrawArrows(true);
    scene->axes->SetSize(kSize);
    const std::pair<Prs3d_DatumParts, Quantity_Color> colours[] = {
        {Prs3d_DP_XAxis, Quantity_Color(0.93, 0.42, 0.38, Quantity_TOC_sRGB)},
        {Prs3d_DP_YAxis, Quantity_Color(0.49, 0.80, 0.42, Quantity_TOC_sRGB)},
        {Prs3d_DP_ZAxis, Quantity_Color(0.42, 0.65, 0.96, Quantity_TOC_sRGB)}};
    for (const auto& [part, colour] : colours) {
        scene->axes->SetDatumPartColor(part, colour);
        scene->axes->SetTextColor(part, colour);
        scene->axes->SetArrowColor(part, colour);
    }
    scene->axes->SetTransformPersistence(new Graphic3d_TransformPers(
        Graphic3d_TMF_TriedronPers, Aspect_TOTP_LEFT_LOWER, Graphic3d_Vec2i(kFromCorner, kFromCorner)));
    scene->axes->SetZLayer(Graphic3d_ZLayerId_Topmost);
    scene->axes->SetInfiniteState(true);
    scene->context->Display(scene->axes, 0, -1, false);
    drawAnew();
}

// Places.

QPoint DrawingView::toPixels(QPointF at) const { return (at * devicePixelRatioF()).toPoint(); }

QPointF DrawingView::toScreen(const AcGePoint3d& point) const {
    const gp_Pnt seen = scene->view->Camera()->Project(pnt(point)); // -1 to 1 across the window
    return {(seen.X() + 1) / 2 * width(), (1 - seen.Y()) / 2 * height()};
}

QRect DrawingView::placeOf(const AcDbObjectIdArray& entities) const {
    QPolygonF corners;
    for (AcDbObjectId entity : entities)
        for (const AcGePoint3d& corner : scene->entities.lookOf(entity).corners())
            corners << toScreen(corner);
    return corners.boundingRect().toAlignedRect() & rect();
}

QRect DrawingView::placeOf(const std::vector<TemporaryVector>& vectors) const {
    QPolygonF ends;
    for (const TemporaryVector& vector : vectors) {
        const Mark line = placed(vector, scene->sight());
        ends << toScreen(line.from) << toScreen(line.to);
    }
    return ends.boundingRect().toAlignedRect() & rect();
}

AcGePoint3d DrawingView::fromScreen(QPointF at) const {
    const Handle(Graphic3d_Camera)& camera = scene->view->Camera();
    const double depth = camera->Project(camera->Center()).Z();
    return toPoint(camera->UnProject(gp_Pnt(2 * at.x() / width() - 1, 1 - 2 * at.y() / height(), depth)));
}

double DrawingView::pixelSize() const {
    return scene->view->Camera()->ViewDimensions().Y() / std::max(height(), 1);
}

AcGePoint3d DrawingView::pointOnPlane(QPoint at, const AcGeMatrix3d& system) const {
    constexpr double kEdgeOn = 0.02;
    const gp_Dir look = scene->view->Camera()->Direction();
    const AcGeVector3d ray{look.X(), look.Y(), look.Z()};
    AcGeVector3d normal = system.axis(2).normal();
    if (std::abs(ray.dotProduct(normal)) < kEdgeOn)
        normal = ray; // the plane is seen from its edge: take the one through the origin that faces the user
    const AcGePoint3d from = fromScreen(at);
    return from + ray * ((system.origin() - from).dotProduct(normal) / ray.dotProduct(normal));
}

std::optional<DrawingView::PlaceOnEntity> DrawingView::entityAt(QPoint at) {
    struct Hit {
        PlaceOnEntity place;
        int priority;
        double depth;
    };
    const auto hitsWithin = [&, pixel = toPixels(at)](int reach) {
        const Handle(StdSelect_ViewerSelector3d)& selector = scene->selector();
        selector->SetPixelTolerance(reach);
        selector->Pick(pixel.x(), pixel.y(), scene->view);
        std::vector<Hit> hits;
        for (int i = 1; i <= selector->NbPicked(); ++i) {
            const SelectMgr_SortCriterion& hit = selector->PickedData(i);
            if (const auto owner = dynamic_cast<EntityOwner*>(selector->Picked(i).get()))
                hits.push_back({{owner->entity, toPoint(hit.Point)}, hit.Priority, hit.Depth});
        }
        return hits;
    };
    const std::vector<Hit> near = hitsWithin(kPickTolerance);
    if (near.empty())
        return {};
    // What lies a few pixels apart in depth is equally near to the selector, which may then give the
    // connector inside of a board. Right under the pointer the front one is meant.
    Hit best = near.front();
    double front = HUGE_VAL;
    for (const Hit& hit : hitsWithin(0)) {
        if (hit.priority == near.front().priority && hit.depth < front) {
            best = hit;
            front = hit.depth;
        }
    }
    return best.place;
}

AcDbObjectIdArray DrawingView::entitiesIn(const QRect& window, bool touching) {
    const Handle(StdSelect_ViewerSelector3d)& selector = scene->selector();
    const QPoint from = toPixels(window.topLeft()), to = toPixels(window.bottomRight());
    selector->AllowOverlapDetection(touching);
    selector->Pick(from.x(), from.y(), to.x(), to.y(), scene->view);
    selector->AllowOverlapDetection(false);
    AcDbObjectIdArray found;
    for (int i = 1; i <= selector->NbPicked(); ++i) {
        if (const auto owner = dynamic_cast<EntityOwner*>(selector->Picked(i).get()))
            found.push_back(owner->entity);
    }
    return found;
}

std::vector<DrawingView::PlaceOnEntity> DrawingView::linesNear(QPoint at, int reach, const Places& counts) {
    const QPoint corner(reach, reach);
    std::vector<PlaceOnEntity> places;
    for (AcDbObjectId id : entitiesIn(QRect(at - corner, at + corner), true)) {
        std::multimap<std::pair<double, double>, AcGePoint3d> byDistance;
        for (const auto& [ink, ends] : scene->entities.lookOf(id).lines()) {
            for (size_t i = 0; i < ends.size(); i += 2) {
                const QPointF from = toScreen(ends[i]), way = toScreen(ends[i + 1]) - from,
                              toPointer = at - from;
                const double length2 = QPointF::dotProduct(way, way);
                const double part =
                    length2 > 0 ? std::clamp(QPointF::dotProduct(toPointer, way) / length2, 0.0, 1.0) : 0;
                const AcGePoint3d place = ends[i] + (ends[i + 1] - ends[i]) * part;
                if (QLineF(from + way * part, at).length() < reach)
                    byDistance.emplace(nearness(place, at), place);
            }
        }
        // A line behind a face may be nearer than the edge that the user sees, and of two edges that meet in
        // a corner the nearer one may lead elsewhere.
        constexpr int kMostTried = 8, kMostTaken = 3;
        for (const AcGePoint3d& place : byDistance | std::views::values | std::views::take(kMostTried) |
                                            std::views::filter(counts) | std::views::take(kMostTaken))
            places.push_back({id, place});
    }
    return places;
}

Cover DrawingView::coverNear(QPoint at, int reach) {
    const Sight sight = scene->sight();
    Cover cover(fromScreen(at), sight.right, sight.up, reach * pixelSize());
    const QPoint corner(reach, reach);
    if (scene->entities.hasSurfaces()) {
        for (AcDbObjectId id : entitiesIn(QRect(at - corner, at + corner), true))
            cover.add(scene->entities.lookOf(id));
    }
    return cover;
}

std::pair<double, double> DrawingView::nearness(const AcGePoint3d& place, QPointF pointer) const {
    constexpr double kSamePlace = 0.01; // pixels
    const Handle(Graphic3d_Camera)& camera = scene->view->Camera();
    return {std::round(QLineF(toScreen(place), pointer).length() / kSamePlace) * kSamePlace,
            gp_Vec(camera->Center(), pnt(place)).Dot(camera->Direction())};
}

// What is shown for a moment.

void DrawingView::lightUp(QPoint at) {
    const std::optional<PlaceOnEntity> hit = entityAt(at);
    if (scene->entities.pointAt(hit ? hit->entity : AcDbObjectId()))
        update();
}

void DrawingView::lightUpNothing() {
    if (scene->entities.pointAt({}))
        update();
}

void DrawingView::showSelected(const AcDbObjectIdArray& entities) {
    if (scene->entities.select(entities))
        update();
}

void DrawingView::showMarks(std::vector<Mark> marks) {
    if (scene->marks->marks == marks)
        return;
    scene->marks->marks = std::move(marks);
    scene->show(scene->marks);
    update();
}

void DrawingView::showVectors(const std::vector<TemporaryVector>& vectors) {
    if (scene->vectors == vectors)
        return;
    scene->vectors = vectors;
    scene->shownFor = {};
    if (isFitted)
        vectors.empty() ? takeRoomOfMarksBack() : makeRoomForMarks();
    update();
}

void DrawingView::placeVectors() {
    const Sight now = scene->sight();
    std::vector<Mark>& marks = scene->drawn->marks;
    if (std::exchange(scene->shownFor, now) == now || (scene->vectors.empty() && marks.empty()))
        return;
    marks.clear();
    for (const TemporaryVector& vector : scene->vectors)
        marks.push_back(placed(vector, now));
    scene->show(scene->drawn);
}

std::vector<AcGePoint3d> DrawingView::linesOf(const AcDbObjectIdArray& entities) {
    std::vector<AcGePoint3d> lines;
    for (const Look& look : scene->entities.looksOf(entities)) {
        for (const auto& [ink, ends] : look.lines()) {
            if (ink.stroke != Ink::Inner)
                lines.insert(lines.end(), ends.begin(), ends.end());
        }
    }
    return lines;
}

void DrawingView::drag(const std::vector<AcGePoint3d>& lines) {
    constexpr unsigned kColour = 0x3d8bff;
    std::vector<Mark>& marks = scene->dragged->marks;
    if (marks.empty() && lines.empty())
        return;
    marks.clear();
    for (size_t i = 0; i < lines.size(); i += 2)
        marks.push_back({lines[i], lines[i + 1], kColour});
    scene->draggedTo = {};
    scene->show(scene->dragged);
    update();
}

void DrawingView::dragTo(const AcGeMatrix3d& matrix) {
    const Handle(MarksObject)& dragged = scene->dragged;
    if (dragged->marks.empty() || matrix.det() == 0)
        return;
    scene->draggedTo = matrix;
    dragged->SetLocalTransformation(trsf(matrix * AcGeMatrix3d::translation(scene->origin - AcGePoint3d())));
    update();
}

QImage DrawingView::picture() {
    placeVectors();
    scene->fitDepths(); // or what lies behind a surface shines through
    Image_PixMap pixels;
    const QPoint size = toPixels(rect().bottomRight());
    if (!scene->view->ToPixMap(pixels, size.x() + 1, size.y() + 1))
        return {};
    const QImage image(pixels.Data(), int(pixels.Width()), int(pixels.Height()), int(pixels.SizeRowBytes()),
                       QImage::Format_RGB888);
    return pixels.IsTopDown() ? image.copy() : image.mirrored();
}

// Events.

void DrawingView::showEvent(QShowEvent*) { fitAll(); }

void DrawingView::paintEvent(QPaintEvent*) {
    placeVectors();
    scene->fitDepths(); // marks may lie behind the drawing
    if (std::exchange(scene->isStale, false))
        scene->view->Redraw();
    else
        scene->view->RedrawImmediate();
    // While a view that draws by itself waits for this, Qt asks for no repainting of the rest of the window.
    QCoreApplication::postEvent(window(), new QEvent(QEvent::UpdateRequest));
}

void DrawingView::resizeEvent(QResizeEvent*) {
    scene->view->MustBeResized();
    if (isFitted)
        fitAll();
    drawAnew();
}

void DrawingView::mousePressEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    lastPointer = pressedAt = at;
    if (event->button() == Qt::LeftButton) {
        listener->pressed(at);
        return;
    }
    isMoving = false;
    const std::optional<PlaceOnEntity> hit = entityAt(at);
    pivot = hit ? hit->point : fromScreen(rect().center());
}

void DrawingView::mouseReleaseEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    if (event->button() == Qt::LeftButton)
        listener->released(at, event->modifiers() & Qt::ShiftModifier);
    else if (event->button() == Qt::RightButton && !isMoving)
        listener->rightClicked(at);
    else
        listener->moved(at);
}

void DrawingView::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton)
        listener->doubleClicked(event->position().toPoint());
    else if (event->button() == Qt::MiddleButton)
        change({.kind = ViewChange::Extents});
}

void DrawingView::mouseMoveEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint(), way = at - lastPointer;
    const bool isMiddle = event->buttons() & Qt::MiddleButton, isRight = event->buttons() & Qt::RightButton;
    if (!isMiddle && !isRight) {
        listener->moved(at);
    } else if (isMoving || (at - pressedAt).manhattanLength() > kMoveStart) {
        if (!std::exchange(isMoving, true)) {
            noteCamera();
            lightUpNothing(); // something else comes under the pointer
        }
        if (isRight || event->modifiers() & Qt::ShiftModifier) {
            orbit(way);
        } else {
            scene->view->Pan(toPixels(way).x(), -toPixels(way).y());
            drawMoving();
        }
    }
    lastPointer = at;
}

void DrawingView::wheelEvent(QWheelEvent* event) {
    constexpr double kNotch = 120;
    zoom(std::pow(kWheelStep, event->angleDelta().y() / kNotch), event->position());
    listener->moved(event->position().toPoint());
}
