#include "kivcabinet/editor/board_details.h"

#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/model/help_button.h"
#include "platform/dialogs/messages.h"

namespace {

struct Detail {
    double CabBoardDetail::*value;
    const char* key;
    int edit;
    const char* label;
};

constexpr Detail kDetails[] = {
    {&CabBoardDetail::dingban, "dingban", 1012, "台面"},
    {&CabBoardDetail::pangban, "pangban", 1014, "側板"},
    {&CabBoardDetail::diban, "diban", 1013, "底板"},
    {&CabBoardDetail::menban, "menban", 1016, "門板"},
    {&CabBoardDetail::beiban, "beiban", 1015, "背板"},
    {&CabBoardDetail::wangban, "wangban", 1017, "望板"},
    {&CabBoardDetail::jiegouban, "jiegouban", 1018, "柜結構板"},
    {&CabBoardDetail::anzhuangban, "anzhuangban", 1019, "門安裝板"},
    {&CabBoardDetail::jgbWidth, "jgbWidth", 1069, "結構板深度"},
    {&CabBoardDetail::swbHeight, "swbHeight", 1070, "擋水板高度"},
    {&CabBoardDetail::tjbIndent, "tjbIndent", 1071, "踢腳板縮進"},
    {&CabBoardDetail::beibanIn, "beibanIn", 1072, "背板嵌入深度"},
    {&CabBoardDetail::DoorMargin, "DoorMargin", 1073, "門板間的間隙"},
    {&CabBoardDetail::tjbToG, "tjbToG", 1074, "踢腳板到地面間隙"},
    {&CabBoardDetail::SpaceInSegs, "SpaceInSegs", 1075, "地柜兩段間的空隙寬度"},
};

constexpr int kThicknesses = 8;

// What doesn't fit together, by the edit where it can be mended.
struct Misfit {
    QString reason;
    int edit = 0;
};

Misfit misfitOf(const CabBoardDetail& details, bool hasGroundCorner) {
    if (hasGroundCorner && details.SpaceInSegs < details.jiegouban)
        return {"地柜兩段間的空隙寬度不能小于柜結構板的厚度", 1075};
    if (details.beibanIn > std::min(details.pangban, details.diban))
        return {"背板嵌入深度不能大于側板和底板的厚度", 1072};
    return {};
}

Remembered remembered(CabBoardDetail& details) {
    std::vector<StoredValue> values;
    for (const Detail& detail : kDetails)
        values.emplace_back(detail.key, details.*detail.value);
    return {"CabBoardDetail", std::move(values)};
}

} // namespace

CCabDetailDlg::CCabDetailDlg(CabBoardDetail& details, bool hasGroundCorner)
    : Dialog(109, "櫥柜細部數據"), details(details), hasGroundCorner(hasGroundCorner), typed(details) {
    const auto field = [this](int i) {
        Control value = edit(kDetails[i].edit, typed.*kDetails[i].value).decimals(1).width(80);
        return row(label(kDetails[i].label),
                   i < kThicknesses ? pieceSize(value) : value.range(0, kLargestPiece));
    };
    columns(group("板厚", field(0), field(1), field(2), field(3), field(4), field(5), field(6), field(7)),
            group("其它", field(8), field(9), field(10), field(11), field(12), field(13), field(14)));
    buttons(ok(), cancel(), kitchenHelp(*this, "CCabDetailDlg"));
}

void CCabDetailDlg::onOk() {
    if (!updateData())
        return;
    if (const auto [reason, edit] = misfitOf(typed, hasGroundCorner); edit) {
        messageBox(reason, Buttons::Ok, Icon::Stop);
        return focus(edit);
    }
    details = typed;
    endDialog(OK);
}

QString unbuildable(const CabBoardDetail& details, bool hasGroundCorner) {
    for (int i = 0; i < int(std::size(kDetails)); ++i) {
        const double value = details.*kDetails[i].value;
        if (!(value >= (i < kThicknesses ? kSmallestPiece : 0) && value <= kLargestPiece))
            return QString("%1不能是 %2").arg(kDetails[i].label, kiv_FtoS(value, 1));
    }
    return misfitOf(details, hasGroundCorner).reason;
}

void ReadBoardDetailSettings(CabBoardDetail& details) { remembered(details).read(); }

void WriteBoardDetailSettings(const CabBoardDetail& details) {
    CabBoardDetail written = details;
    remembered(written).write();
}
