// How boards and units stand in the library file. Each function serves for reading and for writing.

#include "kivadd/material/material_library.h"
#include "kivadd/shell/item_exchange.h"
#include "kivparam/units/param_unit.h"

namespace {

enum BoardVersion : int { MaterialsAsLines = 1, NewestBoard = 2 };
enum UnitVersion : int { WithAssemblies = 2, WithHardware = 3, NewestUnit = 3 };

const auto exchangePlain = [](auto& value, Archive& archive) { archive(value); };

void exchangePoint(PointExpression& point, Archive& archive) { archive(point.x, point.y, point.z); }

// The two older styles keep their numbers here, and have no values.
void exchangeStyle(Param_Board& board, Archive& archive) {
    using enum Kiv::Board_Style;
    archive(board.style);
    if (board.style == Rectangle || board.style == OneRadius || board.style == OldRandom)
        return;
    if (BoardStyle* values = board.styleData.Object(board.style))
        values->Serialize(archive);
    else
        archive.fail();
}

const auto exchangeItems = [](auto& material, Archive& archive) {
    ItemExchange items(archive);
    material.exchange(items);
};

void readMaterialLine(tagBdMaterial& material, Archive& archive) {
    QString line;
    archive(line);
    kiv_BdMat_Str2Struct(line, material, true);
}

// The oldest boards have a line for each edge of a rectangle, also for those without a band.
void readMaterialLines(Param_Board& board, Archive& archive) {
    constexpr int kLastEdge = 3;
    exchangeList(archive, board.boardMats, readMaterialLine);
    exchangeList(archive, board.edgeMats, readMaterialLine);
    for (int edge = 0; tagEdgeMat & band : board.edgeMats) {
        band.from = edge;
        band.to = edge == kLastEdge ? 0 : edge + 1;
        ++edge;
    }
    std::erase_if(board.edgeMats, kiv_IsNoSealEdge);
}

void exchangeZone(tagDimZone& zone, Archive& archive) { archive(zone.name, zone.relation, zone.value); }

void exchangeAssembly(tagParamUnitAsse& r, Archive& archive) {
    archive(r.text1, r.text2, r.text3, r.real, r.number1, r.text4, r.text5, r.number2);
}

void exchangeAssemblyCase(tagAsseByDim& assemblies, Archive& archive) {
    archive(assemblies.name);
    exchangeList(archive, assemblies.conditions, exchangeZone);
    exchangeList(archive, assemblies.records, exchangeAssembly);
}

void exchangeRule(tagDistRule& rule, Archive& archive) {
    exchangeList(archive, rule.conditions, exchangeZone);
    archive(rule.spacing);
}

void exchangeFitting(tagParamUnitHw& fitting, Archive& archive) {
    archive(fitting.kind, fitting.label.m_partname, fitting.label.m_partno, fitting.label.m_styleno);
    archive(fitting.spacing, fitting.positionKey);
    exchangeList(archive, fitting.rules, exchangeRule);
    exchangeList(archive, fitting.extras, exchangePlain);
}

void exchangeHardwareCase(tagDimHw& row, Archive& archive) {
    archive(row.name);
    exchangeList(archive, row.conditions, exchangeZone);
    exchangeList(archive, row.fittings, exchangeFitting);
}

void exchangeScheme(ParamUnitHwFix& scheme, Archive& archive) {
    archive(scheme.name);
    exchangeList(archive, scheme.boards, exchangePlain);
    archive(scheme.startVertex, scheme.endVertex, scheme.fromEnd, scheme.side);
    exchangeList(archive, scheme.cases, exchangeHardwareCase);
}

} // namespace

void exchangeParameter(tagParamData& parameter, Archive& archive) {
    archive(parameter.name, parameter.value, parameter.description);
}

void Param_Board::Serialize(Archive& archive) {
    int version = NewestBoard;
    archive(version, serial, name, partNo, length, width, thickness, orientation, baseBoard);
    exchangePoint(basePoint, archive);
    exchangeStyle(*this, archive);
    if (version == MaterialsAsLines) {
        readMaterialLines(*this, archive);
    } else {
        exchangeList(archive, boardMats, exchangeItems);
        exchangeList(archive, edgeMats, exchangeItems);
    }
    sealEdge.Serialize(archive);
    archive(colour, motion);
    exchangePoint(axis1, archive);
    exchangePoint(axis2, archive);
}

void Param_Unit::Serialize(Archive& archive) {
    if (archive.isLoading())
        *this = {};
    int version = NewestUnit;
    archive(version, type, name, picture);
    exchangeList(archive, parameters, exchangeParameter);
    exchangeList(archive, boards, &Param_Board::Serialize);
    archive(length, width, height, reserved, grouping, motion);
    exchangePoint(axis1, archive);
    exchangePoint(axis2, archive);
    if (version >= WithAssemblies)
        exchangeList(archive, assemblyCases, exchangeAssemblyCase);
    if (version >= WithHardware)
        exchangeList(archive, hardwareSchemes, exchangeScheme);
}
