#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/output.h"
#include "platform/editor/variables.h"
#include "platform/text_encoding.h"

namespace {

void changeLayer(const QString& option, const QString& name, int colour) {
    if (option == "New" || option == "Make")
        drawing().addLayer(name);
    AcDbObjectPointer<AcDbLayerTableRecord> layer(drawing().findLayer(name), AcDb::kForWrite);
    if (!layer)
        reportFault("\n沒有這個圖層:" + name);
    else if (option == "Make" || option == "Set")
        drawing().setCurrentLayer(name);
    else if (option == "Color")
        layer->color = colour;
    else if (option == "Freeze" && layer->name == drawing().currentLayer())
        reportFault("\n不能凍結當前圖層。");
    else if (option == "Freeze" || option == "Thaw")
        layer->frozen = option == "Freeze";
}

void editLayers() {
    constexpr int kLastColour = 255;
    for (;;) {
        QString option, name;
        int colour = 0;
        acedInitGet(0, "Make Set New Color Freeze Thaw");
        if (acedGetKword("\n圖層 [建立(M)/設定(S)/新增(N)/顏色(C)/凍結(F)/解凍(T)]:", option) != RTNORM)
            return;
        if (option == "Color") {
            acedInitGet(kNoEmpty | kNoZero | kNoNegative);
            if (acedGetInt("\n顏色號碼:", colour) != RTNORM)
                return;
        }
        if (acedGetString("\n圖層名稱:", name) != RTNORM)
            return;
        if (colour > kLastColour)
            reportFault("\n沒有這個顏色。");
        else
            changeLayer(option, layerName(name), colour);
    }
}

// The layout's window that commands work in. CVPORT counts them from 2.
AcDbObjectId currentViewport() {
    constexpr int kFirst = 2;
    const AcDbObjectIdArray viewports = drawing().records<AcDbViewportTableRecord>();
    const size_t place = acedGetVar("CVPORT").toInt() - kFirst;
    return viewports.empty() ? AcDbObjectId() : viewports[place < viewports.size() ? place : 0];
}

// A window lists its frozen layers in its data.
void freezeInViewport(AcDbObjectId id, const QString& name, bool freeze) {
    const char application[] = "ACAD";
    AcDbObjectPointer<AcDbViewportTableRecord> viewport(id, AcDb::kForWrite);
    if (!viewport)
        return;
    ResbufList frozen = viewport->xData(application);
    std::erase_if(frozen, [&](const resbuf& item) {
        const QString* layer = std::get_if<QString>(&item.value);
        return item.code == XCode::Layer && layer && sameText(*layer, name);
    });
    if (frozen.empty())
        frozen.push_back({XCode::Application, application});
    if (freeze)
        frozen.push_back({XCode::Layer, name});
    drawing().registerApplication(application);
    viewport->setXData(frozen);
}

// Freezes or thaws a layer in the current window alone, or in each.
void editViewportLayers() {
    QString option, name, which;
    acedInitGet(0, "Freeze Thaw");
    if (acedGetKword("\n視窗圖層 [凍結(F)/解凍(T)]:", option) != RTNORM ||
        acedGetString("\n圖層名稱:", name) != RTNORM)
        return;
    name = layerName(name);
    acedInitGet(0, "All Current");
    if (!isGiven(acedGetKword("\n視窗 [全部(A)/當前(C)] <當前>:", which)) ||
        drawing().findLayer(name).isNull())
        return;
    const AcDbObjectIdArray viewports =
        which == "All" ? drawing().records<AcDbViewportTableRecord>() : AcDbObjectIdArray{currentViewport()};
    for (AcDbObjectId viewport : viewports)
        freezeInViewport(viewport, name, option == "Freeze");
}

void chooseDimensionStyle() {
    QString option, name;
    acedInitGet(kNoEmpty, "Restore");
    if (acedGetKword("\n標注型式 [恢復(R)]:", option) != RTNORM ||
        acedGetString("\n型式名稱:", name) != RTNORM)
        return;
    const AcDbObjectId style = drawing().findRecord<AcDbDimStyleTableRecord>(name);
    if (style.isNull())
        reportFault("\n沒有這個標注型式:" + name);
    else
        drawing().setCurrentDimensionStyle(style);
}

void setVariable() {
    QString name, value;
    if (acedGetString("\n變數名稱:", name, false) != RTNORM)
        return;
    const QVariant current = acedGetVar(name);
    if (!current.isValid())
        reportFault("\n沒有這個變數:" + name);
    else if (acedGetString(QString("\n%1 的新值 <%2>:").arg(name.toUpper(), current.toString()), value) ==
                 RTNORM &&
             !acedSetVar(name, value))
        reportFault("\n不能設定這個值:" + value);
}

// Whoever goes back as far as he can does nothing wrong.
void sayThatItEnds(const QString& message) {
    acutPrintf(message);
    failCommand();
}

// A script knows what it takes back.
void tellStep(const QString& what, const QString& step) {
    if (isAnsweredByHand() && !step.isEmpty())
        acutPrintf("\n" + what + " " + step);
}

void undoSteps(int count) {
    for (int i = 0; i < count; ++i) {
        const QString step = drawing().undoName();
        if (!drawing().undo())
            return sayThatItEnds("\n沒有可以復原的操作。");
        tellStep("復原", step);
    }
}

void undoLast() { undoSteps(1); }

void undoCommand() {
    QString answer;
    int count = 1;
    acedInitGet(0, "Group Begin End");
    const PromptResult result = acedGetInt("\n要復原的操作數目 [開始組(G)/結束組(E)] <1>:", count);
    if (isGiven(result))
        undoSteps(count);
    else if (result == RTKWORD)
        acedGetInput() == "End" ? drawing().endUndoGroup() : drawing().beginUndoGroup();
}

void redoCommand() {
    const QString step = drawing().redoName();
    if (!drawing().redo())
        return sayThatItEnds("\n沒有可以重做的操作。");
    tellStep("重做", step);
}

} // namespace

std::vector<Command> drawingSettingCommands() {
    return {{{}, "LAYER", editLayers},
            {{}, "VPLAYER", editViewportLayers},
            {{}, "DIMSTYLE", chooseDimensionStyle},
            {{}, "SETVAR", setVariable},
            {{}, "UNDO", undoCommand},
            {{}, "U", undoLast},
            {{}, "REDO", redoCommand}};
}
