#pragma once

#include "kivadd/export.h"

#include <QString>

struct tagHwLabel;

// What dialogs and commands remember from one use to the next: values by section (a class name) and key (a
// member's name), one text file for each section in the folder "user" of the install root.

KIVADD_API void kiv_W(const QString& section, const QString& key, const QString& value);
KIVADD_API void kiv_W(const QString& section, const QString& key, int value);
KIVADD_API void kiv_W(const QString& section, const QString& key, double value);
KIVADD_API void kiv_W(const QString& section, const QString& key, const tagHwLabel& value);

// False, and the value as it was, when nothing is stored.
KIVADD_API bool kiv_R(const QString& section, const QString& key, QString& value);
KIVADD_API bool kiv_R(const QString& section, const QString& key, int& value);
KIVADD_API bool kiv_R(const QString& section, const QString& key, bool& value);
KIVADD_API bool kiv_R(const QString& section, const QString& key, double& value);
KIVADD_API bool kiv_R(const QString& section, const QString& key, tagHwLabel& value);
