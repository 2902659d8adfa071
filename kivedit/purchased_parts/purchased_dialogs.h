#pragma once

#include "kivedit/purchased_parts/purchased_library.h"
#include "platform/dialogs/dialog.h"

#include <optional>

// Keeps the library of purchased parts, and picks one of them. Only OK writes the file.
class CHardwareAsseLibDlg : public Dialog {
public:
    std::optional<tagToBuyData> chosen; // the selected one at OK

    CHardwareAsseLibDlg();
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return library != libraryAtStart; }

private:
    QString currentType() const;
    void showTypes(const QStringList& types, const QString& selected);
    void showParts();
    int showPart(const tagToBuyData& part);
    std::vector<tagToBuyData>::iterator partInRow(int row); // its price has more decimals than the row shows
    bool refuseAsDouble(const tagToBuyData& part, int ownRow);

    void addPart();
    void changePart();
    void deletePart();
    void manageTypes();
    void sortBy(int column);

    std::vector<tagToBuyData> library, libraryAtStart; // all types
};

QIcon partIcon(); // of a row that shows a purchased or attached part
