/*
 * Turns the measures of a frame door into boxes for its frame, glass and cross rails. settle()
 * comes first, as the others use the distances, embeds and groove offset as they stand. Positions
 * are counted in the door's own axes, x along its length, y along its width and z from the inner
 * face; boxIn() carries them into space. panes() and crossRails() share railLevels(), so glass and
 * rails agree.
 */
#include "kivedit/carcass/doors/frame_door_data.h"

#include <algorithm>
#include <utility>

namespace {

BoardFrame boxIn(const BoardFrame& door, const AcGePoint3d& at, double L, double W, double H) {
    return BoardFrame::at(door.p0 + door.length() * at.x + door.width() * at.y + door.thickness() * at.z,
                          door.length(), door.width(), door.thickness(), L, W, H);
}

bool railsLieOnGlass(const FrameDoorData& door) { return door.glass.whole && door.rails.count > 0; }

// The heights of the cross rails' lower edges.
std::vector<double> railLevels(const FrameDoorData& door) {
    std::vector<double> levels;
    // Counts down from the top piece: with W = 1000, a top of 50 and one rail of 50 below a
    // distance of 425, the level is 950 - 475 = 475.
    double level = door.frame.W - door.widths.top;
    for (int i = 0; i < door.rails.count; ++i)
        levels.push_back(level -= door.rails.distances[i] + door.rails.width);
    return levels;
}

} // namespace

void FrameDoorData::settle() {
    // The clamp comes first: it keeps n + 1 above zero and the loops within `distances`. Two rails
    // of 50 in a clear height of 900 leave (900 - 100) / 3, about 266.7, for each space.
    const int n = rails.count = std::clamp(rails.count, 0, CrossRails::kMost);
    if (rails.evenly)
        rails.distances.fill((frame.W - widths.top - widths.bottom - n * rails.width) / (n + 1));
    if (glass.embedsEqual)
        glass.embeds.top = glass.embeds.right = glass.embeds.bottom = glass.embeds.left;
    if (railsLieOnGlass(*this))
        glass.grooveOffset = 0;
    else if (glass.inMiddle)
        glass.grooveOffset = (frame.H - glass.thickness) / 2 - glass.widthAllowance;
}

void FrameDoorData::exchangeLeftAndRight() {
    for (FrameSizes* sizes : {&widths, &thicknesses, &glass.embeds})
        std::swap(sizes->left, sizes->right);
}

std::array<FrameDoorData::Piece, 4> FrameDoorData::pieces() const {
    const double L = frame.L, W = frame.W;
    const auto [left, top, right, bottom] = widths;
    // What doesn't run through ends at the pieces that do.
    const bool shortStiles = joint == FrameJoint::RailsThrough,
               shortRails = joint == FrameJoint::StilesThrough;
    // For a door 1000 high with top and bottom of 50, short stiles start at 50 and are 900 long.
    // Mitred pieces take the full length, and their outlines cut the corners.
    const double stileFrom = shortStiles ? bottom : 0, stile = shortStiles ? W - top - bottom : W;
    const double railFrom = shortRails ? left : 0, rail = shortRails ? L - left - right : L;
    std::array<Piece, 4> all;
    all[0].frame = boxIn(frame, {0, stileFrom, 0}, left, stile, thicknesses.left);
    all[1].frame = boxIn(frame, {L - right, stileFrom, 0}, right, stile, thicknesses.right);
    all[2].frame = boxIn(frame, {railFrom, W - top, 0}, rail, top, thicknesses.top);
    all[3].frame = boxIn(frame, {railFrom, 0, 0}, rail, bottom, thicknesses.bottom);
    if (joint == FrameJoint::Mitred) {
        all[0].outline = {{0, 0}, {left, bottom}, {left, W - top}, {0, W}};
        all[1].outline = {{0, bottom}, {right, 0}, {right, W}, {0, W - top}};
        all[2].outline = {{left, 0}, {L - right, 0}, {L, top}, {0, top}};
        all[3].outline = {{0, 0}, {L, 0}, {L - right, bottom}, {left, bottom}};
    }
    return all;
}

std::vector<BoardFrame> FrameDoorData::panes() const {
    std::vector<BoardFrame> all;
    // The pane reaches into the grooves by the embeds: between 50 and 475 with embeds of 6 it
    // starts at 44 and is 437 high.
    const auto fill = [&](double from, double to) {
        const double x = widths.left - glass.embeds.left, y = from - glass.embeds.bottom;
        all.push_back(boxIn(frame, {x, y, glass.grooveOffset + glass.widthAllowance},
                            frame.L - widths.right + glass.embeds.right - x, to + glass.embeds.top - y,
                            glass.thickness));
    };
    double top = frame.W - widths.top;
    if (!glass.whole) {
        // std::exchange() hands over the old upper limit and makes this rail's lower edge the
        // limit of the next pane.
        for (double level : railLevels(*this))
            fill(level + rails.width, std::exchange(top, level));
    }
    fill(widths.bottom, top);
    return all;
}

std::vector<BoardFrame> FrameDoorData::crossRails() const {
    // Rails in front of a whole pane give up the groove's width: glass of 5 with 0.5 on each side
    // leaves 12 of 18.
    const double behind = railsLieOnGlass(*this) ? glass.thickness + 2 * glass.widthAllowance : 0;
    std::vector<BoardFrame> all;
    for (double level : railLevels(*this))
        all.push_back(boxIn(frame, {widths.left, level, behind}, frame.L - widths.left - widths.right,
                            rails.width, frame.H - behind));
    return all;
}
