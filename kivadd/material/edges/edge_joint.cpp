#include "kivadd/material/edges/edge_joint.h"

#include "kivadd/shell/item_exchange.h"

#include <cmath>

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

ResbufList CEdge_Connect::PreparexData() const { return storeItems({}, *this); }

bool CEdge_Connect::ReadxData(XDataReader& p) {
    CEdge_Connect read = *this;
    readItems(p, read);
    if (!isJoint(read.type))
        p.fail();
    if (p.ok())
        *this = read;
    return p.ok();
}

void CEdge_Connect::Serialize(Archive& ar) {
    ItemExchange items(ar);
    exchange(items);
    if (!isJoint(type)) {
        type = kGlued;
        ar.fail();
    }
}

void CEdge_Connect::exchange(ItemExchange& items) {
    items.passing(kLayout); // there has been only one
    items(type);
    if (HasGroove()) {
        for (auto value : kGroove)
            items.as(XCode::Real, this->*value);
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
