#pragma once

#include "kivedit/processes/schemes.h"
#include "platform/dialogs/dialog.h"

// Chooses a scheme, and edits the user's own. OK saves them and remembers the choice.
class CProcessModeDlg : public Dialog {
public:
    QString m_sMode; // the chosen one's name
    std::vector<tagProcData> schemes;

    CProcessModeDlg();
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return schemes != schemesAtStart; }

private:
    std::vector<tagProcData> schemesAtStart;

    void offerSchemes(const QStringList& names, const QString& chosen);
    void showSteps(int selected = -1);
    std::vector<tagOneProcData>& stepsToChange();
    void addStep();
    void changeStep();
    void deleteStep();
    void manageSchemes();
};
