#include "kivparam/units/hardware_schemes.h"

#include "kivadd/model/board/shape/face_picking.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/accessories/hinge.h"
#include "kivhardware/accessories/shelf_dowel.h"
#include "kivhardware/connectors/bias_connector.h"
#include "kivhardware/connectors/dowel.h"
#include "kivparam/units/expressions.h"
#include "platform/editor/output.h"

#include <algorithm>
#include <numeric>

namespace {

using FittingKind = tagParamUnitHw::HWTYPE;

const QString kEdgeLengthName = QStringLiteral("FixL");

// How far a fitting stands from the one before, or from where the edge begins.
struct Spacing {
    double here = 0;
    double growth = 0; // on an edge that is kLonger
};
constexpr int kLonger = 120; // can be divided in the usual ways

bool sharesTheRest(const tagParamUnitHw& fitting) {
    return !fitting.positionKey.isEmpty() && fitting.rules.empty();
}

// The length of the edge is the last parameter.
std::vector<Spacing> spacingsOf(const tagDimHw& row, const QString& schemeName, const ParamList& parameters) {
    ParamList onLonger = parameters;
    onLonger.back().value += kLonger;
    Spacing rest{parameters.back().value, kLonger};
    std::vector<Spacing> spacings;
    for (const tagParamUnitHw& fitting : row.fittings) {
        Spacing& spacing = spacings.emplace_back(Spacing{fitting.spacing});
        if (sharesTheRest(fitting))
            continue;
        const tagDistRule* rule = firstMatch(fitting.rules, parameters);
        if (!fitting.positionKey.isEmpty() && rule) {
            spacing = {};
            if (const std::optional<double> here = valueOf(parameters, rule->spacing))
                spacing = {*here, *valueOf(onLonger, rule->spacing) - *here};
        } else if (!fitting.positionKey.isEmpty()) {
            acedAlert(
                QString("布置方案為:%1,尺寸方案為:%2 的第%3個五金件:%4 \n"
                        "的布置位置的尺寸條件全部不滿足要求,請檢查一下布置位置規則!")
                    .arg(schemeName, row.name, QString::number(spacings.size()), fitting.label.m_partname));
        }
        rest.here -= spacing.here;
        rest.growth -= spacing.growth;
    }
    const double sharing = std::ranges::count_if(row.fittings, sharesTheRest);
    for (size_t i = 0; i < spacings.size(); ++i) {
        if (sharesTheRest(row.fittings[i]))
            spacings[i] = {rest.here / sharing, rest.growth / sharing};
    }
    return spacings;
}

// Dowels run in line with the bolts of the row's first connector, if it has one.
std::optional<double> connectorOffset(const tagDimHw& row) {
    const auto connector = std::ranges::find(row.fittings, FittingKind::BiasConnector, &tagParamUnitHw::kind);
    if (connector == row.fittings.end())
        return std::nullopt;
    double offset = 0;
    kiv_GetBiasOffset(connector->label, offset);
    return offset;
}

// The edge of the first board along which a scheme's fittings stand.
struct SchemeEdge {
    const ParamUnitHwFix& scheme;
    const AcDbObjectIdArray& boards;
    const Board& first;
    AcGePoint3d start, end;

    double length() const { return start.distanceTo(end); }

    template <class Fitting>
    void placeInRow(const tagHwLabel& item, double position, double growth, auto... offset) const {
        Fitting fitting;
        fitting.measuredFromEnd = scheme.fromEnd;
        if (!fitting.PrePareHWData(item, boards, &first, start, end, scheme.side != 0, position, offset...))
            return;
        // It moves by this fraction of what the edge grows.
        const int whole = int(std::lround(growth)), common = std::gcd(whole, kLonger);
        fitting.FollowRule({RowRule::Measured, kLonger / common, whole / common}, first, length());
        fitting.Place();
    }

    // A hinge measures against the direction of the outline on the door's second and third edge.
    void placeHinge(const tagParamUnitHw& fitting, double position) const {
        const bool reversed = scheme.startVertex == 1 || scheme.startVertex == 2;
        kiv_HingeFix(fitting.label, boards, reversed ? length() - position : position);
    }

    void placeShelfPin(const tagParamUnitHw& fitting, double position) const {
        ShelfDowel pin;
        const int above = leadingInteger(fitting.extras.value(0)),
                  below = leadingInteger(fitting.extras.value(1));
        const double pitch = leadingNumber(fitting.extras.value(2, "32"));
        if (pin.PrePareHWData(fitting.label, boards, &first, start, end, position, scheme.fromEnd, above,
                              below, pitch) &&
            pin.Rebuild())
            kiv_AddToBoardGroup(pin.id, boards.back());
    }

    void placeRow(const tagDimHw& row, const std::vector<Spacing>& spacings) const {
        const std::optional<double> offset = connectorOffset(row);
        Spacing sum;
        for (size_t i = 0; i < spacings.size(); ++i) {
            const tagParamUnitHw& fitting = row.fittings[i];
            sum = {sum.here + spacings[i].here, sum.growth + spacings[i].growth};
            const double position = scheme.fromEnd ? length() - sum.here : sum.here;
            if (!std::isfinite(position))
                break;
            if (fitting.kind == FittingKind::BiasConnector)
                placeInRow<BiasConnector>(fitting.label, position, sum.growth);
            else if (fitting.kind == FittingKind::Dowel)
                placeInRow<Dowel>(fitting.label, position, sum.growth,
                                  offset.value_or(leadingNumber(fitting.extras.value(0))));
            else if (fitting.kind == FittingKind::Hinge)
                placeHinge(fitting, position);
            else if (fitting.kind == FittingKind::ShelfDowel)
                placeShelfPin(fitting, position);
        }
    }
};

} // namespace

void placeHardwareScheme(const ParamUnitHwFix& scheme, const AcDbObjectIdArray& boards,
                         ParamList& parameters) {
    const std::unique_ptr<Board> first = boards.empty() ? nullptr : openAs<Board>(boards.front());
    std::vector<AcGePoint3d> corners;
    const auto isCorner = [&](int vertex) { return vertex >= 0 && vertex < std::ssize(corners); };
    if (!first || !first->GetRealRandomContourVertex(corners) || !isCorner(scheme.startVertex) ||
        !isCorner(scheme.endVertex))
        return;
    const SchemeEdge edge{scheme, boards, *first, corners[scheme.startVertex], corners[scheme.endVertex]};

    parameters.push_back({kEdgeLengthName, edge.length()});
    if (const tagDimHw* row = firstMatch(scheme.cases, parameters)) {
        const std::vector<Spacing> spacings = spacingsOf(*row, scheme.name, parameters);
        if (boards.size() == 2)
            edge.placeRow(*row, spacings);
    }
    std::erase_if(parameters, [](const tagParamData& p) { return sameText(p.name, kEdgeLengthName); });
}
