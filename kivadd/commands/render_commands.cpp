/*
 * Gives render materials and texture coordinates to entities, partly by calling functions of the
 * render tool, which has to be loaded first. cmd_RrMat reads rows of layer and material from a
 * file, lets the user edit them in CCabMatDlg, writes them back and then goes through them layer
 * by layer. cmd_AutoMapUV takes its settings from CAutoMapUVDlg and maps the texture onto each
 * picked board. The rows are the same tab-separated text in the file and in the list.
 */
#include "kivadd/material/material_dialogs.h"
#include "kivadd/material/render_materials.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/commands.h"
#include "platform/editor/selection.h"

#include <algorithm>

namespace {

const RecordFile kLayerFile{// a layer and its material a line
                            .name = "RrMat.txt",
                            .keyOf = [](const QString& line) { return line.section('\t', 0, 0); }};
const QString kNoMaterial = "未指定";
const QString kScreenLayer = "屏風";
constexpr int kRows = 1054;

// The parts of a row; a row that isn't of two parts is left alone.
bool splitRow(const QString& row, QString& layer, QString& material) {
    // The parts are counted before anything is assigned, so layer and material keep their old
    // values when a row is refused.
    QStringList parts;
    kiv_StringSepreate(row, "\t", parts);
    if (parts.size() != 2)
        return false;
    layer = parts[0];
    material = parts[1];
    return true;
}

QString joinRow(const QString& layer, const QString& material) { return layer + u'\t' + material; }

void callRenderTool(const QString& function) {
    kiv_LoadRender();
    acedInvoke({function});
}

} // namespace

struct CAutoMapUVDlg : RememberingDialog {
    // When this is set, mapTexture ignores m_flow and both sizes, which is why showFit disables
    // their controls.
    bool m_fit = false;
    bool m_flow = true;
    double m_map_L = 500;
    double m_map_W = 500;

    CAutoMapUVDlg() : RememberingDialog(287, "自動貼圖坐標") {
        check(1056, "按板大小設貼圖坐標 (&A)", m_fit).onChange([this] { showFit(); });
        check(1049, "板板交界處紋理連續 (&B)", m_flow);
        row(label("貼圖尺寸:"), edit(1005, m_map_L), label("x"), edit(1057, m_map_W));
        buttons(ok("確認"), cancel(), help("CAutoMapUVDlg"));
    }

    void onInit() override {
        RememberingDialog::onInit();
        // Needed here as well, since the box may already be ticked when the dialog opens and
        // onChange tells only of later changes.
        showFit();
    }

private:
    Remembered remembered() override {
        return {"CAutoMapUVDlg",
                {{"m_fit", m_fit}, {"m_flow", m_flow}, {"m_map_L", m_map_L}, {"m_map_W", m_map_W}}};
    }

    void showFit() {
        for (int id : {1049, 1005, 1057})
            enable(id, !isChecked(1056));
    }
};

struct CCabMatDlg : Dialog {
    QStringList layers; // with their materials, as they stand in the file
    QStringList materials;

    CCabMatDlg() : Dialog(565, "家具零件渲染材料自動指定") {
        label("下表中左邊為物體的圖層名, 右邊為此圖層所有物體使用的渲染材料。可以同時選擇多行來指定材料。");
        constexpr int materialColumn = 220;
        row(label("家具零件").width(materialColumn), label("材料"));
        list(kRows).multi().tabStops({materialColumn}).lines(14).onDoubleClick([this] { renameLayer(); });
        row(button(1011, "材料...", [this] { chooseMaterial(); }),
            button(1010, "增加新圖層", [this] { addLayer(); }),
            button(1065, "刪除", [this] { removeLayers(); }),
            button(1247, "修改", [this] { renameLayer(); }));
        buttons(ok("開始賦材料>"), cancel(), help("CCabMatDlg"));
    }

    void onInit() override {
        setRows(kRows, layers);
        if (!layers.isEmpty())
            selectRows(kRows, {0});
    }

    bool hasUnsaved() const override { return rows(kRows) != layers; }

    void onOk() override {
        layers = rows(kRows);
        const auto isOpen = [](const QString& row) {
            QString layer, material;
            return splitRow(row, layer, material) && material == kNoMaterial;
        };
        // Finds the first row without a material. If the user doesn't want to go on, that row is
        // selected and the dialog stays open. Rows that can't be split don't count as open.
        const auto open = std::ranges::find_if(layers, isOpen);
        if (open != layers.end() && !askYesNo("有些物體沒有指定材料,是否繼續?")) {
            selectRows(kRows, {int(open - layers.begin())});
            return;
        }
        endDialog(OK);
    }

private:
    // A name of blanks counts as no answer, so neither adding nor renaming can leave a row without
    // a layer. The text is trimmed in place even when the result is false.
    static bool askLayer(QString& layer) {
        const bool answered = kiv_ShowEditDlg("零件圖層", "圖層", layer);
        layer = layer.trimmed();
        return answered && !layer.isEmpty();
    }

