#pragma once

#include "kivedit/carcass/backs/back_opening.h"
#include "kivedit/carcass/backs/strip_dialog.h"
#include "kivedit/carcass/steps/layout_picture.h"

// The strips of one opening, all vertical or all horizontal, and the panels between them.
class CBackBeltLayDlg : public LayoutDialog {
public:
    CBackBeltLayDlg();

    bool isVertical() const { return m_Ver != 0; }
    // The clear spaces before each strip and behind the last; none without strips. Where strips overlap, the
    // size is negative.
    std::vector<QRectF> compartments() const;

    std::vector<tagBackBeltData> strips; // by rising position
    bool withPanels = false;
    Insertion panels;

private:
    using Size = double tagBackBeltData::*;

    Remembered remembered() override;
    LayoutView view() const override;
    void paint(const LayoutPainter& picture) const override;
    int partAt(QPointF point) const override;
    bool isEmpty() const override { return strips.empty(); }
    std::vector<Action> actions() override;
    void layoutChanged() override;

    double span() const { return isVertical() ? m_InnerWidth : m_InnerHeight; }
    void addStrips();
    void modifyStrip();
    void insertInOrder(const tagBackBeltData& strip);
    std::vector<Size> sharedSizes() const;
    void giveAll(Size size, double value);
    void askForAll(bool wanted, Size size, const QString& title, const QString& label);
    void askForPanels();

    int m_Ver = 1;
    bool m_sameh = true, m_sameback = true;
};
