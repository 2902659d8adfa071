#include "kivoffice/products/placed_products.h"

#include "kivadd/model/part_selection.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/picking/picking.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "kivoffice/products/one_product_dialog.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/entity.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

#include <QHash>

#include <unordered_map>

namespace {

constexpr int kProductNumberVersion = 1;
constexpr char kLookForMarker[] = "移動此對話框可以看見黃色圓圈標識此產品";

// While this lives, the entity is lit and has a yellow circle around it.
class ProductMarker {
public:
    explicit ProductMarker(AcDbObjectId entity) : entity(entity), lit({entity}) { draw(true); }
    ~ProductMarker() { draw(false); }

private:
    void draw(bool shown) const {
        constexpr double kRadius = 1000;
        AcGePoint3d position;
        double rotation = 0;
        if (AcGeScale3d scale; kiv_GetBlkRefInsPtAndRotAng(entity, position, rotation, scale))
            kiv_GrdrawCircle(worldToUcs(position), kRadius, shown);
    }

    const AcDbObjectId entity;
    const HighlightedEntities lit;
};

struct CQuotationCheckDlg : Dialog {
    int quoted = 1;

    explicit CQuotationCheckDlg(const QString& drawing) : Dialog(193, "提示") {
        row(label(1150, "產品" + shortDrawingName(drawing) + "還未指定報價數據."));
        row(label(kLookForMarker));
        row(radio(1004, "此產品不參與報價", quoted));
        row(radio(1003, "此產品參與報價,在接下來的對話框中給定數據", quoted));
        buttons(ok("繼續..."));
    }
};

struct ProductMark {
    int number;
    QString origin;
};

std::optional<ProductMark> markOf(AcDbObjectId entity) {
    const AcDbObjectPointer<AcDbEntity> object(entity);
    if (!object)
        return {};
    XDataReader list(object->xData(kProductNumberApp));
    list.skip(2); // application and version
    const int number = list.integer(XCode::Long);
    if (!list.ok())
        return {};
    return ProductMark{number, list.text()};
}

void markAll(const AcDbObjectIdArray& entities, int number) {
    ResbufList mark{{XCode::Application, kProductNumberApp},
                    {XCode::Short, kProductNumberVersion},
                    {XCode::Long, number}};
    std::unique_ptr<QuotationData> product;
    if (kiv_ReadQuoDatabyId(number, product) && !product->origin.isEmpty())
        mark.emplace_back(XCode::Text, product->origin);
    for (AcDbObjectId entity : entities) {
        if (const AcDbObjectPointer<AcDbEntity> object(entity, AcDb::kForWrite); object)
            object->setXData(mark);
    }
}

// An office has thousands of references to a handful of drawings, so the database's answers are kept.
class KnownProducts {
public:
    struct Drawing {
        std::vector<QuotationData> products;
        QString colourPicture, framePicture;
    };

    const Drawing& drawing(const QString& name) {
        const auto [known, isNew] = drawings.try_emplace(name);
        Drawing& found = known->second;
        if (isNew) {
            found.products = productsOfDrawing(name);
            GetQuoPicturePath(name, found.products, false, found.colourPicture);
            GetQuoPicturePath(name, found.products, true, found.framePicture);
        }
        return found;
    }

