/*
 * Drives the CtmPropAssign command with scripted dialog answers and checks what it leaves on
 * solids, lines and block references. The fixture first fills the material files, from which parts
 * are priced. A test then appends an entity, sends its id through assign() or measured() and opens
 * it with part(), so that the expectations see what was stored with the entity. A null from part()
 * means that the entity holds no readable custom part. Entities are drawn in millimetres, while
 * volumes are in cubic metres and areas in square metres.
 */
#include "kivedit/custom_parts/custom_part.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/hooks.h"
#include "platform/drawing/part_hooks.h"
#include "platform/drawing/polygon_mesh.h"
#include "platform/solids/solids.h"
#include "tests/kivedit/carcass.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <numbers>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Printed for an entity that can't be measured and has no values yet. Once volume and area have
// been typed, the command opens without it.
const char* const kCannotMeasure = "此物體系統無法自動計算體積與表面積";

struct CustomParts : Installed {
    CustomParts() {
        // The columns are library, name, code, type, thickness, factor, price and note, so 松木方 has
        // factor 1.5 and costs 2000 per cubic metre.
        const QByteArray materials =
            "庫^松木方^SP^木方^20^1.5^2000^^\n庫^真皮^LE^面材^1^1^80^^\n"
            "庫^清漆^Q^油漆^^1^0.05^^\n庫^白膠^J^膠水^^1^2^^\n庫^刨花板^PB^刨花板^18^1^40^^\n";
        write("kivdat/material.pri", "Material Libary DataVersion=2\n" + materials);
        write("kivdat/CurMat.lib", "Current Material DataVersion=1\n" + materials);
        // The first unit is that of paint, the second that of glue. 清漆 is therefore priced by the
        // gram, at 100 grams to the square metre, and 白膠 by its area.
        write("kivdat/GlueUnit.dat",
              "Paint & Glue Unit DataVersion=1\n元/克\n元/平方米\n清漆^Q^油漆^^100^\n");
    }

    static AcDbDatabase& drawing() { return AcDbDatabase::working(); }
    static std::unique_ptr<KIV_CustomObj> part(AcDbObjectId id) { return openAs<KIV_CustomObj>(id); }

    static AcDbObjectId box(double x = 1000, double y = 500, double z = 18) {
        auto solid = std::make_unique<AcDb3dSolid>();
        solid->createBox(x, y, z);
        return drawing().append(std::move(solid));
    }
    static AcDbObjectId line() {
        return drawing().append(std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{100, 0, 0}));
    }
    // The pick answers the command's own prompt, so the answers start with the first dialog. They
    // may be empty where the command refuses the pick and opens none.
    static std::string assign(AcDbObjectId id, const QString& answers) {
        return run("CtmPropAssign\n" + picks({id}) + answers).toStdString();
    }
    // Accepts the dialog as it opens, which leaves volume and area to the measurement. It returns
    // the id so that the call can stand inside another.
    static AcDbObjectId measured(AcDbObjectId id) {
        assign(id, "[431] OK\n[message] yes");
        return id;
    }

    // The names set the number of rows, and the other columns are read at the same index, so a
    // column that gets out of step shows as a wrong row. The total is compared as a number,
    // because the rows hold rounded text.
    static std::vector<std::string> priceRows(AcDbObjectId id, double total) {
        tagBoardMatPriceList list;
        part(id)->GetInfoForMaterialPriceList(list);
        EXPECT_NEAR(list.total, total, 1e-9);
        std::vector<std::string> rows;
        for (size_t i = 0; i < list.names.size(); ++i) {
            rows.push_back(QString("%1|%2|%3%4|%5|%6|%7|%8")
                               .arg(list.names[i], list.types.at(i))
                               .arg(list.amounts.at(i))
                               .arg(list.units.at(i))
                               .arg(list.counts.at(i))
                               .arg(list.unitPrices.at(i))
                               .arg(list.factors.at(i))
                               .arg(list.prices.at(i))
                               .toStdString());
        }
        return rows;
    }

    // Square rings of these sides, 100 apart along z. Each repeats its first point.
    static AcDbPolygonMesh::Grid rings(const std::vector<double>& sides) {
        AcDbPolygonMesh::Grid grid{int(sides.size()), 5, {}};
        for (double z = 0; double side : sides) {
            const double h = side / 2;
            grid.vertices.insert(grid.vertices.end(),
                                 {{-h, -h, z}, {h, -h, z}, {h, h, z}, {-h, h, z}, {-h, -h, z}});
            z += 100;
        }
        return grid;
    }
    // The scale sits on the reference and not in the meshes, so a measurement has to apply it
    // itself. The insertion point at x = 500 must make no difference.
    static AcDbObjectId model(const std::vector<AcDbPolygonMesh>& meshes, const char* mark,
                              AcGeScale3d scale) {
        const AcDbObjectId block = drawing().addBlock("*U");
        for (const AcDbPolygonMesh& mesh : meshes)
            AcDbObjectPointer<AcDbBlockTableRecord>(block)->append(std::make_unique<AcDbPolygonMesh>(mesh));
        auto reference = std::make_unique<AcDbBlockReference>(block, AcGePoint3d{500, 0, 0});
        reference->scale = scale;
        // Extended data needs its application name registered in the drawing, so this comes before
        // setXData.
        drawing().registerApplication("QOR5_TYPE");
        reference->setXData({{1001, "QOR5_TYPE"}, {1000, mark}});
        return drawing().append(std::move(reference));
    }
};

