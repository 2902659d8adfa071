#include "kivoffice/screens/columns/column_types.h"

#include "kivadd/shell/texts.h"

#include <algorithm>
#include <vector>

namespace {

struct TypeRow {
    FsClmType type;
    QString text;
    ColumnFamily family;
};

std::vector<TypeRow> makeTypeRows() {
    std::vector<TypeRow> rows = {
        {FsClmType::Straight, "直線柱", ColumnFamily::Straight},
        {FsClmType::L, "L形柱", ColumnFamily::L},
        {FsClmType::AngledL, "非90度L形柱", ColumnFamily::AngledL},
        {FsClmType::L120, "120度L形柱", ColumnFamily::AngledL},
        {FsClmType::T, "T形柱", ColumnFamily::T},
        {FsClmType::Star, "星形柱", ColumnFamily::Star},
        {FsClmType::Cross, "十字柱", ColumnFamily::Cross},
        {FsClmType::End, "端柱", ColumnFamily::End},
        {FsClmType::StepTrim, "直線段差收邊", ColumnFamily::End},
        {FsClmType::WallTrim, "牆收邊", ColumnFamily::End},
        {FsClmType::OuterL, "外L形柱", ColumnFamily::L},
        {FsClmType::InnerL, "內L形柱", ColumnFamily::L},
    };
    // Extensions were added over the years, so the numbers of one base type lie in several ranges.
    const struct {
        FsClmType base;
        std::vector<std::pair<int, int>> ranges;
    } extensions[] = {
        {FsClmType::End, {{12, 13}, {49, 58}}},         {FsClmType::WallTrim, {{59, 70}}},
        {FsClmType::Straight, {{14, 15}, {71, 98}}},    {FsClmType::L, {{16, 17}, {23, 32}}},
        {FsClmType::T, {{18, 19}, {22, 22}, {33, 48}}}, {FsClmType::Cross, {{20, 21}}},
    };
    for (const auto& [baseType, ranges] : extensions) {
        const TypeRow base = *std::ranges::find(rows, baseType, &TypeRow::type);
        int count = 0;
        for (const auto& [first, last] : ranges) {
            for (int number = first; number <= last; ++number)
                rows.push_back(
                    {FsClmType(number), base.text + QString("(擴展類型%1)").arg(++count), base.family});
        }
    }
    return rows;
}

const std::vector<TypeRow>& typeRows() {
    static const std::vector<TypeRow> rows = makeTypeRows();
    return rows;
}

TypeRow rowOfType(FsClmType type) {
    const auto row = std::ranges::find(typeRows(), type, &TypeRow::type);
    return row == typeRows().end() ? TypeRow{type, {}, ColumnFamily::None} : *row;
}

} // namespace

QString kiv_GetFsClmStr(FsClmType type) { return rowOfType(type).text; }

FsClmType kiv_GetFsClmType(const QString& text) {
    for (const TypeRow& row : typeRows()) {
        if (sameText(row.text, text))
            return row.type;
    }
    return FsClmType::Unknown;
}

QStringList columnTypeTexts() {
    QStringList texts;
    for (const TypeRow& row : typeRows())
        texts << row.text;
    return texts;
}

ColumnFamily familyOf(FsClmType type) { return rowOfType(type).family; }

int screensJoinedBy(FsClmType type) {
    switch (familyOf(type)) {
    case ColumnFamily::None:
        break;
    case ColumnFamily::End:
        return 1;
    case ColumnFamily::Straight:
    case ColumnFamily::L:
    case ColumnFamily::AngledL:
        return 2;
    case ColumnFamily::T:
    case ColumnFamily::Star:
        return 3;
    case ColumnFamily::Cross:
        return 4;
    }
    return 0;
}
