#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

#include <QString>

// Block references with attributes, picked singly even where they sit in groups.
KIVADD_API void kiv_SelectGetInsertObj(AcDbObjectIdArray& references);

// Commands on the attributes of picked references
KIVADD_API void kiv_HideAttdef();
KIVADD_API void kiv_ShowAttdef();
KIVADD_API void kiv_UpdateAttDisp();
KIVADD_API void kiv_ModifyAttTextHeight();
KIVADD_API void kiv_ModifyAttTextStyle();

// Lets the user choose a layer of the drawing; the name is also the proposal.
bool pickLayer(QString& layer);

// For other modules; nothing here calls these.

// All block references of the drawing.
KIVADD_API void kiv_GetAllInsertObj(AcDbObjectIdArray& references);
