#pragma once

#include "kivoffice/screens/model/fold_screen_base.h"
#include "kivoffice/screens/runs/centre_line.h"

// A whole run of screens of the regular series as one part. It stands along a centre line that the designer
// drew, and keeps a copy of it as the last entity of its block: that is how it learns where it was moved.
class KIVOFFICE_API FoldScreen : public FoldScreenBase {
public:
    KIV_CLASS(FoldScreen, FoldScreenBase)
    FoldScreen();

    bool InitData(const QString& style) override;
    // Takes a line or polyline of the drawing, with one plain screen on each of its pieces. False for another
    // entity.
    bool InitUnitsData(AcDbObjectId drawnLine);
    bool DesignUnitsData() override;
    void GetSegUnits(std::vector<SegUnit>& units) override; // none when the segments don't fit the line

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override;
    virtual void exchange(ItemExchange& items);
    void PrepareObject() override;
    std::vector<AttributeRow> attributeRows() override;

protected:
    virtual void MakeSegmentSolids(const PlanPoints& points, const ScrSegment& segment, double height);
    QStringList attributeLabels() const override;

private:
    bool IsSegNumValid(const CentreLine& line) const;
    void FitColumnWidths();
    std::vector<PlacedSegment> placeSegments();
    std::vector<double> CalcUnitHeights() const;
    void makeCover(const std::vector<PlacedSegment>& placed, const std::vector<double>& heights);

    std::optional<Curve> centreCurve; // where it lies in the world
};

// A run of a frame series: it has feet, rails between its panels and on top, and two faces that may differ.
class KIVOFFICE_API FoldScreen1 : public FoldScreen {
public:
    KIV_CLASS(FoldScreen1, FoldScreen)
    FoldScreen1();

    bool InitData(const QString& style) override;
    void exchange(ItemExchange& items) override;

protected:
    void MakeSegmentSolids(const PlanPoints& points, const ScrSegment& segment, double height) override;
    QStringList attributeLabels() const override;
};

// Asks for a centre line, lets the user design a run of that style on it, and builds it.
void DesignMultiUnitScreens(const QString& style);

// For other modules; nothing here calls these.

// Whether the screens among the entities are all of one style; says so when they aren't.
KIVOFFICE_API bool kiv_CheckFsIdArrayValid(const AcDbObjectIdArray& entities);
