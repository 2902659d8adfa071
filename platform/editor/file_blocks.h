#pragma once

#include "platform/drawing/ids.h"

#include <functional>
#include <memory>

// The block that shows a file, or a part of it, as it is now. Library drawings and templates change while
// orders that have shown them go on: what stands in the drawing keeps its look, and another content becomes
// another block. `read` is only called for a content that the drawing doesn't know; null when it fails.
using FileReader = std::function<std::unique_ptr<AcDbDatabase>(const QString& path)>;
AcDbObjectId blockOfFile(const QString& path, const QString& name, const FileReader& read);
