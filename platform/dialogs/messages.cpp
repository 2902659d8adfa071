#include "platform/dialogs/messages.h"

#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/driver.h"
#include "platform/dialogs/scripted_dialogs.h"
#include "platform/path_on_disk.h"
#include "platform/text_encoding.h"

#include <QFileDialog>
#include <QFileInfo>
#include <QGridLayout>
#include <QHeaderView>
#include <QMessageBox>
#include <QMimeDatabase>
#include <QPushButton>
#include <QRegularExpression>
#include <QTreeView>

#include <algorithm>
#include <functional>

namespace {

struct Choice {
    Answer answer;
    const char* word; // in a script
    const char* text;
    QMessageBox::ButtonRole role;
};

constexpr Choice kOk{Answer::Ok, "ok", "確定", QMessageBox::AcceptRole};
constexpr Choice kCancel{Answer::Cancel, "cancel", "取消", QMessageBox::RejectRole};
constexpr Choice kYes{Answer::Yes, "yes", "是(&Y)", QMessageBox::YesRole};
constexpr Choice kNo{Answer::No, "no", "否(&N)", QMessageBox::NoRole};

// By their Buttons.
const std::vector<Choice> kChoices[] = {{kOk}, {kOk, kCancel}, {kYes, kNo}, {kYes, kNo, kCancel}};

// A file that a script names, or the one chosen in a window.
bool takeFile(QString& path, const QString& asked, const std::function<QString()>& choose) {
    const QString chosen =
        isScripted() ? answerBox(QStringLiteral("file"), asked).value_or(QString()) : choose();
    if (chosen.isEmpty() || sameText(chosen, "cancel"))
        return false;
    path = chosen;
    return true;
}

// "保存圖形" for "圖形 (*.dwg)", unless the caller knows better.
QString fileTitle(const QString& title, const char* action, const QString& filter) {
    const QString kind = filter.section(QLatin1Char('('), 0, 0).trimmed();
    return !title.isEmpty() ? title : action + (kind.isEmpty() ? QStringLiteral("文件") : kind);
}

// "圖形 (*.dwg *.[dD][wW][gG])" for "圖形 (*.dwg)".
QString withAnyCapitals(const QString& filter) {
    const QString kind = filter.section(u'(', 0, 0), patterns = filter.section(u'(', 1).section(u')', 0, 0);
    QString any;
    for (const QChar sign : patterns)
        any += sign.isLetter() ? QStringLiteral("[%1%2]").arg(sign.toLower()).arg(sign.toUpper()) : sign;
    return QStringLiteral("%1(%2 %3)").arg(kind.isEmpty() ? patterns : kind, patterns, any);
}

// Where the desktop has no file window of its own, Qt's would cut sizes and dates short.
QString chosenIn(QFileDialog& dialog) {
    if (const auto* files = dialog.findChild<QTreeView*>()) {
        files->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    } else { // GNOME's would hide "PLAN.DWG"
        QStringList filters = dialog.nameFilters();
        std::transform(filters.cbegin(), filters.cend(), filters.begin(), withAnyCapitals);
        dialog.setNameFilters(filters);
    }
    return dialog.exec() ? dialog.selectedFiles().value(0) : QString();
}

// Only a window for saving takes a new name on every desktop.
bool takeAnyFile(QString& path, const QString& filter, const QString& title, bool replacesIt) {
    return takeFile(path, title, [&] {
        QFileDialog dialog(windowInFront(), title, path, filter);
        dialog.setAcceptMode(QFileDialog::AcceptSave);
        dialog.setOption(QFileDialog::DontConfirmOverwrite); // Enter would replace a file in GNOME's question
        if (!replacesIt)
            dialog.setLabelText(QFileDialog::Accept, QString::fromUtf8(kOk.text));
        if (!QFileInfo(path).isDir())
            dialog.selectFile(path);
        return chosenIn(dialog);
    });
}

// What follows the dot of a date, a size or a version is no extension.
bool hasExtension(const QString& path, const QString& filter) {
    static const QRegularExpression mayBeOne(QStringLiteral(R"(\.\d?[A-Za-z]\w{0,4}$)"));
    const QString ending = mayBeOne.match(path).captured();
    return !ending.isEmpty() &&
           (filter.contains(
                QRegularExpression("\\*\\" + ending + "\\b", QRegularExpression::CaseInsensitiveOption)) ||
            !QMimeDatabase().mimeTypeForFile(path, QMimeDatabase::MatchExtension).isDefault());
}

void addExtension(QString& path, const QString& filter, const QString& extension) {
    if (!extension.isEmpty() && !hasExtension(path, filter))
        path += QLatin1Char('.') + extension;
}

enum class Proposed { First, WayOut };

Answer showBox(const QString& text, Buttons buttons, Icon icon, const QString& title, Proposed proposed) {
    const std::vector<Choice>& choices = kChoices[int(buttons)];
    const Answer wayOut = choices.back().answer;

    ensureApplication();
    QMessageBox box(QMessageBox::Icon(icon), titleOr(title), text, QMessageBox::NoButton, windowInFront());
    box.setTextFormat(Qt::PlainText); // it may quote what the user typed
    std::vector<QPushButton*> shown;
    for (const Choice& choice : choices)
        shown.push_back(box.addButton(QString::fromUtf8(choice.text), choice.role));
    box.setEscapeButton(shown.back());
    box.setDefaultButton(proposed == Proposed::WayOut ? shown.back() : shown.front());
    auto* layout = static_cast<QGridLayout*>(box.layout());
    layout->addItem(new QSpacerItem(widthForTitle(box), 0), layout->rowCount(), 0, 1, layout->columnCount());
    photograph(box, QStringLiteral("message"));
    if (!isScripted()) {
        placeBesideDrawing(box);
        box.exec();
        const auto pressed = std::find(shown.begin(), shown.end(), box.clickedButton());
        return pressed == shown.end() ? wayOut : choices[pressed - shown.begin()].answer;
    }
    if (choices.size() == 1) {
        dialogDriver()->tell(text);
        return Answer::Ok;
    }
    dialogDriver()->ask(text);
    while (const std::optional<QString> word =
               answerBox(QStringLiteral("message"), text, choices.back().word)) {
        for (const Choice& choice : choices)
            if (sameText(*word, choice.word))
                return choice.answer;
        refuseAnswer(QStringLiteral("「%1」不能用「%2」回答").arg(text, *word));
    }
    return wayOut;
}

} // namespace

