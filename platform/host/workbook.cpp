#include "platform/host/workbook.h"

#include "platform/editor/paths.h"

#include <map>

void Workbook::setColumns(const QStringList& titles, const std::vector<Content>& contents) {
    columns.assign(std::max<size_t>(titles.size(), contents.size()), {});
    for (size_t i = 0; i < columns.size(); i++)
        columns[i] = {titles.value(i), i < contents.size() ? contents[i] : Text};
}

static std::map<QString, TemplateStandIn>& standIns() {
    static std::map<QString, TemplateStandIn> all;
    return all;
}

void registerStandIn(const TemplateStandIn& standIn) { standIns()[standIn.templateName.toLower()] = standIn; }

const TemplateStandIn* standInFor(const QString& templateName) {
    const auto found = standIns().find(templateName.toLower());
    QString installed;
    return found == standIns().end() || acedFindFile(templateName, installed) ? nullptr : &found->second;
}
