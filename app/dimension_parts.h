#pragma once

#include "platform/drawing/entity.h"

// The lines, arrows and the text that show a dimension, in the colours of its style. Nothing for other entities.
EntityList dimensionParts(const AcDbEntity& entity);
