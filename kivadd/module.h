#pragma once

// What a module needs for its start. kivadd/module.cpp shows the use.

#include "kivadd/export.h"
#include "platform/editor/commands.h"
#include "platform/editor/modules.h"

#include <QString>

#include <vector>

// One command of a module: its name, as typed, its handler, and where it stands in the menus, if anywhere.
struct func_entry {
    QString name;
    void (*handler)();
    MenuEntry menu;
};

// A line of a module's table: KIV_COMMAND(BdRot, "板件的位置", "旋轉板件"), or only the name. The handler is
// `void cmd_BdRot()` in any source of the module. Neither it nor the table may stand in a namespace.
#define KIV_COMMAND(name, ...)                                                                               \
    func_entry {                                                                                             \
#name, [] { void cmd_##name(); cmd_##name(); }, {                                                            \
            __VA_ARGS__                                                                                      \
        }                                                                                                    \
    }

// Appends a module's commands to the command table. Call it while the module is being loaded: all commands
// are registered at once when the last module has started.
KIVADD_API void kiv_RegistryCmds(const std::vector<func_entry>& commands);

// Does for a module's LISP functions what a message to its entry point asks: defines them ("C:" and the name)
// in a new drawing, takes them back, or calls the one whose place in the list is `code`.
KIVADD_API void serveLispFunctions(const std::vector<func_entry>& functions, AcRx::AppMsgCode message,
                                   int code);

// For other modules; nothing here calls these.
KIVADD_API void kiv_GetUserName(QString& name);
