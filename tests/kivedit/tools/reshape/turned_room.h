#pragma once

#include "kivadd/model/board/general_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "tests/support/describe.h"
#include "tests/support/entity_sizes.h"
#include "tests/support/measures.h"
#include "tests/support/test_root.h"

// Furniture that is turned and stands far from the origin. The user's coordinate system is turned with it,
// and so are all points of the tests.
class TurnedRoom : public Installed {
protected:
    TurnedRoom() { kiv_Ucs3Point({7000, -3000, 250}, {7004, -2997, 250}, {6997, -2996, 250}); }

    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }
    static QString pick(AcDbObjectId entity) { return "$#" + entity.handle(); }
    static std::string text(const AcGePoint3d& p) {
        const auto number = [](double value) { return QString::number(std::round(value * 100) / 100 + 0.0); };
        return (number(p.x) + ',' + number(p.y) + ',' + number(p.z)).toStdString();
    }

    static AcDbObjectId board(const AcGePoint3d& at, const AcGeVector3d& length, const AcGeVector3d& width,
                              double thickness = kThick, const std::function<void(Board&)>& dress = {}) {
        GeneralBoard board;
        board.SetValue(length.length(), width.length(), thickness, at, at + length, at + width,
                       at + length.crossProduct(width).normal());
        if (dress)
            dress(board);
        EXPECT_TRUE(board.Rebuild());
        kiv_TransformById(board.id, ucsMatrix());
        return board.id;
    }
    // From x to x + 18, square through the usual shelf.
    static AcDbObjectId sideAt(double x) { return board({x, -50, -100}, kY * 700, kZ * 300); }

    static AcDbObjectId draw(const QString& script) {
        run(script);
        return drawing().lastEntity();
    }

    // "0,0,0 600,400,18"
    static std::string boxOf(AcDbObjectId id) {
        AcDbExtents box;
        AcDbObjectPointer<AcDbEntity>(id)->transformedCopy(ucsMatrix().inverse())->getGeomExtents(box);
        return text(box.minPoint) + ' ' + text(box.maxPoint);
    }

    // Runs a command, which must leave nothing behind wherever it is cancelled, and be one step of undo. A
    // command that repeats has done its work before its last answer.
    static QString perform(QStringList lines, bool repeats = false) {
        const auto before = describe(drawing());
        const AcGeMatrix3d system = ucsMatrix();
        const auto expectTidy = [&] {
            EXPECT_TRUE(drawing().highlightedEntities().empty());
            EXPECT_TRUE(temporaryVectors().empty());
            EXPECT_EQ(ucsToWorld({1, 2, 3}), system * AcGePoint3d(1, 2, 3));
            for (AcDbObjectId group : drawing().groups())
                EXPECT_TRUE(AcDbObjectPointer<AcDbGroup>(group)->selectable);
        };
        for (int answered = 1; answered < lines.size(); ++answered) {
            const QString script =
                lines.first(answered).join('\n'); // what is asked after its end is cancelled
            SCOPED_TRACE(script.toStdString());
            run(script);
            expectTidy();
            EXPECT_EQ(describe(drawing()), before);
        }
        const QString printed = run(lines.join('\n') + (repeats ? "\n<enter>" : ""));
        expectTidy();
        if (describe(drawing()) != before) {
            run("U");
            EXPECT_EQ(describe(drawing()), before);
            run("REDO");
        }
        return printed;
    }
};
