/*
 * Edits the strips of an opening on a picture drawn to scale. The caller sets the inner sizes
 * before it runs the dialog and afterwards reads the strips, their compartments and the settings
 * for the panels. The strips are kept in order of position, because the compartments are found by
 * going from one strip to the next. They all run in one direction, so that choice is locked while
 * there are any.
 */
#include "kivedit/carcass/backs/strip_layout_dialog.h"

#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "kivedit/carcass/backs/back_board_dialog.h"

namespace {

namespace LayoutId {
enum { Horizontal = 1005, Vertical = 1172 };
}

constexpr QColor kSetInColour{17, 240, 85};
constexpr int kTextLine = 12;

// Positions stand above the frame and set-ins below it, the size down the strip.
void labelVerticalStrips(const LayoutPainter& picture, const std::vector<tagBackBeltData>& strips) {
    const QRectF frame = picture.view.frame();
    picture.text(frame.topLeft(), "離左板:", Qt::AlignRight | Qt::AlignBottom, Qt::white);
    picture.text(frame.bottomLeft(), "左縮進:", Qt::AlignRight | Qt::AlignTop, kSetInColour);
    for (const tagBackBeltData& strip : strips) {
        // Strips are measured in the opening and text is placed in pixels, so the middle goes
        // through the view first.
        const QPointF middle = picture.view.toPixel(strip.box().center());
        picture.text({middle.x(), frame.top()}, kiv_FtoS(strip.position, 1), Qt::AlignBottom, Qt::white);
        picture.text({middle.x(), frame.bottom()}, kiv_FtoS(strip.setIn, 1), Qt::AlignTop, kSetInColour);
        const QStringList lines = {kiv_FtoS(strip.L, 1), "x", kiv_FtoS(strip.W, 1), "x",
                                   kiv_FtoS(strip.H, 1)};
        // Five lines at -24, -12, 0, 12 and 24 pixels, so the width stands on the middle of the
        // strip.
        for (int i = 0; i < lines.size(); ++i)
            picture.text(middle + QPointF(0, (i - 2) * kTextLine), lines[i]);
    }
}

// Positions stand left of the frame and set-ins right of it.
void labelHorizontalStrips(const LayoutPainter& picture, const std::vector<tagBackBeltData>& strips) {
    // Three pixels on either side keep the numbers off the frame.
    const QRectF frame = picture.view.frame().adjusted(-3, 0, 3, 0);
    picture.text(frame.topLeft(), "離下板:", Qt::AlignRight | Qt::AlignBottom, Qt::white);
    picture.text(frame.topRight(), "左縮進:", Qt::AlignLeft | Qt::AlignBottom, kSetInColour);
    for (const tagBackBeltData& strip : strips) {
        const QPointF middle = picture.view.toPixel(strip.box().center());
        picture.text({frame.left(), middle.y()}, kiv_FtoS(strip.position, 1), Qt::AlignRight, Qt::white);
        picture.text({frame.right(), middle.y()}, kiv_FtoS(strip.setIn, 1), Qt::AlignLeft, kSetInColour);
        picture.text(middle, kiv_FtoS(strip.L, 1) + 'x' + kiv_FtoS(strip.W, 1) + 'x' + kiv_FtoS(strip.H, 1));
    }
}

} // namespace

CBackBeltLayDlg::CBackBeltLayDlg() : LayoutDialog(410, "布置背板加強條") {
    const auto direction = [this](int id, const QString& text) {
        return radio(id, text, m_Ver).onChange([this] {
            // The new direction must be stored before the layout is brought up to date, which goes
            // by it.
            updateData();
            layoutChanged();
        });
    };
    layoutPicture(640, 420, LayoutPainter::kGround);
    columns(column(direction(LayoutId::Horizontal, "水平布置 (&H)"),
                   direction(LayoutId::Vertical, "垂直布置 (&V)")),
            column(check(1035, "厚度相同(&T)", m_sameh).onChange([this] {
                askForAll(isChecked(1035), &tagBackBeltData::H, "背板加強條相同厚度", "厚度:");
            }),
                   check(1036, "相對左板縮進距離相同(&S)", m_sameback).onChange([this] {
                       askForAll(isChecked(1036), &tagBackBeltData::setIn, "相對左板縮進相同", "縮進:");
                   })),
            column(check(1179, "同時生成背板(&B)", withPanels).onChange([this] { askForPanels(); })));
    buttons(ok("確認"), cancel(), help("CBackBeltLayDlg"));
}

