// The list in which a part's properties are changed, copied and extracted, answered by a script.

#include "kivadd/model/attribute_editor.h"
#include "kivadd/shell/part_factory.h"

#include "tests/kivadd/model/stick.h"
#include "tests/platform/dialogs/script.h"

namespace {

std::unique_ptr<FurniturePart> makeStick(AcDbObjectId entity) {
    QString className;
    if (kiv_GetPartClassName(entity, className) && className == "STICK")
        return std::make_unique<Stick>();
    return nullptr;
}

struct AttributeEditor : ModelDrawing {
    Stick stick;

    AttributeEditor() {
        static const bool registered = (kiv_RegPartPtrFunction(makeStick), true);
        EXPECT_TRUE(registered && stick.Rebuild());
    }

    static QString nameOf(const Stick& stick) {
        std::unique_ptr<FurniturePart> part;
        return KIV_OpenPart(part, stick.id) ? part->GetName() : QString();
    }
};

TEST_F(AttributeEditor, OffersWhatEveryChosenRowAllows) {
    constexpr int refused = Dialog::CANCEL;
    const struct {
        const char* selection;
        const char* button;
        int result;
    } cases[] = {
        {"1", "1056", refused},   {"2", "1056", CAttributeDlg::Modify},  {"2", "1057", CAttributeDlg::Copy},
        {"2", "1058", refused},   {"4", "1058", CAttributeDlg::Extract}, {"2,4", "1056", refused},
        {"2,4", "1058", refused}, {"2,4", "1057", CAttributeDlg::Copy},  {"1,2", "1057", refused},
    };
    for (const auto& c : cases) {
        CAttributeDlg editor;
        editor.rows = {"類型\t板", "名稱\t側板", "代號\t", "外形"};
        editor.flags = {"DDD", "EED", "EED", "EEE"};
        Script script({QString("[179] 1054:%1 %2").arg(c.selection, c.button)});
        EXPECT_EQ(editor.exec(), c.result) << c.selection << ' ' << c.button;
        EXPECT_EQ(script.failure.isEmpty(), c.result != refused) << script.failure.toStdString();
    }
}

TEST_F(AttributeEditor, GivesTheChosenRowToThePart) {
    Script script({"[179] 1054:2 1058", "[179] OK"});
    struct : Stick {
        bool GetModifyableStyle(QStringList& rows, QStringList& flags) override {
            rows = {"外形", "外形線\t直線"};
            flags = {"DDD", "DDE"};
            return true;
        }
    } part;
    part.Attribute();
    EXPECT_EQ(part.extracted, "外形線\t直線");
}

TEST_F(AttributeEditor, ChangesOnePropertyAfterTheOther) {
    stick.kindText = "橫檔";
    EXPECT_EQ(runInCommand([this] { stick.Attribute(); }, "[179] 1054:2 1056\n"
                                                          "[246] 1058=新名稱 OK\n"
                                                          "[179] 1054:2 1056\n"
                                                          "[246] Cancel\n"
                                                          "[179] 1054:3 1056\n"
                                                          "[180] 1136=B-7 OK\n"
                                                          "[179] OK\n"),
              0)
        << printed.toStdString();
    EXPECT_EQ(listOf(stick.id, "KIV_FURPART")[2], resbuf(1000, "新名稱"));
    EXPECT_EQ(listOf(stick.id, "KIV_FURPART")[3], resbuf(1000, "B-7"));
}

TEST_F(AttributeEditor, CopiesTheChosenPropertiesToPickedParts) {
    Stick second, third, untouched;
    for (Stick* other : {&second, &third, &untouched})
        ASSERT_TRUE(other->Rebuild());
    addLine();
    stick.SetName("原件", true);
    EXPECT_EQ(runInCommand([this] { stick.Attribute(); }, "[179] 1054:3 1057\n" // the number isn't copied
                                                          "$1 $2\n"
                                                          "\n"
                                                          "[179] 1054:2,3 1057\n"
                                                          "$1 $2 $3 $-1\n"
                                                          "\n"
                                                          "[179] OK\n"),
              0)
        << printed.toStdString();
    EXPECT_EQ(nameOf(second), "原件");
    EXPECT_EQ(nameOf(third), "原件");
    EXPECT_EQ(nameOf(untouched), "家具零件");
}

} // namespace
