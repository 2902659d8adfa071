#include "kivoffice/screens/selection/office_parts.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"

namespace {

// Classes are compared by their names, so those of the screens need not be known here.
bool isOfficePart(AcDbObjectId id, KivOffice::ssgetType kind) {
    using enum KivOffice::ssgetType;
    using enum Kiv::ClsDerived;
    static const struct {
        KivOffice::ssgetType kind;
        RuntimeClass named;
        Kiv::ClsDerived test;
    } kinds[] = {{FoldScreen, {"FoldScreen"}, Exactly},
                 {FoldScreen1, {"FoldScreen1"}, Exactly},
                 {FoldScreen2, {"FoldScreen2"}, Exactly},
                 {FsColoum, {"FsColoum"}, KindOf},
                 {FsUnitDesignBase, {"FsUnitDesignBase"}, KindOf}};
    return std::ranges::any_of(kinds, [&](const auto& row) {
        return row.kind == kind && kiv_IsKivClassPart(id, row.named, row.test);
    });
}

} // namespace

bool kiv_Office_ssgetPart(AcDbObjectIdArray& ids, KivOffice::ssgetType kind, bool wholeDrawing,
                          const QString& prompt) {
    return selectParts(
        ids, [kind](AcDbObjectId id) { return isOfficePart(id, kind); }, wholeDrawing, prompt);
}
