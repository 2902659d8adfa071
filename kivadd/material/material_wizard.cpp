#include "kivadd/material/material_wizard.h"

#include "kivadd/material/edges/edge_map.h"
#include "kivadd/material/material_dialogs.h"
#include "kivadd/material/material_library.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"

#include <algorithm>
#include <cmath>

// The wizard that gives a board its materials: first the layers from the front face to the back, then the
// bands of its edges.

namespace {

constexpr int kLayers = 1495;
constexpr int kEdges = 1045;
constexpr int kPicture = 1162;
constexpr int kFrameList = 1238;
constexpr int kDelete = 1065, kChange = 1247;
constexpr double kSameThickness = 1e-10;

bool warn(const QString& text) {
    messageBox(text, Buttons::Ok, Icon::Warning);
    return false;
}

} // namespace

struct CMatStep1 : Dialog {
    explicit CMatStep1(MaterialAssignment& board) : Dialog(152, "第一步: 板的基材與面材指定"), board(board) {
        const Control face = picture(kPicture, 280, 170).onPaint([&board](QPainter& painter, QSize size) {
            BoardFacePreview{board.L, board.W, board.outline.front}.paint(painter, size);
        });
        const Control layers = report(kLayers, {{"名稱", 130},
                                                {"代號", 70},
                                                {"厚度", 46},
                                                {"余量1", 46},
                                                {"余量2", 46},
                                                {"余量3", 46},
                                                {"余量4", 46}})
                                   .lines(5)
                                   .onChange([this] { selectionChanged(); })
                                   .onDoubleClick([this] { changeLayer(); });
        columns(face, column(row(label("當前板厚為:"), label(1004, {})),
                             button(1066, "當前使用材料(&U)...", [this] { chooseCurrentMaterials(); }),
                             check(1194, "材料總厚度校驗(&K)", m_check_thick),
                             row(label("骨架材料(&T):"), choice(kFrameList).sorted())));
        label("從正面到反面的材料:");
        row(layers, column(button(1131, "↑", [this] { moveLayer(-1); }).tip("上移"),
                           button(1132, "↓", [this] { moveLayer(1); }).tip("下移")));
        row(button(1248, "反序(&R)", [this] { reverseLayers(); }),
            button(1010, "增加(&A)", [this] { addLayer(); }),
            button(kDelete, "刪除(&D)", [this] { removeLayer(); }),
            button(kChange, "修改(&M)", [this] { changeLayer(); }));
    }

    void onInit() override {
        setText(1004, kiv_FtoS(board.T, 1));
        remembered().read();
        setChecked(1194, m_check_thick);
        enable(kFrameList, board.hasFrame);
        if (board.hasFrame)
            showFrameMaterials();
        showLayers(0);
    }

    bool onLeave() override {
        if (!updateData())
            return false;
        board.frameLabel = text(kFrameList);
        if (m_check_thick && std::abs(totalThickness() - board.T) >= kSameThickness)
            return warn("材料的厚度和不等于板的厚度");
        for (size_t i = 1; i + 1 < board.layers.size(); ++i) {
            if (board.layers[i].IsSurfaceMat())
                return warn("面材必須位于板的兩表面!");
        }
        remembered().write();
        return true;
    }

private:
    Remembered remembered() { return {"CMatStep1", {{"m_check_thick", m_check_thick}}}; }

    void showFrameMaterials() {
        QStringList labels;
        for (const tagBdMaterial& m : board.current) {
            if (m.IsFrameMat())
                labels += kiv_BdMat_Label(m, false);
        }
        labels.removeDuplicates();
        setRows(kFrameList, labels);
        int row = findRow(kFrameList, board.frameLabel);
        if (row < 0 && !board.frameLabel.isEmpty())
            row = addRow(kFrameList, board.frameLabel);
        setIndex(kFrameList, std::max(row, 0));
    }

    void showLayers(int selected) {
        clearRows(kLayers);
        for (const tagBoardMat& layer : board.layers) {
            QStringList cells{layer.name, layer.code, layer.thickness};
            for (double allowance : layer.allowance)
                cells += kiv_FtoS(allowance, 2);
            setRowIcon(kLayers, addRow(kLayers, cells), kiv_BdMat_Icon(layer.m_type));
        }
        setIndex(kLayers, std::min(selected, rowCount(kLayers) - 1));
        selectionChanged();
    }

    // The frame's layer stands for what the layout of the frame decides.
    void selectionChanged() {
        const int row = index(kLayers);
        const bool changeable = row >= 0 && !board.layers[row].IsFrameBd();
        enable(kDelete, changeable);
        enable(kChange, changeable);
    }

    double totalThickness() const {
        double sum = 0;
        for (const tagBoardMat& layer : board.layers)
            sum += layer.thicknessValue();
        return sum;
    }

