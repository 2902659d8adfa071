#pragma once

#include <QString>

#include <vector>

class Dialog;
struct DialogNode;

// The controls that a person would call so, also on the dialog's pages; driver.h has the rules.
std::vector<DialogNode*> controlsLabelled(const Dialog& dialog, const QString& name);
