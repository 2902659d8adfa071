#pragma once

#include "kivoffice/screens/styles/screen_styles.h"

// The sizes of a style, in the style list and in the design dialog. Only OK changes the record.
bool editStyleSizes(tagFS_RegStyleData& style);
bool editStyleSizes(tagFS_StyleData& style);
