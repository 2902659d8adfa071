// The three jobs of the samples, step by step: what a step costs with ten of the piece in one drawing,
// against one. A step on all may cost ten times as much, a step on one no more than alone.
//     bench/jobs_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "platform/editor/paths.h"
#include "tests/kivedit/carcass.h"

#include <QDir>
#include <QFile>

namespace {

constexpr int kPieces = 10;
// The most that a step should cost among them. The clock leaves them room, since one piece fits the
// processor's cache and ten don't; a search through the drawing for each part would cost 100 times as much.
constexpr double kAll = 25, kOne = 2;

struct Step {
    QString name;
    QString script = {}; // empty: what the sample says from this command to its next
};

struct Job {
    QString sample;
    QString afterPiece; // the command with which the sample goes on when the piece is finished
    QString afterParts; // and when its parts are drawn
    std::vector<Step> onOne, onAll;
};

const Job kWardrobe = {
    "wardrobe",
    "SAVEAS",
    "AutoNo",
    {{"a shelf, and its undo", "shelf\n$7\n$2\n$6\n[橫擱板] OK\n$11\n200\nU"},
     {"a door opened and shut", "openBd\n$12\n-90\n<esc>\ncloseBd\n$12\n<esc>"},
     {"a drawer opened and shut", "OpenDrawer\n$15\n0,-300\n<enter>\nCloseDrawer\n$15\n<enter>"}},
    {{"DetailTable"}, {"PriceList"}, {"MatList"}, {"BdProcedure"}}};

// Plan and quotation are made from the project, which is one of the ten.
const Job kKitchen = {
    "kitchen",
    "CabinetDrawing",
    "BoardNameCode",
    {{"RebuildCab", "RebuildCab\n[櫥柜設計] 項目列表=林宅 項目中的櫥柜:1 1219\n[吊柜] OK\n[櫥柜] OK\nU"},
     {"CabinetDrawing"},
     {"CabQuo"}},
    {{"DetailTable"}}};

const Job kOffice = {
    "office",
    "SAVEAS",
    "SAVEAS",
    {},
    {{"CreateQuoReport",
      "CreateQuoReport\nall\n[家具統計] 樓層=二樓 區域=辦公區 OK\n[message?] no\n[屏風報價選項] 按塊報價 OK\n"
      "[135] OK\n[區域統計完成] 輸出報價數據\n[報價數據輸出] 輸出到excel\n[file] quotation\n[message?] yes\n"
      "[報價數據輸出] Cancel"},
     {"DetailTable"}}};

// On all parts of any piece. From AutoNo on, no two rows of a list are alike.
const std::vector<Step> kCommonSteps = {
    {"CHK_interfere", "CHK_interfere\nall"},
    {"CheckFix", "CheckFix\nall"},
    {"CheckMat", "CheckMat\nall"},
    {"Assemble", "Assemble\nall\nall\n[message?] yes"},
    {"AsmRestore", "AsmRestore\nall"},
    {"undo of AsmRestore", "U"},
    {"redo of AsmRestore", "REDO"},
    {"AutoNo", "AutoNo\nall\n[零件自動編號] OK"},
    {"undo of AutoNo", "U"},
    {"redo of AutoNo", "REDO"},
};

class Sample {
public:
    explicit Sample(const QString& name) {
        QFile file(dataFolder() + "/../samples/" + name + ".kiv");
        if (!file.open(QIODevice::ReadOnly))
            qFatal("no sample %s", qPrintable(file.fileName()));
        lines = QString(file.readAll()).split('\n');
    }

    QString before(const QString& command) const { return lines.first(lines.indexOf(command)).join('\n'); }
    QString command(const QString& name) const {
        const QStringList names = commandNames(), rest = lines.mid(lines.indexOf(name));
        const auto next = std::find_if(rest.begin() + 1, rest.end(),
                                       [&](const QString& line) { return names.contains(line); });
        return rest.first(next - rest.begin()).join('\n');
    }

private:
    QStringList lines;
};

// With so many pieces in a row: of each step, and of drawing one more in front.
std::vector<double> costsAmong(int pieces, const std::vector<Step>& steps, const QString& parts) {
    run("OPEN\npiece.dxf");
    const QString piece = picks(AcDbDatabase::working().entities()).replace('\n', ' ');
    for (int i = 1; i < pieces; ++i)
        run("COPY\n" + piece + QString("\n0,0\n%1,0").arg(i * 10000));
    run("SAVEAS\npieces.dxf\n[message?] yes\nOPEN\npieces.dxf");
    std::vector<double> least(steps.size(), HUGE_VAL);
    for (int round = 0; round < 3; ++round) {
        for (size_t i = 0; i < steps.size(); ++i)
            least[i] = std::min(least[i], costOf([&] { run(steps[i].script); }, 1));
    }
    run("MOVE\nall\n0,0\n0,10000\nSAVE\nOPEN\npieces.dxf");
    least.push_back(costOf([&] { run(parts); }, 2));
    return least;
}

void addJob(const Job& job) {
    const Sample sample(job.sample);
    std::vector<Step> steps = job.onOne;
    steps.insert(steps.end(), kCommonSteps.begin(), kCommonSteps.end());
    steps.insert(steps.end(), job.onAll.begin(), job.onAll.end());
    steps.push_back({"SAVEAS", "SAVEAS\nsaved.dxf\n[message?] yes"});
    steps.push_back({"OPEN", "OPEN\npieces.dxf"});
    for (Step& step : steps) {
        if (step.script.isEmpty())
            step.script = sample.command(step.name);
    }
    run("NEW\n" + sample.before(job.afterPiece) + "\nSAVEAS\npiece.dxf");
    const QString parts = sample.before(job.afterParts);
    const std::vector<double> one = costsAmong(1, steps, parts), ten = costsAmong(kPieces, steps, parts);
    steps.push_back({"one more " + job.sample});
    for (size_t i = 0; i < steps.size(); ++i) {
        const bool onOne = i < job.onOne.size() || i + 1 == steps.size();
        addTarget(qPrintable(job.sample + ": " + steps[i].name), onOne ? kOne : kAll,
                  [costs = Costs{ten[i], one[i]}] { return costs; });
    }
}

} // namespace

void addTargets() {
    QDir::setCurrent(installRoot()); // the drawings and workbooks go with it
    for (const Job& job : {kWardrobe, kKitchen, kOffice})
        addJob(job);
}
