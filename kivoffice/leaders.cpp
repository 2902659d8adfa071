#include "platform/drawing/entity.h"
#include "platform/editor/selection.h"

// Dimensions, texts and leaders are hidden for a clean picture of the furniture.

namespace {

const SelectionFilter kAnnotations{.types = {"LEADER", "MTEXT", "TEXT", "DIMENSION"},
                                   .applications = {"QOR5_CUSTOMLEADER", "QOR5_SPECIALLEADER"},
                                   .typeOrApplication = true};

// The framework marks what it draws as a leader with one of its two applications, never with both.
bool isAnnotation(const AcDbEntity& entity) {
    return kAnnotations.types.contains(entity.dxfName()) ||
           entity.hasXData(kAnnotations.applications[0]) != entity.hasXData(kAnnotations.applications[1]);
}

void showAnnotations(const AcDbObjectIdArray& ids, AcDb::Visibility visibility) {
    for (const AcDbObjectId id : ids) {
        const AcDbObjectPointer<AcDbEntity> entity(id);
        if (entity && isAnnotation(*entity) && entity->visibility() != visibility)
            AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->setVisibility(visibility);
    }
}

} // namespace

void cmd_HideLeader() {
    const QString prompt = "\n請選擇標注、引線:";
    if (AcDbObjectIdArray chosen; acedSSGet(prompt, prompt, kAnnotations, chosen) == RTNORM)
        showAnnotations(chosen, AcDb::kInvisible);
}

void cmd_ShowLeader() { showAnnotations(selectAll(kAnnotations), AcDb::kVisible); }
