#pragma once

#include "kivadd/model/furniture_part.h"
#include "kivoffice/screens/model/screen_solids.h"
#include "platform/geometry/curves.h"

#include <optional>

// What all office screens have in common: sizes, segments with their products, the cover's section, and the
// rows of the attribute editor. A run along a centre line and a single unit derive from it.
//
// A screen's block ends with the section that the user drew for its cover, if he did, and one more entity:
//
//     void PrepareObject() override {
//         takeCoverSection();
//         solids().singleUnit(points, segments.front());
//         endBlockWith(std::make_unique<AcDbPoint>());
//     }
class KIVOFFICE_API FoldScreenBase : public FurniturePart, public ScreenSizes {
public:
    KIV_CLASS(FoldScreenBase, FurniturePart)
    FoldScreenBase();

    // Takes the name and the sizes of a style. False when there is none of that name.
    virtual bool InitData(const QString& /*style*/) { return true; }
    // Shows the design dialog. True when the screen took its result; it is not rebuilt.
    virtual bool DesignUnitsData() = 0;
    // Where the segments stand, one unit for each.
    virtual void GetSegUnits(std::vector<SegUnit>& units) = 0;

    // The design dialog and a rebuild: for the whole design, or only to assign products.
    virtual void FsModify();
    bool ModifyProductCode();
    // Asks for the cover's section where the style wants one that the user drew. Who cancels gets the usual
    // cover.
    void SelectOutCover();
    void Exchange2FacesData();
    // Draws "1" and "2" beside each segment, until the next redraw.
    void DisPlayFace1Face2();

    // The section of the cover is that of an entity or, inBlock, the one that a screen keeps. True when the
    // screen was to be rebuilt, and is.
    bool SetOutCoverType(int type, bool inBlock, AcDbObjectId line, bool rebuild);

    // For other modules; nothing here calls these. True as above.
    bool SetH(double value, bool rebuild) { return set(H, value, rebuild); }
    bool Setmelvation(double value, bool rebuild) { return set(elevation, value, rebuild); }
    bool SetBdDist(double value, bool rebuild) { return set(bdDist, value, rebuild); }
    bool SetGlassFrameThick(double value, bool rebuild) { return set(glassFrameThick, value, rebuild); }
    bool SetOutCoverThick(double value, bool rebuild) { return set(outCoverThick, value, rebuild); }
    bool SetInnerCoverThick(double value, bool rebuild) { return set(innerCoverThick, value, rebuild); }
    bool SetBottomCoverH(double value, bool rebuild) { return set(bottomCoverH, value, rebuild); }
    bool SetArcNum(int value, bool rebuild) { return set(arcNum, value, rebuild); }
    bool SetStripFlag(int value, bool rebuild) { return set(m_stripFlag, value, rebuild); }

    std::vector<ResbufList> OtherLists() const override { return {QuoPrepareXData()}; }

    void PrepareDataForAttrib(CAttributeDlg& editor) override;
    std::vector<AttributeRow> attributeRows() override;

    std::vector<ScrSegment> segments;
    std::vector<int> segNumPerDir; // how many of them stand on each piece of the centre line
    QString designWay;
    bool is3d;        // else it is only a mark in plan; a new screen follows the system parameters
    double baseZ = 0; // of the centre line
    bool productCodeMode = false; // the design dialog only assigns products
    bool noConnector = false, noGlassFrame = false;
    int curveDivisions = 12;                      // steps in an arc of the cover's section
    int keptInt1 = 0, keptInt2 = 1, keptInt3 = 1; // only stored

    std::optional<Curve> outCoverLine; // the section that the user drew for the cover

protected:
    // The labels of the rows that the attribute editor shows behind kind and name.
    virtual QStringList attributeLabels() const = 0;

    // The last step of FromObjectId: finds the cover's section and the products of the segments.
    void finishReading();

    // The steps of PrepareObject. Without its section a screen goes back to the built-in cover.
    void takeCoverSection();
    ScreenSolids solids() { return {*this, entities}; }
    void endBlockWith(std::unique_ptr<AcDbEntity> last); // which is hidden

private:
    void modifyCover();
    ResbufList QuoPrepareXData() const;
    void QuoReadXData();

    template <class Value> bool set(Value& member, Value value, bool rebuild) {
        member = value;
        return rebuild && Rebuild();
    }
};
