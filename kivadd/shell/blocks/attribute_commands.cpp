/*
 * Changes the attributes of block references that the user picks, and offers lists from which a
 * text style or a layer is chosen. The attribute commands go through changePicked, which picks,
 * asks for a value if the command needs one, and then applies the command's change to attribute
 * after attribute. The commands differ in the functions they hand over and in whether texts of
 * mirrored references are set upright afterwards. Both choices of a name end in pickName.
 */
#include "kivadd/shell/blocks/attribute_commands.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/dialogs/dialog.h"
#include "platform/drawing/database.h"
#include "platform/editor/selection.h"

namespace {

// Lets the user choose one of some names. OK is for a chosen one only.
struct NameDialog : Dialog {
    static constexpr int names = 1054;
    QString chosen;

    NameDialog(int number, const QString& title, const QString& okText, const QStringList& rows,
               const QString& proposal)
        : Dialog(number, title), chosen(proposal) {
        list(names, chosen, rows).lines(12).onDoubleClick([this] { onOk(); });
        buttons(ok(okText), cancel("取消"));
    }

    void onOk() override {
        // A double click comes through here too, so neither way closes the dialog with OK while no
        // row is selected.
        if (index(names) >= 0)
            Dialog::onOk();
    }
};

struct CSelectTextStyleDlg : NameDialog {
    explicit CSelectTextStyleDlg(const QStringList& styles)
        : NameDialog(564, "選擇字樣式", "確定", styles, styles.value(0)) {}
};

struct CAllLayerDlg : NameDialog {
    CAllLayerDlg(const QStringList& layers, const QString& proposal)
        : NameDialog(757, "圖層", "確認", layers, proposal) {}
};

bool pickName(NameDialog& dialog, QString& name) {
    if (dialog.exec() != Dialog::OK)
        return false;
    // Written after OK alone: on cancel the caller's name stays as it was.
    name = dialog.chosen;
    return true;
}

bool pickTextStyle(QString& style) {
    QStringList names;
    for (AcDbObjectId id : AcDbDatabase::working().records<AcDbTextStyleTableRecord>())
        names += AcDbObjectPointer<AcDbTextStyleTableRecord>(id)->name;
    CSelectTextStyleDlg dialog(names);
    // An empty list is never shown. Building the dialog for it does no harm, as value(0) of an
    // empty list is an empty string.
    return !names.isEmpty() && pickName(dialog, style);
}

AcGePoint3d middleOf(const AcDbText& text) {
    AcDbExtents box;
    text.getGeomExtents(box);
    return box.minPoint + (box.maxPoint - box.minPoint) / 2;
}

// The texts of a mirrored reference may stand on their heads. Each is turned round where it stands.
void straighten(AcDbText& text) {
    // The cosine is negative for text that leans past the vertical: 200 degrees gives about -0.94
    // and is turned to 20. The tolerance keeps vertical text, at 90 or 270 degrees, from being
    // turned by a rounding error.
    if (std::cos(text.rotation) > -AcGeTol().equalVector)
        return;
    const AcGePoint3d middle = middleOf(text);
    text.transformBy(AcGeMatrix3d::rotation(std::numbers::pi, text.normal, middle));
}

enum class Mirrored { Keep, Straighten };

// As one undo step: lets the user pick references, asks what else there is to ask, and changes every
// attribute.
void changePicked(
    Mirrored mirrored, const std::function<void(AcDbAttribute&)>& change,
    const std::function<bool()>& ask = [] { return true; }) {
    // Stands before the selection and lives to the end of the function, so that all changes fall
    // into one step.
    const UndoStep step;
    AcDbObjectIdArray references;
    kiv_SelectGetInsertObj(references);
    // The question comes once, after a selection that isn't empty. If it is refused, no attribute
    // is touched.
    if (!references.empty() && ask()) {
        for (AcDbObjectId id : references) {
            AcDbObjectPointer<AcDbBlockReference> reference(id, AcDb::kForWrite);
            if (!reference)
                continue;
            // The determinant is negative for an odd number of mirrored axes: scales of -1, 1, 1
            // give -1, while -1, -1, 1 give 1, which is a mere half turn.
            const bool turn = mirrored == Mirrored::Straighten && reference->blockTransform().det() < 0;
            for (AcDbAttribute& attribute : reference->attributes) {
                // The change has to come before the straightening, which turns the text about the
                // middle of its box: a new height or style gives another box.
                change(attribute);
                if (turn)
                    straighten(attribute);
            }
        }
    }
}

} // namespace

void kiv_SelectGetInsertObj(AcDbObjectIdArray& references) {
    // Anything that doesn't open as a block reference is refused, and so is a reference without
    // attributes.
    const auto hasAttributes = [](AcDbObjectId id) {
        const AcDbObjectPointer<AcDbBlockReference> reference(id);
        return reference && !reference->attributes.empty();
    };
    acedSSGet("\n選擇物體:", "不要選擇的物體:", {.wanted = hasAttributes, .singly = true}, references);
}

void kiv_GetAllInsertObj(AcDbObjectIdArray& references) { references = selectAll({.types = {"INSERT"}}); }

void kiv_HideAttdef() {
    changePicked(Mirrored::Keep, [](AcDbAttribute& attribute) { attribute.invisible = true; });
}

void kiv_ShowAttdef() {
    changePicked(Mirrored::Keep, [](AcDbAttribute& attribute) { attribute.invisible = false; });
}

void kiv_UpdateAttDisp() {
    // The change itself is empty; the command's effect is the straightening in mirrored
    // references.
    changePicked(Mirrored::Straighten, [](AcDbAttribute&) {});
}

void kiv_ModifyAttTextHeight() {
    // Shared by both functions below: the question fills it before the first attribute reads it.
    double height = 0;
    changePicked(
        Mirrored::Straighten, [&](AcDbAttribute& attribute) { attribute.height = height; },
        [&] {
            // Zero and negative heights are refused at the prompt. Any end of the prompt other
            // than a distance leaves the attributes alone.
            acedInitGet(kNoZero | kNoNegative);
            return acedGetDist("\n字高(直接輸入或兩點定高):", height) == RTNORM;
        });
}

void kiv_ModifyAttTextStyle() {
    QString style;
    changePicked(
        Mirrored::Straighten, [&](AcDbAttribute& attribute) { attribute.textStyle = style; },
        [&] { return pickTextStyle(style); });
}

bool pickLayer(QString& layer) {
    QStringList layers;
    kiv_GetAllLayers(layers);
    CAllLayerDlg dialog(layers, layer);
    return pickName(dialog, layer);
}
