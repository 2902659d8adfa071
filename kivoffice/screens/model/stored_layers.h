#pragma once

// The layers of a face in a screen's extended data: their number, then height and kind of each.

#include "kivoffice/screens/model/segments.h"
#include "platform/drawing/xdata.h"

enum class LayerTexts { Without, With };

void writeLayers(ResbufList& list, const ScrSide& layers, LayerTexts texts);
ScrSide readLayers(XDataReader& list, LayerTexts texts);

void writeLayerTexts(ResbufList& list, const ScrLay& layer);
void readLayerTexts(XDataReader& list, ScrLay& layer);

// What the first version kept behind a face.
void skipOldFaceItems(XDataReader& list);
