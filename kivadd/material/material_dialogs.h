#pragma once

#include <array>
#include <vector>

#include <QStringList>

#include "kivadd/export.h"
#include "kivadd/material/material_records.h"
#include "platform/dialogs/dialog.h"

// The dialogs in which a board gets its materials, its name and its kind of material.

// The two-step wizard for a board that exists only as sizes. False leaves both lists as they were.
KIVADD_API bool kiv_RectBdMatAssign(double L, double W, double T, std::vector<tagBoardMat>& layers,
                                    std::vector<tagEdgeMat>& edges);

// Name and number of a board that is being built. False leaves everything as it was.
KIVADD_API bool kiv_GetBoardInfo(double L, double W, double T, QString& name, QString& number,
                                 std::vector<tagBoardMat>& layers, std::vector<tagEdgeMat>& edges);

// Wood, glass, metal, plastic or mirror; the index is the value of Kiv::Board_MatStyle.
struct KIVADD_API CBoardMatTypeDlg : Dialog {
    int index = 0;

    CBoardMatTypeDlg();
};

// Picks a layer's material among those offered.
struct KIVADD_API CMatBdDlg : Dialog {
    std::vector<tagBdMaterial> offered;
    tagBdMaterial Data;
    std::array<double, 4> allowance{};
    bool typeGiven = false; // opens on the tab of Data's type, not on the one used last

    CMatBdDlg();
};

// Picks the edge band of a range of the outline among those offered.
struct KIVADD_API CMatEdgeDlg : Dialog {
    std::vector<tagBdMaterial> offered;
    tagEdgeMat Data;
    int vertexCount = 5; // the outline's vertices, the first one repeated at the end

    CMatEdgeDlg();
};

// Picks one text of a list; empty when none was selected.
struct KIVADD_API CSelectCurMatDlg : Dialog {
    QStringList texts;
    QString selected;

    CSelectCurMatDlg();
};
