/*
 * Turns a board into the comma-separated lines of a process sheet. A BoardSteps object works out
 * the sizes and the counted bands once, then its add methods append to lines in the order in which
 * they are called. The standard sheet follows a fixed course of work from cutting to trial
 * assembly; a scheme sheet starts with a line for the board and then goes through the given steps,
 * leaving out those whose condition the board does not meet.
 */
#include "kivedit/processes/board_steps.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/hand_off.h"
#include "kivadd/shell/system_parameters.h"
#include "kivedit/reports/steps/board_sizes.h"

namespace {

QString trimmedText(const tagBdMaterial& material) { return materialText(material).trimmed(); }

// The board with its bands on, before they are trimmed flush.
BoardSize bandedRoughSize(FurnitureBoard& board) {
    double widths[4];
    tagEdgeMat bands[4];
    board.GetFourSealMatAndWidth(widths[0], widths[1], widths[2], widths[3], bands[0], bands[1], bands[2],
                                 bands[3]);
    const tagParamSet& allowed = systemParameters();
    // Edges count from 1. An edge without a band adds nothing; otherwise wood and tape have their
    // own allowance. Edges 2 and 4 lengthen the board, 1 and 3 widen it: with tape all round and a
    // LineHtol of 2, a 600 by 400 board becomes 604 by 404.
    const auto excess = [&](int edge) {
        return widths[edge - 1] <= 0              ? 0
               : bands[edge - 1].IsEdgeWoodCube() ? allowed.CubeHtol
                                                  : allowed.LineHtol;
    };
    return {board.L + excess(2) + excess(4), board.W + excess(1) + excess(3), board.H};
}

class BoardSteps {
public:
    // Sizes and bands are taken here and kept, so the board must not change while the object is in
    // use. It is held by reference and has to outlive the object.
    BoardSteps(FurnitureBoard& board, int number, int count)
        : board(board), number(number), count(count), sizes(board, BoardSizes::AsDrawn),
          bands(countedBands(board)), bandedRough(bandedRoughSize(board)) {}

    void addStandardSteps();
    void addBoardLine() { addLine(heading(), {}, sizes.overall.text(), 1); }
    void addStep(const tagOneProcData& step);

    QStringList lines;

private:
    bool has(StepCondition condition) const;
    QString sizeFor(const tagOneProcData& step) const;

    void addCutting();
    void addPressing();
    void addBanding();
    void addFacing();
    void addStrips();

    QStringList heading() const { return {QString::number(number), board.GetName(), board.GetPartNo()}; }
    void addLine(QStringList heading, const QString& step, const QString& size, int perBoard,
                 const QString& material = {}, const QString& requirement = {}) {
        // Short headings are filled up with empty fields, so the step stays in the fourth column.
        // A perBoard of 0 leaves the quantity blank; 5 boards with 2 pieces each give 10.
        heading.resize(3);
        const QString quantity = perBoard ? QString::number(count * perBoard) : QString();
        lines << commaLine(heading << step << size << quantity << material << requirement << QString());
    }
    void addWork(const QString& step, const BoardSize& size) { addLine({}, step, size.text(), 1); }

