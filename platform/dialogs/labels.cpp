#include "platform/dialogs/labels.h"

#include "platform/dialogs/dialog_window.h"

#include <QAbstractButton>
#include <QLabel>
#include <QRegularExpression>

namespace {

struct LabelledControl {
    DialogNode* node;
    QString label;
};

// "長 (&L):" gives "長".
QString bareLabel(const QString& text) {
    static const QRegularExpression trimmings(QStringLiteral("\\([A-Za-z]\\)|[:：\\s]"));
    return plainText(text).remove(trimmings);
}

// "其它信息 (&O)..." gives "其它信息".
QString bareLabelWithoutDots(const QString& text) {
    static const QRegularExpression ends(QStringLiteral("^<+|[.…>]+$"));
    return bareLabel(text).remove(ends);
}

// `caption` is the label or group title that stands right before the next control.
void gatherLabels(const std::vector<DialogNode*>& nodes, QString& caption,
                  std::vector<LabelledControl>& found);

void gatherLabels(const Dialog& dialog, std::vector<LabelledControl>& found) {
    QString caption;
    gatherLabels(DialogWindow::of(dialog).outermost(), caption, found);
}

void gatherLabels(const std::vector<DialogNode*>& nodes, QString& caption,
                  std::vector<LabelledControl>& found) {
    for (DialogNode* node : nodes) {
        if (node->kind == DialogNode::Group)
            caption = textOf(node->widget);
        if (node->kind != DialogNode::Single) {
            gatherLabels(node->children, caption, found);
            continue;
        }
        const bool isText = qobject_cast<QLabel*>(node->widget);
        if (qobject_cast<QAbstractButton*>(node->widget))
            found.push_back({node, textOf(node->widget)});
        else if (!isText || !node->names.isEmpty()) // a text with a number shows a value
            found.push_back({node, caption});
        caption = isText ? textOf(node->widget) : QString();
        for (const Dialog* page : node->pages)
            gatherLabels(*page, found);
    }
}

} // namespace

std::vector<DialogNode*> controlsLabelled(const Dialog& dialog, const QString& name) {
    std::vector<LabelledControl> controls;
    gatherLabels(dialog, controls);
    for (const bool onlyShown : {true, false}) {
        for (const auto bare : {bareLabel, bareLabelWithoutDots}) {
            const QString wanted = bare(name);
            std::vector<DialogNode*> fitting;
            for (const auto& [node, label] : controls)
                if (bare(label) == wanted && (!onlyShown || node->widget->isVisibleTo(dialog.window())))
                    fitting.push_back(node);
            if (!wanted.isEmpty() && !fitting.empty())
                return fitting;
        }
    }
    return {};
}
