#include "kivedit/processes/common_terms.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/text_files.h"
#include "platform/editor/paths.h"
#include "platform/leading_number.h"

#include <QFile>
#include <QRegularExpression>
#include <QStringConverter>

// The file holds each list as a line with its count and a line for each term. It is UTF-16 that has gone
// through a stream for 8-bit text: every byte 0A, also one within a character, has a byte 0D before it.

namespace {

const QString kTermsFile = "custom.txt";

QStringList linesOfTermsFile(QByteArray bytes) {
    static const QRegularExpression lineEnd("\n|\r.?", QRegularExpression::DotMatchesEverythingOption);
    const QString text = QStringDecoder(QStringDecoder::Utf16LE)(bytes.replace("\r\n", "\n"));
    QStringList lines = text.split(lineEnd);
    if (lines.last().isEmpty())
        lines.removeLast();
    return lines;
}

// One that an editor has saved in another encoding reads as four empty lists.
bool holdsTerms(const QString& path) {
    QFile file(path);
    bool beginsWithCount = false;
    if (file.open(QIODevice::ReadOnly))
        linesOfTermsFile(file.readAll()).value(0, "0").toInt(&beginsWithCount);
    return beginsWithCount;
}

struct CProcessDlg : Dialog {
    enum { kTabs = 1001, kTerms = 1004, kTerm = 1005 };
    CustomTerms terms;

    CProcessDlg() : Dialog(106, "常用朮語庫") {
        row(tabs(kTabs, {"零件名稱", "工序名稱", "常用材料", "工藝要求"}).name("類別").onChange([this] {
            showTab();
        }));
        columns(column(list(kTerms).name("朮語").width(340).lines(12).onChange([this] { showTerm(); }),
                       edit(kTerm).name("內容")),
                column(button(1000, "增加(&A)", [this] { addTerm(); }),
                       button(1002, "刪除(&D)", [this] { deleteTerm(); }),
                       button(1003, "修改(&M)", [this] { changeTerm(); })));
        buttons(ok(), cancel(), help("CProcessDlg"));
    }

    void onInit() override { showTab(); }

    QStringList& shownTerms() { return terms[index(kTabs)]; }

    void showTab() {
        setRows(kTerms, shownTerms());
        setIndex(kTerms, 0);
        showTerm();
    }

    void showTerm() {
        if (index(kTerms) >= 0)
            setText(kTerm, text(kTerms));
    }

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
    if (acedFindFile(kTermsFile, path))
        return true;
    kiv_CannotFindFile(kTermsFile);
    return false;
}

void ReadCustomTerms(CustomTerms& terms) {
    QString path;
    if (!findTermsFile(path))
        return;
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return;
    const QStringList lines = linesOfTermsFile(file.readAll());
    qsizetype next = 0;
    for (QStringList& list : terms) {
        qsizetype count = leadingInteger(lines.value(next++));
        if (count > file.size()) // damaged, not just a little short
            count = lines.size() - next;
        for (; count > 0; count--)
            list << lines.value(next++);
    }
}

void WriteCustomTerms(const CustomTerms& terms) {
    QString path;
    if (!findTermsFile(path) || (!holdsTerms(path) && !keepUnreadFile(path)))
        return;
    QStringList lines;
    for (const QStringList& list : terms)
        lines << QString::number(list.size()) << list;
    QByteArray bytes = QStringEncoder(QStringEncoder::Utf16LE)(lines.join('\n') + '\n');
    writeDataFile(path, bytes.replace("\n", "\r\n"), true);
}

void cmd_ProcessTerm() {
    CProcessDlg dialog;
    ReadCustomTerms(dialog.terms);
    if (dialog.exec() == Dialog::OK)
        WriteCustomTerms(dialog.terms);
}
