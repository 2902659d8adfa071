#pragma once

// Names and pictures of library drawings. A drawing's place is the part of its name from the folder "LIB" on.
// It stays the same wherever the program is installed, so names from marks ("$:\LIB\…"), from other
// installations and of found files all lead to the same drawing.

#include "kivadd/material/material_records.h"
#include "kivoffice/export.h"
#include "platform/drawing/ids.h"

#include <QStringList>

#include <functional>

// Whether the data of a library item ask for this way of placing it.
KIVOFFICE_API bool kiv_IsDwgLibObjType(const QStringList& item, const QString& typeName);

// Of a placed drawing, in capitals: its bare name, and the name by which its products know it (the install
// root and its place, without ".DWG"). False for an entity without the library's mark.
KIVOFFICE_API bool kiv_GetLibDwgBlockName(AcDbObjectId entity, QString& blockName);
KIVOFFICE_API bool kiv_GetLibDwgNameInTxt(AcDbObjectId entity, QString& name);

std::vector<QuotationData> productsOfDrawing(const QString& name);

// A name that leads to no file becomes the path of the drawing at the same place of this installation.
KIVOFFICE_API bool kiv_GetActualDwgNameWithPath(QString& name);

// The colour or wireframe picture: the one that the drawing's only product names, or else "NAME.jpg" or
// "KivXk_NAME.jpg" beside the drawing. The file need not exist.
KIVOFFICE_API bool GetQuoPicturePath(const QString& drawingPath, bool framePicture, QString& picture);
bool GetQuoPicturePath(const QString& drawingPath, const std::vector<QuotationData>& itsProducts,
                       bool framePicture, QString& picture); // for a caller who has read them already

// Lets the user choose a kitchen unit. Type and code are those of its first product, empty without one.
KIVOFFICE_API bool kiv_SelectCabDwgFromLib(QString& path, double& length, double& width, double& height,
                                           QString& type, QString& code);

// Another module's own way of choosing a product's accessories; empty until one is registered.
using AccessoryChooser = std::function<void(const QString& code, const QString& type)>;
const AccessoryChooser& registeredAccessoryChooser();

// For other modules; nothing here calls these.

// Another module's own way of choosing a product's accessories.
KIVOFFICE_API void kiv_Reg_Tav_SelectCabAsseFromDlg(AccessoryChooser chooser);
// Lets a block reference show the block of another.
KIVOFFICE_API bool kiv_ReplaceBlockId(AcDbObjectId reference, AcDbObjectId source);
