#include "partvault/item_list/item_list.h"

#include "tests/support/test_root.h"

#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>

namespace {

// A list on the screen, worked with keys and mouse.
class ItemListTest : public Installed {
protected:
    enum { kId, kName, kCode, kSpecification, kPrice, kThrough, kNote };

    ItemListTest() {
        hwDatabase().execute(
            "CREATE TABLE Knob (Id INTEGER PRIMARY KEY AUTOINCREMENT, [名稱] TEXT COLLATE NOCASE,"
            " [代號] TEXT COLLATE NOCASE, [規格] TEXT COLLATE NOCASE, [價格] DOUBLE, [通孔] BIT,"
            " [說明] TEXT)");
        hwDatabase().execute("INSERT INTO Knob VALUES (1, 'Knob', NULL, 'D30', 3, 1, 'round'),"
                             " (2, 'Knob', '', 'D25', 0.1234567, 0, '')");
        window.custom(1009, list);
        window.standAlone({800, 300});
        list->items.uniqueLabels = true;
        list->bind({"Knob"});
        window.show();
        window.window()->show();
        window.window()->activateWindow();
        QApplication::processEvents();
    }

    void click(int row, int column) {
        const QPoint at = list->visualRect(list->items.index(row, column)).center();
        for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
            QMouseEvent event(type, at, at, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
            QApplication::sendEvent(list->viewport(), &event);
        }
    }
    void open(int row, int column) {
        list->clearSelection();
        click(row, column);
        click(row, column);
    }
    void press(int key, const QString& text = {}) {
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, text);
        QApplication::sendEvent(editor() ? editor() : list, &event);
        QApplication::processEvents();
    }
    void type(const QString& text) {
        for (const QChar letter : text)
            press(letter.toUpper().unicode(), letter);
    }

    QWidget* editor() const { return list->indexWidget(list->currentIndex()); }
    // Row and title of the cell cursor; * when the cell is open.
    QString cursor() const {
        const QModelIndex cell = list->currentIndex();
        return QString("%1 %2%3").arg(cell.row()).arg(list->items.title(cell.column()), editor() ? "*" : "");
    }
    static QString stored(const QString& column) {
        QStringList texts;
        for (CDBRecordset row(hwDatabase(), "SELECT * FROM Knob ORDER BY Id"); !row.IsEOF(); row.MoveNext())
            texts << row[column].GetAsString();
        return texts.join('|');
    }

    Dialog window;
    ItemList* list = new ItemList(hwDatabase(), {"ID", "說明"});
};

TEST_F(ItemListTest, TheSecondClickOpensTheCellUnlessTheListIsReadOnly) {
    click(0, kPrice);
    EXPECT_EQ(cursor(), "0 價格");
    click(1, kPrice);
    EXPECT_EQ(cursor(), "1 價格");
    click(1, kName);
    EXPECT_EQ(cursor(), "1 名稱*");
    press(Qt::Key_Escape);
    list->items.readOnly = true;
    click(1, kName);
    EXPECT_EQ(cursor(), "1 名稱");
}

TEST_F(ItemListTest, KeysLeadFromAnOpenCell) {
    const struct {
        int row, column;
        std::vector<int> keys;
        const char* cursor;
    } cases[] = {{0, kPrice, {Qt::Key_Tab}, "0 通孔*"},
                 {0, kThrough, {Qt::Key_Return}, "1 名稱*"},
                 {1, kName, {Qt::Key_Backtab}, "0 通孔*"},
                 {0, kName, {Qt::Key_Backtab}, "0 名稱"},
                 {1, kThrough, {Qt::Key_Tab}, "1 通孔"},
                 {0, kPrice, {Qt::Key_Down}, "1 價格"},
                 {0, kPrice, {Qt::Key_Down, Qt::Key_Return}, "1 價格*"},
                 {0, kPrice, {Qt::Key_End, Qt::Key_Left}, "0 價格*"},
                 {0, kPrice, {Qt::Key_Home, Qt::Key_Left}, "0 規格"},
                 {0, kPrice, {Qt::Key_End, Qt::Key_Right}, "0 通孔"},
                 {0, kThrough, {Qt::Key_Left}, "0 價格"}};
    for (const auto& one : cases) {
        open(one.row, one.column);
        for (const int key : one.keys)
            press(key);
        EXPECT_EQ(cursor(), one.cursor);
        if (editor())
            press(Qt::Key_Escape);
    }
    EXPECT_TRUE(window.isOpen());
    const CDBRecordset price(hwDatabase(), "SELECT [價格] FROM Knob WHERE Id = 2");
    EXPECT_EQ(price.GetField(0).GetAsDouble(), 0.1234567) << "passing through a cell doesn't round it";
}

