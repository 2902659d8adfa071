#pragma once

#include "kivparam/dialogs/schematic.h"
#include "kivparam/units/unit_library.h"

// Keeps the unit library and picks a unit from it. It reads the file when it is first shown and works on its
// copy from then on. OK means that the copy was saved, CANCEL that it wasn't, kBuild that `chosen` is to be
// built.
class KIVPARAM_API CParamUnitLibDlg : public FoldingDialog {
public:
    static constexpr int kBuild = 246;

    // Another caller than the command can only pick; the values that it is given become the unit's own.
    explicit CParamUnitLibDlg(KivParamUnit::CallType caller = KivParamUnit::CallType::Command);
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return library.isChanged(); }

    Param_Unit chosen; // such a caller's present unit, which is selected at first

private:
    void showTypes(const QStringList& types, const QString& type, const QString& name);
    void showUnits(const QString& name);
    void showPreview();
    Param_Unit* selectedUnit();
    void rememberSelection();

    void addUnit();
    void changeUnit();
    void copyUnit();
    void removeUnit();
    void manageTypes();
    void chooseUnit();

    KivParamUnit::CallType caller;
    ParamUnitLib library;
    bool isRead = false;
    std::vector<size_t> listed; // for each row, the place of its unit in the library: names can repeat
};
