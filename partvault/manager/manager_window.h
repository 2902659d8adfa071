#pragma once

#include "partvault/manager/item_details.h"

class ItemList;

// The catalogue's window. Left: the tree of the libraries, and the details of an item. Right: the items of
// one library, and below them the parts of the selected item and what goes with it. All commands stand in the
// menus of the right mouse button (manager_menus.cpp).
class CDlgHardwareManager : public Dialog {
public:
    explicit CDlgHardwareManager(bool showsAllColumns);

    void open(); // also brings it back
    // Esc and Enter only put the window away. After its close button the next one is a new one.
    bool isDiscarded() const { return discarded; }

    void onOk() override { onCancel(); }
    void onCancel() override;
    void onClose() override;

private:
    // The list of an item's parts, or of its additions.
    struct Attached {
        QString table, tabTitle, noun;
        int copyId, pickId, deleteId, pictureId; // of its menu
        ItemList* list;
    };

    Control itemPane();
    Control attachedPane(int id, Attached& attached, const QString& effect);
    void showTitle();
    void showLibrary(const QString& name);
    void followSelection();
    void showDetails(const Attached* attached = nullptr);

    void treeMenu();
    void itemMenu();
    void attachedMenu(const Attached& attached);
    void addOrCopy(ItemList& list);
    void removeSelected(ItemList& list);
    void pickAttached(const Attached& attached);
    void choosePicture(ItemList& list);
    void chooseModelFile();
    void chooseLibraryModel();
    void SetCurrentModel(const QString& drawing);
    void InstallSelectedHardware(bool byEdge);

    ItemDetails details;
    ItemList* itemList;
    Attached explode, addition;
    ItemLibrary library; // whose items are shown
    int currentId = ItemTable::kNoId;
    bool discarded = false;
};
