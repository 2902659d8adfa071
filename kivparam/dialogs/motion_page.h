#pragma once

#include "kivadd/shell/part_kinds.h"
#include "kivparam/dialogs/expression_builder.h"
#include "kivparam/units/expressions.h"
#include "platform/dialogs/dialog.h"

// The last page of both wizards: whether a board or a unit turns or slides, and the two points of its axis.
class MotionPage : public Dialog {
protected:
    MotionPage(int number, const QString& title, Kiv::MobileStyle& motion);

    // `system` names the coordinate system in which the points are given.
    Control motionControls(const QString& system, PointExpression& first, PointExpression& second,
                           ParamList& parameters);
    void onInit() override;
    bool isAxisGiven(const QString& owner); // or not needed; says what is missing
    void enableKinds(bool on);
    void enableAxis(bool on);

private:
    void kindChosen(Kiv::MobileStyle chosen);

    Kiv::MobileStyle& motion;
    int kind = 0; // of the radio buttons
    std::vector<TypedExpression> axis;
};
