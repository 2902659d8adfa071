/*
 * Reads, edits and writes the four lists of terms that users can pick from. cmd_ProcessTerm reads
 * the file into the dialog and keeps a second copy as the starting state. On OK, WriteCustomTerms
 * reads the file again and uses that copy to merge the user's changes with those made by others
 * meanwhile. A file that does not pass areWhole is read as far as it goes, but is not merged, and
 * is set aside before it is overwritten.
 */
#include "kivedit/processes/common_terms.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"
#include "platform/leading_number.h"

#include <QRegularExpression>
#include <QStringConverter>

// The file holds each list as a line with its count and a line for each term. It is UTF-16 that has gone
// through a stream for 8-bit text: every byte 0A, also one within a character, has a byte 0D before it.

namespace {

const QString kTermsFile = "custom.txt";

QStringList linesOfTermsFile(QByteArray bytes) {
    static const QRegularExpression lineEnd("\n|\r.?", QRegularExpression::DotMatchesEverythingOption);
    // The extra bytes have to go before decoding, or all characters behind them would be shifted
    // by one byte. A line end is stored as 0D 0A 00, and the character 上 (4E0A) as 0D 0A 4E.
    const QString text = QStringDecoder(QStringDecoder::Utf16LE)(bytes.replace("\r\n", "\n"));
    QStringList lines = text.split(lineEnd);
    if (lines.last().isEmpty())
        lines.removeLast();
    return lines;
}

// False for a file that was cut short, or that an editor has saved in another encoding.
bool areWhole(const QStringList& lines) {
    qsizetype next = 0;
    for (size_t list = 0; list < CustomTerms().size(); ++list) {
        bool isCount = false;
        const int count = lines.value(next).toInt(&isCount);
        // A list takes its count line and count more lines. With 3 lines left a count of 2 fits
        // and 3 does not. Past the end value() gives an empty text, which is no number.
        if (!isCount || count < 0 || count >= lines.size() - next)
            return false;
        next += 1 + count;
    }
    return next == lines.size();
}

struct CProcessDlg : Dialog {
    enum { kTabs = 1001, kTerms = 1004, kTerm = 1005 };
    CustomTerms terms, termsAtStart;

    CProcessDlg() : Dialog(106, "常用朮語庫") {
        row(tabs(kTabs, {"零件名稱", "工序名稱", "常用材料", "工藝要求"}).name("類別").onChange([this] {
            showTab();
        }));
        columns(column(list(kTerms)
                           .name("朮語")
                           .width(340)
                           .lines(12)
                           .onChange([this] { showTerm(); })
                           .onDoubleClick([this] { focus(kTerm); }),
                       edit(kTerm).name("內容")),
                column(button(1000, "增加(&A)", [this] { addTerm(); }),
                       button(1002, "刪除(&D)", [this] { deleteTerm(); }),
                       button(1003, "修改(&M)", [this] { changeTerm(); })));
        buttons(ok(), cancel(), help("CProcessDlg"));
    }

    void onInit() override { showTab(); }

    // When writing fails the dialog stays open, so the entered terms are not lost.
    void onOk() override {
        if (WriteCustomTerms(terms, &termsAtStart))
            endDialog(OK);
    }

    bool hasUnsaved() const override { return terms != termsAtStart; }

    QStringList& shownTerms() { return terms[index(kTabs)]; }

    void showTab() {
        setRows(kTerms, shownTerms());
        setIndex(kTerms, 0);
        showTerm();
    }

    // Without a selected row the edit field keeps its text, so a term that was just deleted can be
    // added again.
    void showTerm() {
        if (index(kTerms) >= 0)
            setText(kTerm, text(kTerms));
    }

    // The new term goes to the end of the list, and the row returned by addRow is selected. Rows
    // and terms must keep the same order, since one index serves both.
    void addTerm() {
        shownTerms() << text(kTerm);
        setIndex(kTerms, addRow(kTerms, text(kTerm)));
    }

    void deleteTerm() {
        if (const int row = index(kTerms); row >= 0) {
            shownTerms().removeAt(row);
            deleteRow(*this, kTerms, row);
            showTerm();
        }
    }

    void changeTerm() {
        if (const int row = index(kTerms); row >= 0) {
            shownTerms()[row] = text(kTerm);
            setRowText(kTerms, row, text(kTerm));
        }
    }
};

} // namespace

bool findTermsFile(QString& path) {
    if (findInstalledFile(kTermsFile, path))
        return true;
    kiv_CannotFindFile(kTermsFile);
    return false;
}

// Appends to the lists, so they have to be empty on entry. An unreadable file counts as empty and
// ends in the same message as a damaged one.
void ReadCustomTerms(CustomTerms& terms) {
    QString path;
    if (!findTermsFile(path))
        return;
    const QByteArray bytes = bytesOfFile(path).value_or(QByteArray());
    const QStringList lines = linesOfTermsFile(bytes);
    if (!areWhole(lines))
        cannotReadWhole(kTermsFile);
    qsizetype next = 0;
    for (QStringList& list : terms) {
        qsizetype count = leadingInteger(lines.value(next++));
        // A count larger than the file has bytes cannot be true and would make the loop run nearly
        // without end. The remaining lines are taken instead; next already stands behind the
        // count.
        if (count > bytes.size()) // damaged, not just a little short
            count = lines.size() - next;
        for (; count > 0; count--)
            list << lines.value(next++);
    }
}

bool WriteCustomTerms(CustomTerms terms, const CustomTerms* atStart) {
    QString path;
    if (!findTermsFile(path))
        return true; // it is never made here
    // Taken before the file is read and held until the write has returned, so that reading,
    // merging and writing belong to one turn.
    const WritingTurn turn;
    const std::optional<QByteArray> old = bytesOfFile(path);
    if (!old)
        cannotReadFile(kTermsFile);
    // Nothing is written over a file that cannot be read, nor over a damaged one unless it could
    // be kept first.
    if (!old || (!areWhole(linesOfTermsFile(*old)) && !keepUnreadFile(path)))
        return false;
    if (CustomTerms theirs; atStart && areWhole(linesOfTermsFile(*old))) {
        ReadCustomTerms(theirs);
        for (size_t i = 0; i < terms.size(); ++i)
            terms[i] = mergedList((*atStart)[i], terms[i], theirs[i], [](const QString& term) {
                return ListEntry{term, {}};
            });
    }
    QStringList lines;
    for (const QStringList& list : terms)
        lines << QString::number(list.size()) << list;
    // The reverse of linesOfTermsFile: encode first, then put 0D before each byte 0A, also one
    // inside a character.
    QByteArray bytes = QStringEncoder(QStringEncoder::Utf16LE)(lines.join('\n') + '\n');
    return writeDataFile(path, bytes.replace("\n", "\r\n"), true);
}

void cmd_ProcessTerm() {
    CProcessDlg dialog;
    ReadCustomTerms(dialog.terms);
    // Copied after reading, so that hasUnsaved and the merge compare with what the file held when
    // the dialog opened.
    dialog.termsAtStart = dialog.terms;
    dialog.exec();
}
