#pragma once

#include <QString>

#include <optional>

class QTreeWidget;

// The kind of the fittings that are only counted, not drilled for.
inline const QString kAssemblyKind = QStringLiteral("AsseHw");
inline const QString kAssemblyLibrary = QStringLiteral("附加五金件庫");

// A row of HwMain: a node of the tree that has items.
struct ItemLibrary {
    QString name, table;
    QString kind;    // the class of its fittings
    QString command; // places an item; empty when there is none
    QString drillDiagram;
};

std::optional<ItemLibrary> findLibrary(const QString& name);

QTreeWidget* makeKindTree(); // all libraries under their classes

QString lastUsedLibrary();
void noteLastUsedLibrary(const QString& name);
