/*
 * Draws the library drawings whose folder path matches either of two furniture names afresh,
 * shaded and outlined, and compares each result with the picture installed beside the drawing.
 * With KIV_ACCEPT set, the new picture is written first and then read back, so the loss by
 * compression is measured in that case too.
 */
#include "platform/host/drawing_preview.h"
#include "tests/support/built_files.h"
#include "tests/support/test_root.h"

#include <QDirIterator>

namespace {

// Of the pixels, how many in a hundred differ by more than the compression explains.
double differingPercent(const QImage& a, const QImage& b) {
    int count = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (int x = 0; x < a.width(); ++x)
            count += std::abs(qGray(a.pixel(x, y)) - qGray(b.pixel(x, y))) > 48;
    }
    return 100.0 * count / (a.width() * a.height());
}

using LibraryPictures = Installed;

// KIV_ACCEPT=1 makes the pictures anew, in the source folder.
TEST_F(LibraryPictures, ShowTheFurnitureAsItIsInstalled) {
    const QSize size(320, 320);
    const QString data = dataFolder();
    int drawings = 0;
    for (QDirIterator files(data + "/LIB", {"*.dwg"}, QDir::Files, QDirIterator::Subdirectories);
         files.hasNext();) {
        const QFileInfo drawing = files.nextFileInfo();
        if (!drawing.path().contains("/辦公家具/") && !drawing.path().contains("/櫥柜"))
            continue;
        ++drawings;
        const DrawingPreview preview(drawing.filePath());
        for (const auto& [prefix, look] :
             {std::pair{"", DrawingPreview::Shaded}, std::pair{"KivXk_", DrawingPreview::Outlined}}) {
            const QString file = drawing.dir().filePath(prefix + drawing.completeBaseName() + ".jpg");
            const QImage wanted = preview.pictureOfSolids(size, look);
            if (qEnvironmentVariableIsSet("KIV_ACCEPT"))
                wanted.save(file, nullptr, 80);
            const QImage installed(file);
            // A missing file loads as a null image; stopping here also keeps the pixel loop inside
            // both pictures.
            ASSERT_EQ(installed.size(), size) << file.toStdString();
            // At 320 x 320 this allows fewer than 512 of the 102400 pixels.
            EXPECT_LT(differingPercent(installed, wanted), 0.5) << file.toStdString();
        }
    }
    // Without this, an empty library would pass.
    EXPECT_GT(drawings, 0);
}

} // namespace
