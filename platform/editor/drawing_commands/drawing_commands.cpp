#include "platform/editor/drawing_commands/drawing_commands.h"

#include "platform/editor/answers.h"
#include "platform/editor/selection.h"
#include "platform/one_line.h"

std::vector<Command> drawingCommands() {
    std::vector<Command> all;
    for (auto topic : {curveCommands, changeCommands, outlineCommands, blockCommands, fileCommands,
                       viewCommands, drawingSettingCommands, listingCommands}) {
        const std::vector<Command> commands = topic();
        all.insert(all.end(), commands.begin(), commands.end());
    }
    return all;
}

bool askPoint(const QString& prompt, AcGePoint3d& point, const AcGePoint3d* base) {
    acedInitGet(kNoEmpty);
    return acedGetPoint(prompt, point, base) == RTNORM;
}

QString layerName(const QString& typed) {
    return drawing().findLayer(typed).isNull() ? onOneLine(typed).trimmed() : typed;
}

bool askEntities(AcDbObjectIdArray& entities) {
    if (acedSSGet("\n選擇物體:", "\n不要選擇的物體:", {}, entities) == RTNORM)
        return true;
    failCommand();
    return false;
}

bool askYesNo(const QString& prompt, bool proposed, bool& yes) {
    QString answer;
    acedInitGet(0, "Yes No");
    const PromptResult result = acedGetKword(prompt, answer);
    yes = result == RTNORM ? answer == QLatin1String("Yes") : proposed;
    return isGiven(result);
}
