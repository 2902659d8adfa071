/*
 * Draws single units and measures what came of them, for the tests of single units. drawUnit makes
 * a unit between two points and lets the caller change it before it is built. boxOf, onLayer and
 * volumeOf then read the drawing, so they tell what was drawn and not what the object holds.
 * Commands go in through type.
 */
#pragma once

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivoffice/screens/units/single_unit.h"
#include "platform/solids/solids.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

// Single units of the style "619": 50 thick, and 1173 high with their one panel.
class DrawnUnits : public Installed {
protected:
    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }
    // Places count from 1, like $1 and $2 in the scripts.
    static AcDbObjectId entity(int place) { return drawing().entities().at(place - 1); }
    // The lines of a script stand between semicolons.
    static QString type(QString lines) { return run(lines.replace(';', '\n')); }

    static AcDbObjectId drawUnit(
        const AcGePoint3d& start, const AcGePoint3d& end,
        const std::function<void(FoldScreen2&, ScrSegment&)>& change = [](auto&, auto&) {}) {
        FoldScreen2 screen;
        EXPECT_TRUE(screen.InitData("619"));
        ScrSegment& segment = screen.segments.front();
        // The width is kept apart from the two points, so it is set to match them. The change runs
        // after this and may replace both, as an arc needs.
        segment.width = start.distanceTo(end);
        segment.unit = {start, end};
        segment.product.type = "PF-12"; // or the design dialog would ask about it
        change(screen, segment);
        EXPECT_TRUE(screen.Rebuild());
        return screen.id;
    }

    // In whole millimetres.
    static std::string textOf(const AcGePoint3d& p) {
        return QString("%1,%2,%3").arg(qRound(p.x)).arg(qRound(p.y)).arg(qRound(p.z)).toStdString();
    }

    // Entities without extents add nothing to the box.
    static std::string boxOf(const AcDbObjectIdArray& ids) {
        AcDbExtents all;
        for (AcDbObjectId id : ids)
            if (AcDbExtents box; AcDbObjectPointer<AcDbEntity>(id)->getGeomExtents(box))
                all.addExt(box);
        return ids.empty() ? "nothing" : textOf(all.minPoint) + ' ' + textOf(all.maxPoint);
    }

    // Looks into the block of the part, so the entities stand in the block's own coordinates and
    // not where the part was moved to.
    static AcDbObjectIdArray onLayer(AcDbObjectId part, const QString& layer) {
        AcDbObjectIdArray ids = kiv_RetrieveBlock(part);
        std::erase_if(ids,
                      [&](AcDbObjectId id) { return AcDbObjectPointer<AcDbEntity>(id)->layer() != layer; });
        return ids;
    }

    static double volumeOf(const AcDbObjectIdArray& ids) {
        double sum = 0;
        for (AcDbObjectId id : ids)
            if (const AcDbObjectPointer<AcDb3dSolid> solid(id); solid)
                sum += solid->volume();
        return sum;
    }
};
