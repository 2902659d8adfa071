/*
 * Lets the user add, delete, rename, resize and reorder the columns of the bill of materials. The
 * list's rows stand in the same order as the vector `all`, and a row number is used directly as an
 * index into it, so each edit must change both. A small dialog asks for one name and width, and
 * its result is taken over only if the name isn't used by another column. OK writes the columns,
 * and the dialog stays open when that fails.
 */
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/texts.h"
#include "kivedit/reports/bill/detail_columns.h"
#include "platform/plain_number.h"

// "DetailDef": which columns the bill of materials has, and how wide they are drawn.

namespace {

struct CDtSetListDlg : Dialog {
    QString name;
    QString width;

    // The first name is preset. value(0) gives an empty text when no name is left to offer, where
    // names[0] would be out of range.
    CDtSetListDlg(const QStringList& names, const QString& width)
        : Dialog(140, "參數設置"), name(names.value(0)), width(width) {
        row(label("項目"), choice(1054, name, names).editable().width(140));
        // `this->` is needed: the plain name means the constructor's parameter, not the member
        // that the caller reads after OK.
        row(label("寬度"), edit(1004, this->width));
        buttons(ok(), cancel());
    }
};

class CDtListDlg : public Dialog {
public:
    CDtListDlg() : Dialog(142, "明細表定制") {
        columns(list(kList)
                    .name("欄目")
                    .lines(10)
                    .tabStops({70, 140})
                    .onAnyChange([this] { enableMoves(); })
                    .onDoubleClick([this] { change(); }),
                column(button(kUp, "上移(&U)", [this] { move(-1); }),
                       button(kDown, "下移(&N)", [this] { move(1); }),
                       button(1010, "增加(&A)", [this] { add(); }),
                       button(1025, "刪除(&D)", [this] { remove(); }),
                       button(1004, "修改(&R)", [this] { change(); })));
        row(label("列表從上到下的順序就是明細表各欄從左到右的順序，\n可用「上移」、「下移」調整。"));
        row(label("名稱不是「" + knownDetailColumns().join("、") + "」\n之一的欄，在明細表中留空。"));
        buttons(ok(), cancel(), help("CDtListDlg"));
    }

    void onInit() override {
        all = atStart = ReadDetailColumns();
        // -1 leaves nothing selected in an empty list.
        refill(all.empty() ? -1 : 0);
    }

    void onOk() override {
        if (WriteDetailColumns(all, atStart))
            endDialog(OK);
    }

    bool hasUnsaved() const override { return all != atStart; }

private:
    enum { kList = 1478, kUp = 1049, kDown = 1050 };

    // Builds the rows anew from `all`, which brings the two back in step after an edit.
    void refill(int selected) {
        QStringList lines;
        // Two tabs take the width to the second tab stop.
        for (const auto& [name, width] : all)
            lines << name + "\t\t" + QString::number(width);
        setRows(kList, lines);
        setIndex(kList, selected);
    }

    // Of three rows, row 0 can only go down, row 2 only up, and row 1 both ways. Without a
    // selection both buttons are off.
    void enableMoves() {
        const int row = index(kList);
        enable(kUp, row > 0);
        enable(kDown, row >= 0 && row + 1 < rowCount(kList));
    }

    int placeOf(const QString& name) const { // behind the last one when there is none
        return int(std::ranges::find(all, name, &tagDetailNameWidth::name) - all.begin());
    }

    // Asks for the column at a place, or for a new one behind the last. No name stands twice.
    void ask(int row, const QStringList& names, const QString& width) {
        CDtSetListDlg dialog(names, width);
        if (dialog.exec() != OK)
            return;
        // With three columns, a new one has row 3, and an unused name also gives place 3, so it
        // passes. The name of column 1 gives 1: that column is selected and the entry is dropped.
        // A changed column may keep its own name, as its place equals `row`.
        if (const int same = placeOf(dialog.name); same != row && same < std::ssize(all))
            return setIndex(kList, same);
        // The new place is made only now, so that a cancel or a double leaves no empty column
        // behind.
        if (row == std::ssize(all))
            all.emplace_back();
        all[row] = {dialog.name, leadingInteger(plainNumber(dialog.width))};
        refill(row);
    }

    // Offers the known names that aren't used yet. The field can be edited, so other names may be
    // typed in.
    void add() {
        QStringList unused = knownDetailColumns();
        unused.removeIf([this](const QString& name) { return placeOf(name) < std::ssize(all); });
        ask(int(all.size()), unused, {});
    }

    void change() {
        if (const int row = index(kList); row >= 0)
            ask(row, {all[row].name}, QString::number(all[row].width));
    }

    void remove() {
        if (const int row = rowToDelete(*this, kList); row >= 0) {
            all.erase(all.begin() + row);
            // Selects the column above the deleted one; after deleting row 0 this is -1, which is
            // no selection.
            refill(row - 1);
        }
    }

    void move(int step) {
        if (const int row = moveSelectedRow(*this, kList, step); row >= 0) {
            // `row` is the place before the move: from row 2 with step -1, places 2 and 1 are
            // swapped. The buttons follow, since the selected column may now stand first or last.
            std::swap(all[row], all[row + step]);
            enableMoves();
        }
    }

    DetailColumns all, atStart;
};

} // namespace

void cmd_DetailDef() { CDtListDlg().exec(); }
