#pragma once

// The shape of a board is a style number with the values of that style. A board keeps one object of
// every style, so that a dialog can switch between styles without losing what was typed before.
// Lengths are millimetres, angles degrees. Outlines start at the lower left corner of their
// rectangle, with the length along x, and run counter-clockwise.

#include "kivadd/boardshape/style_table.h"
#include "kivadd/material/board_outline.h"
#include "platform/drawing/entity.h"
#include "platform/geometry/curves.h"

#include <array>
#include <optional>

class AcDbPolyline;
class Archive;
class ItemExchange;
class Remembered;
class StyleSketch;
struct MilledArea;

// The numbers of a style in the order in which drawings and files hold them.
struct StyleNumbers {
    const char* section = ""; // of the settings store, which knows them by their names
    std::vector<std::pair<const char*, double&>> list;
};

// A style has to give its outline, and its numbers if it has some. Solids, areas, bands, picture and storing
// follow from these; what differs it says itself. Solids are made as new entities outside the drawing: the
// core first, then the edge bands. A step that fails adds nothing.
class KIVADD_API BoardStyle {
public:
    virtual ~BoardStyle() = default;

    void SetBoardDim(double length, double width, double thickness);
    // The same for a style that decides on some of its sizes: the board takes what comes of it.
    virtual void fitTo(double& length, double& width, double thickness);
    virtual bool isRound() const { return false; } // as wide as it is long
    // The length and width that its values make, where these don't just fill the board.
    virtual std::optional<AcGeVector2d> ownSize() const { return {}; }

    virtual std::optional<Curve> outline() const = 0; // nothing when it hasn't been drawn
    // What a band of this width leaves of it, all the way round; nothing when there is no room.
    virtual std::optional<Curve> outlineWithin(double t) const;

    virtual BoardOutline::Bands bands() const { return BoardOutline::OnEdges; }
    bool hasOneBand() const { return bands() == BoardOutline::AllRound || bands() == BoardOutline::OnSides; }
    // The outline as edge bands count it. One that the user draws has no points before that, and gives the
    // size afterwards.
    virtual BoardOutline bandedOutline(double& length, double& width, double thickness);

    // What counted from one end of the board's length counts from the other.
    virtual void mirrorLengthwise(double) {}

    virtual StyleNumbers numbers() { return {}; }
    // The style's own items of a board's stored list.
    ResbufList PreparexData() const;
    // Takes all items or, from a list that is short or holds something else, none.
    bool ReadxData(XDataReader& reader, Kiv::Board_Style stored);
    void Serialize(Archive& archive); // the form in files of parametric boards
    // What these three store. Older styles held less.
    virtual void exchange(ItemExchange& items, Kiv::Board_Style stored = {});

    // The user's defaults in the settings store.
    virtual Remembered remembered();
    void WriteDataToFile() const;
    void ReadDataFromFile();

    // The dialog with the style's values, for a door of this size. What the user confirms becomes his
    // default.
    virtual void edit(double length, double width, double thickness);
    bool hasValues(); // for which there is a dialog

    virtual void draw(StyleSketch& sketch) const; // a sample board with the names of its values

    // The board with a band of one kind, t wide, all the way round; without a kind it has none. The board
    // takes the size that the style has afterwards.
    virtual EntityList MakeBoard(int kind, double t, const AcDbPolyline* section);
    virtual std::vector<MilledArea> milledAreas() const;
    // Mills the core, and puts behind it what else belongs to the board. A core that can't be milled
    // vanishes.
    virtual void finishCore(EntityList&) const {}
    // In square metres and metres; less t on all sides if wanted.
    virtual void GetAreaCircum(double t, double& area, double& circumference, bool useT);

    // For other modules; nothing here calls these.
    virtual void GetStyleLineId(AcDbObjectId& line); // outline() in model space; the caller erases it

    double L = 1000;
    double W = 700;
    double H = 18;
};

class KIVADD_API RectangleStyle : public BoardStyle {
public:
    std::optional<Curve> outline() const override;
    std::optional<Curve> outlineWithin(double t) const override;
    BoardOutline bandedOutline(double& length, double& width, double thickness) override;
};

class KIVADD_API BdSty_Circle : public BoardStyle {
public:
    void fitTo(double& length, double& width, double thickness) override;
    bool isRound() const override { return true; }
    std::optional<Curve> outline() const override;
    std::optional<Curve> outlineWithin(double t) const override;
    BoardOutline::Bands bands() const override { return BoardOutline::AllRound; }
    void draw(StyleSketch& sketch) const override;

    // For other modules; nothing here calls these.
    void SetBoardDim(double diameter, double thickness);
    std::unique_ptr<AcDbPolyline> GetBaseLinePtr(double t) const;

    double radius = 1000;
};

class KIVADD_API BdSty_FilletRect : public BoardStyle {
public:
    void SetValue(double r1, double r2, double r3, double r4);
    void AssertDataValid(); // makes the radii fit into the rectangle

