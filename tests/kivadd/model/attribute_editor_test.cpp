// The list in which a part's properties are changed, copied and extracted, answered by a script.

#include "kivadd/model/attribute_editor.h"
#include "kivadd/model/attribute_rows.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"

#include "tests/kivadd/model/stick.h"
#include "tests/platform/dialogs/script.h"

namespace {

// Returning null for other classes tells the caller that the entity is no Stick.
std::unique_ptr<FurniturePart> makeStick(AcDbObjectId entity) {
    QString className;
    if (kiv_GetPartClassName(entity, className) && className == "STICK")
        return std::make_unique<Stick>();
    return nullptr;
}

// Registers the factory and puts one stick into the drawing, so that each test starts with a
// stored part whose entity can be opened again.
struct AttributeEditor : ModelDrawing {
    Stick stick;

    AttributeEditor() {
        kiv_RegPartPtrFunction(makeStick);
        EXPECT_TRUE(stick.Rebuild());
    }

    // Opens the part anew from its entity, so a name that was changed only in memory would not be
    // seen. An entity that can't be opened gives an empty string.
    static QString nameOf(const Stick& stick) {
        std::unique_ptr<FurniturePart> part;
        return KIV_OpenPart(part, stick.id) ? part->GetName() : QString();
    }
};

// Each flag string has one letter per button, in the order modify (1056), copy (1057), extract
// (1058), with E for enabled and D for disabled. With several rows, a button needs an E in each:
// 類型 with DDD blocks copying although 名稱 allows it. Modify wants a single row besides, so 名稱 and
// 外形 together refuse it even though both have an E there.
TEST_F(AttributeEditor, OffersWhatEveryChosenRowAllows) {
    constexpr int refused = Dialog::CANCEL;
    const struct {
        const char* selection;
        const char* button;
        int result;
    } cases[] = {
        {"類型", "1056", refused},
        {"名稱", "1056", CAttributeDlg::Modify},
        {"名稱", "1057", CAttributeDlg::Copy},
        {"名稱", "1058", refused},
        {"外形", "1058", CAttributeDlg::Extract},
        {"名稱,外形", "1056", refused},
        {"名稱,外形", "1058", refused},
        {"名稱,外形", "1057", CAttributeDlg::Copy},
        {"類型,名稱", "1057", refused},
    };
    for (const auto& c : cases) {
        CAttributeDlg editor;
        // A row is its label and its value with a tab between; the script selects by label. The
        // last row has no value and no tab.
        editor.rows = {"類型\t板", "名稱\t側板", "代號\t", "外形"};
        editor.flags = {"DDD", "EED", "EED", "EEE"};
        Script script({QString("[179] 1054=%1 %2").arg(c.selection, c.button)});
        EXPECT_EQ(editor.exec(), c.result) << c.selection << ' ' << c.button;
        // A disabled button shows up as a failure of the script, so a failure is expected exactly
        // where the result is refused.
        EXPECT_EQ(script.failure.isEmpty(), c.result != refused) << script.failure.toStdString();
    }
}

TEST_F(AttributeEditor, GivesTheChosenRowToThePart) {
    // The list opens again after an extraction, so the script needs a second answer to close it.
    Script script({"[179] 1054=外形線 1058", "[179] OK"});
    struct : Stick {
        std::vector<AttributeRow> attributeRows() override {
            // The action keeps only the pointer to its text, which is fine for string literals.
            const auto extract = [this](const char* row) { return [=, this] { extracted += row; }; };
            // The hidden row in the middle shifts the numbering: 外形線 is second in the list on
            // screen but third in this vector, and taking the wrong index would run "hidden". Its
            // label also begins with that of the first row, so a match on the beginning alone
            // would run "shape".
            return {{"外形", "", "DDD", {}, {}, extract("shape")},
                    {"截面線", "圓", kNotShown, {}, {}, extract("hidden")},
                    {"外形線", "直線", "DDE", {}, {}, extract("line")}};
        }
        QString extracted;
    } part;
    part.Attribute();
    EXPECT_EQ(part.extracted, "line");
}

TEST_F(AttributeEditor, ChangesOnePropertyAfterTheOther) {
    stick.kindText = "橫檔";
    // The list returns after each change, also after a cancelled one, until it is closed with OK.
    // The cancelled dialog in the middle must leave the name given before it.
    EXPECT_EQ(runInCommand([this] { stick.Attribute(); }, "[179] 1054=零件名稱 1056\n"
                                                          "[246] 1058=新名稱 OK\n"
                                                          "[179] 1054=零件名稱 1056\n"
                                                          "[246] Cancel\n"
                                                          "[179] 1054=零件代號 1056\n"
                                                          "[180] 1136=B-7 OK\n"
                                                          "[179] OK\n"),
              0)
        << printed.toStdString();
    // Read from the data stored with the entity, where entry 2 is the name and entry 3 the code.
    EXPECT_EQ(listOf(stick.id, "KIV_FURPART")[2], resbuf(1000, "新名稱"));
    EXPECT_EQ(listOf(stick.id, "KIV_FURPART")[3], resbuf(1000, "B-7"));
}

TEST_F(AttributeEditor, CopiesTheChosenPropertiesToPickedParts) {
    Stick second, third, untouched;
    for (Stick* other : {&second, &third, &untouched})
        ASSERT_TRUE(other->Rebuild());
    // Something that is no part, to be picked last as $-1; it must not keep the others from
    // getting the name.
    addLine();
    stick.SetName("原件", true);
    // Picks are numbered from 1 in the order of creation, so $1 is the source itself, $2 and $3
    // are the second and third stick. An empty line ends the picking. The fourth stick isn't
    // picked and keeps its default name.
    EXPECT_EQ(runInCommand([this] { stick.Attribute(); },
                           "[179] 1054=零件代號 1057\n" // the number isn't copied
                           "$1 $2\n"
                           "\n"
                           "[179] 1054=零件名稱,零件代號 1057\n"
                           "$1 $2 $3 $-1\n"
                           "\n"
                           "[179] OK\n"),
              0)
        << printed.toStdString();
    EXPECT_EQ(nameOf(second), "原件");
    EXPECT_EQ(nameOf(third), "原件");
    EXPECT_EQ(nameOf(untouched), "家具零件");
}

// Rows that the boards of later modules show.
TEST_F(AttributeEditor, WhatAllPanelsShareIsChangedAndCopied) {
    Board first, second;
    for (Board* board : {&first, &second})
        ASSERT_TRUE(board->Rebuild());
    const QStringList rows = {"材料類型\t", "規格模式\t", "L向加工基准邊\t4", "W向加工基准邊\t1"};
    const auto edit = [&] {
        for (const QString& row : rows)
            first.AttribModify(row);
        // Starts empty, so the targets come from the picking that the script answers with "all".
        AcDbObjectIdArray targets;
        first.AttribCopy(targets, rows);
    };
    // Only the first two rows open a dialog. The base edges change without a question to the
    // opposite edge, 4 to 2 and 1 to 3.
    EXPECT_EQ(runInCommand(edit, "[136] 1008=金屬 OK\n[149] 1506=on 1008=H 1053=W 1054=L OK\nall\n\n"), 0)
        << printed.toStdString();
    // Fresh boards are filled from the drawing, so the values must have been stored. The second
    // board can have them only through the copy.
    for (AcDbObjectId id : {first.id, second.id}) {
        Board stored;
        ASSERT_TRUE(stored.FromObjectId(id));
        EXPECT_EQ(stored.matStyle, Kiv::Board_MatStyle::Metal);
        // The order thickness, width, length follows the H, W, L chosen in the dialog.
        EXPECT_EQ(stored.GetSpecs(), "18x1000x1000");
        EXPECT_EQ(stored.baseEdgeL, 2);
        EXPECT_EQ(stored.baseEdgeW, 3);
    }
}

} // namespace
