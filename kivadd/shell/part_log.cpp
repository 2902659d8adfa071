#include "kivadd/shell/part_log.h"

Q_LOGGING_CATEGORY(partLog, "kiv.parts", QtInfoMsg)
