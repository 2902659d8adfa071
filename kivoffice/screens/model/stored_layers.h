#pragma once

// The layers of a face in a screen's extended data: their number, then height and kind of each.

#include "kivadd/shell/item_exchange.h"
#include "kivoffice/screens/model/segments.h"

enum class LayerTexts { Without, With };

void exchangeLayers(ItemExchange& items, ScrSide& layers, LayerTexts texts);
void exchangeLayerTexts(ItemExchange& items, ScrLay& layer);

// What the first version kept behind a face.
void skipOldFaceItems(XDataReader& list);
