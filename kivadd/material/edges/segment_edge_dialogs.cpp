#include "kivadd/material/edges/edge_dialogs.h"
#include "kivadd/material/edges/edge_pictures.h"
#include "kivadd/material/previews.h"
#include "kivadd/shell/messages.h"
#include "platform/dialogs/messages.h"

#include <QWidget>

#include <algorithm>

namespace {

constexpr int kList = 1001;
constexpr int kPicture = 1000;

QStringList kindNames() {
    QStringList names;
    for (int kind = 0; kind < kSealKindCount; ++kind)
        names += SealKindName(kind);
    return names;
}

} // namespace

// One segment: where it runs and which profile it has.
struct CSegmentEdgeDesignDlg : Dialog {
    tagOneSegEdgeData segment;

    CSegmentEdgeDesignDlg(int vertices, const QWidget& outline)
        : Dialog(1590, "板件封邊分段設計"), outline(outline) {
        segment.to = 1;
        segment.kind = kSealOneRound;
        row(label("封邊樣式："), choice(1010, segment.kind, kindNames()).onChange([this] { kindChosen(); }),
            button(1011, "屬性...", [this] { editProfile(); }));
        row(label("起始點："), choice(1012, segment.from, vertexNumbers(vertices)));
        row(label("終止點："), choice(1013, segment.to, vertexNumbers(vertices)));
        buttons(ok(), cancel(), help("CSegmentEdgeDesignDlg"));
    }

    void onInit() override { // beside the outline, which stays in view
        moveTo(outline.mapToGlobal(QPoint(outline.width(), 0)));
    }

    void onOk() override {
        if (!updateData())
            return;
        if (segment.kind == kSealNone)
            focus(1010);
        else
            endDialog(OK);
    }

private:
    void kindChosen() {
        if (updateData() && segment.kind == kSealStrip)
            segment.joint.type = CEdge_Connect::kGlued;
    }

    void editProfile() {
        if (!updateData())
            return;
        SealEdge_Data data;
        data.segments[0] = segment;
        if (EditSealProfile(segment.kind, 1, data))
            segment = data.segments[0];
    }

    const QWidget& outline;
};

CSegmentEdgeDlg::CSegmentEdgeDlg() : Dialog(1589, "封邊分段設計") {
    const Control drawing = picture(kPicture, 330, 280).onPaint([this](QPainter& painter, QSize size) {
        const OutlinePreview preview{*this, QColor(0, 0, 255), QColor(255, 0, 0)};
        const int row = index(kList);
        if (row < 0 || row >= int(data.segments.size()))
            return preview.paint(painter, size, nullptr);
        const VertexRange marked{data.segments[row].from, data.segments[row].to};
        preview.paint(painter, size, &marked);
    });
    const Control segments = report(kList, {{"序號", 60, Column::Centre},
                                            {"起點", 40, Column::Centre},
                                            {"終點", 40, Column::Centre},
                                            {"封邊樣式", 90, Column::Centre}})
                                 .lines(9)
                                 .onChange([this] { selectionChanged(); })
                                 .onDoubleClick([this] { changeSegment(); });
    columns(drawing, column(segments, label("雙擊即可修改"),
                            row(button(1012, "按邊分段", [this] { divideByEdges(); }),
                                button(1011, "封一圈(&L)", [this] { closeLoop(); }),
                                button(1006, "封邊屬性", [this] { editProfile(); })),
                            row(button(1003, "增加(&A)", [this] { addSegment(); }),
                                button(1005, "修改(&M)", [this] { changeSegment(); }),
                                button(1004, "刪除(&D)", [this] { removeSegment(); }))));
    row(check(1048, "自定義封邊使用相同的截面線", data.sameSection));
    buttons(ok(), cancel(), help("CSegmentEdgeDlg", "幫助"));
}

