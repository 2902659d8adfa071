#include "kivoffice/screens/model/plan_view.h"

#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/editor/commands.h"

void kiv_FsTransToPlan() {
    if (!kiv_Set2dViewportCurrent())
        return;
    QStringList layers;
    kiv_GetAllLayers(layers);
    // The references themselves stand on these two, and would take their plan marks along.
    const QStringList kept = {"屏風", "屏風柱"};
    for (const QString& layer : layers)
        if (layer.contains("屏風") && !kept.contains(layer))
            acedCommand("vplayer", {"f", layer, "", ""});
}