    // The one whose number the entity has, or else the drawing's only one. Null when the user has to say it.
    // A number from another installation may stand for anything here.
    const QuotationData* productOf(AcDbObjectId entity, const QString& drawingName) {
        const std::vector<QuotationData>& products = drawing(drawingName).products;
        const std::optional<ProductMark> mark = markOf(entity);
        if (!mark)
            return products.size() == 1 ? &products.front() : nullptr;
        const auto marked = std::ranges::find_if(products, [&](const QuotationData& product) {
            return product.number == mark->number && product.origin == mark->origin;
        });
        return marked == products.end() ? nullptr : &*marked;
    }

private:
    std::unordered_map<QString, Drawing> drawings;
};

void prepareChoice(CQuotationOneDlg& dialog, CQuotationOneDlg::Mode mode, const QString& drawing) {
    dialog.mode = mode;
    dialog.drawingName = drawing;
    dialog.choiceRequired = true;
    GetQuoPicturePath(drawing, false, dialog.defaultColourPicture);
    GetQuoPicturePath(drawing, true, dialog.defaultFramePicture);
}

bool askForMarkedProduct(AcDbObjectId entity, const QString& drawing, QuotationData& product) {
    CQuotationOneDlg dialog;
    prepareChoice(dialog, CQuotationOneDlg::Mode::MarkedBlock, drawing);
    if (dialog.exec() != Dialog::OK)
        return false;
    product = dialog.chosen;
    kiv_WriteQuoXdata(entity, product.number);
    return true;
}

void giveToPickedOfDrawing(const QString& drawing, int number) {
    AcDbObjectIdArray picked;
    if (!kiv_ssgetPart(picked, Kiv::ssgetType::Any, false, "\n選擇物體:"))
        return;
    std::erase_if(picked, [&](AcDbObjectId other) {
        QString name;
        return !kiv_GetLibDwgNameInTxt(other, name) || !sameText(name, drawing);
    });
    markAll(picked, number);
}

void changeProductOf(AcDbObjectId entity, const QString& drawing, bool copyAllowed) {
    CQuotationOneDlg dialog;
    prepareChoice(dialog, CQuotationOneDlg::Mode::AttributeEditing, drawing);
    dialog.copyAllowed = copyAllowed;
    KnownProducts known;
    if (const QuotationData* present = known.productOf(entity, drawing))
        dialog.productNumber = present->number;
    int result = 0;
    while ((result = dialog.exec()) == CQuotationOneDlg::kCopyTo)
        giveToPickedOfDrawing(drawing, dialog.chosen.number);
    if (result == Dialog::OK)
        kiv_WriteQuoXdata(entity, dialog.chosen.number);
}

bool GetLibDwgQuotation(AcDbObjectId entity, KnownProducts& known, QuotationData& product) {
    QString drawing;
    if (!kiv_GetLibDwgNameInTxt(entity, drawing))
        return false;
    if (const QuotationData* found = known.productOf(entity, drawing)) {
        product = *found;
        product.colorpic = known.drawing(drawing).colourPicture;
        product.framepic = known.drawing(drawing).framePicture;
        return true;
    }

    known = {}; // the user can change the database while he chooses
    const ProductMarker marker(entity);
    messageBox("產品" + shortDrawingName(drawing) + "還未指定報價數據,請給定!\n" + kLookForMarker);
    return askForMarkedProduct(entity, drawing, product);
}

// The same for equal products. The price is left out, since it is compared with a tolerance.
size_t hashOfTexts(const QuotationData& p) {
    const QStringList texts{p.cpbm, p.name,     p.type,    p.standard, p.color,
                            p.unit, p.material, p.explain, p.dwgname};
    return qHash(texts.join('^').toCaseFolded());
}

} // namespace

void kiv_WriteQuoXdata(AcDbObjectId entity, int number) { markAll({entity}, number); }

bool kiv_ReadQuoXdata(AcDbObjectId entity, int& number) {
    const std::optional<ProductMark> mark = markOf(entity);
    if (mark)
        number = mark->number;
    return mark.has_value();
}

std::vector<tagUnionQuoData> UnionQuotationData(const std::vector<QuotationData>& products) {
    std::vector<tagUnionQuoData> items;
    QHash<size_t, std::vector<size_t>> placesByHash;
    for (const QuotationData& product : products) {
        std::vector<size_t>& places = placesByHash[hashOfTexts(product)];
        const auto equal =
            std::ranges::find_if(places, [&](size_t i) { return items[i].product == product; });
        if (equal != places.end()) {
            ++items[*equal].quantity;
        } else {
            places.push_back(items.size());
            items.push_back({product, 1});
        }
    }
    return items;
}

bool kiv_GetAllFittingsQuotation1(const AcDbObjectIdArray& entities, std::vector<tagUnionQuoData>& items) {
    items.clear();
    KnownProducts known;
    std::vector<QuotationData> products;
    for (AcDbObjectId entity : entities) {
        if (kiv_IsLibDwg(entity) && !GetLibDwgQuotation(entity, known, products.emplace_back()))
            return false;
    }
    items = UnionQuotationData(products);
    return true;
}

void tellOfFurnitureInBlocks(size_t blocks) {
    if (blocks > 0)
        tell(QString("\n有 %1 個圖塊中的家具沒有計入報價，請用 EXPLODE 分解圖塊後再統計。").arg(blocks));
}

void EditProductQuotation(AcDbObjectId entity) {
    if (QString drawing; kiv_GetLibDwgNameInTxt(entity, drawing))
        changeProductOf(entity, drawing, true);
}

void cmd_ModifyQuoData() {
    if (AcDbObjectId entity; pickFit("\n選擇物體:", entity, kiv_IsLibDwg, "所選的物體不是圖庫中的家具"))
        EditProductQuotation(entity);
}

bool kiv_GetCabinetDwgQuoData(const QString& drawing, AcDbObjectId entity, QuotationData& product,
                              bool& quoted) {
    KnownProducts known;
    if (const QuotationData* found = known.productOf(entity, drawing)) {
        product = *found;
        return true;
    }
    const ProductMarker marker(entity);
    CQuotationCheckDlg check(drawing);
    if (check.exec() != Dialog::OK)
        return false;
    quoted = check.quoted == 1;
    return quoted && askForMarkedProduct(entity, drawing, product);
}

void kiv_ModifyCabinetQuoData(const QString& drawing, AcDbObjectId entity) {
    changeProductOf(entity, drawing, false);
}
