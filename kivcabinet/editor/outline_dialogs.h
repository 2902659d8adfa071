#pragma once

#include "kivcabinet/editor/run_editing.h"
#include "platform/dialogs/dialog.h"

class Remembered;

// The first step in designing a run: its name, its heights and its board details. The run changes on OK.
// Show the same dialog again when the user comes back from the editor, so that the run's first name stays its
// own.
class KIVCABINET_API OutlineDialog : public Dialog {
public:
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return !hasSameDesign(run, before); }

protected:
    // `runTexts` are those of the run's project; an existing run is among them.
    OutlineDialog(int number, const QString& title, KitchenCabinet& run, QStringList runTexts, bool isNew);

    Control nameRow();
    void layOut(int pictureNumber, Control fields, int detailsButton);

    virtual void takeHeights() = 0;
    virtual void onDetailsChanged() {}

    const bool isNew;
    CabBoardDetail details;

private:
    bool hasGroundCorner() const { return run.kind == KitchenCabinet::Ground && !run.corners.empty(); }

    KitchenCabinet& run;
    const KitchenCabinet before;
    QStringList takenTexts;
    QString name;
};

// A new ground run begins with the heights and details of the last one.
class KIVCABINET_API CGrndCabOutlineDlg : public OutlineDialog {
public:
    CGrndCabOutlineDlg(GroundKitchenCabinet& run, const QStringList& runTexts, bool isNew);
    void onInit() override;

private:
    void takeHeights() override;
    void onDetailsChanged() override;
    Remembered remembered();

    GroundKitchenCabinet& run;
    double m_FootH = 0, m_TopExt = 0;
};

class KIVCABINET_API CWallCabOutlineDlg : public OutlineDialog {
public:
    CWallCabOutlineDlg(WallKitchenCabinet& run, const QStringList& runTexts, bool isNew);
    void onInit() override;

private:
    void takeHeights() override;

    WallKitchenCabinet& run;
    double topElevation = 0;
};
