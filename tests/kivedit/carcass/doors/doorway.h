#pragma once

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/model/hardware.h"
#include "platform/editor/prompts.h"
#include "platform/solids/solids.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

// A grouped carcass with an opening from x = 18 to 818 and z = 18 to 1018; its front is y = 0, its depth 500.
// It stands turned and far from the origin, and the user has a coordinate system of his own. All measures are
// taken in the carcass's coordinates.
class Doorway : public Installed {
protected:
    Doorway() {
        run("NEW\nUCS\n3\n100,200,300\n@1,2,0\n@0,0,1");
        withAnswers("", [this] {
            // No two of them are drawn with the same axes.
            upper = addBoard({18, 500, 1018}, -kY * 500, kX * 800);
            lower = addBoard({18, 0, 0}, kX * 800, kY * 500);
            left = addBoard({18, 0, 0}, kZ * 1036, kY * 500);
            right = addBoard({818, 0, 0}, kY * 500, kZ * 1036);
            groupAll();
        });
    }

    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }
    static QString pick(AcDbObjectId entity) { return "$#" + entity.handle() + '\n'; }
    QString pickOpening() const { return pick(upper) + pick(lower) + pick(left) + pick(right); }

    AcDbObjectId addBoard(const AcGePoint3d& p0, const AcGeVector3d& L, const AcGeVector3d& W,
                          const QString& name = "板") const {
        return kiv_MakeBoard(name, L.length(), W.length(), kThick, place * p0, place * (p0 + L),
                             place * (p0 + W), place * (p0 + L.crossProduct(W).normal()), 0);
    }

    // The entities that a script adds to the drawing. What it prints is in `said`.
    AcDbObjectIdArray added(const QString& script) {
        const size_t before = drawing().entities().size();
        said = run(script).toStdString();
        const AcDbObjectIdArray all = drawing().entities();
        return {all.begin() + std::min(before, all.size()), all.end()};
    }
    AcDbObjectIdArray hinged(const QString& answers) {
        return added("inlay_door\n" + pickOpening() + "[138] " + answers + " OK");
    }

    // The lowest and the highest corner of an entity's solids; empty when it has none. Of a fitting, two
    // points of its frame.
    std::string box(AcDbObjectId entity) const {
        if (const auto fitting = openAs<HardWare>(entity))
            return text(place.inverse() * fitting->fix[0]) + ' ' + text(place.inverse() * fitting->fix[3]);
        const AcDbObjectPointer<AcDbBlockReference> reference(entity);
        AcDbExtents extents;
        bool any = false;
        for (AcDbObjectId id : kiv_RetrieveBlock(entity)) {
            if (const AcDbObjectPointer<AcDb3dSolid> solid{id})
                any = solid->transformedCopy(place.inverse() * reference->blockTransform())
                          ->getGeomExtents(extents);
        }
        return any ? text(extents.minPoint) + ' ' + text(extents.maxPoint) : "";
    }
    std::vector<std::string> boxes(const AcDbObjectIdArray& entities) const {
        std::vector<std::string> all;
        for (AcDbObjectId entity : entities)
            all.push_back(box(entity));
        std::erase(all, "");
        return all;
    }
    // How much of a board's core lies before each of some planes, which tells where something is cut out.
    std::vector<int> spread(AcDbObjectId entity) const {
        constexpr double kHalf = 5000;
        const AcGeMatrix3d toCarcass =
            place.inverse() * AcDbObjectPointer<AcDbBlockReference>(entity)->blockTransform();
        std::vector<int> volumes;
        for (const AcGeVector3d& way :
             {kX * (200 - kHalf), kY * (9 - kHalf), kY * (-200 - kHalf), kZ * (700 - kHalf)}) {
            const auto core =
                AcDbObjectPointer<AcDb3dSolid>(kiv_RetrieveBlock(entity).front())->transformedCopy(toCarcass);
            AcDb3dSolid before;
            before.createBox(2 * kHalf, 2 * kHalf, 2 * kHalf);
            before.transformBy(AcGeMatrix3d::translation(way));
            before.booleanOper(AcDb::kBoolIntersect, static_cast<AcDb3dSolid&>(*core));
            volumes.push_back(qRound(before.volume() / 7));
        }
        return volumes;
    }
    static std::string text(const AcGePoint3d& point) {
        const auto number = [](double value) { return QString::number(std::round(value * 100) / 100 + 0.0); };
        return (number(point.x) + ',' + number(point.y) + ',' + number(point.z)).toStdString();
    }

    // The items of a part's list from the name of this class on, without points and handles.
    static std::string stored(AcDbObjectId part, const QString& className) {
        const ResbufList& list = AcDbObjectPointer<AcDbEntity>(part)->xData("KIV_FURPART");
        QStringList texts;
        for (auto item = std::ranges::find(list, resbuf(XCode::Text, className)); item != list.end();
             ++item) {
            if (const auto* number = std::get_if<int>(&item->value))
                texts << QString::number(*number);
            else if (const auto* real = std::get_if<double>(&item->value))
                texts << kiv_FtoS(*real, 2);
            else if (item->code == XCode::Text)
                texts << std::get<QString>(item->value);
        }
        return texts.join(' ').toStdString();
    }

    static void open(AcDbObjectId door, const QString& answer) {
        run("openBd\n" + pick(door) + answer + "\n<esc>");
    }
    static void shut(AcDbObjectId door) { run("closeBd\n" + pick(door) + "<esc>"); }

    static AcDbObjectId groupAll() { return kiv_MakeKivGroup(drawing().entities(), "柜", false); }

    // Makes all that is drawn one piece of furniture, and goes on in its mirror image, in whose coordinates x
    // runs from right to left. Gives the images in the order of their originals.
    AcDbObjectIdArray mirrorFurniture() {
        groupAll();
        const AcDbObjectIdArray images = added("UCS\nW\nMIRROR\n" + pick(upper) + "0,0\n1,3\nN\nUCS\nP");
        place = AcGeMatrix3d::mirroring({}, {3, -1, 0}) * place;
        return images;
    }

    void saveAndOpen() { run("SAVEAS\n" + path("doors.dxf") + "\nNEW\nOPEN\n" + path("doors.dxf")); }

    static void expectNothingLeftOver() {
        EXPECT_TRUE(drawing().highlightedEntities().empty());
        EXPECT_TRUE(ucsToWorld({}).isEqualTo({100, 200, 300}));
        for (AcDbObjectId group : drawing().groups())
            EXPECT_TRUE(AcDbObjectPointer<AcDbGroup>(group)->selectable);
    }

    AcGeMatrix3d place = AcGeMatrix3d::translation({5000, 3000, 100}) * AcGeMatrix3d::rotation(2.2, kZ);
    AcDbObjectId upper, lower, left, right;
    std::string said;
};