    void warnWhenTooThick() {
        if (isChecked(1194) && totalThickness() > board.T + kSameThickness)
            warn("材料的厚度之和大于板的厚度");
    }

    void chooseCurrentMaterials() {
        if (kiv_ShowMatCurrentDlg())
            kiv_ReadCurrentMatData(board.current);
    }

    bool pick(tagBoardMat& layer, bool typeGiven) {
        CMatBdDlg dialog;
        dialog.offered = board.current;
        dialog.Data = layer;
        dialog.allowance = layer.allowance;
        dialog.typeGiven = typeGiven;
        if (dialog.exec() != OK)
            return false;
        static_cast<tagBdMaterial&>(layer) = dialog.Data;
        layer.allowance = dialog.allowance;
        return true;
    }

    void addLayer() {
        tagBoardMat layer;
        if (!pick(layer, false))
            return;
        board.layers.push_back(layer);
        showLayers(int(board.layers.size()) - 1);
        warnWhenTooThick();
    }

    void changeLayer() {
        const int row = index(kLayers);
        if (row < 0 || board.layers[row].IsFrameBd() || !pick(board.layers[row], true))
            return;
        showLayers(row);
        warnWhenTooThick();
    }

    void removeLayer() {
        const int row = index(kLayers);
        if (row < 0)
            return;
        board.layers.erase(board.layers.begin() + row);
        showLayers(row);
    }

    void reverseLayers() {
        std::ranges::reverse(board.layers);
        showLayers(int(board.layers.size()) - 1 - index(kLayers));
    }

    void moveLayer(int by) {
        const int row = index(kLayers), other = row + by;
        if (row < 0 || other < 0 || other >= int(board.layers.size()))
            return;
        std::swap(board.layers[row], board.layers[other]);
        showLayers(other);
    }

    MaterialAssignment& board;
    bool m_check_thick = false;
};

struct CMatStep2 : Dialog {
    explicit CMatStep2(MaterialAssignment& board) : Dialog(153, "第二步: 板的封邊材料指定"), board(board) {
        picture(kPicture, 520, 180).onPaint([this](QPainter& painter, QSize size) { paint(painter, size); });
        if (board.outline.front > 0)
            label("「前」是家具正面的邊。同時指定幾塊板時，這塊板前邊的封邊，別的板也封在前邊；\n"
                  "背板和門沒有前邊，四邊都封時才跟著封。");
        report(kEdges, {{"從", 36},
                        {"到", 36},
                        {"名稱", 140},
                        {"代號", 80},
                        {"厚度", 50},
                        {"高度", 50},
                        {"余量1", 50},
                        {"余量2", 50}})
            .lines(5)
            .onChange([this] { selectionChanged(); })
            .onDoubleClick([this] { changeEdge(); });
        row(button(1187, "全同(&E)", [this] { makeAllEqual(); }),
            button(1067, "封一圈(&L)", [this] { closeLoop(); }),
            button(1010, "增加(&A)", [this] { addEdge(); }),
            button(kDelete, "刪除(&D)", [this] { removeEdge(); }),
            button(kChange, "修改(&M)", [this] { changeEdge(); }));
    }

    void onInit() override { showEdges(0); }

    bool onLeave() override {
        std::vector<VertexRange> ranges;
        for (const tagEdgeMat& edge : board.edges)
            ranges.push_back({edge.from, edge.to});
        return acceptRanges(ranges, board.outline.vertexCount() - 1);
    }

private:
    void paint(QPainter& painter, QSize size) {
        const int row = index(kEdges);
        if (row < 0 || row >= int(board.edges.size()))
            return board.outline.paint(painter, size, nullptr);
        const VertexRange marked{board.edges[row].from, board.edges[row].to};
        board.outline.paint(painter, size, &marked);
    }

    void showEdges(int selected) {
        clearRows(kEdges);
        for (const tagEdgeMat& e : board.edges) {
            const int row =
                addRow(kEdges, {QString::number(e.from + 1), QString::number(e.to + 1), e.name, e.code,
                                e.thicknessFromMaterial ? e.thickness : kiv_FtoS(e.bandThickness, 2),
                                e.heightIsBoardThickness ? QString("板厚") : kiv_FtoS(e.bandHeight, 2),
                                kiv_FtoS(e.startAllowance, 2), kiv_FtoS(e.endAllowance, 2)});
            const bool hasIcon = e.IsEdgeLine() || e.IsEdgeWoodCube();
            setRowIcon(kEdges, row, kiv_BdMat_Icon(hasIcon ? e.m_type : QString()));
        }
        setIndex(kEdges, std::min(selected, rowCount(kEdges) - 1));
        selectionChanged();
    }