    void fitTo(double& length, double& width, double thickness) override;
    std::optional<Curve> outline() const override;
    std::optional<Curve> outlineWithin(double t) const override;
    void mirrorLengthwise(double length) override;
    StyleNumbers numbers() override;
    void exchange(ItemExchange& items, Kiv::Board_Style stored) override;
    void edit(double length, double width, double thickness) override;
    void draw(StyleSketch& sketch) const override;
    EntityList MakeBoard(int kind, double t, const AcDbPolyline* section) override;
    void GetAreaCircum(double t, double& area, double& circumference, bool useT) override;

    // For other modules; nothing here calls these.
    void GetValue(double& r1, double& r2, double& r3, double& r4) const;

    double radius1 = 20; // at (0, 0)
    double radius2 = 20; // at (L, 0)
    double radius3 = 20; // at (L, W)
    double radius4 = 20; // at (0, W)
};

class KIVADD_API BdSty_BossDesk : public BoardStyle {
public:
    void SetBoardDim(double thickness); // length and width follow from the values
    void SetValue(double a, double b, double c, double ang);

    // Keeps the return and fits the rest to the board.
    void fitTo(double& length, double& width, double thickness) override;
    std::optional<AcGeVector2d> ownSize() const override;
    std::optional<Curve> outline() const override;
    std::optional<Curve> outlineWithin(double t) const override;
    BoardOutline::Bands bands() const override { return BoardOutline::AllRound; }
    StyleNumbers numbers() override;
    void exchange(ItemExchange& items, Kiv::Board_Style stored) override;
    void edit(double length, double width, double thickness) override;
    void draw(StyleSketch& sketch) const override;
    void GetAreaCircum(double t, double& area, double& circumference, bool useT) override;

    // For other modules; nothing here calls these.
    void GetValue(double& a, double& b, double& c, double& ang) const;

    double a = 1000; // depth of the top
    double b = 1800; // length of its straight part
    double c = 1000; // inner length of the return
    double ang = 70; // of the return
};

class KIVADD_API BdSty_Ellipse : public BoardStyle {
public:
    std::optional<Curve> outline() const override;
    std::optional<Curve> outlineWithin(double t) const override;
    BoardOutline::Bands bands() const override { return BoardOutline::AllRound; }
    BoardOutline bandedOutline(double& length, double& width, double thickness) override;
    void draw(StyleSketch& sketch) const override;
    void GetAreaCircum(double t, double& area, double& circumference, bool useT) override;
};

// A curve that the user drew, as a board's outline or section.
struct KIVADD_API DrawnStyle {
    // Takes the curve of an entity of the drawing, or the one that `source` keeps in its block.
    void SetValue(AcDbObjectId source, bool inBlock);

    // For other modules; nothing here calls these.
    void SetArcNum(int number) { ArcNum = number; }
    void GetArcNum(int& number) const { number = ArcNum; }

    std::optional<Curve> drawn;
    int ArcNum = 12;      // parts of every arc
    bool SameSize = true; // the board takes the size of the curve
};

class KIVADD_API BdSty_Random : public BoardStyle, public DrawnStyle {
public:
    std::optional<Curve> outline() const override { return drawn; }
    BoardOutline bandedOutline(double& length, double& width, double thickness) override;
    void mirrorLengthwise(double length) override;
    void exchange(ItemExchange& items, Kiv::Board_Style stored) override;
    Remembered remembered() override;
    void edit(double length, double width, double thickness) override;
    void draw(StyleSketch& sketch) const override;
    EntityList MakeBoard(int kind, double t, const AcDbPolyline* section) override;
    void GetAreaCircum(double t, double& area, double& circumference, bool useT) override;

    bool isPiece = false; // of a larger board: another size leaves the angles of its cut
};

class KIVADD_API BdSty_PillarSide : public BoardStyle {
public:
    void SetValue(double a, double b, double c, double r);

    std::optional<Curve> outline() const override;
    BoardOutline::Bands bands() const override { return BoardOutline::OnSides; }
    StyleNumbers numbers() override;
    void edit(double length, double width, double thickness) override;
    void draw(StyleSketch& sketch) const override;
    EntityList MakeBoard(int kind, double t, const AcDbPolyline* section) override;
    void GetAreaCircum(double t, double& area, double& circumference, bool useT) override;

    // For other modules; nothing here calls these.
    void GetValue(double& a, double& b, double& c, double& r) const;

    // The notch in the side x = 0 runs from y = b to y = W - a, c deep, with corners of radius r.
    double a = 148;
    double b = 148;
    double c = 360;
    double r = 20;
};

class KIVADD_API BdSty_RandomSect : public RectangleStyle, public DrawnStyle {
public:
    void BitEncode(int& bits) const;
    void BitDecode(int bits);

    BoardOutline::Bands bands() const override { return BoardOutline::None; }
    void mirrorLengthwise(double length) override;
    void exchange(ItemExchange& items, Kiv::Board_Style stored) override;
    Remembered remembered() override;
    void edit(double length, double width, double thickness) override;
    void draw(StyleSketch& sketch) const override;
    EntityList MakeBoard(int kind, double t, const AcDbPolyline* section) override;
    // Sweeps the section across the board; `widths` are the band widths of edges 1 to 4. With
    // SameSize the board's length or width and its thickness become those of the section.
    EntityList MakeBoard(double& length, double& width, double& thickness,
                         const std::array<double, 4>& widths);
    std::unique_ptr<AcDbPolyline> GetSectionObjPtr(double w, double h);

