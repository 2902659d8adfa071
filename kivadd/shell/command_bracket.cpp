/*
 * Puts a command into one undo group in world coordinates, and selects parts for it.
 * CCadCommandStart opens the bracket when it is made and closes it when it goes out of scope.
 * kiv_UNDO_G and kiv_UNDO_E also begin and erase the library curves and share the Dynamic_Select
 * setting, so they belong in pairs. kiv_ssgetPart narrows a selection by application name first
 * and by class afterwards.
 */
#include "kivadd/shell/command_bracket.h"

#include "kivadd/model/board.h"
#include "kivadd/model/curve_board.h"
#include "kivadd/model/primitive.h"
#include "kivadd/shell/blocks.h"
#include "kivadd/shell/entity_helpers.h"
#include "kivadd/shell/part_factory.h"
#include "kivadd/shell/system_parameters.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <optional>

CCadCommandStart::CCadCommandStart() {
    kiv_UNDO_G();
    kiv_SETWCS();
}

// The coordinate system is put back while the undo group is still open, so that this change
// belongs to the same step.
CCadCommandStart::~CCadCommandStart() {
    kiv_SETPUCS();
    kiv_UNDO_E();
}

void kiv_UNDO_G() {
    acedCommand("UNDO", {"G"});
    beginLibraryCurves();
    // A single text in the drawing is enough to switch the setting off; kiv_UNDO_E then skips its
    // loop over the entities.
    if (!selectAll({.types = {"TEXT"}}).empty())
        systemParameters().Dynamic_Select = false;
}

// The empty answer accepts the command's default, the world system; "P" returns to the previous
// one.
void kiv_SETWCS() { acedCommand("UCS", {""}); }
void kiv_SETPUCS() { acedCommand("UCS", {"P"}); }

void kiv_UNDO_E() {
    eraseLibraryCurves();
    if (systemParameters().Dynamic_Select) {
        // Not only parts: a line picked by mistake lit up too.
        for (AcDbObjectId entity : AcDbDatabase::working().entities())
            kiv_highlightObj(entity, false);
    }
    acedCommand("redrawall");
    acedCommand("UNDO", {"E"});
}

// The classes that a type stands for; none where the application's name decides.
static std::vector<const RuntimeClass*> classesOf(Kiv::ssgetType type) {
    switch (type) {
    case Kiv::ssgetType::FurnitureBoard:
        return {&FurnitureBoard::GetThisClass()};
    case Kiv::ssgetType::Board:
        return {&Board::GetThisClass()};
    case Kiv::ssgetType::CurveBoard:
        return {&CurveBoard::GetThisClass()};
    case Kiv::ssgetType::BoardOrCurveBoard:
        return {&Board::GetThisClass(), &CurveBoard::GetThisClass()};
    case Kiv::ssgetType::Primitive:
        return {&KivPrimitive::GetThisClass()};
    // `Any` and `FrameBoard` end up here. kiv_ssgetPart takes the empty list as a sign that no
    // class has to be checked.
    default:
        return {};
    }
}

static SelectionFilter filterOf(Kiv::ssgetType type) {
    switch (type) {
    case Kiv::ssgetType::Any:
        return {};
    case Kiv::ssgetType::FrameBoard:
        return {.applications = {"BOARD_FRAME"}};
    default:
        return {.applications = {"KIV_FURPART"}};
    }
}

bool kiv_ssgetPart(AcDbObjectIdArray& ids, Kiv::ssgetType type, bool wholeDrawing, const QString& prompt) {
    constexpr size_t worthAMeter = 31;
    ids.clear();
    // Whatever the user's selection returns other than RTNORM counts as nothing selected, so no
    // partial list gets through.
    if (wholeDrawing)
        ids = selectAll(filterOf(type));
    else if (acedSSGet(prompt, "不要選擇的物體:", filterOf(type), ids) != RTNORM)
        ids.clear();

    const auto classes = classesOf(type);
    if (classes.empty())
        return !ids.empty();
    std::optional<ProgressMeter> meter;
    // The class check looks at the objects one by one; from 31 picked objects on, the user sees
    // its progress.
    if (!wholeDrawing && ids.size() >= worthAMeter)
        meter.emplace("正在過濾不需要的物體，請稍候", int(ids.size()));
    // An object stays if it fits one of the classes. KindOf lets derived classes pass too.
    std::erase_if(ids, [&](AcDbObjectId id) {
        if (meter)
            meter->step();
        return std::ranges::none_of(classes, [&](const RuntimeClass* kind) {
            return kiv_IsKivClassPart(id, *kind, Kiv::ClsDerived::KindOf);
        });
    });
    return !ids.empty();
}

void kiv_GetAllObjByAppName(const QString& application, AcDbObjectIdArray& ids) {
    ids = selectAll({.applications = {application}});
}
