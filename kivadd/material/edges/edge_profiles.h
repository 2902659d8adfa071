#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/drawing/xdata.h"
#include "platform/geometry/curves.h"

#include <memory>
#include <optional>

class AcDbPolyline;
class Archive;

// The cross-sections that an edge band can have. A profile holds its own sizes, corrects them against the
// thickness T of the board that it sits on (every question does that first), and draws its section.
//
// The section's frame lies across the edge: x = 0 is the board's edge face, negative x points away from the
// board, y runs from 0 to T across the thickness. A band that is lower than the board is flush with the face
// at y = T, or in the middle when it is centred; the direction flag turns it over.

// What a segment of the outline carries, as stored.
enum SealKind : int {
    kSealNone = 0,
    kSealOneRound = 1,
    kSealTwoRound = 2,
    kSealHalfRound = 3,
    kSealDuckBill = 4,
    kSealTriangle = 5,
    kSealStrip = 6,
    kSealCustom = 7,
};
constexpr int kSealKindCount = 8;

// "無封邊", "單邊倒圓" … "自定義"; a kind that doesn't exist is shown as "單邊倒圓".
KIVADD_API QString SealKindName(int kind);

class ItemExchange;

class KIVADD_API SealEdge {
public:
    virtual ~SealEdge() = default;

    void ReverseDir() { direction = !direction; }

    // The closed section, in no database; null when there is none. k is 1.
    virtual std::unique_ptr<AcDbPolyline> GetEdgeLinePtr(double T, int k);
    virtual void AssertDataValid(double T);
    virtual void GetSealWidth(double T, double& W);

    // The profile's items within the board's "BOARD_EDGE" list. The reader takes the layout of that list's
    // version, leaves the cursor after them, and gives false when the list is short or holds something else.
    ResbufList PreparexData() const;
    bool ReadxData(XDataReader& p, int version);
    void Serialize(Archive& ar);

    // For other modules; nothing here calls these.
    void GetDir(bool& direction) const { direction = this->direction; }
    void SetDir(bool direction) { this->direction = direction; }
    void GetSealHeight(double T, double& H);

    bool sameHeight = true; // as high as the board is thick
    double H = 0;
    bool direction = false;
    bool centred = false;
    double spare = 0; // carried along, used by nothing
    double width = 0;

    // Hands over the profile's values in the order in which they are stored.
    virtual void exchange(ItemExchange&, bool /*isFirstLayout*/ = false) {}

protected:
    void exchangeWidth(ItemExchange& items);
    void exchangeHead(ItemExchange& items, bool isFirstLayout); // width and spare value, as most begin
};

// One outer corner rounded with R; mode is 1 for centred + 2 for the decorative groove.
class KIVADD_API SealStyle1 : public SealEdge {
public:
    SealStyle1() { H = 20; }
    void SetValue(double R, double H, bool sameHeight, int mode, bool direction, double spare);

    std::unique_ptr<AcDbPolyline> GetEdgeLinePtr(double T, int k) override;
    void AssertDataValid(double T) override;
    void GetSealWidth(double T, double& W) override;
    bool operator==(const SealStyle1& other) const;

    // For other modules; nothing here calls these.
    void GetValue(double& R, double& H, bool& sameHeight, int& mode, bool& direction, double& spare) const;

    double R = 10;
    bool groove = false;

protected:
    void exchange(ItemExchange& items, bool isFirstLayout) override;
};

// Both outer corners rounded, R1 at the top and R2 at the bottom; mode as above.
class KIVADD_API SealStyle2 : public SealEdge {
public:
    SealStyle2() { H = 30; }

    std::unique_ptr<AcDbPolyline> GetEdgeLinePtr(double T, int k) override;
    void AssertDataValid(double T) override;
    void GetSealWidth(double T, double& W) override;
    bool operator==(const SealStyle2& other) const;

    // For other modules; nothing here calls these.
    void SetValue(double R1, double R2, double H, bool sameHeight, int mode, bool direction, double spare);
    void GetValue(double& R1, double& R2, double& H, bool& sameHeight, int& mode, bool& direction,
                  double& spare) const;

    double R1 = 6;
    double R2 = 6;
    bool groove = false;

protected:
    void exchange(ItemExchange& items, bool isFirstLayout) override;
};

// A half circle; its height is always 2R.
class KIVADD_API SealStyle3 : public SealEdge {
public:
    SealStyle3() { H = 20; }

    std::unique_ptr<AcDbPolyline> GetEdgeLinePtr(double T, int k) override;
    void AssertDataValid(double T) override;
    void GetSealWidth(double T, double& W) override;
    bool operator==(const SealStyle3& other) const;

