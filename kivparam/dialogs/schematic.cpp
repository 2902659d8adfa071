/*
 * Loads 24-bit bitmaps, stretches them into a square area of a dialog and folds that area away.
 * showBitmap makes the pixmap from the first file that CDIB::Load accepts; showDrawing takes a
 * built-in drawing instead. In a FoldingDialog, foldButton must have set `toggle` before fold
 * runs, as fold writes the button's caption.
 */
#include "kivparam/dialogs/schematic.h"

#include "platform/editor/paths.h"
#include "widgets/diagram.h"

#include <QFile>
#include <QImageReader>
#include <QLayout>
#include <QPainter>
#include <QtEndian>
#include <QWidget>

namespace {

constexpr int kSchematicSize = 300;
constexpr int kFoldingPicture = 1162;
constexpr const char* kFoldingPart = "schematic";

// Qt reads bitmaps of any depth, and fills in what a cut file lacks.
bool isWholeTrueColourBitmap(QFile& file) {
    constexpr int kHeaders = 54, kPixelOffset = 10, kWidth = 18, kHeight = 22, kBitCount = 28, kBits = 24;
    // peek leaves the file at its start, where QImageReader must begin.
    const QByteArray head = file.peek(kHeaders);
    if (head.size() < kHeaders || !head.startsWith("BM") ||
        qFromLittleEndian<quint16>(head.data() + kBitCount) != kBits)
        return false;
    const auto field = [&](int place) { return qint64(qFromLittleEndian<qint32>(head.data() + place)); };
    // Rows are padded to a multiple of 4 bytes: 5 pixels take 15 bytes, stored as 16.
    const qint64 rowBytes = (field(kWidth) * 3 + 3) / 4 * 4;
    const qint64 rows = std::abs(field(kHeight)); // negative when the top row comes first
    // A width of 0 gives 0 rowBytes and stops before the division. For 5 by 10 pixels at offset
    // 54, a file of 214 bytes has room for 160 / 16 = 10 rows and passes; one of 213 has room for
    // 9 and fails.
    return rowBytes > 0 && rows <= (file.size() - field(kPixelOffset)) / rowBytes;
}

} // namespace

bool CDIB::Load(const QString& name) {
    QString path;
    if (!findInstalledFile(name, path) && !acedFindFile(name, path))
        return false;
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly) || !isWholeTrueColourBitmap(file))
        return false;
    const QImage read = QImageReader(&file, "bmp").read();
    if (!read.isNull())
        image = read;
    return !read.isNull();
}

void CDIB::Draw(QPainter& painter, int x, int y, int width, int height) const {
    if (!image.isNull())
        painter.drawImage(x, y, image.scaled(width, height, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
}

Control schematicArea(Dialog& dialog, ControlId id) {
    return dialog.picture(id, kSchematicSize, kSchematicSize);
}

void showDrawing(Dialog& dialog, ControlId area, int number) {
    dialog.setPixmap(area, diagram(QString(":/kivparam/%1.svg").arg(number)));
}

void showBitmap(Dialog& dialog, ControlId area, const QStringList& files) {
    QPixmap stretched(dialog.size(area));
    // A new pixmap has undefined content; filling it also clears the area when no file loads.
    stretched.fill(Qt::transparent);
    CDIB bitmap;
    if (std::ranges::any_of(files, [&](const QString& file) { return bitmap.Load(file); })) {
        // The painter ends with this block, before the pixmap is passed on.
        QPainter painter(&stretched);
        bitmap.Draw(painter, 0, 0, stretched.width(), stretched.height());
    }
    dialog.setPixmap(area, stretched);
}

Control FoldingDialog::foldButton(int id) {
    toggle = id;
    // The caption stays empty until fold first runs.
    return button(id, {}, [this] { fold(isVisible(kFoldingPart)); });
}

Control FoldingDialog::foldingPicture(const QString& title) {
    return group(kFoldingPart, title, schematicArea(*this, kFoldingPicture));
}

void FoldingDialog::showPicture(const QStringList& files) { showBitmap(*this, kFoldingPicture, files); }

void FoldingDialog::fold(bool folded) {
    setVisible(kFoldingPart, !folded);
    setText(toggle, folded ? "示意圖 >>" : "<< 示意圖");
    widget(kFoldingPart)->parentWidget()->layout()->activate(); // or the window would keep its least width
    window()->layout()->activate();
    window()->resize(window()->sizeHint());
}
