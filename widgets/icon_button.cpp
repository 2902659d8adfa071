#include "widgets/icon_button.h"

#include <QFile>
#include <QStyleOptionButton>
#include <QStylePainter>

namespace {

constexpr int kBorderMargin = 4, kTextMargin = 2;
constexpr int kHelpIcon = 754, kHelpIconSize = 16;

int middle(int room, int size) { return (room - size) / 2; }

} // namespace

CSXButton::CSXButton(const QString& caption, QWidget* parent) : QPushButton(caption, parent) {}

bool CSXButton::SetIcon(int id, int width, int height, const QString& module) {
    const QString file = QStringLiteral(":/%1/%2.svg").arg(module).arg(id);
    if (!QFile::exists(file))
        return false;
    image = QIcon(file);
    imageSize = {width, height};
    updateGeometry();
    update();
    return true;
}

QRect CSXButton::iconRect() const {
    const int x = text().isEmpty() ? middle(width(), imageSize.width()) : kBorderMargin;
    return {QPoint(x, middle(height(), imageSize.height())), imageSize};
}

QRect CSXButton::captionRect() const {
    const QSize caption = fontMetrics().size(Qt::TextShowMnemonic, text());
    const int before = image.isNull() ? 0 : kTextMargin + imageSize.width() + kBorderMargin;
    const int x = before + std::max(0, middle(width() - before, caption.width()));
    return {QPoint(x, middle(height(), caption.height()) - 1), caption};
}

QRect CSXButton::focusRect() const {
    constexpr int kSmall = 16, kInset = 3;
    const int side = std::min(width(), height());
    const int inset = side < kSmall ? side / 4 : kInset;
    return rect().adjusted(inset, inset, -inset, -inset);
}

QSize CSXButton::sizeHint() const {
    const int icon = image.isNull() ? 0 : imageSize.width() + kBorderMargin;
    return QPushButton::sizeHint() + QSize(icon, 0);
}

void CSXButton::paintEvent(QPaintEvent*) {
    QStyleOptionButton option;
    initStyleOption(&option);
    QStylePainter painter(this);
    painter.drawControl(QStyle::CE_PushButtonBevel, option);

    const int pushed = isDown() ? 1 : 0;
    if (!image.isNull())
        image.paint(&painter, iconRect().translated(pushed, pushed), Qt::AlignCenter,
                    isEnabled() ? QIcon::Normal : QIcon::Disabled);
    painter.drawItemText(captionRect().translated(pushed, pushed), Qt::AlignCenter | Qt::TextShowMnemonic,
                         palette(), isEnabled(), text(), QPalette::ButtonText);
    if (hasFocus() && isEnabled()) {
        QStyleOptionFocusRect focus;
        focus.initFrom(this);
        focus.rect = focusRect();
        painter.drawPrimitive(QStyle::PE_FrameFocusRect, focus);
    }
}

QPushButton* makeHelpButton(const QString& caption) {
    auto* button = new CSXButton(caption);
    button->SetIcon(kHelpIcon, kHelpIconSize, kHelpIconSize);
    return button;
}
