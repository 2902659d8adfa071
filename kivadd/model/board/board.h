#pragma once

#include "kivadd/boardshape/board_styles.h"
#include "kivadd/boardshape/cave_records.h"
#include "kivadd/model/board/furniture_board.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <optional>

struct BoardOpening;

enum class CarcassEnd { None, Left, Right, Floor, Top };

// A thinner board is nailed on or slides in grooves: nothing holds in its edge, and nobody bands it.
constexpr double kThinnestEdge = 10;

// A solid board: a core with the outline or section of a style, its edge bands, holes, grooves and marks. The
// carcass, door and drawer boards of the other modules derive from it.
//
// Lines that a board owns (outlines, the base lines of caves, the paths of mill caves) live in its block.
// Those of the caves are read when they are needed, and written with the next rebuild:
//
//     board.editCaves().push_back(newCave);
//     board.Rebuild();
class KIVADD_API Board : public FurnitureBoard {
public:
    KIV_CLASS(Board, FurnitureBoard)
    Board();

    void SetValue(double L, double W, double H, const AcGePoint3d& p0, const AcGePoint3d& p1,
                  const AcGePoint3d& p2, const AcGePoint3d& p3);
    // Styles with a handle are refused here.
    virtual void SetBdStyle(Kiv::Board_Style style, const tagBoardStyleData& data);
    virtual void GetSelectStyle(QStringList& names) const; // appends the styles that the user may choose
    bool GetDataFromDlg() override { return true; }

    // Reading and writing
    bool FromObjectId(AcDbObjectId entity) override;
    bool FromObjectId(AcDbObjectId entity, XDataReader& rest);
    ResbufList PrepareXData() const override;
    // Up to version 1 the bands and materials are among its items.
    void exchange(ItemExchange& items, int edgeVersion = 0, int materialVersion = 0);
    std::vector<ResbufList> OtherLists() const override;
    // Of a board that the user mirrored: gives the object a right-handed frame again, or rebuilds it.
    virtual void Update(bool rebuild);

    // Rebuilding. A board that gets no sound core is not rebuilt and stays as it was.
    bool Rebuild() override;
    bool RebuildData() override;
    void PrepareObject() override;
    bool MakeEntity() override;
    virtual EntityList MakeBoardMark();
    EntityList MakeWoodTextureMark();
    void MakeGlassFrame() override;
    AcDbObjectIdArray CreateBdGlassLines();

