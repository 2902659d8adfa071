#pragma once

#include "partvault/item_list/item_table.h"
#include "partvault/manager/kind_tree.h"
#include "platform/dialogs/dialog.h"
#include "platform/host/drawing_preview.h"

class CBmpStatic;

// The tabs below the manager's tree: the drill diagram, the description and picture, and the model drawing.
// Files are read only for the tab in front.
class ItemDetails : public Dialog {
public:
    ItemDetails();
    void onInit() override;

    void showItem(const ItemLibrary& library, ItemTable& items, int id); // also ItemTable::kNoId
    // Takes only the place of the item's description and picture.
    void showAttached(const QString& tabTitle, ItemTable& table, int id);
    void refresh(); // after a change of the rows
    void saveDescription();

private:
    struct Row {
        ItemTable* table = nullptr;
        int id = ItemTable::kNoId;

        explicit operator bool() const { return table && id != ItemTable::kNoId; }
        QString operator[](const QString& field) const {
            return table ? table->fieldText(id, field) : QString();
        }
    };

    void describe(const QString& tabTitle, Row row);
    void fillModels();
    void chooseModel();
    void showTab();

    ItemLibrary library;
    Row item, described;
    bool isDescriptionTyped = false;
    CBmpStatic* diagram;
    CBmpStatic* photo;
    QString previewed;
    DrawingPreview preview;
};
