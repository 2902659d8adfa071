#pragma once

#include <QMap>

#include <functional>

class QAction;
class QMenuBar;

// Fills the menu bar: the drawing commands in groups, then one menu for each module with what it registered.
// Gives the entries by the name of their command, in lower case.
QMap<QString, QAction*> makeMenus(QMenuBar& bar, const std::function<void(const QString& command)>& start);
void showModuleMenus(QMenuBar& bar, bool shown);