Answer messageBox(const QString& text, Buttons buttons, Icon icon, const QString& title) {
    return showBox(text, buttons, icon, title, Proposed::First);
}

bool askBeforeLoss(const QString& text) {
    return !isBoxAwaited(QStringLiteral("message")) ||
           showBox(text, Buttons::YesNo, Icon::Question, {}, Proposed::WayOut) == Answer::Yes;
}

bool chooseFileToOpen(QString& path, const QString& filter, const QString& given) {
    const QString title = fileTitle(given, "開啟", filter);
    return takeFile(path, title, [&] {
        QFileDialog dialog(windowInFront(), title, path, filter);
        dialog.setFileMode(QFileDialog::ExistingFile);
        static const QRegularExpression usual(QStringLiteral(R"(\*\.(\w+))"));
        dialog.setDefaultSuffix(usual.match(filter).captured(1)); // it needn't be typed
        return chosenIn(dialog);
    });
}

bool chooseOldOrNewFile(QString& path, const QString& filter, const QString& extension) {
    if (!takeAnyFile(path, filter, QStringLiteral("選擇文件,或輸入新的文件名"), false))
        return false;
    if (!QFileInfo::exists(path))
        addExtension(path, filter, extension);
    return true;
}

bool chooseFileToSave(QString& path, const QString& filter, const QString& extension, const QString& title) {
    for (QString chosen = path; takeAnyFile(chosen, filter, fileTitle(title, "保存", filter), true);) {
        addExtension(chosen, filter, extension);
        const QString replaced = pathOnDisk(chosen); // with the capitals that it has there
        // Enter keeps the file, and then another name can be typed.
        if (!QFileInfo::exists(replaced) ||
            showBox(replaced + QStringLiteral(" 已存在。\n要替換它嗎?"), Buttons::YesNo, Icon::Question, {},
                    Proposed::WayOut) == Answer::Yes) {
            path = chosen;
            return true;
        }
        if (isScripted())
            return false;
    }
    return false;
}

bool chooseFolder(QString& path, const QString& title) {
    return takeFile(path, title,
                    [&] { return QFileDialog::getExistingDirectory(windowInFront(), title, path); });
}