    // Outline and sizes
    void takeOutline(const Curve& line); // drawn in the board's own system
    bool IsRectangleStyle() const override;
    bool IsStretchedOutline() const; // drawn at another size than the board has
    bool Is2dBoard() const override { return false; }
    bool hasBody() const override { return style != Kiv::Board_Style::Dwg; } // not a library drawing
    std::optional<Curve> outline() override;
    std::optional<Curve> fullSizeOutline() override; // one that was drawn at another size in straight steps
    BoardOutline bandedOutline() override;
    bool GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) override;
    bool GetRandomContourVertex(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) override;
    bool GetRealRandomContourVertex(std::vector<AcGePoint3d>& points); // true corners only, world
    double CaculateBoundArea() const override;
    bool GetAreaCircum(double& area, double& circumference) override;
    std::optional<Curve> unbandedOutline(); // also sets contourOffset

    bool GetFaceNo_Dim(int face, double& x, double& y) const;
    // The face that a drill enters on its way.
    bool GetHoleFaceNo(const AcGePoint3d& from, const AcGePoint3d& to, int& face) const;

    // The user steps through faces or edges and accepts one; false when he cancels.
    bool GetFaceNo(int& face, int mode); // with the axes of the face unless mode is 0
    // A large face or one on an edge of the outline
    std::optional<FaceFrame> pickOutlineFace(bool eraseMark);
    bool GetRandomBdEdge(AcGePoint3d& start, AcGePoint3d& end) override;
    void SetEdgeFaceUcs();

    // Two boards
    enum DistanceType : int { BetweenFaces = 1, BetweenMiddles = 2, BetweenOuterFaces = 3 };
    bool isParallelTo(const Board& other) const;
    bool isPerpendicularTo(const Board& other) const;
    bool Distance_To_AnotherBoard(const Board& other, DistanceType type, double& distance) const;
    virtual bool takesFittings() const { return H >= kThinnestEdge; } // where it meets another one
    virtual CarcassEnd closedEnd() const { return CarcassEnd::None; } // tells which face is the inner one

    // Edge bands. Segments count from 1.
    std::unique_ptr<AcDbPolyline> GetEdgeObjPtr(int segment); // section; null for an unbanded one
    void CaculateSealWidth(std::vector<double>& widths);
    void GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) override;
    void GetDefaultEdgeMat(std::vector<tagEdgeMat>& edges) override;
    virtual void MirrorSealEdgeStyle() {}
    void takeTapeOffGluedEnds() override;
    // Core and bands of a board whose segments differ. Drops segments whose vertices don't exist.
    EntityList MakeBoardWithSegEdge();
    void ReportMissingBand() const; // tells the user that the board is built without one of its bands

    // Changes that the user makes with a dialog or by dragging; each rebuilds the board.
    void ModifyL();
    void ModifyW();
    void ModifyH();
    void ModifyBoardStyle();
    void ScaleAlongThickDir();
    void ScaleAlongBoardFace(int direction); // 1 length, 2 width, 3 both
    void DragAlongBoardFace(int direction);  // moves the entity only: read the board again afterwards
    void ModifyTextureMark();
    void ModifyCave();
    void ModifyMillCave(int kind);
    void DeleteCaves();
    void DeleteMillCaves(int kind);

    // Caves: holes and grooves
    bool HaveCave() const override;
    std::vector<tagBDCaveData> storedCaves() const;
    std::vector<tagBDCaveData>& editCaves(); // those that the next rebuild cuts; at first the stored ones
    // The face that a cave or mill cave names by two points. Nothing when it is gone.
    std::optional<CaveFace> caveFace(const AcGePoint3d& facePoint, const AcGePoint3d& dirPoint);
    EntityList MakeCave(); // cuts them; gives the outlines of the panes in them
    ResbufList CavePrepareXData() const;

    // Mill caves: milled grooves (kind 0) and decorative lines
    bool HaveMillCave() const override;
    bool HaveDecoLine() const;
    std::vector<tagMillCaveData> storedMillCaves() const;
    std::vector<tagMillCaveData>& editMillCaves();
    void MakeMillCave();
    ResbufList MillCavePrepareXData() const;

    // Grain mark
    void SetTMarkState(bool on) { tmarkOn = on; }
    void SetTMarkData(const tagTextureMark& mark) { tmark = mark; }
    void GetTMarkData(tagTextureMark& mark) const { mark = tmark; }
    ResbufList TMarkPrepareXData() const;
    bool TMarkReadXData(const AcDbObject& entity); // false: damaged

    // Boards that may touch this one without being reported
    void AssignNormalInterfereBds(const AcDbObjectIdArray& boards);
    void AddNormalInterfereBds(const AcDbObjectIdArray& boards);
    void GetNormalInterfereBds(AcDbObjectIdArray& boards) const;
    ResbufList InterferePrepareXData() const;
    bool InterfereReadXData(const AcDbObject& entity);

    // Notes where the board stands in its furniture before that is first taken apart, and puts it back.
    void RecordOrgForAssemble();
    virtual void PullApart(const AcGeVector3d& way);
    void RestoreFromAssemble();
    static bool isPulledApart(AcDbObjectId board); // and not put back yet

    // What is cut through it from one large face to the other: worked out once until the next rebuild, since
    // every fitting asks for it.
    const std::vector<BoardOpening>& openings();

    // For boards that open and doors that can be turned round. The axis of one that turns stays at its edge
    // when the board gets another size or place; the hinges of an open one hold it where they are.
    virtual void open() {}
    virtual void close();
    virtual void SetOpenDir(Kiv::DoorOpenStyle) {}
    bool SetShift(double amount); // reads the board anew and stores how far it stands open
    void leaveOpenAxis();         // before it is rebuilt as a piece, which may be the end without hinges
    virtual void Mirror_LeftRight(const AcGePoint3d&, const AcGeVector3d&) {}

    // Temporary graphics in world coordinates. Colour 0, or false, takes them away.
    void GrDraw_Face(int edge, bool reverse, int colour);       // an arrow along an edge
    void GrDraw_Cords(bool letters, bool thickness, bool show); // the axes, named X Y Z or L W
    void GrDraw_Contour(bool show);                             // the box of the board
    void GrDraw_ForEditing(bool show); // edge numbers, top face and axes, of which the editor's rows speak
    void GrdrawFaceOrEdge(int face, const AcGePoint3d& e1, const AcGePoint3d& e2, int colour);
    void GrdrawSixFaceCords(int face, int arrowColour, int letterColour); // the axes of a face

    void PrepareDataForPlanDraw(std::unique_ptr<tagDataForPlane>& data, std::vector<tagHole>& holes,
                                BandSections& bands, std::array<double, 4>& widths) override;

    void describe(Workpiece& piece) override;

    std::vector<AttributeRow> attributeRows() override;
    void PrepareDataForAttrib(CAttributeDlg& editor) override;
    void Attribute() override;

    // For other modules; nothing here calls these.
    void GetBdStyle(Kiv::Board_Style& style, tagBoardStyleData& data) const;
    void GetContourOffsetEx(AcDbObjectId& line); // unbandedOutline() as a new entity
    // As face(), pickOutlineFace() and caveFace(): the origin, points along and across the face, and one on
    // its outer side
    bool GetFaceNoCords(int face, AcGePoint3d& origin, AcGePoint3d& xPoint, AcGePoint3d& yPoint,
                        AcGePoint3d& outPoint) const;
    bool GetRandomEdgeFace(bool erase, AcGePoint3d& origin, AcGePoint3d& xPoint, AcGePoint3d& yPoint,
                           AcGePoint3d& outPoint);
    bool GetCaveEdgeFaceCords(const AcGePoint3d& facePoint, const AcGePoint3d& dirPoint, AcGePoint3d& origin,
                              AcGePoint3d& xPoint, AcGePoint3d& yPoint, AcGePoint3d& outPoint, bool& onEdge);
    void ExtractCaveLineData() { caves = storedCaves(); }
    void GetCaveData(std::vector<tagBDCaveData>& list) const { list = caves ? *caves : storedCaves(); }
    void AppendCaveLineAndData(const std::vector<tagBDCaveData>& list) {
        std::ranges::copy(list, std::back_inserter(editCaves()));
    }
    void DeleteCaveLines() { caves.reset(); }
    void ExtractMillCaveData() { millCaves = storedMillCaves(); }
    void GetMillCaveArray(std::vector<tagMillCaveData>& list) const {
        list = millCaves ? *millCaves : storedMillCaves();
    }
    void AppendMillCaveArray(const std::vector<tagMillCaveData>& list) {
        std::ranges::copy(list, std::back_inserter(editMillCaves()));
    }
    void DeleteMillCaveLines() { millCaves.reset(); }
    enum RelativePosition : int { InFront = 1, Behind = 2, Overlapping = 3, NotParallel = 4 };
    RelativePosition RelativePosWith(const Board& other) const; // of this board, seen from the other
    bool GetSealHeight(int index, double& height);              // of a segment, counted from 0
    bool EdgeValueSame(int segment1, int segment2) const;
    void ModifyArcNum(); // with a dialog; rebuilds the board

    Kiv::Board_Style style = Kiv::Board_Style::Rectangle;
    tagBoardStyleData styleData; // the object of the style is in force, the others wait for being chosen

    // Edited lists, taken as they are by the next rebuild. Without one it takes the stored ones.
    std::optional<std::vector<tagBDCaveData>> caves;
    std::optional<std::vector<tagMillCaveData>> millCaves;

    AcDbObjectIdArray normalInterfereBds;

    // The rectangle of the outline without edge bands, within L x W
    struct ContourOffset {
        double x = 0;
        double y = 0;
        double length = 0;
        double width = 0;
    } contourOffset;

