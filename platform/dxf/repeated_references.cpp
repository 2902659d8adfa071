/*
 * Gives each further place of a grid of columns and rows a reference of its own, and counts the
 * places that had to be left out. Each copy is cloned from the first reference, moved into place
 * and added to the same groups. Whether the drawing can still be unfolded is asked once, after the
 * last grid, and if it can't, all copies are erased again.
 */
#include "platform/dxf/repeated_references.h"

#include "platform/drawing/drawing_data.h"
#include "platform/dxf/block_nesting.h"

qint64 repeatReferences(DrawingData& data, const std::vector<RepeatedReference>& repeated) {
    constexpr qint64 most = 100'000;    // whatever a file says
    constexpr int greatest = 1'000'000; // so that all can be added up
    constexpr double farthest = 1e50;
    AcDbDatabase& drawing = *data.drawing;
    AcDbObjectIdArray copies;
    qint64 missing = 0;
    for (const RepeatedReference& all : repeated) {
        const qint64 columns = all.across == 0 ? 1 : std::clamp(all.columns, 1, greatest),
                     rows = all.up == 0 ? 1 : std::clamp(all.rows, 1, greatest);
        const bool isNear = std::max(std::abs(all.across), std::abs(all.up)) < farthest;
        // The limit is shared by all grids of a call, and a grid is copied whole or not at all.
        if (!isNear || columns * rows > most - std::ssize(copies)) {
            missing += columns * rows - 1;
            continue;
        }
        const AcDbObjectPointer<AcDbBlockReference> first(all.first);
        // Takes over rotation and normal but no scale, so the spacing turns with the first
        // reference without being stretched.
        AcDbBlockReference unscaled;
        unscaled.rotation = first->rotation;
        unscaled.normal = first->normal;
        const AcGeMatrix3d axes = unscaled.blockTransform();
        const AcDbObjectIdArray groups = drawing.groupsOf(all.first);
        for (qint64 i = 1; i < columns * rows; ++i) {
            // With 3 columns, i = 4 gives column 1 of row 1.
            const AcGeVector3d way{all.across * double(i % columns), all.up * double(i / columns), 0};
            copies.push_back(drawing.deepClone({all.first}, first->ownerId())[0]);
            AcDbObjectPointer<AcDbEntity>(copies.back(), AcDb::kForWrite)
                ->transformBy(AcGeMatrix3d::translation(axes * way));
            for (AcDbObjectId group : groups)
                AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->append(copies.back());
        }
    }
    if (!copies.empty() &&
        !canBeUnfolded(data, data.blocksInUse([](const auto&) { return true; }), int(copies.size()))) {
        for (AcDbObjectId copy : copies)
            drawing.erase(copy);
        missing += std::ssize(copies);
    }
    return missing;
}
