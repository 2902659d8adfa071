#pragma once

#include "kivoffice/screens/model/screen_sizes.h"

#include <deque>

// A run while it is designed: its segments, how many stand in each direction, and the sizes that make their
// heights. Segments and layers are named by their places, counted from 0; a screen is a segment that is no
// column. Every edit works on the face that shows, which is always `side1`, keeps the reverse face as high as
// that one, and keeps the counts in step with the segments.
struct KIVOFFICE_API RunDraft {
    std::vector<ScrSegment> segments;
    std::vector<int> segNumPerDir;
    ScreenSizes sizes;
    bool onFace2 = false;

    double baseHeight() const;        // of a screen without its layers
    double height(int segment) const; // a column is as high as the screen before it, or else the one behind
    double width() const;
    double leastWidth() const { return 2 * sizes.sideAllow; } // a screen must be wider
    std::vector<int> screens() const;
    int screenBeside(int segment) const; // itself, unless it is a column; -1 in a run of columns
    int directionOf(int segment) const;
    bool isOnlyScreenOfDirection(int segment) const;
    bool lacksProducts() const;
    bool hasSameDesign(const RunDraft& other) const; // whichever face shows

    void showFace2(bool on);
    void setSizes(const ScreenSizes& changed);

    void insertScreenAfter(int segment, double width, double height);
    void insertColumnAfter(int segment, double width);
    void remove(int segment);
    bool removeEndColumns(); // one at each end, where there is one

    // Layers that no longer fit go, and the top one takes what is left.
    void resize(int screen, double width, double height);
    void makeLike(int screen, const ScrSegment& model); // it stays where it stands
    void setLayers(int screen, ScrSide layers);
    void takeReverseFace(int screen);
    void fitReverseFaces();

    void insertLayer(int screen, int place, const ScrLay& layer);
    // In place of the layer there, or on top of a screen that ends just below. A lower screen stays as it is.
    void putLayer(int screen, int place, const ScrLay& layer);
    void removeLayer(int screen, int place); // but not the only one
    void mergeLayer(int screen, int place, int into);
    void toggleGlass(int screen, int place);
    void emptyLayer(int screen, int place);

private:
    void insertAfter(int segment, const ScrSegment& added);
    void fitReverseFace(int screen);
    void fitFace(ScrSide& face, double height) const;
};

// The last states of a draft's segments, the present one among them.
class KIVOFFICE_API DraftHistory {
public:
    bool note(const RunDraft& draft); // false: nothing has changed
    void takeBack(RunDraft& draft);   // its sizes, and which face shows, stay as they are

private:
    std::deque<RunDraft> states; // all on face 1
};
