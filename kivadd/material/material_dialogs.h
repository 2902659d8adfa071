#pragma once

#include "kivadd/export.h"
#include "kivadd/material/board_design.h"
#include "kivadd/material/board_outline.h"
#include "kivadd/shell/remembering_dialog.h"

#include <QIcon>
#include <QStringList>

#include <array>
#include <vector>

// The dialogs in which a board gets its materials, its name and its kind of material.

// The two-step wizard for a board that isn't drawn yet. False leaves both lists as they were.
KIVADD_API bool askForMaterials(const BoardOutline& outline, double T, std::vector<tagBoardMat>& layers,
                                std::vector<tagEdgeMat>& edges);
// The same for a rectangular one.
KIVADD_API bool kiv_RectBdMatAssign(double L, double W, double T, std::vector<tagBoardMat>& layers,
                                    std::vector<tagEdgeMat>& edges);

// Name and number of a board that is being built. False leaves everything as it was.
KIVADD_API bool kiv_GetBoardInfo(double L, double W, double T, QString& name, QString& number,
                                 std::vector<tagBoardMat>& layers, std::vector<tagEdgeMat>& edges);

// A dialog for a new board. Besides its own sizes it asks for what every board has.
class KIVADD_API BoardDesignDialog : public RememberingDialog {
public:
    using RememberingDialog::RememberingDialog;

    BoardDesign design;
    // Where the design's bands count from. A board of another outline takes them over by it.
    BoardOutline banded = BoardOutline::rectangle(1, 1);
    bool bandsAfterPicking = false; // the user wants bands on an outline that he is still to pick

protected:
    // For the bands, and for name and number, of a board whose sizes stand in these members.
    Control edgeButton(ControlId id, const double& L, const double& W, const double& H);
    Control informationButton(const double& L, const double& W, const double& H);
    // That of the board, as the dialog shows it; without points when it hasn't been picked yet.
    virtual BoardOutline outline(double L, double W, double H);
};

// What boards are made of, in the order of Kiv::Board_MatStyle
inline const QStringList kBoardMaterialKinds{"木質", "玻璃", "金屬", "塑料", "鏡子"};

struct KIVADD_API CBoardMatTypeDlg : Dialog {
    int matStyle = 0; // a Kiv::Board_MatStyle

    CBoardMatTypeDlg();
    void onOk() override;
};

// Picks a layer's material among those offered.
struct KIVADD_API CMatBdDlg : RememberingDialog {
    std::vector<tagBdMaterial> offered;
    tagBdMaterial Data;
    std::array<double, 4> allowance{};
    bool typeGiven = false; // opens on the tab of Data's type, not on the one used last

    CMatBdDlg();
    void onInit() override;
    void onOk() override;

private:
    Remembered remembered() override;
    void showTab();
};

// Picks the edge band of a range of the outline among those offered.
struct KIVADD_API CMatEdgeDlg : Dialog {
    std::vector<tagBdMaterial> offered;
    tagEdgeMat Data;

    // How many vertices the outline has, the repeated first one included.
    explicit CMatEdgeDlg(int vertexCount);
    void onInit() override;
    void onOk() override;

private:
    void showTab();
    void takeMaterial();
    void showSizes();

    bool isPlaned = false; // the timber that was chosen before a tape, to a thickness of its own
};

// Picks one text of a list; empty when none was selected.
struct KIVADD_API CSelectCurMatDlg : Dialog {
    QString selected;

    explicit CSelectCurMatDlg(const QStringList& texts);
};

// Materials in the report list of a dialog. The list has these eight columns, a width of 0 hides one.
struct MaterialColumn {
    enum { Name, Code, Type, Thickness, Factor, Price, Unit, Remark };
};
KIVADD_API std::vector<Column> kiv_BdMat_Columns(const std::array<int, 8>& widths);
// The icons of the material types; kiv_BdMat_Icon picks the one of a type.
KIVADD_API const std::vector<QIcon>& kiv_BdMat_PrepareImageList();
KIVADD_API QIcon kiv_BdMat_Icon(const QString& type);
KIVADD_API void kiv_BdMat_SetListItem(Dialog& dialog, ControlId list, int row, const tagBdMaterial& m);
// Takes a material back from its row; the group, which no column shows, stays as it was in m.
KIVADD_API void kiv_BdMat_GetItemData(const Dialog& dialog, ControlId list, int row, tagBdMaterial& m);
