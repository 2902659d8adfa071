#pragma once

#include "kivparam/dialogs/library_dialog.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

// The installed library, and the command that works on it.
class UnitLibrary : public Installed {
protected:
    const QString file = "kivdat/ParamUnitLib.dat";

    // The lines go on in the library dialog, where the open shelves are selected.
    static std::string inLibrary(const QString& answers) {
        return run("ParamUnit\n[605] 部件類型=Cabinet 部件名稱=開放層架\n" + answers + "\n").toStdString();
    }

    static std::vector<Param_Unit> stored() {
        ParamUnitLib library;
        library.ReadData();
        return library.units;
    }

    static std::string storedNames() {
        QStringList names;
        for (const Param_Unit& unit : stored())
            names << unit.type + '/' + unit.name;
        return names.join(' ').toStdString();
    }

    static void changeStored(const std::function<void(std::vector<Param_Unit>&)>& change) {
        ParamUnitLib library;
        library.ReadData();
        change(library.units);
        ASSERT_TRUE(library.WriteData());
    }
};
