/*
 * Shows tips from a text file, one line at a time, and remembers in an ini file how far the user
 * has read. The constructor opens the file and fetches the first tip, the button fetches further
 * ones, and the destructor stores the position. The file's time of change is stored as well, so
 * that a position is reused only for the file it belongs to.
 */
#include "kivadd/shell/text_files.h"
#include "platform/dialogs/dialog.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/text_encoding.h"
#include "widgets/diagram.h"

#include <QFile>
#include <QFileInfo>
#include <QPainter>
#include <QSettings>

static const QString fileName = "KivTips.txt";

namespace {

// One tip a day: the place in the file is kept, and starts anew with a new file.
struct CTipDlg : Dialog {
    QSettings profile;
    bool atStart;
    QString tip = "找不到文件 " + fileName;
    QFile file;

    CTipDlg() : Dialog(1592, "騰岳家具設計系統 每日一提示"), profile(profileName(), QSettings::IniFormat) {
        profile.beginGroup("Tip");
        // The entry is stored inverted: 0 means that the dialog shall appear at the start. A
        // missing entry thus gives a ticked box.
        atStart = profile.value("StartUp", 0).toInt() == 0;
        // Has to run before the controls are made, since the edit field shows the tip and the
        // button depends on whether the file is open.
        open();
        picture(1000, 420, 64).onPaint(paintHeader);
        edit(1004, tip).lines(6).readOnly();
        check(1001, "啟動時顯示此對話框 (&S)", atStart);
        Control next = button(1002, "下一提示 (&N)", [this] {
            readNext();
            setText(1004, tip);
        });
        buttons(file.isOpen() ? next : next.disabled(), ok("關閉 (&C)"));
    }

    ~CTipDlg() override {
        // Done here and not in onOk, so the position is kept however the dialog is closed. It lies
        // behind the tip last shown, so the next run begins with the following one.
        if (file.isOpen())
            profile.setValue("FilePos", file.pos());
    }

    void onOk() override {
        updateData();
        profile.setValue("StartUp", int(!atStart));
        endDialog(OK);
    }

    static QString profileName() {
        QString root;
        kiv_GetKivPath(root);
        return root + "user/profile.ini";
    }

    void open() {
        QString path;
        if (!findInstalledFile(fileName, path))
            return;
        file.setFileName(path);
        if (!file.open(QIODevice::ReadOnly | QIODevice::Text))
            return;
        const QString stamp = QFileInfo(path).lastModified().toString(Qt::ISODate);
        const bool sameFile = profile.value("TimeStamp") == stamp;
        profile.setValue("TimeStamp", stamp);
        // With another time stamp the seek is left out and reading starts at the beginning of the
        // file.
        if (sameFile && !file.seek(profile.value("FilePos", 0).toLongLong()))
            acedAlert("讀文件 " + fileName + " 出錯!");
        readNext();
    }

    // Goes back to the first tip after the last one.
    void readNext() {
        // The first round reads from the present place to the end, the second from the start. Two
        // rounds are enough to see every line, and the limit stops a file without tips from
        // looping forever.
        for (int rounds = 0; rounds < 2; ++rounds) {
            while (!file.atEnd()) {
                const QByteArray line = file.readLine();
                // Lines that begin with a space, a tab, a line end or a semicolon are no tips.
                // strchr also finds the closing zero of its string, so a line starting with a zero
                // byte is skipped too.
                if (!strchr(" \t\n;", line[0])) {
                    tip = decodeText(line).trimmed();
                    return;
                }
            }
            file.seek(0);
            // The constructor also calls this method, at a time when there is no open window whose
            // box could be asked; isOpen() must therefore be tested first.
            if (rounds == 0 && isOpen() && isChecked(1001))
                messageBox("您已經閱讀完所有的提示信息!", Buttons::Ok, Icon::Information);
        }
        tip = "文件 " + fileName + " 是空的";
    }

    static void paintHeader(QPainter& painter, QSize size) {
        const QPixmap lamp = diagram(":/kivadd/tip.svg");
        // Everything is measured from the height. At 64 pixels the coloured square is 64 wide, the
        // lamp in it 48, and the font 64 * 36 / 100 = 23 pixels high.
        const int height = size.height();
        painter.fillRect(QRect({0, 0}, size), Qt::white);
        painter.fillRect(0, 0, height, height, QColor(0, 128, 128));
        painter.drawPixmap(QRect(0, 0, height, height).adjusted(8, 8, -8, -8), lamp);
        QFont font("Arial");
        font.setPixelSize(height * 36 / 100);
        font.setWeight(QFont::DemiBold);
        painter.setFont(font);
        painter.drawText(QRect(height + 6, 0, size.width(), height - 12), Qt::AlignBottom, "您知道嗎 ...");
        painter.drawLine(height, height - 1, size.width(), height - 1);
    }
};

} // namespace

void cmd_TipofDay() { CTipDlg().exec(); }
