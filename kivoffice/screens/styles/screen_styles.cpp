#include "kivoffice/screens/styles/screen_styles.h"

#include "kivadd/shell/texts.h"

#include <variant>

namespace {

constexpr int kFirstSizeField = 2;

// The sizes in the order of their fields.
template <class Style> using SizeFields = std::vector<std::variant<double Style::*, int Style::*>>;

using Regular = tagFS_RegStyleData;
const SizeFields<Regular> kRegularFields = {
    &Regular::kickH,          &Regular::stripFlag,    &Regular::glassFrameThick,
    &Regular::connectorThick, &Regular::topEdgeThick, &Regular::topEdgeStyle,
    &Regular::arcDiv,         &Regular::thick,        &Regular::footH};

using General = tagFS_StyleData;
const SizeFields<General> kGeneralFields = {
    &General::kickH,    &General::topEdgeThick,    &General::topEdgeStyle, &General::arcDiv,
    &General::thick,    &General::panelGap,        &General::footH,        &General::topAlThick,
    &General::twoSided, &General::glassFrameThick, &General::glassGroove,  &General::glassPerLevel,
    &General::sideAllow};

void readSize(double& size, const QString& text) { size = leadingNumber(text); }
void readSize(int& size, const QString& text) { size = leadingInteger(text); }

template <class Style>
void readSizes(Style& style, const SizeFields<Style>& sizes, const QStringList& texts) {
    for (qsizetype i = 0; i < std::min<qsizetype>(sizes.size(), texts.size()); ++i)
        std::visit([&](auto size) { readSize(style.*size, texts[i]); }, sizes[i]);
}

template <class Style>
QString styleLine(const Style& style, const SizeFields<Style>& sizes, QStringList fields) {
    for (const auto& field : sizes)
        fields << std::visit([&](auto size) { return kiv_FtoS(style.*size, 1); }, field);
    return fields.join('\t');
}

QStringList linesOfWay(const QString& way) {
    QStringList lines = kStyleFile.read();
    lines.removeIf([&](const QString& line) { return tabbedFields(line)[1] != way; });
    return lines;
}

template <class Style> std::optional<Style> firstStyle(const QString& name, const QString& way) {
    for (const QString& line : linesOfWay(way))
        if (Style style; sameText(tabbedFields(line).first(), name) && style.FromLine(line))
            return style;
    return {};
}

} // namespace

QStringList tabbedFields(const QString& line) {
    QStringList fields;
    kiv_StringSepreate(line, "\t", fields);
    // An older release left tabs in a style's name.
    if (const auto way = std::max(fields.indexOf(kMultiUnitWay), fields.indexOf(kSingleUnitWay)); way > 1)
        fields = QStringList{fields.first(way).join(' ')} + fields.mid(way);
    return fields;
}

bool tagFS_RegStyleData::FromLine(const QString& line) {
    const QStringList texts = tabbedFields(line).mid(kFirstSizeField);
    if (std::ssize(texts) != std::ssize(kRegularFields))
        return false;
    readSizes(*this, kRegularFields, texts);
    return true;
}

bool tagFS_StyleData::FromLine(const QString& line) {
    const QStringList texts = tabbedFields(line).mid(kFirstSizeField);
    if (std::ssize(texts) < std::ssize(kGeneralFields) - 1)
        return false;
    readSizes(*this, kGeneralFields, texts);
    return true;
}

QString tagFS_RegStyleData::ToLine(const QString& name, const QString& way) const {
    return styleLine(*this, kRegularFields, {name, way});
}

QString tagFS_StyleData::ToLine(const QString& name, const QString& way) const {
    return styleLine(*this, kGeneralFields, {name, way});
}

std::optional<tagFS_RegStyleData> findRegularStyle(const QString& name) {
    return firstStyle<tagFS_RegStyleData>(name, kMultiUnitWay);
}

std::optional<tagFS_StyleData> findStyle(const QString& name, const QString& way) {
    return firstStyle<tagFS_StyleData>(name, way);
}

QStringList singleUnitStyles() {
    QStringList names;
    for (const QString& line : linesOfWay(kSingleUnitWay))
        names << tabbedFields(line).first();
    return names;
}
