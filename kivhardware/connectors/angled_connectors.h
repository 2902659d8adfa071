#pragma once

// Eccentric connectors for boards that meet at an angle other than square, or in one plane.

#include "kivhardware/connectors/joint_fitting.h"

template <class Record> class KIVHARDWARE_API AngledConnector : public JointFitting<Record> {
public:
    // The frame's directions: at a mitre as for any joint; at an edge along the joint, along the bolt in the
    // first board and through its thickness; at a corner along the bolt in each piece and through the
    // thickness.
    enum Mode : int { Mitre = 0, Edge = 1, Corner = 2 };

    // At a distance along a mitre between two narrow faces. False unless that of the first board is bevelled
    // by a triangle band.
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first,
                       const Board* second, int face1, int face2, bool side, double position);
    // Along an edge of the first board's outline. The bolt enters each board along one of that board's axes:
    // 1 X, 2 against X, 3 Y, otherwise against Y.
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first,
                       const Board* second, bool side, const AcGePoint3d& p1, const AcGePoint3d& p2,
                       double position, int direction1, int direction2);

    bool SettleInJoint(const Board&) override { return false; } // which may meet at another angle
    std::vector<AttributeRow> attributeRows() override;

    int mode = Mitre;
    bool profileDirection = false; // of the band: the board is longest at face 5
    double bevelAngle = 0;         // radians
    AcGePoint3d secondPoint;       // the bolt's way in the second board
    AcGePoint3d secondFacePoint;   // at a mitre: out of the second board's face that goes on from face 5

protected:
    // Where the bolt crosses the joint, and how it goes on from there.
    struct Bolt {
        AcGePoint3d joint;
        AcGeVector3d intoFirst, intoSecond, outOfFace;
    };
    Bolt BoltAtJoint() const;

    std::vector<AcGeVector3d> OuterWays() const override {
        return mode == Mitre ? JointFitting<Record>::OuterWays() : std::vector{-this->Towards(this->fix[3])};
    }

    bool StandsInRow() const override { return mode != Corner; }
    void OwnItems(ItemExchange& items) override;
};

extern template class KIVHARDWARE_API AngledConnector<BiasAng1Data>;
extern template class KIVHARDWARE_API AngledConnector<BiasAng2Data>;

// A cam in the first board; the bolt is screwed into the second.
class KIVHARDWARE_API BiasAng1 : public AngledConnector<BiasAng1Data> {
public:
    KIV_CLASS(BiasAng1, HardWare)
    BiasAng1() { name = "角度單頭偏心件"; }

protected:
    std::vector<Holes> Drill() const override;
};

// A cam in each board.
class KIVHARDWARE_API BiasAng2 : public AngledConnector<BiasAng2Data> {
public:
    KIV_CLASS(BiasAng2, HardWare)
    BiasAng2() { name = "角度雙頭偏心件"; }

    using AngledConnector::PrePareHWData;
    // In a corner of a flat frame that fills the board, at (a, b) from its origin, with the cams in face 6.
    // The corners count from top left (1) clockwise. `flag` has to be 0.
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board& frame, int flag,
                       double a, double b, int corner);

    bool UpdateHoleData() override;

protected:
    std::vector<Holes> Drill() const override;
    void OwnItems(ItemExchange& items) override;
};
