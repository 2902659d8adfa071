#pragma once

#include "kivadd/export.h"
#include "kivadd/material/edges/edge_joint.h"
#include "kivadd/material/edges/edge_profiles.h"

#include <QString>

#include <vector>

// The edge banding of one board: runs of its outline, each with a profile and a joint.

// One object of every profile; only that of the segment's kind is in force.
struct KIVADD_API tagSealStyleData {
    SealStyle1 style1;
    SealStyle2 style2;
    SealStyle3 style3;
    SealStyle4 style4;
    SealStyle5 style5;
    SealStyle6 style6;
    SealStyle7 style7;

    SealEdge* Profile(int kind); // null for a kind outside 1 to 7
    const SealEdge* Profile(int kind) const;
};

// The band along the edges from vertex `from` up to vertex `to`, counted from 0; to < from runs on past the
// last vertex, and a single segment with from == to goes round the whole outline.
struct KIVADD_API tagOneSegEdgeData {
    int from = 0;
    int to = 0;
    int kind = kSealNone;
    tagSealStyleData styles;
    CEdge_Connect joint;

    SealEdge* Profile() { return styles.Profile(kind); } // the one in force; null when there is no band
    const SealEdge* Profile() const { return styles.Profile(kind); }

    // The same band, wherever it runs.
    bool operator==(const tagOneSegEdgeData& other) const;

    QString GetText1() const; // names the segment's custom outline: "1->2自定義封邊線"
    QString GetText2() const; // and its base point
};

class KIVADD_API SealEdge_Data {
public:
    SealEdge_Data() { ResetEdgeNormal(); }
    // Four edges without a band, as a new board has them.
    void ResetEdgeNormal();

    bool HaveRandomEdge() const; // a custom profile somewhere
    bool OneLoop() const;
    // The segment that covers the edge starting at vertex v, -1 when none does.
    int GetIndexInEdgeArray(int v) const;

    void ReverseAllDir();
    // Drops segments without a band; an outline that is one closed curve keeps a single segment around it.
    void AssertDataValid(bool closedCurve);

    // The whole "BOARD_EDGE" list. The reader starts after the version item, takes every version, and merges
    // the equal neighbours of old four-edge data. False and no change when the list is short or holds
    // something else.
    ResbufList PreparexData() const;
    bool ReadxData(XDataReader& p, int version);
    void Serialize(Archive& ar);

    // For other modules; nothing here calls these.
    bool HaveSealEdge() const;

    bool sameSection = true; // all custom profiles use one outline
    std::vector<tagOneSegEdgeData> segments;
};

// Asks for the outline of the custom profiles, if a segment has one. False on cancel.
KIVADD_API bool kiv_SelectRandomEdge(SealEdge_Data& edges);
