/*
 * Links drawings of the furniture library with their products and pictures. Names are brought to
 * their place from the folder "LIB" on and put under the root of this installation, so a drawing
 * that was marked elsewhere is still found. Products come from the product database by drawing
 * name; their picture is preferred, and a name made from the drawing's own is the fallback. The
 * code also keeps the registered accessory chooser and exchanges the block of a reference.
 */
#include "kivoffice/library_drawings/library_drawings.h"

#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_database.h"
#include "platform/drawing/database.h"
#include "platform/editor/paths.h"
#include "platform/host/host.h"

namespace {

AccessoryChooser accessoryChooser;

QString withoutDwgEnding(const QString& name) {
    return name.endsWith(".DWG", Qt::CaseInsensitive) ? name.chopped(4) : name;
}

QString fullLibraryName(const QString& name) {
    const QString place = libraryPlaceOf(name);
    // A name outside the libraries keeps its path and loses just the ending.
    return withoutDwgEnding(place.isEmpty() ? name : installRoot() + '/' + place);
}

// With several products the drawing's own picture stands for them all.
QString pictureNamedByProduct(const std::vector<QuotationData>& products, bool framePicture) {
    // Without a product the result is empty too, which makes GetQuoPicturePath() turn to the
    // drawing's name.
    if (products.size() != 1)
        return {};
    const QString& picture = framePicture ? products[0].framepic : products[0].colorpic;
    return sameText(picture, kEmptyMarker) ? QString() : picture;
}

} // namespace

std::vector<QuotationData> productsOfDrawing(const QString& name) {
    std::vector<QuotationData> products;
    ReadQuoDataFromDb(QuoQueryKind::OfDrawing, name, 0, products);
    return products;
}

bool kiv_IsDwgLibObjType(const QStringList& item, const QString& typeName) {
    return item.contains("PROGTYPE|" + typeName, Qt::CaseInsensitive);
}

bool kiv_GetLibDwgBlockName(AcDbObjectId entity, QString& blockName) {
    Normal_Data mark;
    return ZQ_getNormalData(entity, mark) && kiv_ExtractBlknameFromPathName(mark.drawingName, blockName);
}

bool kiv_GetLibDwgNameInTxt(AcDbObjectId entity, QString& name) {
    Normal_Data mark;
    if (!ZQ_getNormalData(entity, mark))
        return false;
    name = fullLibraryName(mark.drawingName);
    return true;
}

bool kiv_GetActualDwgNameWithPath(QString& name) {
    const QString trimmed = name.trimmed(), place = libraryPlaceOf(trimmed);
    QString found;
    // The name is tried as it stands, then by its place under "$:\". A name outside the libraries
    // has no second try.
    return acedFindFile(trimmed, found) || (!place.isEmpty() && QORFindCDFile("$:\\" + place, name));
}

bool GetQuoPicturePath(const QString& drawingPath, bool framePicture, QString& picture) {
    return GetQuoPicturePath(drawingPath, productsOfDrawing(drawingPath), framePicture, picture);
}

bool GetQuoPicturePath(const QString& drawingPath, const std::vector<QuotationData>& itsProducts,
                       bool framePicture, QString& picture) {
    const QString named = pictureNamedByProduct(itsProducts, framePicture);
    if (acedFindFile(named, picture))
        return true;
    // The product's picture wasn't found under its stored path, so its bare file name is looked
    // for beside the drawing.
    picture = QString(named).replace('/', '\\').section('\\', -1);
    const QString place = withoutDwgEnding(libraryPlaceOf(drawingPath));
    if (place.isEmpty())
        return false;
    // For "LIB\DESK\A1" this gives "A1.jpg", or "KivXk_A1.jpg" for the frame picture.
    if (picture.isEmpty())
        picture = (framePicture ? "KivXk_" : "") + place.section('\\', -1) + ".jpg";
    // The path is put together without looking for the file, so true doesn't promise that the
    // picture exists.
    picture = nativePath(installRoot() + '/' + place.section('\\', 0, -2) + '/' + picture);
    return true;
}

bool kiv_SelectCabDwgFromLib(QString& path, double& length, double& width, double& height, QString& type,
                             QString& code) {
    QStringList item;
    QString chosen;
    if (!kiv_SelectDwgFromLib("家具設計圖庫", "櫥柜", chosen, item) ||
        !kiv_GetDwgDimByName(chosen, length, width, height))
        return false;
    path = chosen;
    const std::vector<QuotationData> products = productsOfDrawing(path);
    // Several products may name the drawing; the one with the lowest number counts. Without one,
    // type and code become empty and the choice still succeeds.
    type = products.empty() ? QString() : products[0].type;
    code = products.empty() ? QString() : products[0].cpbm;
    return true;
}

// A later registration replaces the earlier one.
void kiv_Reg_Tav_SelectCabAsseFromDlg(AccessoryChooser chooser) { accessoryChooser = std::move(chooser); }
const AccessoryChooser& registeredAccessoryChooser() { return accessoryChooser; }

bool kiv_ReplaceBlockId(AcDbObjectId reference, AcDbObjectId source) {
    const AcDbObjectPointer<AcDbBlockReference> model(source);
    // When source can't be opened as a block reference, a null id is used here, so reference isn't
    // opened for writing and the result is false.
    const AcDbObjectPointer<AcDbBlockReference> changed(model ? reference : AcDbObjectId(), AcDb::kForWrite);
    if (changed)
        changed->block = model->block;
    return bool(changed);
}
