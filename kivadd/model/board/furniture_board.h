#pragma once

#include "kivadd/boardshape/board_frame.h"
#include "kivadd/material/board_design.h"
#include "kivadd/material/board_outline.h"
#include "kivadd/model/board/board_records.h"
#include "kivadd/model/board/materials/frame_boards.h"
#include "kivadd/model/primitive.h"
#include "kivadd/shell/part_kinds.h"
#include "platform/geometry/curves.h"

class AcDbPolyline;
class BoardDesignDialog;
class Workpiece;
struct tagDataForPlane;

// A panel: what all boards share, whatever their outline.
//
// A board lies in its own frame, given by four points: the origin p0, and a point on each of the axes of
// length, width and thickness. Only the directions from p0 count; the sizes are L, W and H. Edges 1 to 4 and
// the faces on them follow the outline, 5 is the face at thickness H, 6 the one through p0:
//
//     p2 +------ 3 ------+
//        |               |
//        4     5 / 6     2
//        |               |
//     p0 +------ 1 ------+ p1
//
// Outlines are closed: the first point is repeated at the end. Their true corners are numbered from 0, and a
// range of edges from corner f to corner t covers the edges that begin at f, f+1, ... t-1; it may run on past
// the last corner, and f = t is the whole outline.
class KIVADD_API FurnitureBoard : public FurniturePart, public BoardFrame, public BoardMakeup {
public:
    enum Width : int { TextWidth = 19, SpecsWidth = 29 };

    KIV_CLASS(FurnitureBoard, FurniturePart)
    FurnitureBoard();
    ~FurnitureBoard() override;

    // What is set changes the object only.
    void setDesign(const BoardDesign& design);
    BoardDesign design() const { return {*this, name, partNo}; }

    // Size and place
    void setFrame(const BoardFrame& frame) { BoardFrame::operator=(frame); }
    virtual bool SetDimension(double L, double W, double H);
    bool GetDimension(double& L, double& W, double& H) const;
    void SetFourPoints(const AcGePoint3d& p0, const AcGePoint3d& p1, const AcGePoint3d& p2,
                       const AcGePoint3d& p3);
    void GetNetDim(double& L, double& W); // without the edge bands
    QString GetSpecs() override;          // the size as lists show it, by specsMode

    // How the board opens
    void SetMobileAxis(Kiv::MobileStyle style, const AcGePoint3d& point1, const AcGePoint3d& point2);

