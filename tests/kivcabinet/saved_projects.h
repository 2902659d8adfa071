#pragma once

#include "kivcabinet/model/project_file.h"
#include "kivcabinet/model/run_geometry.h"
#include "tests/support/test_root.h"

// The installed program with projects that a test puts together, for the commands to find in their file.
class SavedProjects : public Installed {
protected:
    static CabinetCell cell(double width, const QString& model = kNoModel, const QString& code = {}) {
        return {.kind = CabinetCell::Boards,
                .width = width,
                .depth = 550,
                .segment = 0,
                .model = model,
                .productCode = code};
    }

    // Along 4000 of a wall, with the room below it.
    template <class Run>
    static Run& addRun(std::vector<Run>& runs, const QString& project, const QString& name,
                       const std::vector<CabinetCell>& cells, AcGePoint3d start = {}) {
        Run& run = runs.emplace_back();
        run.projectName = project;
        run.name = name;
        run.outline = {start, start + AcGeVector3d{4000, 0, 0}};
        run.depths = {550};
        run.cells = cells;
        layOutCells(run);
        return run;
    }

    void save() const { ASSERT_TRUE(SaveKitchenProjects(path(file), set)); }
    KitchenCabinetSet saved() const {
        KitchenCabinetSet loaded;
        EXPECT_TRUE(LoadKitchenProjects(path(file), loaded));
        return loaded;
    }

    const QString file = "kivdat/KitDesign.dat";
    KitchenCabinetSet set;
};
