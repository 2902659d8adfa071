#pragma once

#include "platform/drawing/ids.h"

#include <QStringList>

// What LIST prints for an entity: its kind and place, groups, extended data and the contents of its block.
QStringList describeEntity(AcDbObjectId entity);
