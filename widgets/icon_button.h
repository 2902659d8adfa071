#pragma once

#include <QIcon>
#include <QPushButton>

// A push button with an icon beside its caption, or alone in the middle. Every dialog's help button is one.
class Q_DECL_EXPORT CSXButton : public QPushButton {
public:
    explicit CSXButton(const QString& caption = {}, QWidget* parent = nullptr);

    // Icons have numbers: 754 is the help icon. A module's own lie in its folder pictures/. False, and no
    // icon, when there is no such one.
    bool SetIcon(int id, int width, int height, const QString& module = "widgets");

    // Where things are drawn while the button isn't pressed.
    QRect iconRect() const;
    QRect captionRect() const;
    QRect focusRect() const;

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent*) override;

private:
    QIcon image;
    QSize imageSize{0, 0};
};

// For Dialog::setHelpButton().
Q_DECL_EXPORT QPushButton* makeHelpButton(const QString& caption);