TEST_F(ItemListTest, EscapeDropsWhatWasTypedAndArrowsChooseYesOrNo) {
    open(0, kPrice);
    type("7");
    press(Qt::Key_Escape);
    open(0, kThrough);
    press(Qt::Key_Down);
    press(Qt::Key_Tab);
    EXPECT_EQ(stored("價格"), "3|0.123457");
    EXPECT_EQ(stored("通孔"), "否|否");
}

TEST_F(ItemListTest, ACodedColumnTakesOnlyWhatIsInItsListAndKeepsACodeThatIsNot) {
    hwDatabase().execute("CREATE TABLE Holes AS SELECT 2 AS Code, '1' AS Name UNION ALL SELECT 1, '2'");
    hwDatabase().execute("INSERT INTO Hwdef VALUES ('KNOB', '代號', 'SELECT * FROM Holes', 'Code', 'Name')");
    list->items.store(2, "代號", "9");
    list->bind({"Dowel"});
    list->bind({"Knob"});
    const struct {
        int row;
        std::vector<int> keys;
        const char* stored;
    } cases[] = {{0, {Qt::Key_Tab}, "|9"},
                 {1, {Qt::Key_Delete, Qt::Key_X, Qt::Key_Tab}, "|9"},
                 {0, {Qt::Key_Down, Qt::Key_Tab}, "2|9"},
                 {0, {Qt::Key_Down, Qt::Key_Tab}, "1|9"},
                 {0, {Qt::Key_Delete, Qt::Key_Right}, "1|9"},
                 {1, {Qt::Key_Down, Qt::Key_Escape}, "1|9"}};
    for (const auto& one : cases) {
        open(one.row, kCode);
        for (const int key : one.keys)
            press(key, key < Qt::Key_Escape ? QString(QChar(key)) : QString());
        EXPECT_EQ(stored("代號"), one.stored);
        if (editor())
            press(Qt::Key_Escape);
    }
}

TEST_F(ItemListTest, TextIsCompletedFromTheOtherRows) {
    list->items.store(1, "代號", "KN-100");
    open(1, kCode);
    type("kn");
    EXPECT_EQ(editor()->findChild<QLineEdit*>()->selectedText(), "-100");
    press(Qt::Key_Backspace);
    press(Qt::Key_Tab);
    EXPECT_EQ(stored("代號"), "KN-100|KN");
}

TEST_F(ItemListTest, WhatIsBeingComposedReplacesTheCompletedPart) {
    list->items.store(1, "代號", "偏心件");
    open(1, kCode);
    for (const auto& [composed, chosen, shown] :
         {std::tuple("", "偏心", "偏心件"), {"l", "", "偏心"}, {"lu", "", "偏心"}, {"", "輪", "偏心輪"}}) {
        QInputMethodEvent event(composed, {});
        event.setCommitString(chosen);
        QApplication::sendEvent(editor(), &event);
        EXPECT_EQ(editor()->findChild<QLineEdit*>()->text(), shown);
    }
}

