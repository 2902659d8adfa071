#include "kivoffice/products/product_dialog.h"

#include "kivoffice/database/product_database.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/paths.h"

namespace {

namespace Field {
enum {
    Code = 1314,
    Name = 1139,
    Type = 1131,
    Size = 1197,
    Colour = 1081,
    Unit = 1198,
    Price = 1005,
    Material = 1236,
    Class = 1012,
    Drawing = 1296,
    ColourPicture = 1297,
    FramePicture = 1298,
    Remark = 1199
};
}

QStringList enteredClasses; // also those under which no product was stored
PictureChooser pictureChooser;

QStringList knownClasses() {
    QStringList classes;
    GetQuoClassList(classes);
    classes << enteredClasses;
    classes.removeDuplicates();
    return classes;
}

QStringList unitsWith(const QString& unit) {
    QStringList units = {"個", "米", "毫米", "公分", "公厘", "平方米", "平方公分", "平方公厘", "立方米",
                         "扇", "組", "付",   "對",   "張",   "台",     "塊",       "件",       "只"};
    if (!unit.isEmpty() && !units.contains(unit, Qt::CaseInsensitive))
        units << unit;
    return units;
}

// The database holds only so much of each.
void cutLongTexts(QuotationData& product) {
    const QuotationData typed = product;
    cutToFieldWidths(product);
    QStringList cuts;
    for (const ProductText& text : productTexts()) {
        const QString& kept = product.*text.member;
        if (!(typed.*text.member).mid(kept.size()).trimmed().isEmpty())
            cuts
                << QString("文字太長，只存前 %1 個字，到「…%2」為止。").arg(text.longest).arg(kept.right(10));
    }
    if (!cuts.isEmpty())
        messageBox(cuts.join('\n'));
}

} // namespace

CFsQuoDataDlg::CFsQuoDataDlg() : Dialog(538, "產品數據") {
    constexpr int kWide = 170, kBrowse = 36;
    const auto picture = [&](const QString& title, int field, QString& path, int browse) {
        row(label(title), columns(edit(field, path).readOnly(), button(browse, "...", [this, field] {
                                                                    choosePicture(field);
                                                                }).width(kBrowse)));
    };
    row(label("編碼 (&B)"), edit(Field::Code, record.cpbm).width(kWide), label("名稱 (&N)"),
        edit(Field::Name, record.name).width(kWide));
    row(label("型號 (&T)"), edit(Field::Type, record.type).width(kWide), label("規格 (&S)"),
        edit(Field::Size, record.standard).width(kWide));
    row(label("顏色 (&C)"), edit(Field::Colour, record.color).width(kWide), label("單位 (&U)"),
        choice(Field::Unit, record.unit).width(kWide));
    row(label("單價 (&P)"), columns(edit(Field::Price, record.unitprice), label("元")), label("材料 (&M)"),
        edit(Field::Material, record.material).width(kWide));
    row(label("類型 (&L)"), choice(Field::Class, record.productClass).editable().sorted().width(kWide));
    row(label("圖形名"), edit(Field::Drawing, record.dwgname).readOnly());
    picture("彩色圖片", Field::ColourPicture, record.colorpic, 1543);
    picture("線框圖片", Field::FramePicture, record.framepic, 1544);
    row(label("說明 (&E)"), edit(Field::Remark, record.explain));
    buttons(ok("確認"), cancel("取消"), help("CFsQuoDataDlg"));
}

bool CFsQuoDataDlg::edits(QuotationData& product) {
    record = product;
    if (exec() != OK)
        return false;
    product = record;
    return true;
}

void CFsQuoDataDlg::onInit() {
    setRows(Field::Class, suppliedClasses ? *suppliedClasses : knownClasses());
    enable(Field::Class, classChoice);
    ShowQuotationData();
}

void CFsQuoDataDlg::ShowQuotationData() {
    setRows(Field::Unit, unitsWith(record.unit));
    updateData(false);
}

bool CFsQuoDataDlg::SaveQuotationData() {
    if (!updateData())
        return false;
    for (QString* text : {&record.name, &record.productClass, &record.unit})
        *text = text->trimmed();
    return true;
}

void CFsQuoDataDlg::onOk() {
    using namespace Field;
    if (!SaveQuotationData())
        return;
    for (const int needed : {Name, Class, Unit}) {
        if (text(needed).trimmed().isEmpty())
            return focus(needed);
    }
    if (!freeOfSeparator(*this, {Code, Name, Type, Size, Colour, Unit, Material, Class, Drawing,
                                 ColourPicture, FramePicture, Remark}))
        return;
    cutLongTexts(record);
    enteredClasses << record.productClass;
    endDialog(OK);
}

void CFsQuoDataDlg::choosePicture(int field) {
    QString path = text(field), found;
    const bool chosen =
        pictureChooser
            ? pictureChooser(text(field), path)
            : chooseFileToOpen(path, "JPEG (*jpg);;BMP (*.bmp);;GIF (*gif);;TIFF (*tif);;All Files (*.*)");
    if (chosen && acedFindFile(path, found))
        setText(field, path);
}

bool editProduct(QuotationData& product) { return CFsQuoDataDlg().edits(product); }

bool kiv_FsQuoDataDlg(QuotationData& record) {
    CFsQuoDataDlg dialog;
    dialog.suppliedClasses = {"地柜", "吊柜", "配件"};
    return dialog.edits(record);
}

void kiv_RegPicFileOpenDlg(PictureChooser chooser) { pictureChooser = std::move(chooser); }

bool freeOfSeparator(Dialog& dialog, std::initializer_list<ControlId> controls) {
    for (const ControlId& control : controls) {
        if (dialog.text(control).contains('^')) {
            dialog.focus(control);
            messageBox("所有項都不允許含 ^ 符號!");
            return false;
        }
    }
    return true;
}