// The box has 1000 x 500 x 18 mm, which is 0.009 cubic metres and 2 x (0.5 + 0.018 + 0.009) =
// 1.054 square metres. Wood costs 0.009 x 2000 x 1.5 = 27, paint 1.054 x 100 g x 0.05 = 5.27 and
// glue 1.054 x 2 = 2.108.
TEST_F(CustomParts, ASolidIsPricedByItsMaterialsAtTheirNewestPrices) {
    const AcDbObjectId id = box();
    const auto pick = [](const QString& name) { return "[733] 選擇\n[626] 1054=" + name + " OK\n"; };
    const std::string said =
        assign(id, "[431] 名稱=\" 座墊 \" 代號=Z1 規格=1000x500 材料\n" + pick("松木方") + pick("真皮") +
                       pick("清漆") + pick("白膠") + pick("刨花板") + pick("真皮") + pick("松木方") +
                       "[733] 刪除\n[message] yes\n[733] OK\n[431] OK");
    EXPECT_THAT(said, HasSubstr("可以選擇的材料類型為"));
    EXPECT_EQ(part(id)->name, "座墊");
    EXPECT_EQ(part(id)->volume, 0.009);
    EXPECT_EQ(part(id)->area, 1.054);

    // Only 真皮 gets a new price, 100 instead of the 80 in the files: 1.054 x 2 x 100 = 210.8.
    kiv_cbrUpdateMaterialByMatlib(
        [](const QString& name, const QString&, const QString&, const QString&, double&, double& price) {
            if (name == "真皮")
                price = 100;
        });
    // Reading the file makes new entities, so the part is found as the last one and no longer by
    // its id.
    run("SAVEAS\n" + path("a.dxf") + "\nOPEN\n" + path("a.dxf"));
    EXPECT_THAT(priceRows(drawing().lastEntity(), 27 + 210.8 + 5.27 + 2.108),
                ElementsAre("松木方|木方|0.009立方米|1|2000|1.5|27", "真皮|面材|1.054平方米|2|100|1|210.8",
                            "清漆|油漆|105.4克|1|0.05|1|5.27", "白膠|膠水|1.054平方米|1|2|1|2.108"));
}

TEST_F(CustomParts, AMaterialOfAnotherTypeKeepsTheColumnsInStep) {
    const AcDbObjectId id = measured(box());
    const auto custom = part(id);
    // Set directly, since the dialog refuses a board material. Its row must stay, with amount 0,
    // no unit and price 0, or the values of 真皮 would move up beside the wrong name.
    custom->materials = {{{"庫", "刨花板", "PB", "刨花板", "18", 1, 40, ""}, {}},
                         {{"庫", "真皮", "LE", "面材", "1", 1, 80, ""}, {}}};
    custom->Rebuild();
    EXPECT_THAT(priceRows(id, 84.32),
                ElementsAre("刨花板|刨花板|0|1|40|1|0", "真皮|面材|1.054平方米|1|80|1|84.32"));

    // As hardware the part has one price for the piece: the materials go, measuring is switched
    // off, and a single row without name or type costs 12.5.
    assign(id, "[431] 類別=五金件 價格=12.5 OK");
    EXPECT_TRUE(part(id)->materials.empty());
    EXPECT_FALSE(part(id)->autoVolumeArea);
    EXPECT_THAT(priceRows(id, 12.5), ElementsAre("||1|1|12.5|1|12.5"));
}

