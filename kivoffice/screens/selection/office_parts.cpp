/*
 * Lets the user select screens or columns of one kind, by handing selectParts a test on the class
 * of each entity.
 */
#include "kivoffice/screens/selection/office_parts.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivoffice/screens/columns/column.h"
#include "kivoffice/screens/runs/fold_screen.h"
#include "kivoffice/screens/units/single_unit.h"

static bool isOfficePart(AcDbObjectId id, KivOffice::ssgetType kind) {
    switch (kind) {
    case KivOffice::ssgetType::FoldScreen:
        // A FoldScreen1 isn't taken here, though it derives from FoldScreen.
        return isExactly<FoldScreen>(id);
    case KivOffice::ssgetType::FoldScreen1:
        return isExactly<FoldScreen1>(id);
    case KivOffice::ssgetType::FoldScreen2:
        return isExactly<FoldScreen2>(id);
    case KivOffice::ssgetType::FsColoum:
        return kiv_IsKivClassPart(id, FsColoum::GetThisClass(), Kiv::ClsDerived::KindOf);
    case KivOffice::ssgetType::FsUnitDesignBase:
        return kiv_IsKivClassPart(id, FsUnitDesignBase::GetThisClass(), Kiv::ClsDerived::KindOf);
    }
    // Reached only by a value outside the enumeration, as each kind returns above.
    return false;
}

bool kiv_Office_ssgetPart(AcDbObjectIdArray& ids, KivOffice::ssgetType kind, bool wholeDrawing,
                          const QString& prompt) {
    return selectParts(
        ids, [kind](AcDbObjectId id) { return isOfficePart(id, kind); }, wholeDrawing, prompt);
}