    // For other modules; nothing here calls these.
    void SetValue(double R, bool sameHeight, bool centred, bool direction, double spare);
    void GetValue(double& R, bool& sameHeight, bool& centred, bool& direction, double& spare) const;

    double R = 10;

protected:
    void exchange(ItemExchange& items, bool isFirstLayout) override;
};

// The duck bill: a large arc R1 from the top, a slope of Ang degrees, a small arc R2 at the tip.
class KIVADD_API SealStyle4 : public SealEdge {
public:
    SealStyle4() { H = 24; }
    void SetValue(double R1, double R2, double Ang, double H, bool sameHeight, bool centred, bool direction,
                  double spare);

    std::unique_ptr<AcDbPolyline> GetEdgeLinePtr(double T, int k) override;
    void AssertDataValid(double T) override;
    void GetSealWidth(double T, double& W) override;
    bool operator==(const SealStyle4& other) const;

    // For other modules; nothing here calls these.
    void GetValue(double& R1, double& R2, double& Ang, double& H, bool& sameHeight, bool& centred,
                  bool& direction, double& spare) const;

    double R1 = 40;
    double R2 = 8;
    double Ang = 10;

protected:
    void exchange(ItemExchange& items, bool isFirstLayout) override;
};

// A right triangle; Ang is the angle at its tip, in degrees.
class KIVADD_API SealStyle5 : public SealEdge {
public:
    SealStyle5() { H = 24; }
    void SetValue(double Ang, double H, bool sameHeight, bool centred, bool direction, double spare);

    std::unique_ptr<AcDbPolyline> GetEdgeLinePtr(double T, int k) override;
    void AssertDataValid(double T) override;
    void GetSealWidth(double T, double& W) override;
    bool operator==(const SealStyle5& other) const;

    // For other modules; nothing here calls these.
    void GetValue(double& Ang, double& H, bool& sameHeight, bool& centred, bool& direction,
                  double& spare) const;

    double Ang = 45;

protected:
    void exchange(ItemExchange& items, bool isFirstLayout) override;
};

// A moulding strip: a rectangle over the whole thickness.
class KIVADD_API SealStyle6 : public SealEdge {
public:
    SealStyle6() { H = 20, width = 2; }

    std::unique_ptr<AcDbPolyline> GetEdgeLinePtr(double T, int k) override;
    void AssertDataValid(double T) override;
    bool operator==(const SealStyle6& other) const;

    // For other modules; nothing here calls these.
    void SetValue(double width, double H, bool sameHeight, bool centred, double spare);
    void GetValue(double& width, double& H, bool& sameHeight, bool& centred, double& spare) const;

protected:
    void exchange(ItemExchange& items, bool isFirstLayout) override;
};

// A section that the user drew. The board keeps its outline in its block, as it was drawn, wherever the board
// has been moved or turned to.
class KIVADD_API SealStyle7 : public SealEdge {
public:
    enum SizeMode : int { kBoardThickness = 1, kAsDrawn = 2, kGivenHeight = 3 };

    SealStyle7() { H = 18; }

    // A temporary copy of the outline in the drawing, which the caller erases; null when there is none.
    void GetSealEdgeId(AcDbObjectId& copy) const;

    std::unique_ptr<AcDbPolyline> GetEdgeLinePtr(double T, int k) override;
    void AssertDataValid(double T) override;
    bool operator==(const SealStyle7& other) const;

    // For other modules; nothing here calls these.
    void SetValue(double H, int sizeMode, bool centred, bool direction, bool leftRight,
                  unsigned arcDivisions);
    void GetValue(double& H, int& sizeMode, bool& centred, bool& direction, bool& leftRight,
                  unsigned& arcDivisions) const;
    // The outline is that of an entity or, inBlock, the one that a board keeps. What the second one gives is
    // a copy as from GetSealEdgeId.
    void SetOldEdgeId(AcDbObjectId id, bool inBlock);
    void GetOldEdgeId(AcDbObjectId& id, bool& inBlock) const;

    std::optional<Curve> outline;
    int sizeMode = kBoardThickness;
    bool leftRight = false;
    unsigned arcDivisions = 4;
    bool noBasePoint = true; // else basePoint is the section's point on the board's edge
    AcGePoint3d basePoint;
    int entityPosition = 2; // of the outline in the board's block, counted from the end, from 1

protected:
    void exchange(ItemExchange& items, bool isFirstLayout) override;
};
