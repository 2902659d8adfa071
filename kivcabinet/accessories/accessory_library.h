#pragma once

#include "kivadd/shell/record_file.h"
#include "kivcabinet/model/kitchen.h"

// The lines of "TV_Product.dat": a product's 13 texts, each followed by a comma.

using AccessoryProducts = std::vector<tagTav_ProductInfo>;

RecordFile accessoryFile(); // of the installation, whatever lies beside the drawing

// A line with more or fewer texts is passed over.
AccessoryProducts parseAccessories(const QStringList& lines);
QStringList accessoryLines(const AccessoryProducts& products);

// The text as a line can hold it: no blanks at its ends, no line break, and wide commas.
QString asAccessoryField(const QString& text);

// Code and model together name a product, whatever its category.
bool isSameAccessory(const tagTav_ProductInfo& a, const tagTav_ProductInfo& b);
