#include "kivoffice/screens/design/run_draft.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr size_t kRememberedStates = 20;
constexpr double kNoHeight = 1e-6; // what is left over by rounding makes no layer

bool sameSegments(const RunDraft& a, const RunDraft& b) {
    return a.segNumPerDir == b.segNumPerDir &&
           std::ranges::equal(a.segments, b.segments, [](const ScrSegment& one, const ScrSegment& other) {
               return one.KestrelEqual(other) && one.unit.radius == other.unit.radius &&
                      one.product.number == other.product.number &&
                      one.product.origin == other.product.origin;
           });
}

RunDraft seenFromFace1(RunDraft draft) {
    draft.showFace2(false);
    return draft;
}

} // namespace

double RunDraft::baseHeight() const {
    return sizes.bottomCoverH + sizes.outCoverThick + sizes.innerCoverThick + sizes.elevation;
}

double RunDraft::height(int segment) const {
    const int screen = screenBeside(segment);
    return screen < 0 ? baseHeight() : sizes.getUnitheight(segments[screen]);
}

double RunDraft::width() const {
    return std::accumulate(segments.begin(), segments.end(), 0.0,
                           [](double sum, const ScrSegment& segment) { return sum + segment.width; });
}

std::vector<int> RunDraft::screens() const {
    std::vector<int> places;
    for (int i = 0; i < std::ssize(segments); ++i)
        if (!segments[i].isColumn())
            places.push_back(i);
    return places;
}

int RunDraft::screenBeside(int segment) const {
    for (int i = segment; i >= 0; --i)
        if (!segments[i].isColumn())
            return i;
    const std::vector<int> behind = screens();
    return behind.empty() ? -1 : behind.front();
}

int RunDraft::directionOf(int segment) const {
    int direction = 0;
    while (direction + 1 < std::ssize(segNumPerDir) && segment >= segNumPerDir[direction])
        segment -= segNumPerDir[direction++];
    return direction;
}

bool RunDraft::isOnlyScreenOfDirection(int segment) const {
    return !segments[segment].isColumn() && std::ranges::none_of(screens(), [&](int other) {
        return other != segment && directionOf(other) == directionOf(segment);
    });
}

bool RunDraft::lacksProducts() const {
    return std::ranges::any_of(screens(),
                               [&](int screen) { return segments[screen].product.type.isEmpty(); });
}

void RunDraft::showFace2(bool on) {
    if (std::exchange(onFace2, on) != on)
        std::ranges::for_each(segments, &ScrSegment::ExchangeSide);
}

void RunDraft::setSizes(const ScreenSizes& changed) {
    if (changed.doubleSided != sizes.doubleSided) {
        showFace2(false);
        std::ranges::for_each(segments, &ScrSegment::CopySide1ToSide2);
    }
    sizes = changed;
    fitReverseFaces();
}

void RunDraft::insertAfter(int segment, const ScrSegment& added) {
    ++segNumPerDir[directionOf(segment)];
    segments.insert(segments.begin() + segment + 1, added);
}

void RunDraft::insertScreenAfter(int segment, double width, double height) {
    insertAfter(segment, ScrSegment(width, height - baseHeight()));
}

void RunDraft::insertColumnAfter(int segment, double width) {
    ScrSegment column;
    column.width = width;
    insertAfter(segment, column);
}

void RunDraft::remove(int segment) {
    --segNumPerDir[directionOf(segment)];
    segments.erase(segments.begin() + segment);
}

bool RunDraft::removeEndColumns() {
    const size_t before = segments.size();
    if (!segments.empty() && segments.front().isColumn())
        remove(0);
    if (!segments.empty() && segments.back().isColumn())
        remove(int(segments.size()) - 1);
    return segments.size() != before;
}

void RunDraft::resize(int screen, double width, double height) {
    segments[screen].width = width;
    fitFace(segments[screen].side1, height);
    fitReverseFace(screen);
}

void RunDraft::makeLike(int screen, const ScrSegment& model) {
    SegUnit unit = segments[screen].unit;
    unit.isArc = model.unit.isArc;
    unit.radius = model.unit.radius;
    segments[screen] = model;
    segments[screen].unit = unit;
    fitReverseFace(screen); // the sizes may have changed since the model was taken
}

void RunDraft::setLayers(int screen, ScrSide layers) {
    segments[screen].side1 = std::move(layers);
    fitReverseFace(screen);
}

void RunDraft::takeReverseFace(int screen) {
    segments[screen].ExchangeSide();
    segments[screen].CopySide1ToSide2();
}

void RunDraft::fitReverseFaces() {
    for (const int screen : screens())
        fitReverseFace(screen);
}

void RunDraft::fitReverseFace(int screen) {
    if (sizes.doubleSided)
        fitFace(segments[screen].side2, height(screen));
    else
        segments[screen].CopySide1ToSide2();
}

void RunDraft::fitFace(ScrSide& face, double height) const {
    if (face.empty())
        return;
    double room = height - baseHeight();
    size_t top = 0;
    while (top + 1 < face.size() && room - face[top].height - sizes.bdDist > kNoHeight)
        room -= face[top++].height + sizes.bdDist;
    face.resize(top + 1);
    face.back().height = room;
}

void RunDraft::insertLayer(int screen, int place, const ScrLay& layer) {
    ScrSide& face = segments[screen].side1;
    face.insert(face.begin() + place, layer);
    fitReverseFace(screen);
}

void RunDraft::putLayer(int screen, int place, const ScrLay& layer) {
    ScrSide& face = segments[screen].side1;
    if (place > std::ssize(face))
        return;
    if (place == std::ssize(face))
        return insertLayer(screen, place, layer);
    face[place] = layer;
    fitReverseFace(screen);
}

void RunDraft::removeLayer(int screen, int place) {
    ScrSide& face = segments[screen].side1;
    if (face.size() < 2)
        return;
    face.erase(face.begin() + place);
    fitReverseFace(screen);
}

void RunDraft::mergeLayer(int screen, int place, int into) {
    ScrSide& face = segments[screen].side1;
    face[into].height += face[place].height;
    removeLayer(screen, place);
}

void RunDraft::toggleGlass(int screen, int place) {
    ScrLay layer = segments[screen].side1[place];
    if (!layer.text1.isEmpty() || !layer.text2.isEmpty())
        return;
    layer.kind = layer.kind == ScrLay::Glass ? ScrLay::Plain : ScrLay::Glass;
    putLayer(screen, place, layer);
}

void RunDraft::emptyLayer(int screen, int place) {
    ScrLay layer = segments[screen].side1[place];
    layer.kind = ScrLay::Empty;
    layer.fillText1.clear();
    layer.fillText2.clear();
    layer.fillCode2 = 0;
    putLayer(screen, place, layer);
}

bool RunDraft::hasSameDesign(const RunDraft& other) const {
    return sizes == other.sizes && sameSegments(seenFromFace1(*this), seenFromFace1(other));
}

bool DraftHistory::note(const RunDraft& draft) {
    RunDraft state = seenFromFace1(draft);
    if (!states.empty() && sameSegments(states.back(), state))
        return false;
    if (states.size() == kRememberedStates)
        states.pop_front();
    states.push_back(std::move(state));
    return true;
}

void DraftHistory::takeBack(RunDraft& draft) {
    note(draft);
    if (states.size() < 2)
        return;
    states.pop_back();
    RunDraft& earlier = states.back();
    earlier.setSizes(draft.sizes);
    const bool onFace2 = draft.onFace2;
    draft = earlier;
    draft.showFace2(onFace2);
}
