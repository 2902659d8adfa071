/*
 * Shows the library of purchased parts one type at a time, lets the user edit it, and keeps the
 * part selected at OK. The edits go to a copy in memory, which OK passes to the library's writer
 * together with the state at the start. A row carries no index into the library: it is traced to
 * its part by type, code and specification, so rows and library must change together and doubles
 * must be refused first. Two smaller dialogs edit one part and the list of types on copies, which
 * are taken over after their OK.
 */
#include "kivedit/purchased_parts/purchased_dialogs.h"

#include "kivadd/shell/field_range.h"
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"

#include <QIcon>

namespace {

constexpr int kTypeChoice = 1131, kPartList = 1054;
// Indexes into the row's cells: the order must match both cellsOf and the columns set up in the
// library dialog.
enum PartColumn { PartName, PartCode, PartSpecification, PartPrice, PartSource, PartMaker };
const QString kImported = "進口", kDomestic = "國產";

// Set when the library dialog closes by OK, and used to open it at the same type until the program
// ends.
QString lastPurchasedType;

// One part: a new one starts from the last one that was entered.
struct CHardwareAsseDataDlg : RememberingDialog {
    tagToBuyData part;
    // Set by a caller that has filled in `part`, so that the remembered entries don't replace it.
    bool isGiven = false;

    CHardwareAsseDataDlg() : RememberingDialog(618, "外購件數據") {
        row(label("名稱(&N):"), edit(kName, part.name).width(220));
        row(label("代號(&C):"), edit(kCode, part.code).width(220));
        row(label("規格(&G):"), edit(1130, part.specification).width(220));
        row(label("價格(&P):"), edit(1009, part.price));
        row(label("生產廠家(&F):"), edit(1102, part.maker).width(220));
        row(label(""), check(1101, "進口(&E)", part.source));
        buttons(ok("確認"), cancel("取消"));
    }

    void onInit() override {
        if (!isGiven)
            RememberingDialog::onInit();
    }

    void onOk() override {
        if (!updateData())
            return;
        // Trimmed before the tests below, so that a text of blanks counts as empty.
        for (QString* text : {&part.name, &part.code, &part.specification})
            *text = text->trimmed();
        // Code and specification together tell parts apart, so one of the two may be empty but not
        // both.
        if (part.code.isEmpty() && part.specification.isEmpty())
            return focus(kCode);
        if (part.name.isEmpty())
            return focus(kName);
        if (!fitForField({part.name, part.code, part.specification, part.maker}) ||
            !fitsRange("價格", part.price, 0))
            return;
        // Cut before it is remembered and returned, so that both hold the text that the library
        // file will hold.
        part = part.cut();
        remembered().write();
        endDialog(OK);
    }

private:
    static constexpr int kName = 1131, kCode = 1136;

    // The keys don't follow the fields: "m_type" stores the name and "m_styleno" the
    // specification. The part's type is left out, as the library dialog sets it from its own
    // choice.
    Remembered remembered() override {
        return {"CHardwareAsseDataDlg",
                {{"m_type", part.name},
                 {"m_styleno", part.specification},
                 {"m_factory", part.maker},
                 {"m_from", part.source},
                 {"m_partno", part.code},
                 {"m_price", part.price}}};
    }
};

struct CHardwareAsseTypeDlg : NameListDialog {
    // A copy from the library dialog, which takes it back only after OK, so cancel also undoes
    // deleted parts.
    std::vector<tagToBuyData> library;

    CHardwareAsseTypeDlg() : NameListDialog(619, "外購件類型管理", "外購件類型", "類型:") {
        longestName = tagToBuyData::kTextWidth;
        columns(nameList().lines(9).width(200),
                column(button(1010, "增加 (&A)", [this] { addName(); }),
                       button(1247, "修改 (&M)", [this] { renameSelected(); }),
                       button(1065, "刪除 (&D)", [this] { deleteSelected(); })));
        buttons(ok("確認"), cancel("取消"), help("CHardwareAsseTypeDlg"));
    }

private:
    // Shared by deleting and counting, so that the number counted for a type is the number that
    // goes with it.
    static auto isOf(const QString& type) {
        return [type](const tagToBuyData& part) { return sameText(part.type, type); };
    }

