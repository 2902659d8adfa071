/*
 * Builds and checks the controls for the kind of motion and the two points of its axis. A click on
 * a radio button writes the kind straight into the caller's `motion` and turns the axis fields on
 * or off. motionControls must have filled `axis` before isAxisGiven can check the expressions.
 */
#include "kivparam/dialogs/motion_page.h"

#include "platform/dialogs/messages.h"

namespace {

constexpr int kFixed = 1005, kTurns = 1476, kSlides = 1475;
// In the order x1, y1, z1, x2, y2, z2; motionControls picks them by place.
constexpr ExpressionIds kAxisFields[] = {{1477, 1526}, {1439, 1012}, {1574, 1013},
                                         {1008, 1014}, {1440, 1015}, {1576, 1016}};

} // namespace

MotionPage::MotionPage(int number, const QString& title, Kiv::MobileStyle& motion)
    : Dialog(number, title), motion(motion) {}

Control MotionPage::motionControls(const QString& system, PointExpression& first, PointExpression& second,
                                   ParamList& parameters) {
    using enum Kiv::MobileStyle;
    const auto kindButton = [&](int id, const QString& text, Kiv::MobileStyle style) {
        return radio(id, text, kind).onChange([this, style] { kindChosen(style); });
    };
    const auto field = [&](int place, const QString& caption, QString& expression) {
        // The entry refers to the stored expression, so the points must outlive the page.
        axis.push_back({kAxisFields[place].edit, expression});
        return expressionRow(*this, caption, kAxisFields[place], expression, parameters);
    };
    return column(row(kindButton(kFixed, "靜止", Fixed), kindButton(kTurns, "旋轉", Turns),
                      kindButton(kSlides, "滑動", Slides)),
                  group(QString("運動軸第一點在%1坐標系中的位置").arg(system), field(0, "x1", first.x),
                        field(1, "y1", first.y), field(2, "z1", first.z)),
                  group(QString("運動軸第二點在%1坐標系中的位置").arg(system), field(3, "x2", second.x),
                        field(4, "y2", second.y), field(5, "z2", second.z)),
                  label("運動軸的位置坐標可以是含運算符 + - * / ( ) 的參數表達式"));
}

void MotionPage::onInit() {
    using enum Kiv::MobileStyle;
    // A motion that is neither Fixed nor Turns shows as sliding.
    setChecked(motion == Fixed ? kFixed : motion == Turns ? kTurns : kSlides);
    enableAxis(motion != Fixed);
}

void MotionPage::kindChosen(Kiv::MobileStyle chosen) {
    motion = chosen;
    enableAxis(motion != Kiv::MobileStyle::Fixed);
}

bool MotionPage::isAxisGiven(const QString& owner) {
    const auto isEmpty = [this](ExpressionIds field) { return text(field.edit).isEmpty(); };
    if (motion == Kiv::MobileStyle::Fixed)
        return true;
    // An empty field is caught first, with its own message, so areComplete gets only filled ones.
    // The test reads the fields as typed, not the stored expressions.
    if (std::ranges::none_of(kAxisFields, isEmpty))
        return areComplete(*this, owner, axis);
    messageBox("必須給定滑動軸兩點的所有坐標值!");
    return false;
}

void MotionPage::enableKinds(bool on) {
    for (const int id : {kFixed, kTurns, kSlides})
        enable(id, on);
}

void MotionPage::enableAxis(bool on) {
    for (const ExpressionIds field : kAxisFields) {
        enable(field.edit, on);
        enable(field.button, on);
    }
}
