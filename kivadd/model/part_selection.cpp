#include "kivadd/model/part_selection.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/primitive.h"
#include "platform/editor/selection.h"

static SelectionFilter partsThat(std::function<bool(AcDbObjectId)> wanted) {
    return {.applications = {"KIV_FURPART"}, .wanted = std::move(wanted)};
}

template <class... Kind> static SelectionFilter partsOf() {
    return partsThat([](AcDbObjectId id) {
        return (kiv_IsKivClassPart(id, Kind::GetThisClass(), Kiv::ClsDerived::KindOf) || ...);
    });
}

static SelectionFilter filterOf(Kiv::ssgetType type) {
    switch (type) {
    case Kiv::ssgetType::Any:
        return {};
    case Kiv::ssgetType::Part:
        return partsThat({});
    case Kiv::ssgetType::FurnitureBoard:
        return partsOf<FurnitureBoard>();
    case Kiv::ssgetType::Board:
        return partsOf<Board>();
    case Kiv::ssgetType::CurveBoard:
        return partsOf<CurveBoard>();
    case Kiv::ssgetType::BoardOrCurveBoard:
        return partsOf<Board, CurveBoard>();
    case Kiv::ssgetType::FrameBoard:
        return {.applications = {"BOARD_FRAME"}};
    case Kiv::ssgetType::Primitive:
        return partsOf<KivPrimitive>();
    }
    return partsThat([](AcDbObjectId) { return false; }); // a type that nobody knows
}

static bool selectFiltered(AcDbObjectIdArray& ids, const SelectionFilter& filter, bool wholeDrawing,
                           const QString& prompt) {
    if (wholeDrawing)
        ids = selectAll(filter);
    else
        acedSSGet(prompt, "不要選擇的物體:", filter, ids);
    return !ids.empty();
}

bool kiv_ssgetPart(AcDbObjectIdArray& ids, Kiv::ssgetType type, bool wholeDrawing, const QString& prompt) {
    return selectFiltered(ids, filterOf(type), wholeDrawing, prompt);
}

bool selectParts(AcDbObjectIdArray& ids, const std::function<bool(AcDbObjectId)>& wanted, bool wholeDrawing,
                 const QString& prompt) {
    return selectFiltered(ids, partsThat(wanted), wholeDrawing, prompt);
}

bool pickSingly(AcDbObjectIdArray& ids, Kiv::ssgetType type, const QString& prompt) {
    SelectionFilter filter = filterOf(type);
    filter.singly = true;
    return selectFiltered(ids, filter, false, prompt);
}

void kiv_GetAllObjByAppName(const QString& application, AcDbObjectIdArray& ids) {
    ids = selectAll({.applications = {application}});
}
