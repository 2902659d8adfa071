#pragma once

#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/board/board_records.h"
#include "kivadd/shell/hw_label.h"
#include "kivhardware/export.h"
#include "kivhardware/model/line_places.h"

#include <memory>

class Board;

inline const QString kHardwareLayer = QStringLiteral("HardWare");

using Holes = std::vector<tagHole>;

// A round hole that is drilled from its mouth towards another point.
tagHole roundHole(tagHole::Kind kind, const AcGePoint3d& mouth, const AcGePoint3d& towards, double diameter,
                  double depth);

// Along a joint, from the end that the fitting was measured from.
struct RowPlace {
    AcGeVector3d along;
    double place = 0, length = 0;

    double from(const AcGeVector3d& axis) const {
        return along.dotProduct(axis) > 0 ? place : length - place;
    }
};

using BoardCorners = std::array<AcGePoint3d, 2>; // two opposite ones
// Somewhere else than any board has a corner: points are written only when they aren't there.
inline constexpr BoardCorners kNoBoard{AcGePoint3d{1e9, 0, 0}, AcGePoint3d{1e9, 0, 0}};

// A fitting: an item of the catalogue at a place between boards.
//
// It knows its boards, the label of its item and a frame of four fix points, which move with its entity. Its
// holes are data that it works out from these whenever it is asked; no board's solid is cut.
//
//     Dowel dowel;
//     if (dowel.PrePareHWData(item, {shelf.id, side.id}, &shelf, 2, true, 32, 9))
//         dowel.Place();
//
// A class of fittings derives from CatalogueFitting. It sets its frame in a PrePareHWData of its own, gives
// its holes in Drill, and lists what else it stores in OwnItems; connectors/dowel.cpp is a small one. Take no
// cross products in Drill: the frame of a mirrored fitting is left-handed.
class KIVHARDWARE_API HardWare : public FurniturePart {
public:
    KIV_CLASS(HardWare, FurniturePart)
    HardWare();

    // Says nothing when it fails: for want of the item, of its model, or for a fitting of the oldest
    // releases.
    bool Rebuild() override;
    // Rebuilds a new fitting and puts it into the groups of its first board.
    bool Place();

    // The item
    tagHwLabel GetLabel() const { return {name, partNo, styleNo}; }
    void SetLabel(const tagHwLabel& label);
    QString GetSpecs() override { return styleNo; }
    QString itemText() const { return GetLabel().text(); }
    // That of the catalogue. False when it lacks the item: then the one that the drawing knows, or 0.
    bool GetPrice(double& value);
    double priceInDrawing() const { return price; } // until the item is read
    virtual bool GetDataFromLib() { return true; }
    virtual std::vector<tagHwLabel> GetHwLabelArray() { return {}; } // all items of the kind

    // Boards, frame and holes
    void SetBoardIdArray(const AcDbObjectIdArray& ids) { boards = ids; }
    virtual bool UpdateHoleData(); // reads the item anew; without it the holes stay as they are
    // False for a board that isn't one of its own, and, with a warning, when the item is missing.
    bool GetHardWareHolePoints(AcDbObjectId board, Holes& holes);
    // Whether its holes lie wholly in this board as that stands now; where it drills none, or its item is
    // missing, whether it meets the board. It joins only the boards that it reaches.
    bool Reaches(Board& board);
    // Whether no drill would come out of a large face; otherwise the user is told.
    bool HasDepthIn(const Board& board);

    // For one that stands in a row: keeps the rule, which was told for a joint of this length. So the row of
    // copied fittings stays on its line, also in a shorter joint.
    void FollowRule(const RowRule& told, const Board& first, double length);
    std::optional<RowPlace> PlaceInRow(const Board& first) const;
    RowPlace PlaceBefore(const RowPlace& now) const; // when it was put into its place

    // Its board was cut in two: the holes stay where they are, measured from the end that is left.
    void StayOnPiece();