    // For other modules; nothing here calls these.
    void GetStyleLineId(AcDbObjectId& line) override; // the section

    bool LeftRight = true;
    bool UpDown = true;
    bool Edge1 = true; // the section spans the length and runs from edge 1 to edge 3
};

class KIVADD_API BdSty_Dwg : public RectangleStyle {
public:
    BoardOutline::Bands bands() const override { return BoardOutline::None; }
    void exchange(ItemExchange& items, Kiv::Board_Style stored) override;

    QString dwgName;
    int dwgOption1 = 0;
    int dwgOption2 = 1;
    int dwgOption3 = 1;
    int dwgOption4 = 1;
};

// A finger pull cut into a long edge of a door and, if wanted, a slot along that edge.
struct KIVADD_API HandleGroove {
    void SetGroove(double e, double f, double g, double h, double r, double i, double k);
    void GetGroove(double& e, double& f, double& g, double& h, double& r, double& i, double& j,
                   double& k) const;
    // Whether it lies beside the door, which may be narrower than the one that it was designed for.
    bool misses(double length) const { return h > 0 && (e >= length || e + f <= 0); }

    double e = 200; // from x = 0 to the groove
    double f = 100; // length of the groove
    double g = 20;  // depth of the groove across the door
    double h = 10;  // depth of the groove into the thickness; 0: no groove
    double r = 6;   // radius of its corners
    double i = 30;  // from the grooved edge to the slot
    double j = 3;   // width of the slot, the same for all
    double k = 3;   // depth of the slot into the thickness; 0: no slot
};

class KIVADD_API HandleDoorStyle : public RectangleStyle, public HandleGroove {
public:
    void SetValue(double e, double f, double g, double h, double r, double i, double j, double k);

    void mirrorLengthwise(double length) override;
    StyleNumbers numbers() override;
    void edit(double length, double width, double thickness) override;
    void draw(StyleSketch& sketch) const override;
    std::vector<MilledArea> milledAreas() const override;
    void finishCore(EntityList& board) const override;

    // For other modules; nothing here calls these.

    // The door from z = 0 to dir * thickness; `widths` are the band widths of edges 1 to 4.
    EntityList MakeDoor(int dir, double length, double width, double thickness,
                        const std::array<double, 4>& widths) const;
    void GetValue(double& e, double& f, double& g, double& h, double& r, double& i, double& j,
                  double& k) const;

    bool handleUp = true;

protected:
    HandleDoorStyle(bool up, const char* section) : handleUp(up), section(section) {}

private:
    const char* section; // of the settings store
};

class KIVADD_API BdSty_Handle : public HandleDoorStyle {
public:
    BdSty_Handle() : HandleDoorStyle(true, "BdSty_Handle") {}
};

class KIVADD_API BdSty_HandleDown : public HandleDoorStyle {
public:
    BdSty_HandleDown() : HandleDoorStyle(false, "BdSty_HandleDown") {}
};

class KIVADD_API BdSty_HwithGlass : public RectangleStyle, public HandleGroove {
public:
    void SetValue(double a, double b, double c, double d, double e, double f, double g, double h, double r,
                  double i, double j, double k);

    void mirrorLengthwise(double length) override;
    StyleNumbers numbers() override;
    void edit(double length, double width, double thickness) override;
    void draw(StyleSketch& sketch) const override;
    std::vector<MilledArea> milledAreas() const override;
    void finishCore(EntityList& board) const override; // the marks of the glass stand behind it

    // For other modules; nothing here calls these.
    EntityList MakeDoor(int dir, double length, double width, double thickness,
                        const std::array<double, 4>& widths) const;
    void GetValue(double& a, double& b, double& c, double& d, double& e, double& f, double& g, double& h,
                  double& r, double& i, double& j, double& k) const;

    double a = 60; // the glass opening keeps a from x = 0, b from y = W, c from x = L, d from y = 0
    double b = 60;
    double c = 60;
    double d = 60;
};

struct KIVADD_API tagBoardStyleData {
    RectangleStyle rectangle;
    BdSty_Circle circle;
    BdSty_FilletRect filletRect;
    BdSty_BossDesk bossDesk;
    BdSty_Ellipse ellipse;
    BdSty_Random random;
    BdSty_PillarSide pillarSide;
    BdSty_RandomSect randomSect;
    BdSty_Dwg dwg;
    BdSty_Handle handle;
    BdSty_HwithGlass hwithGlass;
    BdSty_HandleDown handleDown;

    // The object that describes a board of this style; null for an unknown number.
    BoardStyle* Object(Kiv::Board_Style style);
    const BoardStyle* Object(Kiv::Board_Style style) const;
    DrawnStyle* Drawn(Kiv::Board_Style style); // the same, but null for a style without a drawn curve

    // Takes the object of one style only.
    void CopySpecial(Kiv::Board_Style style, const tagBoardStyleData& source);
    void ReadDataFromFile();
};
