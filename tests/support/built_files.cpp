#include "tests/support/built_files.h"

QString programFile() { return KIV_PROGRAM; }
QString platformFile() { return KIV_PLATFORM; }
