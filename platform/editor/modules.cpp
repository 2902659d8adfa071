/*
 * Loads modules from the install root's arx folder, keeps them in a list and sends them messages
 * through their entry points. Loading registers a module, starts it, and tells of the drawing once
 * no entry point is running any more. An entry point may itself load modules and so change the
 * list, which is why the loops here work on copies or look elements up anew.
 */
#include "platform/editor/modules.h"

#include "platform/editor/module_calls.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <QFile>
#include <QFileInfo>

#include <dlfcn.h>

#include <algorithm>
#include <vector>

namespace {

using EntryPoint = AcRx::AppRetCode (*)(AcRx::AppMsgCode, int);

struct Module {
    QString name;
    EntryPoint entry;
    // What the module was last told, so that it doesn't hear the same news twice.
    bool knowsDrawing = false;
};

std::vector<Module> modules;    // in the order of loading
std::vector<QString> callStack; // whose entry points run, innermost last

// The name lies on the stack while the entry point runs, so callingModule() is right for nested
// calls too. It comes by reference: callers pass a copy, since the list may move meanwhile.
AcRx::AppRetCode call(const QString& name, EntryPoint entry, AcRx::AppMsgCode message, int code = 0) {
    callStack.push_back(name);
    const AcRx::AppRetCode result = entry(message, code);
    callStack.pop_back();
    return result;
}

} // namespace

QString callingModule() { return callStack.empty() ? QString() : callStack.back(); }

void callModule(const QString& fileName, AcRx::AppMsgCode message, int code) {
    for (const Module& module : std::vector<Module>(modules)) {
        if (module.name == fileName)
            call(module.name, module.entry, message, code);
    }
}

bool acedArxLoad(const QString& fileName) {
    // Only what is installed: beside a drawing may lie anything.
    const QString wanted = QFileInfo(fileName.trimmed()).fileName();
    const QString path = nativePath(installRoot() + "/arx/" + wanted);
    if (wanted.isEmpty() || !QFileInfo(path).isFile()) {
        if (!wanted.isEmpty())
            reportFault(QString("找不到模塊「%1」。").arg(wanted));
        return false;
    }
    const QString name = QFileInfo(path).fileName();
    // Also true for a module that is still starting, so two that load each other don't go round in
    // circles.
    if (std::ranges::count(modules, name, &Module::name) > 0)
        return true;
    // RTLD_NOW makes a missing function fail here and not in the middle of a command; RTLD_GLOBAL
    // offers the module's symbols to those loaded later.
    void* library = dlopen(QFile::encodeName(path).constData(), RTLD_NOW | RTLD_GLOBAL);
    auto entry = library ? reinterpret_cast<EntryPoint>(dlsym(library, "acrxEntryPoint")) : nullptr;
    if (!entry) {
        reportFault(QString("無法載入模塊「%1」:%2").arg(name, QString::fromLocal8Bit(dlerror())));
        return false;
    }
    modules.push_back({name, entry});
    if (call(name, entry, AcRx::kInitAppMsg) != AcRx::kRetOK) {
        // Erased by name, as modules that this one loaded may stand behind it.
        std::erase_if(modules, [&](const Module& module) { return module.name == name; });
        reportFault(QString("模塊「%1」無法啟動。").arg(name));
        return false;
    }
    // The modules that this one loaded have started by now. They hear of the drawing together.
    if (callStack.empty())
        announceDrawing(true);
    return true;
}

void unloadModules() {
    // The drawing is taken leave of while the whole list is still loaded; then the last loaded
    // goes first.
    announceDrawing(false);
    while (!modules.empty()) {
        const Module last = modules.back();
        call(last.name, last.entry, AcRx::kUnloadAppMsg);
        std::erase_if(modules, [&](const Module& module) { return module.name == last.name; });
    }
}

void announceDrawing(bool opened) {
    // The size is read anew each time, so a module loaded by one of these calls gets its turn in
    // the same pass.
    for (size_t i = 0; i < modules.size(); ++i) {
        if (modules[i].knowsDrawing == opened)
            continue;
        // Set before the call, so that a nested announcement passes this module over.
        modules[i].knowsDrawing = opened;
        const Module module = modules[i];
        call(module.name, module.entry, opened ? AcRx::kLoadDwgMsg : AcRx::kUnloadDwgMsg);
    }
}
