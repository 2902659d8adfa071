#pragma once

#include "kivparam/units/unit_library.h"
#include "platform/dialogs/dialog.h"

// The types that the units carry, sorted. Capitals make no other type.
QStringList typesOf(const ParamUnitLib& library);

// Adds, renames and deletes types with their units, and imports other libraries. The caller fills the three
// members, and takes them back after OK.
class CParamUnitTypeDlg : public Dialog {
public:
    CParamUnitTypeDlg();
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override;

    ParamUnitLib library;
    QStringList types; // also those that have no unit yet
    QString selected;

private:
    int offer(const QString& type); // gives its row
    void addType();
    void renameType();
    void removeType();
    void importUnits();

    QStringList typesAtStart;
    QByteArray libraryAtStart;
};