void CSegmentEdgeDlg::onInit() {
    constexpr size_t fewestPoints = 4;
    if (points.size() < fewestPoints || isVertex.size() != points.size()) {
        messageBox("自定義板沒有足夠的點數據");
        endDialog(CANCEL);
        return;
    }
    // A band that names the closing vertex stays, to be put right by the user; others have lost their place.
    std::erase_if(data.segments, [last = edges()](const tagOneSegEdgeData& s) {
        return std::min(s.from, s.to) < 0 || std::max(s.from, s.to) > last;
    });
    const auto [lowX, highX] = std::ranges::minmax(points, {}, &AcGePoint2d::x);
    const auto [lowY, highY] = std::ranges::minmax(points, {}, &AcGePoint2d::y);
    L = highX.x - lowX.x;
    W = highY.y - lowY.y;
    showSegments(0);
}

void CSegmentEdgeDlg::onOk() {
    if (!updateData())
        return;
    std::vector<VertexRange> banded;
    for (const tagOneSegEdgeData& s : data.segments) {
        if (s.kind != kSealNone)
            banded.push_back({s.from, s.to});
    }
    if (acceptRanges(banded, edges()))
        endDialog(OK);
}

void CSegmentEdgeDlg::showSegments(int selected) {
    clearRows(kList);
    for (size_t i = 0; i < data.segments.size(); ++i) {
        const tagOneSegEdgeData& s = data.segments[i];
        const QStringList cells{QString("段%1").arg(i + 1), QString::number(s.from + 1),
                                QString::number(s.to + 1), SealKindName(s.kind)};
        setRowIcon(kList, addRow(kList, cells), sealKindIcon(s.kind));
    }
    setIndex(kList, std::min(selected, int(data.segments.size()) - 1));
    selectionChanged();
}

void CSegmentEdgeDlg::selectionChanged() {
    const int row = index(kList);
    const bool selected = row >= 0, empty = data.segments.empty();
    for (int id : {1004, 1005})
        enable(id, selected);
    enable(1006, selected && data.segments[row].kind != kSealNone);
    enable(1011, selected || empty);
    enable(1012, empty);
    repaint(kPicture);
}

void CSegmentEdgeDlg::divideByEdges() {
    const int count = edges();
    for (int i = 0; i < count; ++i) {
        tagOneSegEdgeData s;
        s.from = i;
        s.to = (i + 1) % count;
        data.segments.push_back(s);
    }
    showSegments(0);
}

void CSegmentEdgeDlg::closeLoop() {
    const int row = index(kList);
    if (row < 0 && !data.segments.empty())
        return;
    tagOneSegEdgeData loop = row < 0 ? tagOneSegEdgeData() : data.segments[row];
    loop.from = loop.to = 0;
    data.segments = {loop};
    showSegments(0);
}

void CSegmentEdgeDlg::addSegment() {
    CSegmentEdgeDesignDlg dialog(edges(), *widget(kPicture));
    if (dialog.exec() != OK)
        return;
    data.segments.push_back(dialog.segment);
    showSegments(int(data.segments.size()) - 1);
}

void CSegmentEdgeDlg::changeSegment() {
    const int row = index(kList);
    if (row < 0)
        return;
    CSegmentEdgeDesignDlg dialog(edges(), *widget(kPicture));
    dialog.segment = data.segments[row];
    if (dialog.exec() != OK)
        return;
    data.segments[row] = dialog.segment;
    showSegments(row);
}

void CSegmentEdgeDlg::removeSegment() {
    const int row = index(kList);
    if (row < 0 || (data.segments[row].kind != kSealNone && !kiv_ToDeleteIt()))
        return;
    data.segments.erase(data.segments.begin() + row);
    showSegments(row);
}

void CSegmentEdgeDlg::editProfile() {
    const int row = index(kList);
    if (row >= 0)
        EditSealProfile(data.segments[row].kind, row + 1, data);
}

bool askForBands(SealEdge_Data& data, const BoardOutline& outline, double H) {
    CSegmentEdgeDlg dialog;
    static_cast<BoardOutline&>(dialog) = outline;
    dialog.H = H;
    dialog.data = data;
    const bool confirmed = dialog.exec() == Dialog::OK;
    if (confirmed)
        data = dialog.data;
    return confirmed;
}

void kiv_GetSealEdgeData(SealEdge_Data& data, double L, double W, double H, int) {
    askForBands(data, BoardOutline::rectangle(L, W), H);
}
