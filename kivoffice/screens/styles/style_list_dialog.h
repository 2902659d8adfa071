#pragma once

#include "kivoffice/screens/styles/screen_styles.h"
#include "platform/dialogs/dialog.h"

// Keeps the styles, and chooses one to design with. Nothing reaches the file before OK.
class CFsStylenoDlg : public Dialog {
public:
    QString m_styleno; // after OK: the chosen style's name, a tab, its design way; or nothing

    explicit CFsStylenoDlg(bool designMode);

    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return lines != linesAtStart; }

private:
    void addStyle();
    void renameStyle();
    void deleteStyle();
    void editSizes();

    void select(int row);
    void protectBuiltIn();
    void readSizes(const QString& name, const QString& line);
    QString MakeStyleLine(const QString& name, const QString& way) const;

    QStringList lines, linesAtStart; // one for each row
    // The sizes that were last edited: a new style begins with them.
    tagFS_RegStyleData regular;
    tagFS_StyleData general;
};
