#include "kivadd/model/motion.h"

#include "kivadd/model/own_group.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "platform/editor/answers.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"

namespace {

TemporaryUcs systemThrough(const AcGePoint3d& origin, const AcGeVector3d& x, const AcGeVector3d& y) {
    return {origin, origin + x.normal() * 100, origin + y.normal() * 100};
}

// Lets the user answer a drawing command's last question; gives what the command did to the part.
AcGeMatrix3d userAnswers(const QString& command, AcDbObjectId part) {
    const AcGeMatrix3d before = kiv_GetBlockTransformMatrix(part);
    acedCommand(command, {withOwnGroup(part), "", AcGePoint3d(), kPause});
    return kiv_GetBlockTransformMatrix(part) * before.inverse();
}

double letUserTurn(AcDbObjectId part, const AcGePoint3d& axis1, const AcGePoint3d& axis2,
                   const AcGePoint3d& zero) {
    const AcGeVector3d axis = (axis2 - axis1).normal();
    AcGeVector3d x = zero - axis1 - axis * axis.dotProduct(zero - axis1);
    x = x.length() > 1e-6 ? x.normal() : axis.perpVector();
    const AcGeVector3d y = axis.crossProduct(x);
    const TemporaryUcs ucs = systemThrough(axis1, x, y);
    acutPrintf("\n旋轉角:");
    const AcGeVector3d turned = userAnswers("ROTATE", part) * x;
    return std::atan2(turned.dotProduct(y), turned.dotProduct(x));
}

double letUserSlide(AcDbObjectId part, const AcGePoint3d& axis1, const AcGePoint3d& axis2) {
    const AcGeVector3d axis = (axis2 - axis1).normal();
    const TemporaryUcs ucs = systemThrough(axis1, axis.perpVector(), axis);
    const TemporaryOrtho ortho(true);
    const Measuring measuring([](double way) { return AcGePoint3d{0, way, 0}; });
    acutPrintf("\n滑動位移:");
    const AcGeVector3d way = userAnswers("MOVE", part) * axis1 - axis1;
    const double along = way.dotProduct(axis);
    if ((way - axis * along).length() <= 1e-6 * std::max(1.0, way.length()))
        return along;
    MoveBoardEntity(part, -way);
    return 0;
}

} // namespace

double letUserOpen(AcDbObjectId part, const Motion& motion, const AcGePoint3d& zero) {
    if (motion.style == Kiv::MobileStyle::Fixed)
        return 0;
    return motion.style == Kiv::MobileStyle::Turns ? letUserTurn(part, motion.axis1, motion.axis2, zero)
                                                   : letUserSlide(part, motion.axis1, motion.axis2);
}

bool movePart(AcDbObjectId part, const Motion& motion, double amount) {
    if (motion.style == Kiv::MobileStyle::Fixed || std::abs(amount) < kClosed)
        return false;
    const AcGeVector3d axis = (motion.axis2 - motion.axis1).normal();
    if (motion.style == Kiv::MobileStyle::Turns)
        turnBoardEntity(part, motion.axis1, axis, amount);
    else
        MoveBoardEntity(part, axis * amount);
    return true;
}

bool askForMotion(Kiv::MobileStyle& style, AcGePoint3d& axis1, AcGePoint3d& axis2) {
    QString word;
    acedInitGet(kNoEmpty, "R S");
    if (acedGetKword("\n運動方式 - 旋轉<R>/滑動<S>:", word) != RTNORM)
        return false;
    AcGePoint3d from, to;
    if (acedGetPoint("\n運動軸上一點:", from) != RTNORM ||
        acedGetPoint("\n運動軸上另一點:", to, &from) != RTNORM)
        return false;
    if (from.distanceTo(to) <= 0) {
        acedAlert("兩點不能相同!");
        return false;
    }
    style = word == "R" ? Kiv::MobileStyle::Turns : Kiv::MobileStyle::Slides;
    axis1 = ucsToWorld(from);
    axis2 = ucsToWorld(to);
    return true;
}
