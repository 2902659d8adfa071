/*
 * Converts the user's schemes between the file's lines, one for each step, and the structures that
 * the dialogs work on. schemesIn and linesOf are each other's way back, and both take the order of
 * the fields from kStepFields, which also gives the widths. Size forms and conditions stay texts
 * in a step and become enum values by their place in the name lists.
 */
#include "kivedit/processes/schemes.h"

#include "kivadd/shell/record_file.h"
#include "kivadd/shell/texts.h"

namespace {

// A line is the scheme's name and then these, each followed by '^'.
constexpr struct {
    QString tagOneProcData::*text;
    int longest;
} kStepFields[] = {
    {&tagOneProcData::name, 29},         {&tagOneProcData::type, 19},
    {&tagOneProcData::standardName, 29}, {&tagOneProcData::sizeForm, 29},
    {&tagOneProcData::size, 29},         {&tagOneProcData::material, 59},
    {&tagOneProcData::requirement, 299}, {&tagOneProcData::condition, 29},
};

QStringList partsOfStep(const QString& line) {
    QStringList parts;
    kiv_StringDivide(line, '^', parts);
    // The name and eight fields make nine parts. Any other number gives an empty list, which
    // isRecord takes as a refusal.
    return parts.size() == 1 + std::ssize(kStepFields) ? parts : QStringList();
}

std::vector<tagProcData> schemesIn(const QStringList& lines) {
    std::vector<tagProcData> schemes;
    for (const QString& line : lines) {
        QStringList parts = partsOfStep(line);
        // takeFirst needs a list that isn't empty, so the lines given to schemesIn must be ones
        // that isRecord accepts.
        const QString name = parts.takeFirst().left(kLongestSchemeName);
        // Only neighbouring lines are grouped: names A, A, B, A give three schemes, A, B and A.
        // The name is cut before it is compared, as the stored one was.
        if (schemes.empty() || !sameText(schemes.back().name, name))
            schemes.push_back({name});
        tagOneProcData& step = schemes.back().steps.emplace_back();
        for (const auto& field : kStepFields)
            step.*field.text = parts.takeFirst();
        step.fitToFile();
    }
    return schemes;
}

QStringList linesOf(const std::vector<tagProcData>& schemes) {
    QStringList lines;
    for (const tagProcData& scheme : schemes) {
        for (const tagOneProcData& step : scheme.steps) {
            lines << scheme.name + '^';
            for (const auto& field : kStepFields)
                lines.last() += step.*field.text + '^';
        }
    }
    return lines;
}

const RecordFile kSchemesFile{.name = "ProcMode.Dat",
                              .header = "Processs Mode DataVersion = 1",
                              .isRecord = [](const QString& line) { return !partsOfStep(line).isEmpty(); },
                              .keyOf = [](const QString& line) { return line.section('^', 0, 0); },
                              .tidied = [](const QStringList& lines) { return linesOf(schemesIn(lines)); }};

} // namespace

const QStringList& sizeFormNames() {
    // These texts are what the file holds, so a changed text makes the steps already saved
    // Unknown. The order must stay that of SizeForm.
    static const QStringList names = {"人造板淨尺寸", "人造板毛料尺寸", "封邊后的毛料尺寸",
                                      "規格尺寸",     "公式尺寸",       "直接給定尺寸"};
    return names;
}

const QStringList& stepConditionNames() {
    static const QStringList names = {"無條件", "有空心骨架",       "有封邊", "有封邊木方", "有封邊線條",
                                      "有面材", "人造板至少有兩層", "有開孔", "有銑槽"};
    return names;
}

bool tagOneProcData::isStandard() const { return type == kStandardStep; }
// indexOf gives -1 for a text that isn't in the list, and that is the value of Unknown. The text
// at index 4 gives Formula.
SizeForm tagOneProcData::form() const { return SizeForm(sizeFormNames().indexOf(sizeForm)); }
StepCondition tagOneProcData::needs() const { return StepCondition(stepConditionNames().indexOf(condition)); }

std::vector<double> tagOneProcData::allowances() const {
    QStringList parts;
    kiv_StringDivide(size, '*', parts);
    // "20*10*0" gives 20, 10 and 0, and "20*10" gives nothing. The form isn't looked at: a given
    // size with two '*' would pass too, so form() has to be asked first.
    if (parts.size() != 3)
        return {};
    return {leadingNumber(parts[0]), leadingNumber(parts[1]), leadingNumber(parts[2])};
}

void tagOneProcData::fitToFile() {
    // Trimmed before it is cut, so that leading spaces don't use up the width.
    for (const auto& field : kStepFields)
        this->*field.text = (this->*field.text).trimmed().left(field.longest);
}

void ReadProcModes(std::vector<tagProcData>& schemes) { schemes = schemesIn(kSchemesFile.read()); }

bool WriteProcModes(const std::vector<tagProcData>& schemes, const std::vector<tagProcData>& atStart) {
    return kSchemesFile.write(linesOf(schemes), linesOf(atStart));
}

// Joins the steps in the order of the schemes. A name without a scheme gives an empty list.
std::vector<tagOneProcData> stepsOfScheme(const std::vector<tagProcData>& schemes, const QString& name) {
    std::vector<tagOneProcData> steps;
    for (const tagProcData& scheme : schemes)
        if (sameText(scheme.name, name))
            steps.insert(steps.end(), scheme.steps.begin(), scheme.steps.end());
    return steps;
}