protected:
    // Take a curve that the user picked as the board's outline or section, laid into its frame; the curve
    // itself stays. An existing board keeps its frame where it can (`modify`), a new one gets it from there.
    bool ChangeContourLine(AcDbObjectId curve, bool modify);
    bool ChangeSection(AcDbObjectId curve, bool modify);
    // For a style that needs a curve or a drawing of the library: asks for it and takes it. False when the
    // user cancels.
    bool PickShape(bool modify);

private:
    // Without their lines; nothing when the list is damaged.
    std::optional<std::vector<tagBDCaveData>> CaveReadXData(const AcDbObject& entity) const;
    std::optional<std::vector<tagMillCaveData>> MillCaveReadXData(const AcDbObject& entity) const;
    // The caves of a board that was read go with its object, which may make a copy. An object that makes
    // several boards gives none the caves that somebody cut into the one before.
    AcDbObjectId caveHolder() const { return readFrom.isNull() ? id : readFrom; }
    AcDbObjectId readFrom;
    std::shared_ptr<const std::vector<BoardOpening>> knownOpenings;

    std::vector<ResbufList> OtherDataLists() const; // without the caves, which are read only when needed
    double userScale(const AcDbObject& entity) const;
    bool isOpenAtHinges() const;
    void takeAxisAlong();
    bool rebuildShut();
    void RestoreAngles(double scale);
};
