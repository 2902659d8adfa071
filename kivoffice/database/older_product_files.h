#pragma once

#include "kivadd/material/material_records.h"

#include <QStringList>

#include <vector>

// What "FsQuoDat.lib" and "kitUnitData.lib" hold, the product files of older releases. Making one reads
// those that are on the search path.
class OlderProductFiles {
public:
    OlderProductFiles();

    // Sets the files that were read aside as ".bak". Says so when one stays.
    bool retire() const;

    std::vector<QuotationData> products;

private:
    void readProducts();
    void readCabinetUnits();

    QStringList paths;
};
