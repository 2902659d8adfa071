#pragma once

#include "kivadd/model/board/furniture_board.h"
#include "kivedit/export.h"

// A board of a flat part drawing: an outline on a drawn sheet that carries a board's data. Another program
// draws them. The polyline is the part's entity, so a rebuild only writes the lists again.
//
// Its materials are those of the solid board that it was drawn from, as long as that one exists.
class KIVEDIT_API PlandrawBoard : public FurnitureBoard {
public:
    KIV_CLASS(PlandrawBoard, FurnitureBoard)
    PlandrawBoard();

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override;
    void exchange(ItemExchange& items);
    std::vector<ResbufList> OtherLists() const override;
    void PrepareObject() override {}
    bool Rebuild() override; // false without an entity

    // The item of a stored list that names the source; null in the list of any other part. It is plain text,
    // so copying has to be told of it.
    static resbuf* sourceItem(ResbufList& list);

    bool Is2dBoard() const override { return true; }
    bool IsRectangleStyle() const override { return false; }
    std::optional<Curve> outline() override;
    std::optional<Curve> fullSizeOutline() override; // however it is turned or mirrored on its sheet
    bool GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) override;
    double CaculateBoundArea() const override;
    bool GetAreaCircum(double& area, double& circumference) override;
    void GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) override;
    void takeTapeOffGluedEnds() override;

    void GetAsseArray(std::vector<tagDetailItem>& fittings, std::vector<tagDetailItem>& purchased) override;
    void SetAsseArray(const std::vector<tagDetailItem>& fittings,
                      const std::vector<tagDetailItem>& purchased) override;

    bool GetDataFromDlg() override { return false; }
    void ModifySealEdge() override {}
    bool GetMaterialInfoFromDlg() override;

    void Attribute() override;
    std::vector<AttributeRow> attributeRows() override;

    AcDbObjectId sourceBoard;
    std::vector<tagDetailItem> attachedFittings;
    std::vector<tagDetailItem> attachedPurchases;

private:
    std::unique_ptr<FurnitureBoard> OpenSource() const; // null unless it is a solid board
    void TakeSourceMaterial();
    void GiveMaterialToSource() const;
    bool Outline(int arcSteps, std::vector<AcGePoint3d>& points, std::vector<bool>& corners);
};
