// UniteDim: a chain of linear dimensions becomes one that spans them all.

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/database.h"
#include "platform/drawing/rotated_dimension.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <algorithm>

namespace {

// Other programs round what they write into a file.
constexpr AcGeTol kAsWritten{1e-5, 1e-6};

struct Span {
    AcDbObjectId dimension;
    AcGePoint3d from, to, onDimensionLine;
};

// Of the aligned and rotated dimensions among the entities.
std::vector<Span> spansOf(const AcDbObjectIdArray& entities) {
    std::vector<Span> spans;
    for (AcDbObjectId id : entities) {
        if (const AcDbObjectPointer<AcDbRotatedDimension> rotated(id); rotated)
            spans.push_back({id, rotated->xLine1Point, rotated->measuredEnd(), rotated->dimLinePoint});
        else if (const AcDbObjectPointer<AcDbAlignedDimension> aligned(id); aligned)
            spans.push_back({id, aligned->xLine1Point, aligned->xLine2Point, aligned->dimLinePoint});
    }
    return spans;
}

// Where a span begins and ends along a line.
using Stretch = std::pair<double, double>;

std::vector<Stretch> sortedStretches(const std::vector<Span>& spans, const AcGePoint3d& origin,
                                     const AcGeVector3d& along) {
    std::vector<Stretch> stretches;
    for (const Span& span : spans)
        stretches.push_back(
            std::minmax({(span.from - origin).dotProduct(along), (span.to - origin).dotProduct(along)}));
    std::ranges::sort(stretches);
    return stretches;
}

bool reachesInto(const Stretch& earlier, const Stretch& later) {
    return earlier.second > later.first + kAsWritten.equalPoint;
}

void merge(const std::vector<Span>& spans) {
    const Span& first = spans.front();
    const AcGeVector3d along = (first.to - first.from).normal();
    const auto isParallel = [&](const Span& span) {
        return (span.to - span.from).isParallelTo(along, kAsWritten);
    };
    if (!std::ranges::all_of(spans, isParallel))
        return acedAlert("所選擇的尺寸線不平行！");
    const std::vector<Stretch> stretches = sortedStretches(spans, first.from, along);
    if (std::ranges::adjacent_find(stretches, reachesInto) != stretches.end())
        return acedAlert("所選擇的尺寸線有重疊！");

    const double start = stretches.front().first, end = stretches.back().second;
    const AcDbDatabase& drawing = AcDbDatabase::working();
    const AcDbObjectId whole = kiv_CreateLinearDimension(
        first.from + along * start, first.from + along * end, first.onDimensionLine, kiv_FtoS(end - start, 1),
        drawing.currentLayer(), drawing.currentDimensionStyle());
    if (whole.isNull())
        return acedAlert("所選擇的實體不能進行合并！");
    for (Span span : spans)
        kiv_DeleteObj(span.dimension);
}

} // namespace

void cmd_UniteDim() {
    const CCadCommandStart command;
    AcDbObjectIdArray picked;
    if (acedSSGet("\n選擇要合并的尺寸線(第一條選擇的尺寸線將作為基准):", "不要合并的尺寸線:",
                  {.types = {"DIMENSION"}}, picked) != RTNORM)
        return;
    if (const std::vector<Span> spans = spansOf(picked); spans.size() > 1)
        merge(spans);
}