// A blank name brings the dialog back, and so does "no" to the question after it. Cancel then has
// to leave the line without any extended data.
TEST_F(CustomParts, NothingIsWrittenUntilTheDialogIsSatisfied) {
    const AcDbObjectId id = line();
    EXPECT_THAT(assign(id, "[431] 名稱=\" \" OK\n[431] 名稱=燈 OK\n[message] no\n[431] Cancel"),
                HasSubstr(kCannotMeasure));
    EXPECT_TRUE(AcDbObjectPointer<AcDbEntity>(id)->allXData().empty());

    assign(id, "[431] 體積=0.5 表面積=3 OK\n[message] yes");
    EXPECT_EQ(part(id)->volume, 0.5);
    EXPECT_THAT(assign(id, "[431] Cancel"), Not(HasSubstr(kCannotMeasure)));
    run("U\nU");
    EXPECT_FALSE(part(id));
}

// The side of a closet and a line whose list names the class OTHER are both refused before a
// dialog opens, which is why no answers are given.
TEST_F(CustomParts, OtherPartsAreRefusedAlsoThoseOfAnUnknownClass) {
    run(closetScript(636, 500, 748));
    const AcDbObjectId side = Closet::last().left, unknown = line();
    AcDbObjectPointer<AcDbEntity>(unknown, AcDb::kForWrite)
        ->setXData({{1001, "KIV_FURPART"},
                    {1000, "FurniturePart"},
                    {1000, "名"},
                    {1000, ""},
                    {1000, "OTHER"},
                    {1005, ""}});
    for (AcDbObjectId id : {side, unknown})
        EXPECT_THAT(assign(id, {}), HasSubstr("不允許選擇板件,五金件等家具零件!"));
}

// Doubling the size multiplies volumes by 8 and areas by 4: 0.009 becomes 0.072 and 1.054 becomes
// 4.216. The typed values 0.5 and 3 follow in the same way to 4 and 12.
TEST_F(CustomParts, VolumeAndAreaFollowAScaledPart) {
    const AcDbObjectId solid = measured(box()), typed = line();
    assign(typed, "[431] 體積=0.5 表面積=3 OK\n[message] yes");
    // The last answer, Y, erases the originals, and the mirrored parts are still found under the
    // same ids.
    run("SCALE\nall\n0,0\n2\nMIRROR\nall\n0,0\n0,1\nY");
    for (int pass = 0; pass < 2; ++pass) { // a rebuild changes nothing
        EXPECT_NEAR(part(solid)->volume, 0.072, 1e-12);
        EXPECT_NEAR(part(solid)->area, 4.216, 1e-12);
        EXPECT_NEAR(part(typed)->volume, 4, 1e-12);
        EXPECT_NEAR(part(typed)->area, 12, 1e-12);
        part(solid)->Rebuild();
        part(typed)->Rebuild();
    }
    const auto mirrored = part(solid);
    // Measures the solid itself again. The mirrored body must give the same positive volume as the
    // scaled value.
    mirrored->UpdateVolumeArea();
    EXPECT_EQ(mirrored->volume, 0.072);
}

// Between two rings the volume is the mean of their areas times the distance, and the area is the
// mean of their circumferences times the distance, without end faces. The tube gives 100 x 100 x
// 200 = 0.002 and 400 x 200 = 0.08.
TEST_F(CustomParts, ADeformableModelIsMeasuredRingByRing) {
    AcDbPolygonMesh tube, cone, smoothed, wild, fine;
    tube.frame = smoothed.frame = rings({100, 100, 100});
    // Adds (40000 + 0) / 2 x 100 = 0.002 to the volume and (800 + 0) / 2 x 100 = 0.04 to the area.
    cone.frame = rings({200, 0});
    // When there are fit points they are measured instead of the frame: 50 x 50 x 100 = 0.00025
    // and 200 x 100 = 0.02.
    smoothed.fit = rings({50, 50});
    smoothed.surfaceType = 6;
    // Claims 3 x INT_MAX vertices, a product that doesn't fit an int, but holds 15. It has to
    // count as not measurable.
    wild.frame = {3, INT_MAX, tube.frame.vertices}; // all in one row
    // Two circles of radius 100. The second half of each row repeats its first quarter, a hair beside it.
    constexpr int kRound = 100'000;
    // The repeated points must not lengthen the ring, whose circumference stays 628.3. With the
    // height of 100 that makes 0.0031416 and 0.0628319, expected here rounded to six places.
    fine.frame = {2, 2 * kRound, {}};
    for (double z : {0, 100}) {
        for (int i = 0; i < fine.frame.n; ++i) {
            const double angle = 2 * std::numbers::pi * (i < kRound ? i : i % (kRound / 4)) / kRound;
            fine.frame.vertices.push_back({100 * cos(angle), 100 * sin(angle), z + (i < kRound ? 0 : 5e-7)});
        }
    }
    // The mark is compared without regard to case. Scaled by -2, 1 and 3 the tube is 200 x 100 x
    // 600, so 0.012 and 600 x 600 = 0.36; the negative factor must not turn the sign.
    const struct {
        std::vector<AcDbPolygonMesh> meshes;
        const char* mark;
        AcGeScale3d scale;
        double volume, area;
    } cases[] = {
        {{tube}, "qor5_deformobj", {1, 1, 1}, 0.002, 0.08},
        {{tube}, "QOR5_DEFORMOBJ", {-2, 1, 3}, 0.012, 0.36},
        {{tube, cone}, "QOR5_DEFORMOBJ", {1, 1, 1}, 0.004, 0.12},
        {{smoothed}, "QOR5_DEFORMOBJ", {1, 1, 1}, 0.00025, 0.02},
        {{fine}, "QOR5_DEFORMOBJ", {1, 1, 1}, 0.003142, 0.062832},
        {{wild}, "QOR5_DEFORMOBJ", {1, 1, 1}, 0, 0},
        {{tube}, "QOR5_OTHER", {1, 1, 1}, 0, 0},
        {{AcDbPolygonMesh()}, "QOR5_DEFORMOBJ", {1, 1, 1}, 0, 0},
    };
    for (const auto& c : cases) {
        const auto custom = part(measured(model(c.meshes, c.mark, c.scale)));
        EXPECT_EQ(custom->volume, c.volume);
        EXPECT_EQ(custom->area, c.area);
        // A model that gives no volume still becomes a part, but one that isn't measured
        // automatically.
        EXPECT_EQ(custom->autoVolumeArea, c.volume > 0);
    }
}

