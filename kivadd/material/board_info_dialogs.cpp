/*
 * Asks for a board's name and number and for its material type, and supplies the buttons by which
 * a board design dialog reaches its edge bands and this information. The handlers first bring the
 * controls into the fields with updateData and stop if that fails. Results reach the caller's data
 * after OK.
 */
#include "kivadd/material/edges/edge_dialogs.h"
#include "kivadd/material/edges/edge_map.h"
#include "kivadd/material/material_dialogs.h"
#include "kivadd/shell/small_dialogs.h"
#include "platform/dialogs/messages.h"

namespace {

constexpr int kBoardName = 1058;

} // namespace

// Names a board before it is built.
struct CBoardInfoDlg : Dialog {
    QString name, number;

    CBoardInfoDlg() : Dialog(679, "板信息") {
        row(label("名稱(&N):"), edit(kBoardName, name), button(1001, "選擇(&S)...", [this] {
                // Starts from the text in the control, because the field name lags behind it until
                // updateData runs.
                QString chosen = text(kBoardName);
                if (kiv_SelectPartName(chosen))
                    setText(kBoardName, chosen);
            }));
        row(label("編號(&C):"), edit(1136, number));
        buttons(ok("確認"), cancel(), help("CBoardInfoDlg", "幫助"));
    }

    void onOk() override {
        if (!updateData())
            return;
        // A name of nothing but spaces counts as empty: the dialog stays open and the focus
        // returns to the name.
        name = name.trimmed();
        if (name.isEmpty())
            focus(kBoardName);
        else
            endDialog(OK);
    }
};

// The dialog changes neither the sizes nor the materials that it is handed.
bool kiv_GetBoardInfo(double, double, double, QString& name, QString& number, std::vector<tagBoardMat>&,
                      std::vector<tagEdgeMat>&) {
    // The dialog edits its own strings, so after a cancel the caller's name and number are
    // unchanged.
    CBoardInfoDlg dialog;
    dialog.name = name;
    dialog.number = number;
    if (dialog.exec() != Dialog::OK)
        return false;
    name = dialog.name;
    number = dialog.number;
    return true;
}

// The button keeps references to L, W and H and reads them when pressed, after updateData has
// refreshed them. They must therefore live as long as the button.
Control BoardDesignDialog::edgeButton(ControlId id, const double& L, const double& W, const double& H) {
    return button(id, "封邊樣式 (&E)...", [this, &L, &W, &H] {
        if (!updateData())
            return;
        const BoardOutline shown = outline(L, W, H);
        // No points means that the outline has not been picked yet. The flag records that bands
        // were asked for too early, and the handler stops.
        bandsAfterPicking = shown.points.empty();
        if (bandsAfterPicking) {
            messageBox("選擇外形線后再指定封邊。", Buttons::Ok, Icon::Information);
            return;
        }
        // Needs both the outline that the bands were last set for and the present one, so it must
        // run before banded is overwritten. The user is told of whatever it reports as lost before
        // choosing new bands.
        if (const QStringList lost = changeOutline(design, banded, shown); !lost.isEmpty())
            messageBox(lost.join('\n') + kNoSuchEdge);
        banded = shown;
        askForBands(design.sealEdge, shown, H);
    });
}

// A plain board is L by W whatever its thickness. Its five points, the first repeated, count as 5
// - 1 = 4 edges.
BoardOutline BoardDesignDialog::outline(double L, double W, double) { return BoardOutline::rectangle(L, W); }

Control BoardDesignDialog::informationButton(const double& L, const double& W, const double& H) {
    return button(1505, "其它信息 (&O)...", [this, &L, &W, &H] {
        if (updateData())
            kiv_GetBoardInfo(L, W, H, design.name, design.partNo, design.boardMats, design.edgeMats);
    });
}

CBoardMatTypeDlg::CBoardMatTypeDlg() : Dialog(136, "板件材料類型") {
    row(label("類型:"), choice(1008, matStyle, kBoardMaterialKinds));
    buttons(ok("確認"), cancel());
}

void CBoardMatTypeDlg::onOk() {
    // A negative matStyle means that no kind is chosen, and the dialog then stays open.
    if (updateData() && matStyle >= 0)
        endDialog(OK);
}
