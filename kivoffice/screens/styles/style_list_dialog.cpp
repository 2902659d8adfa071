#include "kivoffice/screens/styles/style_list_dialog.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/settings_store.h"
#include "kivoffice/screens/styles/style_sizes_dialogs.h"

namespace {

constexpr int kStyles = 1275, kRename = 1247, kDelete = 1065;
constexpr int kWayColumn = 140;
const QString kSection = "CFsStylenoDlg";

QString styleRow(const QString& name, const QString& way) { return name + '\t' + way; }

bool isBuiltIn(const QString& row) {
    static const QStringList rows = {
        styleRow(kRegularSeries, kMultiUnitWay), styleRow("619", kSingleUnitWay),
        styleRow("0.7", kSingleUnitWay),         styleRow("2.5", kMultiUnitWay),
        styleRow("3.5", kMultiUnitWay),          styleRow("Frame -- 45", kSingleUnitWay)};
    return rows.contains(row);
}

struct CFsStylenoDataDlg : Dialog {
    QString m_style = "2.5";
    QString m_designWay = kMultiUnitWay;

    CFsStylenoDataDlg() : Dialog(534, "屏風款式數據") {
        row(label("款式:"), edit(1130, m_style).limit(kStyleNameWidth));
        row(label("設計方式:"), choice(1274, m_designWay, {kMultiUnitWay, kSingleUnitWay}));
        buttons(ok("確認"), cancel());
    }

    bool ask() { return exec() == OK && !m_style.trimmed().isEmpty() && !m_designWay.isEmpty(); }
};

} // namespace

CFsStylenoDlg::CFsStylenoDlg(bool designMode)
    : Dialog(521, designMode ? "屏風設計與布置" : "屏風款式及其數據管理") {
    const Control styles = list(kStyles, m_styleno)
                               .tabStops({kWayColumn})
                               .lines(10)
                               .width(300)
                               .name("款式")
                               .onChange([this] { protectBuiltIn(); })
                               .onDoubleClick([this] { renameStyle(); });
    columns(column(columns(label("款式").width(kWayColumn), label("設計方式")), styles),
            column(button(1010, "增加", [this] { addStyle(); }),
                   button(kRename, "修改", [this] { renameStyle(); }),
                   button(kDelete, "刪除", [this] { deleteStyle(); }),
                   button(1285, "款式參數...", [this] { editSizes(); })));
    buttons(ok(designMode ? "開始設計..." : "確認"), cancel(), help(kSection));
}

void CFsStylenoDlg::onInit() {
    lines = linesAtStart = kStyleFile.read();
    for (const QString& line : lines)
        addRow(kStyles, styleRow(tabbedFields(line)[0], tabbedFields(line)[1]));
    kiv_R(kSection, "m_styleno", m_styleno);
    select(m_styleno.isEmpty() ? 0 : findRowBeginning(kStyles, m_styleno));
}

void CFsStylenoDlg::onOk() {
    if (lines != linesAtStart && kStyleFile.exists() && !kStyleFile.write(lines, linesAtStart))
        return;
    Dialog::onOk();
    kiv_W(kSection, "m_styleno", m_styleno);
}

void CFsStylenoDlg::addStyle() {
    CFsStylenoDataDlg dialog;
    if (!dialog.ask())
        return;
    const QString name = dialog.m_style.trimmed();
    for (int row = 0; row < lines.size(); ++row)
        if (tabbedFields(lines[row]).first() == name)
            return select(row);
    lines << MakeStyleLine(name, dialog.m_designWay);
    select(addRow(kStyles, styleRow(name, dialog.m_designWay)));
}

void CFsStylenoDlg::renameStyle() {
    const int row = index(kStyles);
    if (row < 0 || !isEnabled(kRename))
        return;
    CFsStylenoDataDlg dialog;
    dialog.m_style = tabbedFields(lines[row])[0];
    dialog.m_designWay = tabbedFields(lines[row])[1];
    if (!dialog.ask())
        return;
    if (const int other = findRowBeginning(kStyles, dialog.m_style); other >= 0 && other != row)
        return select(other);
    readSizes(dialog.m_style, lines[row]);
    lines[row] = MakeStyleLine(dialog.m_style, dialog.m_designWay);
    setRowText(kStyles, row, styleRow(dialog.m_style, dialog.m_designWay));
    select(row);
}

void CFsStylenoDlg::deleteStyle() {
    if (const int row = rowToDelete(*this, kStyles); row >= 0) {
        lines.removeAt(row);
        deleteRow(*this, kStyles, row, ThenSelect::Previous);
        protectBuiltIn();
    }
}

void CFsStylenoDlg::editSizes() {
    const int row = index(kStyles);
    if (row < 0)
        return;
    const QStringList fields = tabbedFields(lines[row]);
    const QString &name = fields[0], &way = fields[1];
    readSizes(name, lines[row]);
    if (name == kRegularSeries ? editStyleSizes(regular) : editStyleSizes(general))
        lines[row] = MakeStyleLine(name, way);
}

void CFsStylenoDlg::select(int row) {
    setIndex(kStyles, row);
    protectBuiltIn();
}

void CFsStylenoDlg::protectBuiltIn() {
    for (const int button : {kRename, kDelete})
        enable(button, !isBuiltIn(text(kStyles)));
}

void CFsStylenoDlg::readSizes(const QString& name, const QString& line) {
    if (name == kRegularSeries) {
        regular.FromLine(line);
        return;
    }
    general.sideAllow = 0; // an older line has none, and mustn't get another style's
    general.FromLine(line);
}

QString CFsStylenoDlg::MakeStyleLine(const QString& name, const QString& way) const {
    return name == kRegularSeries ? regular.ToLine(name, way) : general.ToLine(name, way);
}
