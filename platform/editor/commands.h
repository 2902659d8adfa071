#pragma once

#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <chrono>
#include <functional>
#include <QStringList>
#include <variant>

// An answer that a handler gives to a command that it sends: text, point, number, entity, or entities.
using CommandArgument = std::variant<QString, AcGePoint3d, double, AcDbObjectId, AcDbObjectIdArray>;

// Runs a command inside the current one, with its answers in order; points are in the current coordinate
// system. An empty text is Enter, kPause leaves the question to the user. False when it is unknown, refused
// an answer or was cancelled.
const QString kPause = "\\";
bool acedCommand(const QString& name, const std::vector<CommandArgument>& answers = {});

// Runs when the current command has ended: a line as the user would type it.
void acedPostCommand(const QString& line);

// Where a command stands in the menus: in the section with this title, or without one in none; then the text
// only tells what it does.
struct MenuEntry {
    QString section;
    QString text;
    bool besideOthers = false; // a running command goes on meanwhile, and its question still waits
};

// A menu of the window and the order of its sections. Several modules may add sections to the same title;
// until one does, the menu isn't shown.
struct Menu {
    QString title;
    QStringList sections;
};
void addMenu(const QString& title, const QStringList& sections);
std::vector<Menu> registeredMenus();

// A command that can be typed. A name that exists in any group is refused.
struct Command {
    QString group;
    QString name;
    std::function<void()> run;
    MenuEntry menu;
};
bool addCommand(const QString& group, const QString& name, std::function<void()> run,
                const MenuEntry& menu = {});
void removeGroup(const QString& group);
// For the menus: in the order of registration, then the LISP functions that have a menu text.
std::vector<Command> registeredCommands();
bool isCommandActive();

// For what other programs may change, where looking takes longer than the work. Each command looks anew, and
// again after a moment: the user may have gone there in the middle of it. Between commands a look is always
// due.
class FreshLook {
public:
    bool isDue();

private:
    int command = 0; // that has looked last
    std::chrono::steady_clock::time_point time;
};

// LISP functions: "C:NAME" is called by typing NAME.
void acedDefun(const QString& name, int code, const MenuEntry& menu = {});
void acedUndef(const QString& name, int code);
// Calls into a module that isn't ours (its name first). Nothing answers here: the call is written down.
bool acedInvoke(const std::vector<CommandArgument>& call);
void recordCall(const QString& call);
std::vector<QString> recordedCalls(); // everything that went to programs and modules outside, as text

void acedMenuCmd(const QString& text); // greys and opens menu entries
