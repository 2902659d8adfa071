#pragma once

#include "kivadd/model/board/furniture_board.h"

// A board bent along a base line, which is the middle of its thickness. Its length is the length of the line.
// The board's block holds the line as its last entity.
class KIVADD_API CurveBoard : public FurnitureBoard {
public:
    KIV_CLASS(CurveBoard, FurnitureBoard)
    CurveBoard();

    bool GetDataFromDlg() override; // the line and the dialog
    void SetBaseLine(AcDbObjectId curve);
    bool CopyBaseLine(AcDbObjectId source, bool isBoard); // and rebuilds
    void GetLength();                                     // measures the base line
    // The frame that a base line gives: length along its start, width upwards.
    static bool GetFixCords(const Curve& line, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                            AcGePoint3d& p3);
    bool GetFixCords(AcDbObjectId curve, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3);
    // Points along one face, in world coordinates.
    void GetCurveLinePointArray(int unused, std::vector<AcGePoint3d>& points);

    bool ModifyBaseLine();
    void ModifyW();
    void ModifyH();

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override;
    void exchange(ItemExchange& items);
    std::vector<ResbufList> OtherLists() const override;
    void PrepareObject() override;
    bool Rebuild() override;
    void MakeGlassFrame() override;

    bool SetDimension(double L, double W, double H) override; // the length stays
    bool IsRectangleStyle() const override { return true; }
    bool Is2dBoard() const override { return false; }
    bool IsFrameBoard() const override { return false; }
    std::optional<Curve> outline() override { return baseLine; }
    double CaculateBoundArea() const override;
    bool GetAreaCircum(double& area, double& circumference) override;
    bool GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) override;
    bool GetRandomBdEdge(AcGePoint3d& start, AcGePoint3d& end) override;
    void GetDefaultEdgeMat(std::vector<tagEdgeMat>& edges) override;
    void GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) override;
    void PrepareDataForPlanDraw(std::unique_ptr<tagDataForPlane>& data, std::vector<tagHole>& holes,
                                BandSections& bands, std::array<double, 4>& widths) override;
    void GrDraw_PosFace(bool) override {}
    void GrDraw_EdgeNo(bool) override {}

    void describe(Workpiece& piece) override;
    AcGeMatrix3d flattening(const AcGePoint3d& place) const override;
    std::vector<AttributeRow> attributeRows() override;

    std::optional<Curve> baseLine;
};

// For other modules; nothing here calls these.
KIVADD_API AcDbObjectId kiv_MakeCurveBoard(const QString& name, double width, double thickness,
                                           AcDbObjectId baseLine);