Remembered CBackBeltLayDlg::remembered() {
    return {"CBackBeltLayDlg", {{"m_sameh", m_sameh}, {"m_sameback", m_sameback}, {"m_Ver", m_Ver}}};
}

// The clear spaces before, between and after the strips. With strips of 60 at 160 and 380 in a
// span of 600 they are 0 to 160, 220 to 380 and 440 to 600. Spaces without width stay in the list,
// so that space i ends at strip i, as the building of the layout expects. Without strips there are
// none at all, and so no panels.
std::vector<QRectF> CBackBeltLayDlg::compartments() const {
    std::vector<QRectF> spaces;
    double start = 0;
    const auto endAt = [&](double end) {
        spaces.push_back(isVertical() ? QRectF(start, 0, end - start, m_InnerHeight)
                                      : QRectF(0, start, m_InnerWidth, end - start));
    };
    for (const tagBackBeltData& strip : strips) {
        endAt(strip.position);
        start = strip.position + strip.breadth();
    }
    if (!strips.empty())
        endAt(span());
    return spaces;
}

LayoutView CBackBeltLayDlg::view() const {
    // The margin leaves room for the numbers around the frame.
    return {.size = size(kPicture), .margin = 50, .opening = {m_InnerWidth, m_InnerHeight}, .closed = true};
}

void CBackBeltLayDlg::paint(const LayoutPainter& picture) const {
    // Panels are painted first, so that the strips lie on top of them.
    if (withPanels) {
        for (const QRectF& space : compartments())
            picture.fill(space, QColor(246, 86, 138));
    }
    for (int i = 0; i < std::ssize(strips); ++i)
        picture.part(strips[i].box(), i == m_Selected);

    // On the boards themselves: outside they would run into the numbers.
    const QRectF frame = picture.view.frame();
    picture.text({frame.center().x(), frame.top()}, "上板", Qt::AlignTop);
    picture.text({frame.center().x(), frame.bottom()}, "下板", Qt::AlignBottom);
    (isVertical() ? labelVerticalStrips : labelHorizontalStrips)(picture, strips);
}

// The numbers beside a strip select it too.
int CBackBeltLayDlg::partAt(QPointF point) const {
    // Only the coordinate in which positions are measured counts; the other is ignored, which lets
    // a click outside the frame hit a strip.
    const double along = isVertical() ? point.x() : point.y();
    const auto hit = std::ranges::find_if(strips, [along](const tagBackBeltData& strip) {
        // The end does not belong to the strip: where one strip ends at 220 and the next starts
        // there, 220 selects the next.
        return along >= strip.position && along < strip.position + strip.breadth();
    });
    return hit == strips.end() ? -1 : int(hit - strips.begin());
}

std::vector<LayoutDialog::Action> CBackBeltLayDlg::actions() {
    const auto asSelected = [this](Size size) {
        // The strip is looked up when the action runs, not when the menu is made. Its value is
        // passed as a copy, so overwriting the strips does not disturb it.
        return [this, size] { giveAll(size, strips[m_Selected].*size); };
    };
    return {{32792, "布置", Action::NoneSelected, [this] { addStrips(); }},
            {32794, "修改", Action::OneSelected, [this] { modifyStrip(); }},
            {32793, "刪除", Action::OneSelected, [this] { strips.erase(strips.begin() + m_Selected); }},
            {},
            {32797, "全部刪除", Action::NotEmpty, [this] { strips.clear(); }},
            {},
            {32795, "厚度全同", Action::OneSelected, asSelected(&tagBackBeltData::H)},
            {32796, "左縮進全同", Action::OneSelected, asSelected(&tagBackBeltData::setIn)}};
}

