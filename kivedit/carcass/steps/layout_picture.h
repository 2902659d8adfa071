#pragma once

// Strips and sliding doors are laid out in a picture of their opening: the left button selects one, the right
// button opens a menu.

#include "kivadd/shell/remembering_dialog.h"

#include <QColor>
#include <QRectF>

// What a picture shows, in millimetres: x from the inner face of the left board, y upwards. The boards around
// the opening are drawn alike, however thick they are. Width and height are stretched each on its own.
struct LayoutView {
    static constexpr double kBoard = 30;

    QSize size;     // of the picture
    int margin = 0; // pixels left and right, for texts
    QSizeF opening;
    bool closed = false; // with a board above and one below

    QPointF toPixel(QPointF point) const;
    QRectF toPixels(const QRectF& box) const; // a box is given by its lower left corner and its size
    QPointF fromPixel(QPointF pixel) const;
    QRectF frame() const; // the opening with its boards, in pixels
};

// Painting in a view. Places of texts are pixels.
struct LayoutPainter {
    static constexpr QColor kGround{15, 123, 88}, kYellow{255, 255, 0};

    QPainter& painter;
    LayoutView view;

    void fill(const QRectF& box, QColor colour) const;
    void part(const QRectF& box, bool selected) const;
    // `side` is the side of the text that lies at the point: Qt::AlignRight | Qt::AlignTop hangs it to the
    // lower left. It is centred in a direction that isn't named.
    void text(QPointF at, const QString& text, Qt::Alignment side = {}, QColor colour = kYellow) const;
};

class LayoutDialog : public RememberingDialog {
public:
    using RememberingDialog::RememberingDialog;

    double m_InnerWidth = 0;
    double m_InnerHeight = 0;

protected:
    static constexpr int kPicture = 1001;

    struct Action {
        enum When { NoneSelected, OneSelected, NotEmpty };

        int id = 0; // 0 is a separator
        QString text = {};
        When offered = OneSelected;
        std::function<void()> run = {};
    };

    // The ground, the boards, the opening in this colour, the two clear sizes, "左板" and "右板" are painted
    // before paint() is called.
    Control layoutPicture(int width, int height, QColor opening);
    virtual void layoutChanged(); // drops the selection and paints anew; follows every action

    virtual LayoutView view() const = 0; // its size is size(kPicture)
    virtual void paint(const LayoutPainter& picture) const = 0;
    virtual int partAt(QPointF point) const = 0; // -1 for none
    virtual bool isEmpty() const = 0;
    virtual std::vector<Action> actions() = 0;

    int m_Selected = -1;

private:
    void paintAll(QPainter& painter, QColor opening) const;
    void offerActions();
};
