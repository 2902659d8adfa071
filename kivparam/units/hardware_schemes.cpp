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

namespace {

using FittingKind = tagParamUnitHw::HWTYPE;

const QString kEdgeLengthName = QStringLiteral("FixL");

bool sharesTheRest(const tagParamUnitHw& fitting) {
    return !fitting.positionKey.isEmpty() && fitting.rules.empty();
}

// Turns the rules of a row into spacings.
void applyRules(tagDimHw& row, const QString& schemeName, const ParamList& parameters) {
    for (int number = 0; tagParamUnitHw & fitting : row.fittings) {
        ++number;
        if (fitting.positionKey.isEmpty() || fitting.rules.empty())
            continue;
        if (const tagDistRule* rule = firstMatch(fitting.rules, parameters)) {
            fitting.spacing = valueOf(parameters, rule->spacing).value_or(0);
        } else {
            acedAlert(QString("布置方案為:%1,尺寸方案為:%2 的第%3個五金件:%4 \n"
                              "的布置位置的尺寸條件全部不滿足要求,請檢查一下布置位置規則!")
                          .arg(schemeName, row.name, QString::number(number), fitting.label.m_partname));
        }
    }
}

void shareTheRest(tagDimHw& row, double edgeLength) {
    double rest = edgeLength;
    for (const tagParamUnitHw& fitting : row.fittings)
        rest -= sharesTheRest(fitting) ? 0 : fitting.spacing;
    const double sharing = std::ranges::count_if(row.fittings, sharesTheRest);
    for (tagParamUnitHw& fitting : row.fittings) {
        if (sharesTheRest(fitting))
            fitting.spacing = rest / sharing;
    }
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

    void placeConnector(const tagParamUnitHw& fitting, double position) const {
        BiasConnector connector;
        if (connector.PrePareHWData(fitting.label, boards, &first, start, end, scheme.side != 0, position))
            connector.Place();
    }

    void placeDowel(const tagParamUnitHw& fitting, double position, double offset) const {
        Dowel dowel;
        if (dowel.PrePareHWData(fitting.label, boards, &first, start, end, scheme.side != 0, position,
                                offset))
            dowel.Place();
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

    void placeRow(const tagDimHw& row) const {
        const std::optional<double> offset = connectorOffset(row);
        double sum = 0;
        for (const tagParamUnitHw& fitting : row.fittings) {
            sum += fitting.spacing;
            const double position = scheme.fromEnd ? length() - sum : sum;
            if (!std::isfinite(position))
                break;
            if (fitting.kind == FittingKind::BiasConnector)
                placeConnector(fitting, position);
            else if (fitting.kind == FittingKind::Dowel)
                placeDowel(fitting, position, offset.value_or(leadingNumber(fitting.extras.value(0))));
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
    if (const tagDimHw* match = firstMatch(scheme.cases, parameters)) {
        tagDimHw row = *match;
        applyRules(row, scheme.name, parameters);
        shareTheRest(row, edge.length());
        if (boards.size() == 2)
            edge.placeRow(row);
    }
    std::erase_if(parameters, [](const tagParamData& p) { return sameText(p.name, kEdgeLengthName); });
}
