#include "platform/dialogs/dialog.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/geometry/curves.h"
#include "platform/host/host.h"

#include <QDir>
#include <QFileInfo>
#include <QPainter>

namespace {

constexpr int kStepsPerArc = 16;

void addLines(const AcDbEntity& entity, std::vector<QPolygonF>& lines) {
    if (!entity.isKindOf(AcDbCurve::GetThisClass())) {
        for (const auto& part : entity.explode())
            addLines(*part, lines);
        return;
    }
    QPolygonF line;
    for (const AcGePoint3d& point : static_cast<const AcDbCurve&>(entity).points(kStepsPerArc))
        line << QPointF(point.x, -point.y);
    lines.push_back(line);
}

// The lines of a drawing, seen from above.
std::vector<QPolygonF> outlines(const AcDbDatabase& drawing) {
    std::vector<QPolygonF> lines;
    for (AcDbObjectId id : drawing.entities()) {
        if (const AcDbObjectPointer<AcDbEntity> entity(id); entity)
            addLines(*entity, lines);
    }
    return lines;
}

class LibraryDialog : public Dialog {
public:
    QString chosen;

    LibraryDialog(const QString& folder, const QStringList& names)
        : Dialog(0, QFileInfo(folder).fileName()), folder(folder) {
        row(list(1001, chosen, names)
                .lines(14)
                .width(180)
                .onChange([this] { showDrawing(); })
                .onDoubleClick([this] { onOk(); }),
            picture(1002, 300, 300).onPaint([this](QPainter& painter, QSize size) { paint(painter, size); }));
        buttons(ok(), cancel());
        chosen = names.value(0);
    }

    void onInit() override { showDrawing(); }

private:
    void showDrawing() {
        const auto drawing = AcDbDatabase::read(folder + QLatin1Char('/') + text(1001));
        lines = drawing ? outlines(*drawing) : std::vector<QPolygonF>();
        repaint(1002);
    }

    void paint(QPainter& painter, QSize size) const {
        QRectF bounds;
        for (const QPolygonF& line : lines)
            bounds |= line.boundingRect().adjusted(0, 0, 1e-9, 1e-9);
        painter.fillRect(QRect(QPoint(), size), Qt::white);
        const double extent = std::max(bounds.width(), bounds.height());
        if (extent <= 0)
            return;
        const double scale = 0.9 * std::min(size.width(), size.height()) / extent;
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QPen(Qt::black, 0));
        painter.translate(size.width() / 2.0, size.height() / 2.0);
        painter.scale(scale, scale);
        painter.translate(-bounds.center());
        for (const QPolygonF& line : lines)
            painter.drawPolyline(line);
    }

    QString folder;
    std::vector<QPolygonF> lines;
};

} // namespace

bool ZQ_SelectLibrary(const QString& folderId, QString& item) {
    const QDir folder(installRoot() + QLatin1Char('/') + folderId);
    const QStringList names = folder.entryList({"*.dwg"}, QDir::Files, QDir::Name);
    if (names.isEmpty())
        acutPrintf(QString("\n圖庫「%1」裏沒有圖形。").arg(folder.dirName()));
    LibraryDialog dialog(folder.path(), names);
    if (names.isEmpty() || dialog.exec() != Dialog::OK || dialog.chosen.isEmpty())
        return false;
    item = folderId + QLatin1Char('/') + dialog.chosen;
    return true;
}
