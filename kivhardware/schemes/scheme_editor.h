#pragma once

#include "kivhardware/schemes/scheme.h"
#include "platform/dialogs/dialog.h"

#include <optional>

// Lists the schemes and edits them. Opened for a joint, it offers the parameters of the current scheme, fits
// it to the joint, and doesn't let one through that is too long.
class CBiasDefDlg : public Dialog {
public:
    explicit CBiasDefDlg(std::optional<double> jointLength);

    void onInit() override;
    void onOk() override;
    // A joint only borrows them, and gives their parameters values of its own.
    bool hasUnsaved() const override { return !jointLength && schemes != schemesAtStart; }

    std::vector<CDiposeScheme> schemes, schemesAtStart;
    CDiposeScheme* scheme(); // the current one, or null
    bool equalEnds = true;   // it is fitted to the joint

private:
    void addScheme(CDiposeScheme proposal);
    void deleteScheme();
    void selectScheme(int index);

    void insertPosition(int row);
    void modifyPosition();
    void deletePosition();
    void takeParameter(int slot);
    void takeTypedParameter();

    void refresh();
    void showPositions();
    void showCurrentRow();
    void showParameters();
    void paintPreview(QPainter& painter, QSize area);
    void pickInPreview(QPoint point);

    const std::optional<double> jointLength;
    int currentScheme = -1, currentRow = -1;
    bool tooLong = false;
};
