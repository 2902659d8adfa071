#include "kivoffice/screens/model/stored_layers.h"

void exchangeLayers(ItemExchange& items, ScrSide& layers, LayerTexts texts) {
    items.resize(layers);
    for (ScrLay& layer : layers) {
        items(layer.height, layer.kind);
        if (texts == LayerTexts::With)
            exchangeLayerTexts(items, layer);
    }
}

void exchangeLayerTexts(ItemExchange& items, ScrLay& layer) {
    constexpr int kLongest = 29;
    items.text(layer.text1, kLongest);
    items.text(layer.text2, kLongest);
}

void skipOldFaceItems(XDataReader& list) { list.skip(3 * list.count()); }
