#pragma once

#include <QString>

// Where this build has put things. Only one source knows, so that the others are the same in every checkout.
QString programFile();
QString platformFile();
QString dataFolder();
QString moduleFolder();