void CBackBeltLayDlg::layoutChanged() {
    // The lengths and positions of the strips hold for one direction only, so the other can be
    // chosen only once the list is empty.
    enable(LayoutId::Horizontal, strips.empty() || !isVertical());
    enable(LayoutId::Vertical, strips.empty() || isVertical());
    LayoutDialog::layoutChanged();
}

void CBackBeltLayDlg::addStrips() {
    constexpr double kBreadth = 60, kThickness = 10;
    // The first strip offered spans the opening: a vertical one is 60 wide and as high as the
    // clear space. Later ones copy the last strip in the list, apart from its position.
    tagBackBeltData offered{.L = isVertical() ? kBreadth : m_InnerWidth,
                            .W = isVertical() ? m_InnerHeight : kBreadth,
                            .H = kThickness,
                            .vertical = isVertical()};
    if (!strips.empty())
        offered = strips.back();
    offered.position = 0;

    CBackBeltDlg dialog(offered, span(), false);
    if (dialog.exec() != OK)
        return;
    for (tagBackBeltData strip : dialog.strips()) {
        // Where a size is shared, new strips take it from those already there: with strips 10
        // thick, one entered as 12 becomes 10. The very first strip has nothing to follow and
        // keeps its own sizes.
        for (Size size : strips.empty() ? std::vector<Size>() : sharedSizes())
            strip.*size = strips.front().*size;
        insertInOrder(strip);
    }
}

void CBackBeltLayDlg::modifyStrip() {
    CBackBeltDlg dialog(strips[m_Selected], span(), true);
    if (dialog.exec() != OK)
        return;
    const tagBackBeltData changed = dialog.strips().front();
    // A new position may change the order, so the strip is taken out and put in again.
    strips.erase(strips.begin() + m_Selected);
    for (Size size : sharedSizes())
        giveAll(size, changed.*size);
    insertInOrder(changed);
}

void CBackBeltLayDlg::insertInOrder(const tagBackBeltData& strip) {
    // A strip at the same position as another goes behind it.
    strips.insert(std::ranges::upper_bound(strips, strip.position, {}, &tagBackBeltData::position), strip);
}

// Pointers to the members that must be equal in all strips, so that callers can copy them without
// knowing which they are.
std::vector<CBackBeltLayDlg::Size> CBackBeltLayDlg::sharedSizes() const {
    std::vector<Size> sizes;
    if (m_sameh)
        sizes.push_back(&tagBackBeltData::H);
    if (m_sameback)
        sizes.push_back(&tagBackBeltData::setIn);
    return sizes;
}

void CBackBeltLayDlg::giveAll(Size size, double value) {
    for (tagBackBeltData& strip : strips)
        strip.*size = value;
}

void CBackBeltLayDlg::askForAll(bool wanted, Size size, const QString& title, const QString& label) {
    // Unticking a box leaves the strips as they are, and with no strips there is nothing to ask
    // for.
    if (!wanted || strips.empty())
        return;
    // The value of the first strip is offered. If the question is cancelled, the strips keep their
    // different values.
    if (double value = strips.front().*size; askNumber(title, label, value, 1))
        giveAll(size, value);
    repaint(kPicture);
}

void CBackBeltLayDlg::askForPanels() {
    // Brings withPanels up to date with the box before it is tested below.
    updateData();
    CBackBdDlg dialog;
    // Must be set before the dialog runs, since its onInit already goes by it.
    dialog.settingsOnly = true;
    // After a cancel the panels stay switched on, with the settings they had before.
    if (withPanels && dialog.exec() == OK)
        panels = dialog.insertion;
    layoutChanged();
}