    FurnitureBoard& board;
    const int number, count;
    const BoardSizes sizes;
    const std::vector<CountedBand> bands;
    const BoardSize bandedRough;
};

// Tells whether the board needs a step with this condition. An unknown condition counts as not
// met, so its step is left out.
bool BoardSteps::has(StepCondition condition) const {
    const auto isWood = [](const CountedBand& band) { return band.material.IsEdgeWoodCube(); };
    switch (condition) {
    case StepCondition::Always:
        return true;
    case StepCondition::Frame:
        return board.IsFrameBoard();
    case StepCondition::Banded:
        return !bands.empty();
    case StepCondition::WoodBanded:
        return std::ranges::any_of(bands, isWood);
    case StepCondition::StripBanded:
        // all_of is true for an empty list, so a board without bands is not strip banded. A board
        // with both kinds of band meets this condition and WoodBanded.
        return !std::ranges::all_of(bands, isWood);
    case StepCondition::Faced:
        return !sizes.faceLayers.empty();
    case StepCondition::Layered:
        return std::ranges::count_if(board.boardMats, &tagBoardMat::IsBoardMat) >= 2;
    case StepCondition::Caves:
        return board.HaveCave();
    case StepCondition::MillCaves:
        return board.HaveMillCave();
    case StepCondition::Unknown:
        break;
    }
    return false;
}

void BoardSteps::addStandardSteps() {
    const bool woodBanded = has(StepCondition::WoodBanded);
    // Cutting has to come first, because it puts the heading on the line that it finds to be the
    // first of the sheet.
    addCutting();
    addPressing();
    addWork("一次精截", sizes.net);
    addBanding();
    addWork("修邊", bandedRough);
    addWork("砂光", bandedRough);
    addFacing();
    // A wood band or a facing is put on oversize, so the board is cut a second time, now to its
    // overall size.
    if (woodBanded || has(StepCondition::Faced))
        addWork("二次精截", sizes.overall);
    addLine({}, "鑽孔", sizes.overall.text(), 1, {}, "按圖加工");
    if (woodBanded)
        addWork("鏤邊", sizes.overall);
    addLine({}, "試裝", {}, 0);
}

void BoardSteps::addCutting() {
    for (const auto& [layer, times] : sizes.baseLayers) {
        // Must be asked before addLine fills the list. The first layer carries number, name, code
        // and step; the further layers repeat just the code.
        const bool first = lines.isEmpty();
        addLine(first ? heading() : QStringList{"", "", board.GetPartNo()}, first ? kCutting : "",
                sizes.baseRoughText(layer), times, trimmedText(layer));
    }
}

void BoardSteps::addPressing() {
    // The frame is tested first: a frame board with two or more board layers gets the strips and
    // the nailed pressing, not the plain one.
    if (has(StepCondition::Frame)) {
        addStrips();
        addWork("釘架冷壓", sizes.rough());
    } else if (has(StepCondition::Layered)) {
        addWork("冷壓", sizes.rough());
    }
}

void BoardSteps::addStrips() {
    for (const CountedStrip& strip : sizes.strips)
        addLine({}, {}, strip.size.text(), strip.count, strip.material);
}

void BoardSteps::addBanding() {
    QString step = kCutting;
    // exchange hands the step name to the first line and leaves an empty text for the following
    // ones.
    for (const CountedBand& band : bands)
        addLine({}, std::exchange(step, {}), band.size, band.count, trimmedText(band.material));
    if (has(StepCondition::Banded))
        addWork(has(StepCondition::WoodBanded) ? "鑲木方封邊" : "封邊", bandedRough);
}

void BoardSteps::addFacing() {
    QString step = kCutting;
    for (const auto& [layer, times] : sizes.faceLayers)
        addLine({}, std::exchange(step, {}), sizes.faceRoughText(layer), times, trimmedText(layer));
    if (has(StepCondition::Faced))
        addWork("熱壓", bandedRough);
}

// A step that is not standard gives one line with its own material and requirement. Standard
// cutting is spread over one line for each base layer, followed by the strips of a frame.
void BoardSteps::addStep(const tagOneProcData& step) {
    if (!has(step.needs()))
        return;
    if (!step.isStandard()) {
        addLine({}, step.name, sizeFor(step), 1, step.material, step.requirement);
    } else if (step.standardName == kCutting) {
        for (const auto& [layer, times] : sizes.baseLayers)
            addLine({}, step.name, sizes.baseRoughText(layer), times, trimmedText(layer), step.requirement);
        addStrips();
    }
}

QString BoardSteps::sizeFor(const tagOneProcData& step) const {
    switch (step.form()) {
    case SizeForm::Net:
        return sizes.net.text();
    case SizeForm::Rough:
        return sizes.rough().text();
    case SizeForm::BandedRough:
        return bandedRough.text();
    case SizeForm::Overall:
        return sizes.overall.text();
    case SizeForm::Given:
        return step.size;
    case SizeForm::Formula:
        // Three allowances are added to length, width and thickness: 10, 10 and 0 make 610 by 410
        // by 18 of a 600 by 400 by 18 board. An empty list leaves the size blank.
        if (const std::vector<double> more = step.allowances(); !more.empty())
            return BoardSize{board.L + more[0], board.W + more[1], board.H + more[2]}.text();
        break;
    case SizeForm::Unknown:
        break;
    }
    return {};
}

} // namespace

QStringList standardStepLines(FurnitureBoard& board, int number, int count) {
    BoardSteps sheet(board, number, count);
    sheet.addStandardSteps();
    return sheet.lines;
}

QStringList schemeStepLines(FurnitureBoard& board, int number, int count,
                            const std::vector<tagOneProcData>& steps) {
    BoardSteps sheet(board, number, count);
    // The steps of a scheme carry no heading, so the board gets a line of its own, with its
    // overall size and the count.
    sheet.addBoardLine();
    for (const tagOneProcData& step : steps)
        sheet.addStep(step);
    return sheet.lines;
}
