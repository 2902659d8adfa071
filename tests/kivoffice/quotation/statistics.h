#pragma once

#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/text_files.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

// An installation whose dialogs propose the statistics file "project.txt".
class Statistics : public Installed {
protected:
    static inline const QString kHeader = "QuotationData Version=1";

    Statistics() {
        kiv_W("CQuotationDlg", "m_sFilename", file);
        kiv_W("CQuoOutPutDlg", "m_sFileName", file);
    }

    // `head` is floor, area and quantity.
    static QString line(const QString& head, const QString& name, const QString& pictures = "^") {
        return QString("%1^7^%2^T^S^C^個^12.5^M^^D^K^%3^N7").arg(head, name, pictures);
    }
    void store(const QStringList& lines) const { kiv_WriteStringFile(file, QStringList{kHeader} + lines); }

    static QStringList linesOf(const QString& name) {
        QStringList lines;
        kiv_ReadStringFile(name, lines);
        return lines;
    }

    // Floor, area, quantity and name of each line.
    static QStringList briefly(const QString& name) {
        QStringList items;
        for (const QString& text : linesOf(name).mid(1))
            items << text.section('^', 0, 2) + '^' + text.section('^', 4, 4);
        return items;
    }

    const QString file = path("project.txt");
};
