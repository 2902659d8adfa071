#include "kivadd/material/edges/edge_data.h"

#include "platform/editor/archive.h"

#include <algorithm>

namespace {

constexpr int kListVersion = 4;
constexpr int kArchiveVersion = 2;
constexpr int kWithVertices = 0; // the marker of lists and archives whose segments carry their vertices
constexpr int kFourEdges = 4;

bool isFourEdges(const std::vector<tagOneSegEdgeData>& segments) {
    if (segments.size() != kFourEdges)
        return false;
    for (int i = 0; i < kFourEdges; ++i) {
        if (segments[i].from != i || segments[i].to != (i + 1) % kFourEdges)
            return false;
    }
    return true;
}

void dropUnbanded(std::vector<tagOneSegEdgeData>& segments) {
    std::erase_if(segments, [](const tagOneSegEdgeData& s) { return s.kind == kSealNone; });
}

// Older boards had one segment an edge. Neighbours with the same band become one, first those on both sides
// of segment 0, then the rest; what has been taken in counts as unbanded and goes at the end.
void mergeFourEdges(std::vector<tagOneSegEdgeData>& s) {
    constexpr int last = kFourEdges - 1;
    if (s[0].kind != kSealNone) {
        int i = 1;
        for (; i <= last && s[i] == s[0]; ++i) {
            s[0].to = s[i].to;
            s[i].kind = kSealNone;
        }
        for (int k = last; k > i && s[k] == s[0]; --k) {
            s[0].from = s[k].from;
            s[k].kind = kSealNone;
        }
    }
    for (int i = 1; i < last; ++i) {
        for (int k = i + 1; k <= last && s[k] == s[i]; ++k) {
            s[i].to = s[k].to;
            s[k].kind = kSealNone;
        }
    }
    dropUnbanded(s);
}

} // namespace

SealEdge* tagSealStyleData::Profile(int kind) {
    SealEdge* profiles[] = {nullptr, &style1, &style2, &style3, &style4, &style5, &style6, &style7};
    return kind >= 0 && kind < kSealKindCount ? profiles[kind] : nullptr;
}

const SealEdge* tagSealStyleData::Profile(int kind) const {
    return const_cast<tagSealStyleData*>(this)->Profile(kind);
}

bool tagOneSegEdgeData::operator==(const tagOneSegEdgeData& other) const {
    if (kind != other.kind || !(joint == other.joint))
        return false;
    const tagSealStyleData &a = styles, &b = other.styles;
    switch (kind) {
    case kSealOneRound:
        return a.style1 == b.style1;
    case kSealTwoRound:
        return a.style2 == b.style2;
    case kSealHalfRound:
        return a.style3 == b.style3;
    case kSealDuckBill:
        return a.style4 == b.style4;
    case kSealTriangle:
        return a.style5 == b.style5;
    case kSealStrip:
        return a.style6 == b.style6;
    case kSealCustom:
        return a.style7 == b.style7;
    default:
        return true;
    }
}

QString tagOneSegEdgeData::GetText1() const {
    return QString("%1->%2自定義封邊線").arg(from + 1).arg(to + 1);
}
QString tagOneSegEdgeData::GetText2() const { return QString("%1->%2封邊線基點").arg(from + 1).arg(to + 1); }

void SealEdge_Data::ResetEdgeNormal() {
    sameSection = true;
    segments.assign(kFourEdges, {});
    for (int i = 0; i < kFourEdges; ++i) {
        segments[i].from = i;
        segments[i].to = (i + 1) % kFourEdges;
    }
}

bool SealEdge_Data::HaveRandomEdge() const {
    return std::ranges::any_of(segments, [](const auto& s) { return s.kind == kSealCustom; });
}

bool SealEdge_Data::HaveSealEdge() const {
    return std::ranges::any_of(segments, [](const auto& s) { return s.kind != kSealNone; });
}

bool SealEdge_Data::OneLoop() const { return segments.size() == 1 && segments[0].from == segments[0].to; }

int SealEdge_Data::GetIndexInEdgeArray(int v) const {
    if (OneLoop())
        return 0;
    const auto covers = [v](const tagOneSegEdgeData& s) {
        return s.from < s.to ? v >= s.from && v < s.to : s.to < s.from && (v >= s.from || v < s.to);
    };
    const auto found = std::ranges::find_if(segments, covers);
    return found == segments.end() ? -1 : int(found - segments.begin());
}

void SealEdge_Data::ReverseAllDir() {
    for (tagOneSegEdgeData& s : segments) {
        for (int kind = kSealOneRound; kind < kSealKindCount; ++kind) {
            if (kind != kSealStrip) // looks the same from both faces
                s.styles.Profile(kind)->ReverseDir();
        }
    }
}

void SealEdge_Data::AssertDataValid(bool closedCurve) {
    dropUnbanded(segments);
    if (segments.empty() || !closedCurve)
        return;
    segments.resize(1);
    segments[0].from = segments[0].to = 0;
}

ResbufList SealEdge_Data::PreparexData() const {
    ResbufList list{{XCode::Application, "BOARD_EDGE"},
                    {XCode::Short, kListVersion},
                    {XCode::Short, kWithVertices},
                    {XCode::Short, sameSection},
                    {XCode::Short, int(segments.size())}};
    const auto append = [&list](const ResbufList& items) {
        list.insert(list.end(), items.begin(), items.end());
    };
    for (const tagOneSegEdgeData& s : segments) {
        list.emplace_back(XCode::Short, s.kind);
        if (const SealEdge* profile = s.Profile())
            append(profile->PreparexData());
        list.emplace_back(XCode::Short, s.from);
        list.emplace_back(XCode::Short, s.to);
        append(s.joint.PreparexData());
    }
    return list;
}

bool SealEdge_Data::ReadxData(XDataReader& p, int version) {
    int marker = 1, count = kFourEdges;
    bool same = true;
    if (version != 1) {
        marker = p.integer();
        same = p.flag();
        count = p.count();
    }
    std::vector<tagOneSegEdgeData> read;
    for (int i = 0; i < count && p.ok(); ++i) {
        tagOneSegEdgeData s;
        s.kind = p.integer();
        if (SealEdge* profile = s.Profile())
            profile->ReadxData(p, version);
        if (version >= 3 || marker == kWithVertices) {
            s.from = p.integer();
            s.to = p.integer();
        } else { // one segment an edge, in their order
            s.from = i;
            s.to = (i + 1) % count;
        }
        if (version >= 4)
            s.joint.ReadxData(p);
        read.push_back(s);
    }
    if (!p.ok())
        return false;
    if (version < 4 && isFourEdges(read))
        mergeFourEdges(read);
    sameSection = same;
    segments = std::move(read);
    return true;
}

void SealEdge_Data::Serialize(Archive& ar) {
    int version = kArchiveVersion, marker = kWithVertices;
    bool same = sameSection;
    ar(version, marker, same);
    std::vector<tagOneSegEdgeData> all = segments;
    all.resize(ar.count(int(all.size())));
    for (tagOneSegEdgeData& s : all) {
        if (ar.isLoading())
            s = {};
        ar(s.kind);
        if (SealEdge* profile = s.Profile())
            profile->Serialize(ar);
        if (version > 1 || marker == kWithVertices)
            ar(s.from, s.to);
        if (version > 1)
            s.joint.Serialize(ar);
    }
    if (ar.isLoading() && ar.ok()) {
        sameSection = same;
        segments = std::move(all);
    }
}