    // The parts move along with their type. Otherwise they would keep a type that is no longer
    // offered, and no choice would show them.
    bool onRename(const QString& from, const QString& to) override {
        for (tagToBuyData& part : library) {
            if (sameText(part.type, from))
                part.type = to;
        }
        return true;
    }

    // A type takes its parts with it.
    bool onDelete(const QString& name) override {
        std::erase_if(library, isOf(name));
        return true;
    }

    int countOf(const QString& name) const override {
        return int(std::ranges::count_if(library, isOf(name)));
    }
};

// In the order of PartColumn. The price is rounded for display, so a cell must not be read back as
// the part's price.
QStringList cellsOf(const tagToBuyData& part) {
    return {part.name,
            part.code,
            part.specification,
            kiv_FtoS(part.price, 1),
            part.source ? kImported : kDomestic,
            part.maker};
}

} // namespace

// Built at the first call and not while the program loads, because a QPixmap needs the application
// object to exist.
QIcon partIcon() {
    static const QIcon icon(QPixmap(":/kivedit/654.svg"));
    return icon;
}

CHardwareAsseLibDlg::CHardwareAsseLibDlg() : Dialog(616, "外購件庫") {
    row(label("外購件類型(&T):"), choice(kTypeChoice).sorted().width(200).onChange([this] { showParts(); }),
        button(1019, "類型管理(&A)...", [this] { manageTypes(); }));
    columns(report(kPartList, {{"名稱", 150, Column::Centre},
                               {"代號", 90, Column::Centre},
                               {"規格", 130, Column::Centre},
                               {"價格", 70, Column::Centre},
                               {"來源", 70, Column::Centre},
                               {"生產廠家", 140, Column::Centre}})
                .name("外購件")
                .lines(10)
                .onDoubleClick([this] { changePart(); })
                .onHeaderClick([this](int column) { sortBy(column); }),
            column(button(1010, "入庫(&A)...", [this] { addPart(); }),
                   button(1065, "刪除(&D)", [this] { deletePart(); }),
                   button(1247, "修改(&M)", [this] { changePart(); })));
    buttons(ok("確認"), cancel("取消"), help("CHardwareAsseLibDlg"));
}

// The second copy stays untouched, as hasUnsaved and the writer compare against it.
void CHardwareAsseLibDlg::onInit() {
    chosen.reset();
    library = libraryAtStart = readPurchasedParts();
    QStringList types;
    // The types exist only as texts in the parts: one that has no part is gone at the next
    // opening. Of spellings that differ in case, the first one is listed.
    for (const tagToBuyData& part : library) {
        if (!types.contains(part.type, Qt::CaseInsensitive))
            types += part.type;
    }
    showTypes(types, lastPurchasedType);
    focus(kPartList);
}

// A file that can't be written holds up the choice only when changes would be lost.
void CHardwareAsseLibDlg::onOk() {
    // Copied out of the library, so the result doesn't depend on the dialog's vector.
    if (const int row = index(kPartList); row >= 0)
        chosen = *partInRow(row);
    if (!writePurchasedParts(library, libraryAtStart) && library != libraryAtStart)
        return;
    lastPurchasedType = currentType();
    endDialog(OK);
}

QString CHardwareAsseLibDlg::currentType() const { return text(kTypeChoice).trimmed(); }

// Selects the first type when the wanted one isn't found. The parts come last, because showParts
// reads the type that is then selected.
void CHardwareAsseLibDlg::showTypes(const QStringList& types, const QString& selected) {
    setRows(kTypeChoice, types);
    setIndex(kTypeChoice, std::max(findRow(kTypeChoice, selected), 0));
    showParts();
}

void CHardwareAsseLibDlg::showParts() {
    clearRows(kPartList);
    const QString type = currentType();
    for (const tagToBuyData& part : library) {
        // With no type selected the list stays empty.
        if (!type.isEmpty() && sameText(part.type, type))
            showPart(part);
    }
    setIndex(kPartList, 0);
}

int CHardwareAsseLibDlg::showPart(const tagToBuyData& part) {
    const int row = addRow(kPartList, cellsOf(part));
    setRowIcon(kPartList, row, partIcon());
    return row;
}