TEST_F(ItemListTest, ADuplicateIsRefusedAndTheCursorStays) {
    open(1, kSpecification);
    type("d30"); // an empty code equals a missing one
    press(Qt::Key_Tab);
    EXPECT_EQ(cursor(), "1 規格");
    EXPECT_EQ(stored("規格"), "D30|D25");
}

TEST_F(ItemListTest, ANumberColumnTakesWhatBeginsWithANumber) {
    for (const auto& [typed, price] : {std::pair{"15mm", "15"},
                                       {"１２．５", "12.5"},
                                       {"d8", "12.5"},
                                       {"13,5", "12.5"},
                                       {".5", "0.5"},
                                       {"-3", "0.5"},
                                       {"", "0"}}) {
        list->items.setData(list->items.index(0, kPrice), typed, Qt::EditRole);
        EXPECT_EQ(stored("價格").section('|', 0, 0), price) << typed;
    }
}

TEST_F(ItemListTest, LabelsAreHeldToTheirWidthAlsoForTheDuplicateCheck) {
    const QString longest(29, 'x');
    EXPECT_TRUE(list->items.setData(list->items.index(0, kSpecification), longest + "1", Qt::EditRole));
    EXPECT_FALSE(list->items.setData(list->items.index(1, kSpecification), longest + "2", Qt::EditRole));
    EXPECT_EQ(stored("規格"), longest + "|D25");
}

TEST_F(ItemListTest, InASortedListWithMovedColumnsTheShownRecordChangesAndTabAddsARow) {
    list->onPastLastRow = [this] { list->selectId(list->items.copy(list->selectedId())); };
    list->horizontalHeader()->moveSection(kPrice, 0);
    list->horizontalHeader()->moveSection(list->horizontalHeader()->visualIndex(kName), kNote);
    Q_EMIT list->horizontalHeader()->sectionClicked(kSpecification);

    open(1, kName);
    type("Ball");
    press(Qt::Key_Tab);
    EXPECT_EQ(cursor(), "2 價格*");
    type("8");
    press(Qt::Key_Return);
    EXPECT_EQ(cursor(), "2 代號*");
    EXPECT_EQ(stored("名稱"), "Ball|Knob|Ball");
    EXPECT_EQ(stored("規格"), "D30|D25|請輸入");
    EXPECT_EQ(stored("價格"), "3|0.123457|8");
    EXPECT_EQ(stored("說明"), "round||round");

    press(Qt::Key_Escape);
    list->bind({"Dowel"});
    EXPECT_EQ(list->horizontalHeader()->visualIndex(kPrice), kPrice) << "another table has its own order";
}

TEST_F(ItemListTest, WhereAHiddenColumnFollowsTheLastCellNoRowIsAdded) {
    list->onPastLastRow = [this] { list->items.copy(list->selectedId()); };
    for (const int key : {Qt::Key_Tab, Qt::Key_Return}) {
        open(1, kThrough);
        press(key);
        EXPECT_EQ(cursor(), "1 通孔");
    }
    EXPECT_EQ(list->items.rowCount(), 2);
}

TEST_F(ItemListTest, PaintingNeedsNoDatabaseAndWhatItRefusesIsNotShown) {
    hwDatabase().execute(
        "INSERT INTO Hwdef VALUES ('KNOB', '價格', 'SELECT 3 AS Code, ''three'' AS Name', 'Code', 'Name')");
    list->bind({"Dowel"});
    list->bind({"Knob"});
    EXPECT_EQ(list->items.index(0, kPrice).data(), "three");
    EXPECT_EQ(list->items.index(1, kPrice).data(), "0.123457") << "a code without a name";
    const QImage before = list->grab().toImage();

    hwDatabase().Close();
    EXPECT_FALSE(list->items.store(1, "名稱", "Ball"));
    EXPECT_EQ(list->items.copy(1), ItemTable::kNoId);
    list->items.remove(1);
    EXPECT_EQ(list->grab().toImage(), before);
}

} // namespace
