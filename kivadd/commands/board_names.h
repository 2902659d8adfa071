#pragma once

#include "kivadd/export.h"
#include "platform/dialogs/dialog.h"
#include "platform/drawing/ids.h"

// One row of the list of boards, or several boards that are the same part.
struct KIVADD_API BdNameCodetag {
    AcDbObjectId id;
    QString name;
    QString code;
    QString specs;
    int count = 1;
    QString piece = {}; // what the workshop makes
    QString nameAtStart = name, codeAtStart = code;
};

// The list in which boards that are the same part get the same name, code and material. When it closes with
// PickBoards or Highlight, the caller lets the user pick `marked` in the drawing or shows them there, and
// opens the same dialog again.
class KIVADD_API CBdNameCodeDlg : public Dialog {
public:
    enum { PickBoards = 100, Highlight = 200 };

    CBdNameCodeDlg();
    void onInit() override;
    bool hasUnsaved() const override;

    std::vector<BdNameCodetag> boards;
    AcDbObjectIdArray marked;

private:
    const std::vector<BdNameCodetag>& shown() const { return merging ? merged : boards; }
    std::vector<size_t> selectedBoards() const; // in the merged list all that the row stands for
    void markSelected();
    void sort();
    void fill();
    void fillAgain(const QString& selectedKey);
    void sortBy(int column);
    void keepOneMergedRow();
    void changeClickedText();
    void changeText(QString BdNameCodetag::*text, bool (*ask)(QString& text));
    AcDbObjectId boardToShow(const std::vector<size_t>& selected) const;
    void assignMaterial();

    bool merging = false;
    std::vector<BdNameCodetag> merged;
    int mergedRow = -1; // the one that is selected
    int sortColumn = 0;
    bool ascending = true;
};
