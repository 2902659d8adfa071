#pragma once

#include "kivadd/export.h"

#include <QString>

#include <vector>

// One command of a module: its name, as typed, and its handler.
struct func_entry {
    QString name;
    void (*handler)();
};

// Appends a module's commands to the command table. Call it while the module is being loaded: all commands
// are registered at once when the last module has started.
KIVADD_API void kiv_RegistryCmds(const std::vector<func_entry>& commands);

KIVADD_API void kiv_GetUserName(QString& name);