    void selectionChanged() {
        for (int id : {kDelete, kChange, 1187, 1067})
            enable(id, index(kEdges) >= 0);
        repaint(kPicture);
    }

    bool pick(tagEdgeMat& edge) {
        CMatEdgeDlg dialog(board.outline.vertexCount());
        dialog.offered = board.current;
        dialog.Data = edge;
        if (dialog.exec() != OK)
            return false;
        edge = dialog.Data;
        return true;
    }

    void addEdge() {
        tagEdgeMat edge;
        if (!pick(edge))
            return;
        board.edges.push_back(edge);
        showEdges(int(board.edges.size()) - 1);
    }

    void changeEdge() {
        const int row = index(kEdges);
        if (row >= 0 && pick(board.edges[row]))
            showEdges(row);
    }

    void removeEdge() {
        const int row = index(kEdges);
        if (row < 0)
            return;
        board.edges.erase(board.edges.begin() + row);
        showEdges(row);
    }

    bool isRowSelected() {
        if (index(kEdges) < 0)
            messageBox("請先選擇一行!");
        return index(kEdges) >= 0;
    }

    void makeAllEqual() {
        if (!isRowSelected())
            return;
        const int row = index(kEdges);
        const tagEdgeMat model = board.edges[row];
        for (tagEdgeMat& edge : board.edges) {
            const auto [from, to] = std::pair(edge.from, edge.to);
            edge = model;
            edge.from = from;
            edge.to = to;
        }
        showEdges(row);
        if (const QStringList bare = edgesNotListed(); wantsAll && !bare.isEmpty())
            messageBox("表裡沒有的邊還沒有封：" + bare.join("、") +
                       "。要封，就按「增加」，再選從哪一點到哪一點。");
    }

    QStringList edgesNotListed() const {
        const int count = board.outline.edges();
        QStringList edges;
        for (int i = 0; i < count; ++i) {
            const auto isOnIt = [i](const tagEdgeMat& edge) { return coversEdge(edge, i); };
            if (std::ranges::none_of(board.edges, isOnIt))
                edges << QString("%1->%2").arg(i + 1).arg((i + 1) % count + 1);
        }
        return edges;
    }

    void closeLoop() {
        if (!isRowSelected())
            return;
        const tagEdgeMat loop = board.edges[index(kEdges)];
        board.edges = {loop};
        board.edges[0].from = board.edges[0].to = 0;
        showEdges(0);
    }

    MaterialAssignment& board;
    // A board that has bands already shows only these, and one with a drawn outline shows none at first. Most
    // others are bare on purpose where nobody sees them.
    const bool wantsAll = board.edges.empty() || (board.isSeenAllRound && !edgesNotListed().isEmpty());
};

struct CMatAssign : Sheet {
    CMatStep1 step1;
    CMatStep2 step2;

    explicit CMatAssign(MaterialAssignment& board) : Sheet("Wizard", Wizard), step1(board), step2(board) {
        board.outline.markColour = QColor(255, 0, 0);
        board.outline.numberColour = QColor(255, 255, 0);
        addPage(step1);
        addPage(step2);
    }
};

bool runMaterialWizard(MaterialAssignment& board) {
    kiv_ReadCurrentMatData(board.current);
    if (CMatAssign(board).exec() != Dialog::FINISH)
        return false;
    std::erase_if(board.edges, kiv_IsNoSealEdge);
    return true;
}

static std::vector<tagEdgeMat> sidesWithoutBand(const BoardOutline& outline) {
    BoardMakeup makeup{.edgeMats = fourEdgesWithoutBand()};
    changeOutline(makeup, BoardOutline::rectangle(1, 1), outline);
    return makeup.edgeMats;
}

bool askForMaterials(const BoardOutline& outline, double T, std::vector<tagBoardMat>& layers,
                     std::vector<tagEdgeMat>& edges) {
    MaterialAssignment board;
    const auto [lowX, highX] = std::ranges::minmax(outline.points, {}, &AcGePoint2d::x);
    const auto [lowY, highY] = std::ranges::minmax(outline.points, {}, &AcGePoint2d::y);
    board.L = highX.x - lowX.x, board.W = highY.y - lowY.y, board.T = T;
    static_cast<BoardOutline&>(board.outline) = outline;
    board.layers = layers;
    board.edges = edges.empty() ? sidesWithoutBand(outline) : edges;
    board.isSeenAllRound = edges.empty(); // round corners aren't among the sides
    if (!runMaterialWizard(board))
        return false;
    layers = board.layers;
    edges = board.edges;
    return true;
}

bool kiv_RectBdMatAssign(double L, double W, double T, std::vector<tagBoardMat>& layers,
                         std::vector<tagEdgeMat>& edges) {
    return askForMaterials(BoardOutline::rectangle(L, W), T, layers, edges);
}
