#include "kivoffice/screens/model/stored_layers.h"

void writeLayers(ResbufList& list, const ScrSide& layers, LayerTexts texts) {
    list.emplace_back(XCode::Short, int(layers.size()));
    for (const ScrLay& layer : layers) {
        list.insert(list.end(), {{XCode::Distance, layer.height}, {XCode::Short, layer.kind}});
        if (texts == LayerTexts::With)
            writeLayerTexts(list, layer);
    }
}

ScrSide readLayers(XDataReader& list, LayerTexts texts) {
    ScrSide layers(list.count());
    for (ScrLay& layer : layers) {
        layer.height = list.real(XCode::Distance);
        layer.kind = list.integer();
        if (texts == LayerTexts::With)
            readLayerTexts(list, layer);
    }
    return layers;
}

void writeLayerTexts(ResbufList& list, const ScrLay& layer) {
    list.insert(list.end(), {{XCode::Text, layer.text1}, {XCode::Text, layer.text2}});
}

void readLayerTexts(XDataReader& list, ScrLay& layer) {
    constexpr int kLongest = 29;
    layer.text1 = list.text().left(kLongest);
    layer.text2 = list.text().left(kLongest);
}

void skipOldFaceItems(XDataReader& list) { list.skip(3 * list.count()); }
