#include "tests/support/built_files.h"

QString programFile() { return KIV_PROGRAM; }
QString platformFile() { return KIV_PLATFORM; }
QString dataFolder() { return KIV_DATA_DIR; }
QString moduleFolder() { return KIV_MODULE_DIR; }