// Gives the first part that matches the row, or end(). Callers dereference it without a test, so
// they must pass a row whose part is still in the library. Adding to or erasing from the library
// ends the iterator's use.
std::vector<tagToBuyData>::iterator CHardwareAsseLibDlg::partInRow(int row) {
    const QStringList cells = rowCells(kPartList, row);
    const QString type = currentType();
    return std::ranges::find_if(library, [&](const tagToBuyData& part) {
        return sameText(part.type, type) && sameText(part.code, cells[PartCode]) &&
               sameText(part.specification, cells[PartSpecification]);
    });
}

// Looks only through the rows shown, so equal parts of different types are allowed. `ownRow`
// exempts the part being changed from a clash with itself, and -1 exempts none. The row that
// clashes gets selected.
bool CHardwareAsseLibDlg::refuseAsDouble(const tagToBuyData& part, int ownRow) {
    for (int row = 0; row < rowCount(kPartList); ++row) {
        if (row != ownRow && part.isSamePart(*partInRow(row))) {
            messageBox("有相同的外購件數據! \n注意: 對不同的外購件,代號與規格兩項中必須有一項不同!");
            setIndex(kPartList, row);
            return true;
        }
    }
    return false;
}

void CHardwareAsseLibDlg::addPart() {
    CHardwareAsseDataDlg dialog;
    dialog.part.type = currentType();
    // The order matters: without a type the dialog doesn't open, and doubles are looked for only
    // after OK.
    if (dialog.part.type.isEmpty() || dialog.exec() != OK || refuseAsDouble(dialog.part, -1))
        return;
    library.push_back(dialog.part);
    setIndex(kPartList, showPart(dialog.part));
}

void CHardwareAsseLibDlg::changePart() {
    const int row = index(kPartList);
    if (row < 0)
        return;
    // Stays valid while the data dialog is open, since nothing adds to or removes from the library
    // until the assignment below.
    const auto part = partInRow(row);
    CHardwareAsseDataDlg dialog;
    dialog.part = *part;
    dialog.part.type = currentType();
    dialog.isGiven = true;
    if (dialog.exec() != OK || refuseAsDouble(dialog.part, row))
        return;
    *part = dialog.part;
    setRowCells(kPartList, row, cellsOf(*part));
}

void CHardwareAsseLibDlg::deletePart() {
    const int row = rowToDelete(*this, kPartList);
    if (row < 0)
        return;
    // The part goes first, because finding it needs the cells of the row that is deleted next.
    library.erase(partInRow(row));
    deleteRow(*this, kPartList, row);
}

// Parts and type names come back together, so a renamed or deleted type changes in both. Types
// that have no part yet are handed over too, as the names come from the choice and not from the
// library.
void CHardwareAsseLibDlg::manageTypes() {
    CHardwareAsseTypeDlg dialog;
    dialog.library = library;
    dialog.names = rows(kTypeChoice);
    dialog.selected = currentType();
    if (dialog.exec() != OK)
        return;
    library = dialog.library;
    showTypes(dialog.names, dialog.selected);
}

// Every click turns the order round. It begins with texts from A and numbers from the highest.
void CHardwareAsseLibDlg::sortBy(int column) {
    // One flag serves all columns and outlives the dialog, so a click on another column turns it
    // round as well.
    static bool firstWay = false;
    firstWay = !firstWay;
    const bool isNumber = column == PartPrice || column == PartSource;
    // When the flag turns true, a name column gives true != false and ascends, while the price
    // gives true != true and descends. The next click reverses either.
    const bool ascending = firstWay != isNumber;
    std::vector<tagToBuyData> parts; // each is looked up once
    for (int row = 0; row < rowCount(kPartList); ++row)
        parts.push_back(*partInRow(row));
    // Prices are compared from the parts, as two that differ only in later decimals look equal in
    // the rows.
    const auto less = [&](int a, int b) {
        if (column == PartPrice)
            return parts[a].price < parts[b].price;
        if (column == PartSource)
            return parts[a].source < parts[b].source;
        return rowText(kPartList, a, column).compare(rowText(kPartList, b, column), Qt::CaseInsensitive) < 0;
    };
    // Descending swaps the arguments instead of negating the result, so that equal rows stay equal
    // and the order remains a strict one.
    sortRows(kPartList, [&](int a, int b) { return ascending ? less(a, b) : less(b, a); });
    showSortArrow(kPartList, column, ascending);
}

// Opens the library for upkeep alone: the part selected at OK is not used here.
void cmd_ToBuyPartsLib() { CHardwareAsseLibDlg().exec(); }
