#pragma once

#include "kivadd/shell/remembering_dialog.h"
#include "kivedit/materials/material_list.h"

// Which paints and glues go on which surfaces: "PGlueSet.dat". An assignment is a paint or glue whose group
// names its target, such as "所有面材使用的油漆".
void ReadPaintGlueAssignFile(std::vector<tagBdMaterial>& assignments);
bool WritePaintGlueAssignFile(const std::vector<tagBdMaterial>& assignments, // false after a message
                              const std::vector<tagBdMaterial>& atStart);

// The options of the price list.
class CMatAssignPaintGlueDlg : public RememberingDialog {
public:
    enum Style { Uniform, ByFaceMaterial, ByMaterial };

    // Also those of targets that this style or these boards don't have.
    std::vector<tagBdMaterial> assignments;
    int m_AssignStyle = ByFaceMaterial;
    bool m_bUpdatePrice = false;
    bool inch = false;

    // The labels of the boards' face materials, and of their timber and bands.
    CMatAssignPaintGlueDlg(QStringList faceLabels, QStringList otherLabels);
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override;
    // Where one of these paints was given before, perhaps for another order; none when paints were changed
    // here.
    QStringList targetsFromBefore(const QStringList& paints) const;

private:
    // The half of the dialog for paint, or that for glue.
    struct Coating {
        QString type;
        QString ofBareBoards, ofTimber; // the two targets that paint and glue don't share
        int targets, list;
        MaterialList shown;
    };

    Remembered remembered() override;
    Control layOut(Coating& coating, const QString& title, Control choose, Control remove);
    QStringList targetsOf(const Coating& coating) const;
    void showTargets();
    void showAssigned(Coating& coating);
    void assign(Coating& coating);
    void takeBack(Coating& coating);

    std::vector<tagBdMaterial> assignmentsAtStart;
    QStringList faceLabels, otherLabels;
    Coating paint, glue;
};
