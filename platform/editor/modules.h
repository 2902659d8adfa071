#pragma once

#include <QString>

// A module is a shared library with one function:
//     extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code);
namespace AcRx {
enum AppMsgCode { kInitAppMsg = 1, kUnloadAppMsg = 2, kLoadDwgMsg = 3, kUnloadDwgMsg = 4, kInvkSubrMsg = 5 };
enum AppRetCode { kRetOK = 0, kRetError = 3 };
} // namespace AcRx

// Loads a module by its file name ("kivedit.arx", found on the search path) and sends it kInitAppMsg inside
// the call, then kLoadDwgMsg for the open drawing once every module is there. Loading it again is harmless.
// False when it can't be found or refuses to start; a message says why, except for an empty name.
bool acedArxLoad(const QString& fileName);
void unloadModules();

// Every module hears when a drawing was opened or is about to close.
void announceDrawing(bool opened);
