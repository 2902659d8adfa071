#include "kivadd/shell/system_parameters.h"

#include "kivadd/shell/record_file.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/dialog.h"

#include <variant>
#include <vector>

namespace {

struct Parameter {
    const char* key;
    std::variant<double tagParamSet::*, bool tagParamSet::*, int tagParamSet::*> field;
};

struct Section {
    const char* title;
    std::vector<Parameter> parameters;
};

} // namespace

#define KEY(name)                                                                                            \
    { #name, &tagParamSet::name }

// The file, from top to bottom.
static const std::vector<Section>& sections() {
    static const std::vector<Section> all = {
        {"%%BdTolPage%%",
         {KEY(BdLtol), KEY(BdWtol), KEY(SkinLtol), KEY(SkinWtol), KEY(CubeLtol), KEY(CubeWtol), KEY(CubeHtol),
          KEY(LineLtol), KEY(LineWtol), KEY(LineHtol)}},
        {"%%CabPage%%",
         {KEY(Cabasse_Fix), KEY(Cabasse_Autohole), KEY(Cabasse_ModSize), KEY(Cab_Group), KEY(Cab_Simple)}},
        {"%%BoardStaticsPage%%",
         {KEY(BdCodeSort), KEY(BdCodeUnion), KEY(BdNameSort), KEY(BdNameUnion), KEY(BdSpecsSort),
          KEY(BdSpecsUnion), KEY(AskForSelect2D)}},
        {"%%BdSpecsPage%%", {KEY(AllBdSpecsType)}},
        {"%%OtherPage%%",
         {KEY(Dynamic_Select), KEY(ShowTip), KEY(Move_Follow), KEY(Dist_Follow), KEY(FaceFix_Follow),
          KEY(Justify_Follow), KEY(EdgeNo_Size), KEY(Arrow_Size), KEY(Assemble_Ratio), KEY(Dwg2d), KEY(Fs2d),
          KEY(m_bHwSimple)}},
    };
    return all;
}

#undef KEY

tagParamSet& systemParameters() {
    static tagParamSet live;
    return live;
}

void kiv_GetParamSetData(tagParamSet& parameters) { parameters = systemParameters(); }

static void setValue(double& value, const QString& text) { value = leadingNumber(text); }
static void setValue(int& value, const QString& text) { value = leadingInteger(text); }
static void setValue(bool& value, const QString& text) { value = leadingInteger(text) != 0; }

// What another release has written besides is passed over.
static void readLine(const QString& line, tagParamSet& into) {
    QStringList parts;
    kiv_StringDivide(line, '=', parts);
    if (parts.size() != 2)
        return;
    for (const Section& section : sections()) {
        for (const auto& [key, field] : section.parameters) {
            if (line.indexOf(key) > 0) // the key stands in quotes
                return std::visit([&](auto member) { setValue(into.*member, parts[1]); }, field);
        }
    }
}

static QString textOf(double value) { return kiv_FtoS(value, 1); }
static QString textOf(int value) { return QString::number(value); }

static QStringList linesOf(const tagParamSet& parameters) {
    QStringList lines;
    for (const Section& section : sections()) {
        lines += section.title;
        for (const auto& [key, field] : section.parameters) {
            const QString value = std::visit([&](auto member) { return textOf(parameters.*member); }, field);
            lines += QString("\"%1\"=%2").arg(key, value);
        }
    }
    return lines;
}

static QStringList tidied(const QStringList& lines) {
    tagParamSet parameters;
    for (const QString& line : lines)
        readLine(line, parameters);
    return linesOf(parameters);
}

static const RecordFile parameterFile{
    .name = "KivParaSet.dat",
    .isRecord = [](const QString& line) { return line.startsWith("%%") || line.contains('='); },
    .mayBeEmpty = true,
    .keyOf = [](const QString& line) { return line.section('=', 0, 0); },
    .tidied = tidied};

void readSystemParameters() {
    if (parameterFile.exists())
        for (const QString& line : parameterFile.read())
            readLine(line, systemParameters());
    Dialog::setTipsShown(systemParameters().ShowTip);
}

void changeSystemParameters(const tagParamSet& parameters) {
    const QStringList atStart = linesOf(systemParameters());
    systemParameters() = parameters;
    Dialog::setTipsShown(parameters.ShowTip);
    parameterFile.write(linesOf(parameters), atStart);
}