    void chooseMaterial() {
        const std::vector<int> selected = selectedRows(kRows);
        if (selected.empty())
            return;
        CSelectCurMatDlg dialog(materials);
        if (dialog.exec() != OK)
            return;
        for (int row : selected) {
            QString layer, material;
            // An empty choice is stored as kNoMaterial, which onOk asks about and assignByLayer
            // skips.
            if (splitRow(rowText(kRows, row), layer, material))
                setRowText(kRows, row,
                           joinRow(layer, dialog.selected.isEmpty() ? kNoMaterial : dialog.selected));
        }
        selectRows(kRows, selected);
    }

    void addLayer() {
        QString layer;
        if (askLayer(layer))
            selectRows(kRows, {addRow(kRows, joinRow(layer, kNoMaterial))});
    }

    void removeLayers() {
        // Removing a row moves up those below it, so the loop depends on the order in which
        // rowsToDelete gives them.
        for (int row : rowsToDelete(*this, kRows))
            removeRow(kRows, row);
    }

    void renameLayer() {
        const std::vector<int> selected = selectedRows(kRows);
        if (selected.size() != 1) {
            messageBox("只能選擇一項!");
            return;
        }
        QString layer, material;
        // The edit starts from the present name, and the material is carried over unchanged into
        // the new row.
        if (splitRow(rowText(kRows, selected[0]), layer, material) && askLayer(layer)) {
            setRowText(kRows, selected[0], joinRow(layer, material));
            selectRows(kRows, selected);
        }
    }
};

namespace {

// Lays the texture onto one board: from an origin, one texture width along U and one along V.
void mapTexture(AcDbObjectId id, const FurnitureBoard& board, const CAutoMapUVDlg& mapping) {
    const double L = board.L, W = board.W;
    const AcGeVector3d along = board.length(), across = board.width();
    AcGePoint3d origin = board.p0, u, v;
    if (mapping.m_fit) { // the whole face, U along the shorter side
        // A face with L 600 and W 400 gets U 400 across and V 600 along.
        u = origin + (L < W ? along * L : across * W);
        v = origin + (L < W ? across * W : along * L);
    } else {
        if (mapping.m_flow) // runs on from board to board
            origin = {};
        // U follows the shorter side here too: with L 600, W 400 and both sizes 500, U runs 500
        // across and V 500 along. On a square face U goes across in both branches, so the two
        // tests agree.
        u = origin + (W > L ? along : across) * mapping.m_map_L;
        v = origin + (W > L ? across : along) * mapping.m_map_W;
    }
    const AcGePoint3d tiles{1, 1, 0}, offset{};
    // The size of the texture is already in the distances of u and v from the origin, hence one
    // tile each way and no offset.
    acedInvoke({QString("c:setuv"), QString("A"), AcDbObjectIdArray{id}, QString("P"), origin, u, v, 1.0,
                tiles, offset});
}

// Has to run before assignByLayer, because screens can take a material only once they are
// exploded. If the user says no they stay whole, and the other layers are still dealt with.
void explodeScreens() {
    AcDbObjectIdArray screens;
    if (!kiv_GetSetByLayer(kScreenLayer, screens) ||
        !askYesNo("屏風只有打散后才能自動賦材料,\n但打散后屏風將無法屬性編輯,\n是否打散?"))
        return;
    for (AcDbObjectId screen : screens)
        acedCommand("explode", {screen, QString()});
}

void assignByLayer(const QStringList& rows) {
    for (const QString& row : rows) {
        QString layer, material;
        AcDbObjectIdArray entities;
        // The tests run from left to right, so a material is imported only for a row that names
        // one and whose layer was found. A row that fails a test is skipped and the next one is
        // tried.
        if (splitRow(row, layer, material) && material != kNoMaterial && kiv_GetSetByLayer(layer, entities) &&
            kiv_ImportMatFromLib(material))
            kiv_SetMatToSet(entities, material);
    }
}

} // namespace

void cmd_MatByEnt() { callRenderTool("c:rmat"); }
void cmd_SetUvByEnt() { callRenderTool("c:setuv"); }

void cmd_AutoMapUV() {
    const CCadCommandStart command;
    CAutoMapUVDlg mapping;
    AcDbObjectIdArray chosen;
    if (mapping.exec() != Dialog::OK || acedSSGet("\n請選擇板：", "不要選擇的物體:", {}, chosen) != RTNORM)
        return;
    // Loaded once before the loop, since mapTexture calls the tool's setuv for each board.
    kiv_LoadRender();
    for (const Board& board : opened<Board>(chosen))
        mapTexture(board.id, board, mapping);
}

void cmd_RrMat() {
    const UndoStep step;
    kiv_LoadRender();
    CCabMatDlg dialog;
    // Kept beside the copy that the dialog edits, because write takes both the new rows and those
    // from the start.
    const QStringList atStart = kLayerFile.read();
    dialog.layers = atStart;
    // Materials of the drawing are listed before those of the library, and a name found in both
    // stays at its first place.
    dialog.materials = kiv_GetMatFromCurDwg() + renderLibraryMaterials();
    dialog.materials.removeDuplicates();
    if (dialog.exec() == Dialog::OK) {
        kLayerFile.write(dialog.layers, atStart);
        explodeScreens();
        assignByLayer(dialog.layers);
    }
}
