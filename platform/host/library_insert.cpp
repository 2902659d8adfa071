#include "platform/editor/commands.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/host/host.h"

#include <QDir>

namespace {

std::vector<PluginLibraryCallBack> plugins;

// A drawing outside the libraries has no place that its mark could name.
bool findLibraryItem(const QString& place, QString& item) {
    QString path;
    if (!QORFindCDFile("$:/LIB/" + place, path) && !QORFindCDFile("$:/LIB/" + place + ".dwg", path))
        return false;
    item = QDir(installRoot()).relativeFilePath(path);
    return item.startsWith("LIB/");
}

bool askLibraryItem(QString& item) {
    QString place;
    if (!isGiven(acedGetString("\n圖庫中的圖形(目錄\\名稱) <瀏覽>:", place)))
        return false;
    if (place.isEmpty())
        return selectFromAnyLibrary(item);
    if (findLibraryItem(place, item))
        return true;
    reportFault(QString("\n圖庫裏沒有圖形「%1」。").arg(place));
    return false;
}

void insertFromLibrary() {
    QString item;
    ZqStringArray data;
    if (!askLibraryItem(item) || !ZQ_LibraryGetObjData(item, data))
        return;
    for (const PluginLibraryCallBack& plugin : plugins) {
        if (plugin.insert(data) != LibraryInsert::OtherType)
            return;
    }
    reportFault("\n沒有模塊能插入這個圖形,請檢查它目錄中的 progtype.txt。");
}

} // namespace

void ZQ_registerPluginLibrary(const PluginLibraryCallBack& plugin) {
    const auto earlier = std::ranges::find(plugins, plugin.typeName, &PluginLibraryCallBack::typeName);
    if (earlier == plugins.end())
        plugins.push_back(plugin);
    else
        *earlier = plugin;
    addCommand({}, "LIBINSERT", insertFromLibrary, {"圖庫", "插入圖庫中的家具"});
}
