#pragma once

#include "kivoffice/screens/design/elevation.h"
#include "platform/dialogs/dialog.h"

// The two menus of the design dialog: what they offer for a pick, and what their entries do to the draft.
class RunDesigner {
public:
    struct Entry {
        MenuItem item;
        std::function<void()> act;
    };
    using Menu = std::vector<Entry>;

    RunDesigner(RunDraft& draft, bool singleUnits, bool productsOnly)
        : singleUnits(singleUnits), productsOnly(productsOnly), draft(draft) {}

    Menu menuFor(ElevationPick pick);
    // Does to this pick what the last entry with "雙擊復制" did to its own. False when that doesn't suit it.
    bool repeatOn(ElevationPick pick);

    const bool singleUnits; // they can be bent, but not added or removed
    const bool productsOnly;

private:
    Menu segmentMenu(int segment);
    Menu insertionEntries(int segment);
    Menu copyEntries(int screen);
    Menu productEntries(int screen);
    Menu stackEntries(int screen);
    Menu shapeAndFaceEntries(int screen);
    Menu layerMenu(int screen, int layer);

    std::optional<QSizeF> askSize(int screen) const;
    void resize(const std::vector<int>& screens, QSizeF size);
    void assignProduct(int screen);
    void stackLayers(const std::vector<int>& screens);
    void bend(int screen);
    double innerRadius(int screen) const;
    void insertLayerAbove(int screen, int layer);
    void changeLayer(int screen, int layer);
    void copyLayer(int screen, int layer);

    void armForScreens(std::function<void(int screen)> change);
    void armLayer(const ScrLay& layer);
    bool hasSeveralScreens() const { return draft.screens().size() > 1; }

    RunDraft& draft;
    std::function<void(ElevationPick)> armed;
    bool armedForLayers = false;
};
