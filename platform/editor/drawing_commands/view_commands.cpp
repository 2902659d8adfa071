/*
 * Runs the commands for the coordinate system, the view, the axes icon and the menus, and hands
 * them out as a table of names and functions. A command asks through the prompts, then passes a
 * finished request on: a matrix to setUcs, a ViewChange or a menu choice to the input source.
 * Prompted points come in the current system, so they go through ucsToWorld before they enter a
 * matrix or a window. The two functions outside the namespace put out highlights and temporary
 * vectors.
 */
#include "platform/drawing/curve_entities.h"
#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/marks.h"
#include "platform/editor/output.h"
#include "platform/editor/point_text.h"
#include "platform/editor/ucs.h"
#include "platform/geometry/plane.h"

namespace {

// The system with this origin and X axis whose Z axis is as near as can be to the given one.
bool makeSystem(const AcGePoint3d& origin, const AcGeVector3d& x, const AcGeVector3d& z,
                AcGeMatrix3d& system) {
    // z needn't be perpendicular to x, so Z is worked out again from x and y. With x (2,0,0) and z
    // (1,0,1), y is (0,2,0) and Z becomes (0,0,1).
    const AcGeVector3d y = z.crossProduct(x);
    // Two equal points give a zero x; three points in a line give a zero z and with it a zero y.
    // `system` is left untouched then.
    if (x.isZeroLength() || y.isZeroLength())
        return false;
    system.setCoordSystem(origin, x.normal(), y.normal(), x.crossProduct(y).normal());
    return true;
}

bool askThreePoints(AcGeMatrix3d& system) {
    AcGePoint3d origin, onX, inPlane;
    if (!askPoint("\n新原點:", origin) || !askPoint("\nX 軸上的點:", onX, &origin) ||
        !askPoint("\nXY 平面上的點:", inPlane, &origin))
        return false;
    const AcGePoint3d from = ucsToWorld(origin);
    const AcGeVector3d x = ucsToWorld(onX) - from;
    // The third point only settles on which side of the X axis Y lies. With X along (1,0,0) and
    // that point at (5,-2,0) from the origin, Y becomes (0,-1,0) and Z (0,0,-1).
    return makeSystem(from, x, x.crossProduct(ucsToWorld(inPlane) - from), system);
}

// The plane of a curve: Z along its normal, X along its beginning.
bool askObject(AcGeMatrix3d& system) {
    AcDbObjectId id;
    if (acedEntSel("\n選擇物體:", id) != RTNORM)
        return false;
    AcDbObjectPointer<AcDbCurve> curve(id);
    AcGePlane plane;
    AcGePoint3d start;
    AcGeVector3d x;
    // The order matters: the curve must be open before it is asked, and `start` filled before the
    // derivative is taken there. The first failure ends the chain.
    return curve && curve->isPlanar(&plane) && curve->getStartPoint(start) &&
           curve->getFirstDeriv(start, x) && makeSystem(start, x, plane.normal, system);
}

void changeUcs() {
    const char* prompt = "\n坐標系 [新建(N)/三點(3)/物體(O)/前一個(P)/世界(W)] <世界>:";
    QString option;
    PromptResult result;
    // New only leads to the other options, so the same question comes again.
    do {
        acedInitGet(0, "New 3 Object Previous World");
        result = acedGetKword(prompt, option);
    } while (result == RTNORM && option == "New");

    if (option == "Previous" && result == RTNORM) {
        if (!restorePreviousUcs())
            reportFault("\n沒有前一個坐標系。");
        return;
    }
    // Begins as the current system, which a failed makeSystem doesn't change.
    AcGeMatrix3d system = ucsMatrix();
    // Holds for World and the default. The branches for 3 and Object replace it by whether their
    // own questions gave a system, while `result` goes on telling of the first prompt only.
    bool isKnown = isGiven(result);
    if (option == "3")
        isKnown = askThreePoints(system);
    else if (option == "Object")
        isKnown = askObject(system);
    else if (isKnown)
        system = {};
    if (!isKnown)
        result == RTCAN ? failCommand() : reportFault("\n坐標系沒有改變。");
    setUcs(system);
}

void changeView(const ViewChange& change) { inputSource().changeView(change); }

void lookFromAbove() {
    QString option;
    acedInitGet(0, "Current World");
    const PromptResult result = acedGetKword("\n平面視圖 [當前(C)/世界(W)] <當前>:", option);
    if (isGiven(result))
        changeView({.kind = ViewChange::Plan, .system = option == "World" ? AcGeMatrix3d() : ucsMatrix()});
}

void zoom() {
    // Taken as a raw answer, because one prompt accepts an option, a scale and a corner alike.
    const InputAnswer answer =
        nextAnswer({InputRequest::Point, "\n縮放 [全部(A)/範圍(E)/前一個(P)] 或比例 (0.9x) 或角點:"});
    AcGePoint3d first = answer.point, last;
    double factor;
    // Options are known by any beginning of their names in either case: "E" and "ext" both mean
    // Extents.
    const QString text = answer.text.toLower();
    if (answer.kind == InputAnswer::Escape)
        return;
    // Every text starts with an empty one, so without the check for emptiness a picked corner that
    // brings no text would count as All. Numbers are tried before points: "0.9x" and "0.9" both
    // give the factor 0.9, while zero and negative numbers fall through to the reading as a point.
    if (answer.kind == InputAnswer::Enter ||
        (!text.isEmpty() && (QString("all").startsWith(text) || QString("extents").startsWith(text))))
        changeView({.kind = ViewChange::Extents});
    else if (!text.isEmpty() && QString("previous").startsWith(text))
        changeView({.kind = ViewChange::Previous});
    else if (numberFromText(text.endsWith('x') ? text.chopped(1) : text, factor) && factor > 0)
        changeView({.kind = ViewChange::Scale, .factor = factor});
    else if (answer.kind != InputAnswer::Point && !pointFromText(text, first))
        rejectAnswer("\n請輸入選項、比例或角點。");
    else if (acedGetCorner("\n另一角點:", first, last) == RTNORM)
        changeView({.kind = ViewChange::Window, .first = ucsToWorld(first), .last = ucsToWorld(last)});
}

// The window always shows the axes, so only the answers are taken.
void showUcsIcon() {
    QString option;
    acedInitGet(0, "ON OFf All");
    // All is followed by the same question again, until another answer ends it.
    if (acedGetKword("\n坐標系圖示 [開(ON)/關(OFF)/全部(A)]:", option) == RTNORM && option == "All")
        showUcsIcon();
}

// There are two sets of menus, known by the names of their files: with the modules' menus, and without.
void loadMenu() {
    acedInitGet(kNoEmpty);
    QString name;
    if (acedGetString("\n菜單文件 [kiv.mnu/acad.mnu]:", name) != RTNORM)
        return;
    // The whole answer is compared, in small letters: "KIV.MNU" fits, a name with a folder before
    // it doesn't.
    const bool withModules = name.toLower() == "kiv.mnu";
    if (withModules || name.toLower() == "acad.mnu")
        inputSource().showModuleMenus(withModules);
    else
        reportFault("\n找不到菜單文件:" + name);
}

} // namespace

void putOutLights() {
    for (AcDbObjectId entity : drawing().highlightedEntities())
        acedRedraw(entity, kUnhighlight);
}

void putOutMarks() {
    putOutLights();
    clearTemporaryVectors();
}

std::vector<Command> viewCommands() {
    return {{{}, "UCS", changeUcs},       {{}, "UCSICON", showUcsIcon},
            {{}, "PLAN", lookFromAbove},  {{}, "ZOOM", zoom},
            {{}, "MENU", loadMenu},       {{}, "REDRAWALL", clearTemporaryVectors},
            {{}, "REGENALL", putOutMarks}};
}
