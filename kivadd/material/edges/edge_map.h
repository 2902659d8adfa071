#pragma once

// What becomes of edge bands and their materials when a board gets another outline, or another board takes
// them over: they stay on the same edges, whatever numbers these have there.

#include "kivadd/material/board_design.h"
#include "kivadd/material/board_outline.h"

#include <QStringList>

// For each edge of the new outline the number of the old one that it is, or one of these. Where both have a
// front, that is the same edge.
using EdgeMap = std::vector<int>;
enum : int {
    kCutEdge = -1,  // a new one, which has no band
    kRounding = -2, // in the place of a corner: a band that comes from both sides goes on there
};
KIVADD_API EdgeMap sameEdges(const BoardOutline& from, const BoardOutline& to);

// Equal bands that have become neighbours on a changed outline are one from then on. Equal materials aren't:
// each is a strip with allowances of its own.
KIVADD_API SealEdge_Data MapEdgeSealing(const SealEdge_Data& bands, const EdgeMap& map);
KIVADD_API std::vector<tagEdgeMat> mapEdgeMaterials(const std::vector<tagEdgeMat>& materials,
                                                    const EdgeMap& map);

// Bands and materials from one outline to another. New edges stay bare, unless none was. Names those that
// have no edge there, for a message.
inline const QString kNoSuchEdge = QStringLiteral(" 在這塊板上沒有對應的邊，已去掉，請重新指定。");
KIVADD_API QStringList changeOutline(BoardMakeup& makeup, const BoardOutline& from, const BoardOutline& to);

// The same for those of another board. Where only one of both has a front, as a side beside a back, what is
// on its front and rear edges has none there, unless all edges have it. Where nobody knows the other's front,
// only that goes there. Where no edge was bare, front and rear keep what is on both if they are long edges of
// the board without a front; otherwise they take what is on the others.
KIVADD_API QStringList takeOver(BoardMakeup& makeup, const BoardOutline& from, const BoardOutline& to);
