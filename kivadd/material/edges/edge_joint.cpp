#include "kivadd/material/edges/edge_joint.h"

#include <cmath>

#include "platform/editor/archive.h"

namespace {

constexpr int kLayout = 1;

// The groove in the order in which it is stored.
constexpr double CEdge_Connect::*kGroove[] = {
    &CEdge_Connect::W,
    &CEdge_Connect::H,
    &CEdge_Connect::H1,
    &CEdge_Connect::L,
    &CEdge_Connect::depthAllowance,
    &CEdge_Connect::widthAllowance,
};

bool isJoint(int type) { return type >= CEdge_Connect::kGlued && type <= CEdge_Connect::kTenon; }

} // namespace

ResbufList CEdge_Connect::PreparexData() const {
    ResbufList list{{XCode::Short, kLayout}, {XCode::Short, type}};
    if (HasGroove()) {
        for (auto value : kGroove)
            list.emplace_back(XCode::Real, this->*value);
    }
    return list;
}

bool CEdge_Connect::ReadxData(XDataReader& p) {
    CEdge_Connect read = *this;
    p.integer(); // the layout; there has been only one
    read.type = p.integer();
    if (!isJoint(read.type))
        p.fail();
    if (read.HasGroove()) {
        for (auto value : kGroove)
            read.*value = p.real();
    }
    if (p.ok())
        *this = read;
    return p.ok();
}

void CEdge_Connect::Serialize(Archive& ar) {
    int layout = kLayout;
    ar& layout& type;
    if (!isJoint(type)) {
        type = kGlued;
        ar.fail();
    }
    if (HasGroove()) {
        for (auto value : kGroove)
            ar& this->*value;
    }
}

bool CEdge_Connect::operator==(const CEdge_Connect& other) const {
    if (type != other.type)
        return false;
    if (!HasGroove())
        return true;
    for (auto value : kGroove) {
        if (value == &CEdge_Connect::H1 && type != kInlaidStrip)
            continue;
        if (std::abs(this->*value - other.*value) >= 1e-10)
            return false;
    }
    return true;
}
