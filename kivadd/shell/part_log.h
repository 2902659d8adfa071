#pragma once

#include <QLoggingCategory>

// Why a part is made without one of its pieces, or isn't made or read at all, where the user isn't told. Off
// unless QT_LOGGING_RULES asks for "kiv.parts=true".
Q_DECLARE_LOGGING_CATEGORY(partLog)