    using Joint = std::vector<std::unique_ptr<HardWare>>; // the fittings of the same boards
    // Boards change their sizes and places without their fittings. This takes note of those that the user has
    // moved along their joint, and not the board.
    static void NoticeOwnMoves(const Joint& joint, const Board& first, const Board* second);
    // The ways to where they belong on the first board now: to the faces that they lay on, and where placesOn
    // says. Those that the user has put elsewhere get a new home.
    static std::vector<AcGeVector3d> WaysToPlaces(const Joint& joint, const Board& first);
    // Goes there, and takes the sizes that it needs from its boards; the second may be no board. False when
    // nothing was to change.
    virtual bool Resettle(const AcGeVector3d& way, const Board& first, const Board* second);

    // Of one that joins no boards, as a foot: the board that it stands under, and goes with.
    AcDbObjectId Carried() const;
    // For what has come out of a block. Where another program has made that, the fittings in it name the
    // boards of before, gone or not: they join those of the block in which they sit.
    static void JoinBoardsOf(const AcDbObjectIdArray& pieces);
    // Whether a board that it needs is no longer in the drawing: then it holds nothing any more.
    bool HasLostBoard() const;

    // A copy whose frame lies in another joint already takes the rest from its first board there. False for a
    // kind that isn't copied with its joint.
    virtual bool SettleInJoint(const Board&) { return false; }

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override;
    void exchange(ItemExchange& items);
    void PrepareObject() override; // the schematic form: a cylinder or a box for each hole
    bool MakeEntity() override;

    std::vector<AttributeRow> attributeRows() override;
    bool ModifyHwPartnoStyleno(); // the user picks another item of the kind

    // For other modules; nothing here calls these.
    void GetStyleNo(QString& text) const { text = styleNo; }
    void GetFixCords(AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3) const;
    void SetFixCords(const AcGePoint3d& p0, const AcGePoint3d& p1, const AcGePoint3d& p2,
                     const AcGePoint3d& p3);

    QString styleNo;
    AcDbObjectIdArray boards;
    std::array<AcGePoint3d, 4> fix; // the reference point, and one on each of three directions
    bool measuredFromEnd = false;   // of its joint: the second fix point lies towards that end
    QString rowRule;                // of one that stands in a row; empty when it isn't told
    bool homeless = false;          // an update has found no place for it, so it drills nothing
    bool realModel = false;         // shown by its model drawing
    bool takenApart = false;
    double apartDistance = 0; // only stored

protected:
    // The holes in each of the boards, in their order. The item has been read.
    virtual std::vector<Holes> Drill() const = 0;
    // For a board without holes: as if one were drilled where the fitting bears on it.
    virtual Holes Bearings(size_t) const { return {}; }
    virtual bool CutsEdge() const { return false; } // its hole is meant to break out of the board
    // Its first board may hang on another one than that which it names.
    virtual bool HangsAnywhere() const { return false; }

    // The ways out of the first board through the faces that the reference point lies on.
    virtual std::vector<AcGeVector3d> OuterWays() const { return {}; }
    // Laid out along the joint by a rule. For the constructor of such a class: stores that.
    virtual bool StandsInRow() const { return false; }
    void StoreRule();

    // The members that the class stores behind its name and version. What it comes to store later is said in
    // its constructor, with alsoStore.
    virtual void OwnItems(ItemExchange&) {}

    // A row that shows a flag, toggles it, and copies it to fittings of the same class. `flag` gives that of
    // any fitting.
    struct Flag {
        bool& value;
        bool reversed = false; // the row says the opposite of it

        bool isOn() const { return value != reversed; }
        void set(bool on) { value = on != reversed; }
    };
    template <class Fitting>
    AttributeRow flagRow(const QString& label, Flag (*flag)(Fitting&), const QString& on = "是",
                         const QString& off = "否") {
        auto& self = static_cast<Fitting&>(*this);
        const auto toggle = [this, &self, flag] {
            flag(self).value = !flag(self).value;
            RebuildChanged();
        };
        const auto copy = [&self, flag](Fitting& to) { flag(to).set(flag(self).isOn()); };
        return {label, flag(self).isOn() ? on : off, "EED", toggle, {copy, GetRuntimeClass()}};
    }
    // Without the user's change, and with a word to him, when it can't be built.
    void RebuildChanged();

