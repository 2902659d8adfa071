#include "partvault/manager/kind_tree.h"

#include "partvault/catalogue/catalogue.h"

#include <QFile>
#include <QTreeWidget>

namespace {

constexpr int kRootIcon = 0, kClassIcon = 1, kPlainIcon = 13;
constexpr int kOptionsId = 1;
const QString kNoClass = QStringLiteral("0");

QIcon nodeIcon(int number) {
    const QString file = QStringLiteral(":/partvault/node/%1.svg");
    return QIcon(file.arg(QFile::exists(file.arg(number)) ? number : kPlainIcon));
}

QTreeWidgetItem* addNode(QTreeWidgetItem* parent, const QString& text, int icon) {
    auto* node = new QTreeWidgetItem(parent, {text});
    node->setIcon(0, nodeIcon(icon));
    return node;
}

} // namespace

std::optional<ItemLibrary> findLibrary(const QString& name) {
    const CDBRecordset row(hwDatabase(), "SELECT * FROM HwMain WHERE name = ? ORDER BY Id", {name});
    if (row.IsEOF())
        return {};
    const auto text = [&](const char* column) { return row[column].GetAsString().trimmed(); };
    return ItemLibrary{name, text("tablename"), text("classname"), text("Command"), text("DrillBmp")};
}

QTreeWidget* makeKindTree() {
    auto* tree = new QTreeWidget;
    tree->setHeaderHidden(true);
    QTreeWidgetItem* root = addNode(tree->invisibleRootItem(), "五金件", kRootIcon);
    addNode(tree->invisibleRootItem(), kAssemblyLibrary, kRootIcon);
    addNode(root, kAssemblyLibrary, kRootIcon);

    QTreeWidgetItem* parent = root;
    for (CDBRecordset row(hwDatabase(), "SELECT class, name, IconId FROM HwMain ORDER BY class, Id");
         !row.IsEOF(); row.MoveNext()) {
        const QString group = row["class"].GetAsString(), name = row["name"].GetAsString();
        const bool isNewGroup = parent == root || group.compare(parent->text(0), Qt::CaseInsensitive) != 0;
        if (isNewGroup && !group.isEmpty() && group != kNoClass)
            parent = addNode(root, group, kClassIcon);
        if (name != kAssemblyLibrary)
            addNode(parent, name, row["IconId"].GetAsInt());
    }
    tree->expandAll();
    return tree;
}

QString lastUsedLibrary() {
    const CDBRecordset options(hwDatabase(), "SELECT LastUseTbl FROM HwManOption WHERE Id = ?", {kOptionsId});
    return options.GetField(0).GetAsString();
}

void noteLastUsedLibrary(const QString& name) {
    if (name != lastUsedLibrary()) // a catalogue that can't be written can still be opened
        hwDatabase().updateRow("HwManOption", kOptionsId, {{"LastUseTbl", name}});
}
