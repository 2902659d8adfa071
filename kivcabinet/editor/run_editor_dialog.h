#pragma once

#include "kivcabinet/editor/cell_dialog.h"
#include "kivcabinet/editor/run_editing.h"

#include <optional>

// Edits a run in plan: the depths of its segments, its corners and its cells. The left button picks in the
// preview, the right one opens the menu. The run changes in place however the dialog ends, so give it a copy.
// `before` is the run that the user has if he cancels; none: the given one.
class KIVCABINET_API CCabinetSetDlg : public Dialog {
public:
    // To assign models, only the cells' products and price factors can be changed: no cell comes or goes.
    enum Form { Design, AssignModels };
    static constexpr int BACK = 100; // the user wants the outline dialog again

    explicit CCabinetSetDlg(GroundKitchenCabinet& run, Form form = Design,
                            const KitchenCabinet* before = nullptr);
    explicit CCabinetSetDlg(WallKitchenCabinet& run, Form form = Design,
                            const KitchenCabinet* before = nullptr);
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return !hasSameDesign(run, before); }

private:
    enum Id {
        Back = 1002,
        Preview = 1004,
        Segments = 1015,
        Corners = 1016,
        LeftEmpty = 1020,
        Depth = 1021,
        EarlierRunsThrough = 1030,
        LaterRunsThrough = 1031,
        Diagonal = 1032,
        CornerWidth = 1033,
        CornerWidthLabel = 1034,
        CellDialogPlace = 1042,
        CellText = 1150
    };

    CCabinetSetDlg(KitchenCabinet& run, Form form, const KitchenCabinet* before, RunHeights heights);
    Control depthGroup();
    Control cornerGroup();

    void refresh();
    void checkLengths();
    void checkTypedDepth();
    void askAboutExcess();
    void warnOfBlockedUnits();
    const CabinetCell* cellTooSmall() const;

    void showSegment();
    void takeDepth();
    void showCorner();
    void setCornerKind(int kind);

    void onPreviewClicked(Mouse button, QPoint at);
    void pick(QPoint at);
    void offerMenu();
    void addCell(int place);
    void modifyCell();
    std::optional<CabinetCell> askForCell(const CabinetCell& cell, bool isNew, double maxWidth);
    void deleteCell();
    void assignModel();
    void askForPriceFactor();

    KitchenCabinet& run;
    const KitchenCabinet before;
    const Form form;
    RunHeights heights;
    RunSelection current;
    int cornerKind = -1;
    bool depthTyped = false; // and not yet checked
    int blockedUnits = 0;    // of which the user knows
};
