#pragma once

#include "kivadd/shell/remembering_dialog.h"

inline constexpr int kLargestBatch = 1000000;

struct OtherDrawing {
    int batch = 1;
    QString path;
};

// What the bill of materials counts, and where it goes.
class CDetailTblDlg : public RememberingDialog {
public:
    int m_batch = 1; // of the current drawing
    bool m_curdwg = true;
    bool m_excel = false;
    bool m_otherdwg = false;
    int m_num = 2; // blank rows
    bool inch = false;
    std::vector<OtherDrawing> drawings; // in the order of the list

    // Boards of part drawings are counted in the current drawing only, and go to a workbook only.
    explicit CDetailTblDlg(bool partDrawings);
    void onInit() override;
    void onOk() override;

private:
    Remembered remembered() override;
    void insertSorted(const OtherDrawing& drawing);
    void addDrawing();
    void changeBatch();
    void removeDrawing();

    const bool partDrawings;
};