    // Outline: in board coordinates, as a curve (none when it isn't known) and as points, or as points in the
    // world. Marks tell true corners from points that only shape an arc.
    virtual std::optional<Curve> outline() = 0;
    virtual std::optional<Curve> fullSizeOutline() { return {}; } // as the board is cut; none of a bent one
    virtual bool GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners);
    virtual bool GetRandomContourVertex(std::vector<AcGePoint3d>& points, std::vector<bool>& corners);
    virtual bool GetRandomBdEdge(AcGePoint3d& start, AcGePoint3d& end); // the user steps through the edges
    virtual bool IsRectangleStyle() const = 0;
    // In square metres and metres; the first one is the area of the rectangle around the board.
    virtual double CaculateBoundArea() const = 0;
    virtual bool GetAreaCircum(double& area, double& circumference) = 0;
    virtual bool Is2dBoard() const = 0;                   // a board of a flat part drawing
    virtual bool hasBody() const { return !Is2dBoard(); } // of its own, which primitives can change
    // So all its edges want a band, as those of a door.
    virtual bool isSeenAllRound() const { return mobileStyle == Kiv::MobileStyle::Turns; }
    virtual bool HaveCave() const { return false; }
    virtual bool HaveMillCave() const { return false; } // a groove

    // Edge bands
    void SetSealEdgeInfo(const SealEdge_Data& data, bool rebuild);
    void GetSealEdgeInfo(SealEdge_Data& data) const;
    void takeBands(FurnitureBoard& other); // each on the same edge, as TakeMaterial()
    virtual BoardOutline bandedOutline();  // with its front; without points when it isn't known
    // After a change of the outline: bands and their materials stay on the edges where they were on the
    // former one. The user is told which have none any more. The second one also rebuilds the board; when
    // that fails, they count on the former outline again.
    void keepBands(const BoardOutline& former);
    bool rebuildKeepingBands(const BoardOutline& former);
    // For a new board, whose outline is known only now. False when the user cancels.
    bool finishBands(const BoardDesignDialog& dialog);
    virtual void ModifySealEdge(); // with the dialog
    virtual void GetFourSealWidth(double& w1, double& w2, double& w3, double& w4);
    void GetFourSealMatAndWidth(double& w1, double& w2, double& w3, double& w4, tagEdgeMat& mat1,
                                tagEdgeMat& mat2, tagEdgeMat& mat3, tagEdgeMat& mat4);

    // Materials: the layers from the front face to the back, and the bands of ranges of edges
    void SetMaterial(const std::vector<tagBoardMat>& layers, const std::vector<tagEdgeMat>& edges);
    void GetMaterial(std::vector<tagBoardMat>& layers, std::vector<tagEdgeMat>& edges) const;
    void TakeMaterial(FurnitureBoard& other);
    BoardMakeup materialOf(FurnitureBoard& other);       // what it would take
    void tellMisfit();                                   // when it isn't as thick as its sheets
    void TakeStripMaterial(const FurnitureBoard& other); // for a hollow core: that of the other's first strip
    void MaterialAssigned(bool& layers, bool& edges) const;
    virtual void GetDefaultEdgeMat(std::vector<tagEdgeMat>& edges); // fills an empty list, without bands
    virtual bool GetMaterialInfoFromDlg();                          // the wizard; rebuilds the board

    // Fittings. They know their boards, not the other way round, so a board asks the fitting module.
    AcDbObjectIdArray GetHardWare();
    AcDbObjectIdArray fittingsItCarries(); // the others travel with another board
    bool GetHoles();
    virtual bool RereadHardWare();
    void ShowHoles(); // as entities
    void DeleteHardWares();

    virtual void describe(Workpiece& piece); // for workpieceOf()
    // A bent board is described as if it lay flat: leads there from a place on it.
    virtual AcGeMatrix3d flattening(const AcGePoint3d&) const { return {}; }
    // What the grain mark says; neither of a board without one
    bool hasGrainAlongLength() const;
    bool hasGrainAlongWidth() const;

    // An end that is glued to another board's has no tape, whatever the user gave the board, and gets it when
    // it is free again. So only this object loses it, before the tape is counted or measured.
    virtual void takeTapeOffGluedEnds() {}

    // What the reports count
    bool GetEdgeMatLengthArray(std::vector<double>& lengths); // one for each edge material
    void GetEdgeMatList(std::vector<tagEdgeMat>& edges, QStringList& sizes);
    void UnionEdgeMatList(std::vector<tagEdgeMat>& edges, std::vector<int>& counts, QStringList& sizes);
    void UnionMatList(std::vector<tagBoardMat>& layers, std::vector<int>& counts); // adds to running lists
    void GetInfoForMaterialPriceList(const std::vector<tagBdMaterial>& paintAndGlue, int mode,
                                     tagBoardMatPriceList& list);
    virtual void GetAsseArray(std::vector<tagDetailItem>& fittings, std::vector<tagDetailItem>& purchased);
    virtual void SetAsseArray(const std::vector<tagDetailItem>&, const std::vector<tagDetailItem>&) {}

    // Temporary graphics; calling with false takes them away.
    virtual void GrDraw_PosFace(bool show);
    virtual void GrDraw_EdgeNo(bool show);

    virtual bool GetDataFromDlg() = 0; // fills a new board; true when it can be built

    // Primitives that change the core
    void AppendPrimitive(const KivPrimitive& primitive) { primitives.push_back(primitive); }
    void ClearPrimitive() { primitives.clear(); }
    AcDbObjectIdArray ExtractPrimitive(); // each as a part of its own; the board keeps its list
    void ExtractPrimBaseLine();           // reads the base lines of extrusions from the board's block

    virtual bool IsFrameBoard() const { return !frameLayers.empty(); }
    virtual void MakeGlassFrame() {} // part of a rebuild: what shows that a board is glass or a mirror

    bool FromObjectId(AcDbObjectId entity) override;
    // For a derived class. A version is 1 when the entity has no list of edges or materials: older releases
    // kept them among the items that the derived class reads.
    bool FromObjectId(AcDbObjectId entity, XDataReader& rest, int& edgeVersion, int& materialVersion);
    ResbufList PrepareXData() const override;
    void exchange(ItemExchange& items);

    // The board's other lists: the whole list to write, and a reader that begins after the version.
    ResbufList EdgePrepareXData() const;
    bool EdgeReadXData(XDataReader& list, int version);
    ResbufList MatPrepareXdata() const;
    bool MatReadXdata(XDataReader& list, int version);
    ResbufList FramePrepareXData() const;
    bool FrameReadXData(const AcDbObject& entity);

    std::vector<AttributeRow> attributeRows() override;

    // For other modules; nothing here calls these.
    // Plan drawings; the widths of the bands are those of the faces 1 to 4.
    virtual void PrepareDataForPlanDraw(std::unique_ptr<tagDataForPlane>& data, std::vector<tagHole>& holes,
                                        BandSections& bands, std::array<double, 4>& widths);
    bool GetFourPoints(AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3) const;
    void GetVector3d(AcGeVector3d& ex, AcGeVector3d& ey, AcGeVector3d& ez) const; // unit axes
    void GetMobileAxis(Kiv::MobileStyle& style, AcGePoint3d& point1, AcGePoint3d& point2) const;
    void GetStyleLineId(AcDbObjectId& line); // outline() as a new entity, which the caller erases
    double GetExtentVolume();
    bool GetBdCompositeMaterial(QString& text, int, int);
    void SetBoardMatType(Kiv::Board_MatStyle style) { matStyle = style; }
    void GetBoardMatType(Kiv::Board_MatStyle& style) const { style = matStyle; }
    // Round holes in the two large faces, in board coordinates
    void GetFaceABHolesPos(std::vector<AcGePoint2d>& centres, std::vector<double>& radii);
    bool GetDataForArrangemat(std::vector<BoardBaseMatData>& pieces); // appends what is to be sawn
    void SetBaseEdgeForPlanDraw(int l, int w) { baseEdgeL = l, baseEdgeW = w; }
    void GetBaseEdgeForPlanDraw(int& l, int& w) const { l = baseEdgeL, w = baseEdgeW; }

    Kiv::Board_MatStyle matStyle = Kiv::Board_MatStyle::Wood;

    Kiv::MobileStyle mobileStyle = Kiv::MobileStyle::Fixed;
    AcGePoint3d axis1;
    AcGePoint3d axis2;
    AcGePoint3d pivot;      // beside axis1: the line between them turns with the board
    BoardFrame frameOfAxis; // the board when it was read or got its axis, which goes with the nearest edge
    double shift = 0;       // how far the board stands open, radians or millimetres

    QString lengthCaption = "長"; // what the user calls the sizes
    QString widthCaption = "寬";
    QString text; // for derived classes; stored
    bool tmarkOn = false;
    tagTextureMark tmark;
    int specsMode = 0; // CBdSpecsTypeDlg::Mode
    QString specsText; // for the last two modes
    // The edges from which the workshop measures: 2 or 4 along the length, 1 or 3 along the width
    int baseEdgeL = 4;
    int baseEdgeW = 1;
    // The edge at the front of the furniture. A band that another board takes over goes from front to front.
    enum : int { kNoFront = 0, kUnknownFront = -1 };
    int frontEdge = kNoFront;

    std::vector<KivPrimitive> primitives;
    std::vector<tagOneLayerFrameData> frameLayers; // the core of a hollow-core board

    // As the fitting module last gave them; not stored
    AcDbObjectIdArray hardware;
    std::vector<tagHole> holes;

protected:
    // For the constructor of a class of boards that know their front; those of older drawings have this one.
    void storeFrontEdge(int edge);

    void SetRectangle(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) const; // an outline
    void PutOnGlassLayer(); // all entities that are seen

    // Combines the solids of `entities` with the primitives and puts their base lines into the board's block.
    void BoolOperWithPrimitive();
};
