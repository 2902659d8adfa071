#pragma once

#include "kivoffice/screens/model/fold_screen_base.h"

// A screen that is a part of its own, and is joined to the next by a column.
class KIVOFFICE_API FsUnitDesignBase : public FoldScreenBase {
public:
    KIV_CLASS(FsUnitDesignBase, FoldScreenBase)

    void GetSegUnits(std::vector<SegUnit>& units) override;
    SegUnit GetSegUnitData() const { return segments.empty() ? SegUnit() : segments.front().unit; }

    // From the floor, with the feet.
    virtual double GetTotalHeight() const = 0;
    virtual double GetHeightAt(const AcGePoint3d& place) const = 0;
};

// One straight or curved segment of the frame series. It stays with its start: its end follows from the
// width. A mirrored one is read as it stands in the drawing, with its faces exchanged and its arc turning the
// other way.
class KIVOFFICE_API FoldScreen2 : public FsUnitDesignBase {
public:
    KIV_CLASS(FoldScreen2, FsUnitDesignBase)
    FoldScreen2();

    bool InitData(const QString& style) override;
    void InitUnitsData() { segments = {ScrSegment(1000, kFirstLayerHeight)}; }
    void InitSegNumPerDir() { segNumPerDir = {int(segments.size())}; }
    void CopyStyleValues(const ScreenSizes& source) { ScreenSizes::operator=(source); }

    bool DesignUnitsData() override;
    void FsModify() override;
    // Rebuilds the unit with the sizes, and the segment with its shape, from a design. The unit keeps its own
    // kind of cover, its start and the direction in which it leaves there.
    void refit(const ScreenSizes& sizes, ScrSegment designed);

    double GetTotalHeight() const override { return getUnitheight(segments.front()); }
    double GetHeightAt(const AcGePoint3d&) const override { return GetTotalHeight(); }

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override;
    void exchange(ItemExchange& items);
    void PrepareObject() override;
    bool RebuildData() override; // its columns follow its height

protected:
    static constexpr double kFirstLayerHeight = 1000; // of a new screen

    QStringList attributeLabels() const override;
};
