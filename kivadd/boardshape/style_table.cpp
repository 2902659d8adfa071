#include "kivadd/boardshape/style_table.h"

#include "kivadd/boardshape/board_styles.h"

#include <algorithm>

namespace {

struct StyleRow {
    Kiv::Board_Style style;
    const char* name; // null for a style that stands only in old drawings
    unsigned lists;
    BoardStyle& (*object)(tagBoardStyleData& data);
    void (*copy)(tagBoardStyleData& to, const tagBoardStyleData& from);
};

template <auto kMember>
constexpr StyleRow row(Kiv::Board_Style style, const char* name = nullptr, unsigned lists = 0) {
    return {style, name, lists, [](tagBoardStyleData& data) -> BoardStyle& { return data.*kMember; },
            [](tagBoardStyleData& to, const tagBoardStyleData& from) { to.*kMember = from.*kMember; }};
}

using enum Kiv::Board_Style;
using Data = tagBoardStyleData;

constexpr unsigned kFronts = kDoors | kDrawerFronts;
constexpr StyleRow kStyleTable[] = {
    row<&Data::rectangle>(Rectangle, "方形", kPlainBoards | kFronts | kTops | kParamBoards),
    row<&Data::circle>(Circle, "圓形", kPlainBoards | kFronts | kTops | kParamBoards),
    row<&Data::filletRect>(FilletRect, "方形四角倒圓", kPlainBoards | kFronts | kTops | kParamBoards),
    row<&Data::bossDesk>(BossDesk, "彎形大班台", kPlainBoards | kTops),
    row<&Data::ellipse>(Ellipse, "橢圓形", kPlainBoards | kFronts | kTops | kParamBoards),
    row<&Data::pillarSide>(PillarSide, "台腳側板", kPlainBoards | kParamBoards),
    row<&Data::handle>(Handle, "帶上摳手", kHandleDoors | kFronts | kParamBoards),
    row<&Data::handleDown>(HandleDown, "帶下摳手", kHandleDoors | kFronts | kParamBoards),
    row<&Data::hwithGlass>(HwithGlass, "帶摳手帶玻璃", kHandleDoors | kDoors | kParamBoards),
    row<&Data::random>(Random, "自定義外形", kPlainBoards | kFronts | kTops),
    row<&Data::randomSect>(RandomSect, "自定義截面形狀", kPlainBoards | kFronts),
    row<&Data::dwg>(Dwg, "調用圖庫"),
    row<&Data::filletRect>(OneRadius),
    row<&Data::random>(OldRandom),
};

const StyleRow* rowOf(Kiv::Board_Style style) {
    const StyleRow* row = std::ranges::find(kStyleTable, style, &StyleRow::style);
    return row == std::end(kStyleTable) ? nullptr : row;
}

} // namespace

bool isIn(unsigned list, Kiv::Board_Style style) {
    const StyleRow* row = rowOf(style);
    return row && row->lists & list;
}

bool hasHandle(Kiv::Board_Style style) { return isIn(kHandleDoors, style); }

QList<Kiv::Board_Style> stylesIn(unsigned lists) {
    QList<Kiv::Board_Style> styles;
    for (const StyleRow& row : kStyleTable) {
        if ((row.lists & lists) == lists)
            styles.push_back(row.style);
    }
    return styles;
}

QStringList styleNames(unsigned lists) {
    QStringList names;
    for (Kiv::Board_Style style : stylesIn(lists))
        names << rowOf(style)->name;
    return names;
}

void kiv_translateStyle(Kiv::Board_Style& style, QString& text, bool toText) {
    const auto matches = [&](const StyleRow& row) {
        return row.name && (toText ? row.style == style : text == QString::fromUtf8(row.name));
    };
    const StyleRow* row = std::ranges::find_if(kStyleTable, matches);
    if (row == std::end(kStyleTable))
        return;
    if (toText)
        text = row->name;
    else
        style = row->style;
}

BoardStyle* tagBoardStyleData::Object(Kiv::Board_Style style) {
    const StyleRow* row = rowOf(style);
    return row ? &row->object(*this) : nullptr;
}

const BoardStyle* tagBoardStyleData::Object(Kiv::Board_Style style) const {
    return const_cast<tagBoardStyleData*>(this)->Object(style);
}

DrawnStyle* tagBoardStyleData::Drawn(Kiv::Board_Style style) {
    return dynamic_cast<DrawnStyle*>(Object(style));
}

void tagBoardStyleData::CopySpecial(Kiv::Board_Style style, const tagBoardStyleData& source) {
    if (const StyleRow* row = rowOf(style); row && row->name)
        row->copy(*this, source);
}

void tagBoardStyleData::ReadDataFromFile() {
    for (const StyleRow& row : kStyleTable)
        row.object(*this).ReadDataFromFile();
}