    // For the real model: sets `tool` and `dwgName`.
    virtual void GetDwgBlockCords() {}

    void SetItem(const tagHwLabel& label, const AcDbObjectIdArray& ids);
    void SetFrame(const AcGePoint3d& origin, const AcGeVector3d& first, const AcGeVector3d& second,
                  const AcGeVector3d& third);
    // The frame at a distance along a narrow face (1 to 4) or an edge of the outline, in face 6. Its
    // directions run along the joint, through the thickness, and out of the board.
    bool CaculateCords(const Board& board, int face, double position);
    void CaculateCords(const Board& board, const AcGePoint3d& p1, const AcGePoint3d& p2, double position);
    AcGeVector3d Towards(const AcGePoint3d& point) const { return (point - fix[0]).normal(); }
    // As far from the reference point as the other fix points.
    AcGePoint3d PointAlong(const AcGeVector3d& direction) const;
    // Whether a direction through the first board leads to its face 6. A mirror exchanges a board's faces,
    // and a fitting may have been turned over, so its frame alone doesn't tell.
    bool LeadsToFace6(const AcGeVector3d& direction) const;

    // A piece of the schematic form. The length may be negative.
    void AddCylinder(const AcGePoint3d& base, const AcGeVector3d& axis, double radius, double length);

    // How the class can be shown. Only with both has the user a choice, and can take the fitting apart.
    enum class Forms { Schematic, Real, Both };
    Forms forms = Forms::Schematic;

    QString carried; // the handle of the board that Carried() gives
    double price = 0;
    std::vector<Holes> holesByBoard;
    std::array<AcGePoint3d, 3> tool; // where the model goes: its origin, and a point on its X and Y axis
    QString dwgName;

private:
    class BlockPieces;
    int JoinBoardsAt(BlockPieces& block); // tells how well it fits the first; 0 when it sits in none
    void FollowCorrectedCode();
    void PlacementItems(ItemExchange& items);
    void MovePoints(const AcGeVector3d& way); // all that it stores
    void RememberBoards();
    void RememberBoards(const Board& first, const Board* second);
    AcGeVector3d WayAlongBoard(const Board& first) const; // since it was put into its place
    AcGeVector3d WayFromOthers(const Joint& joint, const Board& first, const AcGeVector3d& own) const;
    void CountFromNewPlace(const Board& first, const AcGeVector3d& axis, double size, double moved);
    AcDbObjectId BoardOver() const;
    bool StandsUnder(const Board& board, const BoardCorners& itsPlace) const;

    std::optional<RowPlace> PlaceInRow(const Board& first, const AcGeVector3d& axis) const; // that runs so
    BoardCorners BoardAtHome() const;
    RowPlace StandIn(const BoardCorners& board, const AcGeVector3d& axis) const;
    // Where a face or nothing but its own place tells it. Otherwise it stands in a line.
    std::optional<double> PlaceByFace(const Board& first, const AcGeVector3d& axis, double size) const;
    LineMember InLine(const Board& first, const AcGeVector3d& axis) const;
    // Of the fittings with these numbers. One that no longer stands where its home tells has been put there
    // by the user, and gets a new home.
    static std::vector<LineMember> MembersOf(const Joint& joint, const std::vector<size_t>& line,
                                             const Board& first, const AcGeVector3d& axis, double room);
    bool InsertModel();
    void AddBox(const tagHole& hole);

    bool currentLayout = true; // the oldest releases stored no frame
    // The first board when the fitting was put into its place. The corners travel with the fitting, so they
    // tell at which end the board has changed since. The first lies at the end that the fitting was measured
    // from. Equal in older drawings.
    BoardCorners boardThen;
    // The same when the user put it there. Equal while the board still has that size.
    BoardCorners home = kNoBoard;
    // The middle of the second board; boardThen[0] where that is a leg or a block, the origin where it isn't
    // known.
    AcGePoint3d secondThen;
};