// A board keeps its outline on the layer where a supplier may have drawn.
TEST_F(CustomParts, AllOfAnotherOnesBlockIsSeenAlsoAfterReading) {
    drawing().addLayer("HIDDEN");
    // Each block gets a point on the layer HIDDEN. The first two become custom parts, the third is
    // marked as a part of another class, and none of these points may be taken for a hidden
    // outline.
    for (const char* name : {"basket", "*U", "*U"}) {
        const AcDbObjectPointer<AcDbBlockTableRecord> block(drawing().addBlock(name), AcDb::kForWrite);
        auto wire = std::make_unique<AcDbPoint>();
        wire->setLayer("HIDDEN");
        block->append(std::move(wire));
        drawing().append(std::make_unique<AcDbBlockReference>(block->objectId()));
    }
    const AcDbObjectIdArray blocks = drawing().entities();
    for (AcDbObjectId id : {blocks[0], blocks[1]})
        assign(id, "[431] 自動計算價格? OK");
    AcDbObjectPointer<AcDbEntity>(blocks[2], AcDb::kForWrite)
        ->setXData({{1001, "KIV_FURPART"},
                    {1000, "FurniturePart"},
                    {1000, ""},
                    {1000, ""},
                    {1000, "FSCOLOUM"},
                    {1005, ""},
                    {1000, "FsColoum"}});
    run("RECTANG\n0,0\n600,400\nGeneralBd\n[162] 1054=自定義外形 1004=18 OK\n$-1");

    ASSERT_TRUE(drawing().save(path("parts.dxf")));
    for (int time = 0; time < 2; ++time) {
        std::vector<bool> hasUnseen;
        for (AcDbObjectId id : drawing().entities()) {
            const AcDbObjectPointer<AcDbBlockReference> reference(id);
            // Entities that are no block references leave this null and add nothing to the list.
            const AcDbObjectPointer<AcDbBlockTableRecord> block(reference ? reference->block
                                                                          : AcDbObjectId());
            if (block)
                hasUnseen.push_back(std::ranges::any_of(block->entities(), [](AcDbObjectId member) {
                    return isUnseen(*AcDbObjectPointer<AcDbEntity>(member));
                }));
        }
        // Only the last block, that of the board, has something unseen. The second round checks
        // the same for the drawing read from the file.
        EXPECT_THAT(hasUnseen, ElementsAre(false, false, false, true));
        AcDbDatabase::replaceWorking(AcDbDatabase::read(path("parts.dxf")));
    }
}

// Unlike a list of an unknown class, a damaged list of this class doesn't keep the command from
// assigning the part again.
TEST_F(CustomParts, AShortListIsNoPartAndCanBeAssignedAnew) {
    const AcDbObjectId id = measured(box());
    ResbufList list = part(id)->PrepareXData();
    list.back() = {1070, 3}; // materials that aren't there
    part(id)->setXData(list);
    EXPECT_FALSE(part(id));
    EXPECT_TRUE(part(measured(id)));
}

} // namespace
