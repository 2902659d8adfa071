#include "kivadd/model/part_selection.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/primitive.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <optional>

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

static bool selectFiltered(AcDbObjectIdArray& ids, const SelectionFilter& filter, bool wholeDrawing,
                           const QString& prompt) {
    ids.clear();
    if (wholeDrawing)
        ids = selectAll(filter);
    else if (acedSSGet(prompt, "不要選擇的物體:", filter, ids) != RTNORM)
        ids.clear();
    return !ids.empty();
}

bool selectParts(AcDbObjectIdArray& ids, const std::function<bool(AcDbObjectId)>& wanted, bool wholeDrawing,
                 const QString& prompt) {
    constexpr size_t worthAMeter = 31;
    if (!wholeDrawing)
        narrowSelection(wanted);
    selectFiltered(ids, filterOf(Kiv::ssgetType::Part), wholeDrawing, prompt);
    std::optional<ProgressMeter> meter;
    if (!wholeDrawing && ids.size() >= worthAMeter)
        meter.emplace("正在過濾不需要的物體，請稍候", int(ids.size()));
    std::erase_if(ids, [&](AcDbObjectId id) {
        if (meter)
            meter->step();
        return !wanted(id);
    });
    return !ids.empty();
}

bool kiv_ssgetPart(AcDbObjectIdArray& ids, Kiv::ssgetType type, bool wholeDrawing, const QString& prompt) {
    const auto classes = classesOf(type);
    if (classes.empty())
        return selectFiltered(ids, filterOf(type), wholeDrawing, prompt);
    const auto wanted = [&](AcDbObjectId id) {
        return std::ranges::any_of(classes, [&](const RuntimeClass* kind) {
            return kiv_IsKivClassPart(id, *kind, Kiv::ClsDerived::KindOf);
        });
    };
    return selectParts(ids, wanted, wholeDrawing, prompt);
}

void kiv_GetAllObjByAppName(const QString& application, AcDbObjectIdArray& ids) {
    ids = selectAll({.applications = {application}});
}
