#pragma once

#include "kivoffice/screens/design/run_designer.h"

// Shows a draft from the front and lets the designer work on it: a click picks a segment or a layer, the
// right button opens its menu, a double-click repeats the last change there. After OK the draft is on face 1
// and begins and ends with a screen; after Cancel it is to be thrown away.
class KIVOFFICE_API CSlideBmp : public Dialog {
public:
    CSlideBmp(RunDraft& draft, const QString& designWay, bool productsOnly);

    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return !draft.hasSameDesign(before); }

private:
    void click(Mouse button, QPoint at);
    void openMenu();
    void editStyle();
    void undo();

    void refresh(); // after every change of the draft
    void showPick(ElevationPick pick);
    void fitScrollBar();
    Elevation elevation() const;

    RunDraft& draft;
    RunDesigner designer;
    const RunDraft before = draft;
    DraftHistory history;
    ElevationPick picked;
    int face = 0;     // 1: face 2
    int editMode = 0; // 1: layers
    int scrolled = 0;
};
