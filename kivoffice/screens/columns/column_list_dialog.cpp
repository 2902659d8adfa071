// "FsStyCol": which drawings the columns of each screen style are.

#include "kivadd/shell/messages.h"
#include "kivoffice/screens/columns/column_file.h"
#include "kivoffice/screens/styles/screen_styles.h"
#include "platform/dialogs/dialog.h"

namespace {

// Edits a copy of one line, which the caller gets back through ask(). The style has no control
// here and passes through unchanged.
struct CFsColoumDataDlg : Dialog {
    static constexpr int kType = 1295, kReference = 1004;

    ColumnLine line;

    CFsColoumDataDlg(const ColumnLine& shown, bool typeFixed) : Dialog(543, "屏風柱數據"), line(shown) {
        Control type = choice(kType, line.type, columnTypeTexts()).onChange([this] { showReferences(); });
        // The type is fixed while an existing line is changed: together with the style it is what
        // a line is looked up by, and only adding checks for duplicates.
        row(label("柱樣式:"), typeFixed ? type.disabled() : type);
        row(label("柱高出屏風"), columns(choice(kReference, line.heightRef).sorted().width(70),
                                         label("的數值:"), edit(1298, line.deltaH)));
        row(label("圖形文件:"),
            columns(edit(1296, line.drawing).width(280), button(1297, "瀏覽...", [this] { browse(); })));
        row(label("1: h1 指最高屏風的高度,h2 指第二高屏風的高度,依次類推"));
        row(label("2: 柱的圖形文件如果位于本程序的搜索路徑下，圖形文件可以不帶\n     "
                  "路徑，否則就必須給定全路徑")
                .width(440));
        buttons(ok("確認"), cancel(), help("CFsColoumDataDlg"));
    }

    void onInit() override { fillReferences(); }

    void showReferences() {
        // Brings the newly chosen type into `line` first, since fillReferences counts the
        // references from there.
        updateData();
        fillReferences();
    }

    void fillReferences() {
        QStringList references;
        // There is one reference for each screen that the type joins: a type for two screens
        // offers h1 and h2.
        for (int place = 0; place < screensJoinedBy(kiv_GetFsClmType(line.type)); ++place)
            references << heightReference(place);
        setRows(kReference, references);
        // A reference that the new type no longer offers, such as h3 after a change to two
        // screens, falls back to the first row.
        setIndex(kReference, std::max(findRow(kReference, line.heightRef), 0));
    }

    void browse() {
        // Fetches what has been typed so far; otherwise the updateData(false) below would
        // overwrite it with the older values in `line`.
        updateData();
        if (QString path; kiv_GetDwgFileName("選擇屏風柱文件名", false, path))
            line.drawing = path;
        updateData(false);
    }

    // The new line as the file will give it back; none when a field was left empty.
    std::optional<ColumnLine> ask() { return exec() == OK ? ColumnLine::parse(line.text()) : std::nullopt; }
};

// Shows the lines of one style at a time but holds those of the whole file. Each row carries the
// place of its line in `lines`, and the buttons change `lines` and then fill the list anew.
// Nothing is written until OK.
class CFsStyleColoumDlg : public Dialog {
public:
    CFsStyleColoumDlg() : Dialog(542, "屏風連接柱管理") {
        constexpr int kDrawingAt = 170, kReferenceAt = 430, kValueAt = 470;
        const Control columnList = list(kColumns)
                                       .tabStops({kDrawingAt, kReferenceAt, kValueAt})
                                       .lines(10)
                                       .width(570)
                                       .name("柱")
                                       .onDoubleClick([this] { changeColumn(); });
        row(columns(label("屏風款式:"),
                    choice(kStyle, m_style).width(200).onChange([this] { showColumns(); })));
        columns(
            column(columns(label("柱樣式").width(kDrawingAt),
                           label("柱的圖形文件").width(kReferenceAt - kDrawingAt), label("柱高出屏風的數值")),
                   columnList),
            column(button(1010, "增加", [this] { addColumn(); }),
                   button(1247, "修改", [this] { changeColumn(); }),
                   button(1065, "刪除", [this] { deleteColumn(); })));
        buttons(ok("確認"), cancel(), help("CFsStyleColoumDlg"));
    }

    void onInit() override {
        setRows(kStyle, singleUnitStyles());
        // Without styles both lists of lines stay empty, and so equal, and OK has nothing to
        // write.
        if (rowCount(kStyle) == 0)
            return;
        setIndex(kStyle, 0);
        lines = linesAtStart = kColumnFile.read();
        // Lines that can't be parsed are reported but stay in `lines`, so saving writes them back.
        if (std::ranges::any_of(lines, [](const QString& line) { return !ColumnLine::parse(line); }))
            cannotReadWhole(kColumnFile.name);
        showColumns();
    }

    void onOk() override {
        // When the write fails the dialog stays open with the changes still in `lines`.
        if (lines == linesAtStart || !kColumnFile.exists() || kColumnFile.write(lines, linesAtStart))
            Dialog::onOk();
    }

    bool hasUnsaved() const override { return lines != linesAtStart; }

private:
    static constexpr int kStyle = 1130, kColumns = 1054;

    void showColumns(int selected = 0) {
        // Fetches the chosen style into m_style, which the filter below compares with.
        updateData();
        clearRows(kColumns);
        for (int place = 0; place < lines.size(); ++place) {
            // The row leaves out the style, the first field, so it begins with the type; addColumn
            // relies on this to find duplicates.
            if (const auto line = ColumnLine::parse(lines[place]); line && line->style == m_style)
                setRowData(kColumns, addRow(kColumns, line->text().section('\t', 1)), place);
        }
        setIndex(kColumns, selected);
    }

    void addColumn() {
        const ColumnLine proposed{m_style, kiv_GetFsClmStr(FsClmType::Straight), {}, heightReference(0), "0"};
        const auto line = CFsColoumDataDlg(proposed, false).ask();
        if (!line)
            return;
        // The tab ends the type, so a type whose name merely begins with this one doesn't match.
        // For a duplicate the existing row is selected and the new entry dropped.
        if (const int row = findRowBeginning(kColumns, line->type + '\t'); row >= 0)
            return setIndex(kColumns, row);
        lines << line->text();
        // The count is taken before the list is filled anew: with three rows it is 3, the index of
        // the line just appended.
        showColumns(rowCount(kColumns));
    }

    void changeColumn() {
        const int row = index(kColumns);
        if (row < 0)
            return;
        // A reference into `lines`, so the assignment below changes the list itself. Rows exist
        // only for lines that parse, so the parse below yields a value.
        QString& text = lines[rowData(kColumns, row)];
        if (const auto line = CFsColoumDataDlg(*ColumnLine::parse(text), true).ask())
            text = line->text();
        showColumns(row);
    }

    void deleteColumn() {
        const int row = index(kColumns);
        if (row < 0)
            return;
        lines.removeAt(rowData(kColumns, row));
        // Removing a line shifts the places of those after it, so the rows must be made anew. The
        // row above is selected, or the first: after row 2 it is row 1, after row 0 it is row 0.
        showColumns(std::max(row - 1, 0));
    }

    QString m_style;
    QStringList lines, linesAtStart; // of all styles, and those that aren't understood
};

} // namespace

void cmd_FsStyCol() { CFsStyleColoumDlg().exec(); }
