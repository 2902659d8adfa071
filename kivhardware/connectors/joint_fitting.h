#pragma once

#include "kivadd/model/board/board.h"
#include "kivhardware/model/catalogue_fitting.h"

#include <utility>

// A fitting that enters the edge of its first board at a set distance from one of the large faces.
template <class Record> class KIVHARDWARE_API JointFitting : public CatalogueFitting<Record> {
public:
    JointFitting() { this->StoreRule(); }

    double T = 0;     // thickness of the first board
    bool side = true; // measured from face 5; otherwise from face 6

    bool Resettle(const AcGeVector3d& way, const Board& first, const Board* second) override {
        const bool thicker = std::abs(std::exchange(T, first.H) - first.H) > 0.01;
        return HardWare::Resettle(way, first, second) || thicker;
    }
    bool SettleInJoint(const Board& first) override {
        T = first.H;
        return true;
    }

protected:
    std::vector<AcGeVector3d> OuterWays() const override {
        return {this->Towards(this->fix[3]), -this->Towards(this->fix[2])};
    }
    bool StandsInRow() const override { return true; }

    void SetJoint(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board& first, bool fromFace5) {
        this->SetItem(label, ids);
        T = first.H;
        side = fromFace5;
    }

    // The frame lies in face 6; `up` is its direction through the thickness.
    AcGePoint3d BelowFace(const AcGeVector3d& up, double offset) const {
        return this->fix[0] + up * (side ? T - offset : offset);
    }
    AcGeVector3d OutOfFace(const AcGeVector3d& up) const { return side ? up : -up; }
};

// The two holes of an eccentric in one board: the cam's housing, and the bolt's way to it from the joint.
Holes camHoles(const auto& sizes, const AcGePoint3d& joint, const AcGeVector3d& toCam,
               const AcGeVector3d& outOfFace) {
    const AcGePoint3d cam = joint + toCam * sizes.h2;
    tagHole housing = roundHole(tagHole::CamHousing, cam + outOfFace * sizes.of, cam, sizes.d1, sizes.h1);
    housing.corner2 = joint;
    return {housing, roundHole(tagHole::RoundBlind, joint, cam, sizes.d2, sizes.h2)};
}

// The hole that a single-ended bolt is screwed into.
inline tagHole boltHole(const EccentricSizes& sizes, const AcGePoint3d& joint, const AcGeVector3d& way) {
    return roundHole(tagHole::RoundBlind, joint, joint + way * sizes.h3, sizes.d3, sizes.h3);
}
